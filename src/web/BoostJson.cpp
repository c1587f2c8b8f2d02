// The library is not there for this platform, but all of it as one file.
#include <boost/json/src.hpp>
