#include "framework/files/File.h"

#include <boost/core/demangle.hpp>

namespace game {

void DataView::Fail() const {
    throw std::invalid_argument("This protocol cannot write a value of type " + boost::core::demangle(type_.name()));
}

}  // namespace game
