#pragma once

#include <boost/algorithm/string/replace.hpp>
#include <string>

/** The text with the quotation marks and apostrophes that keyboards have. The bake makes real ones of those. */
inline std::string AsTyped(std::string text) {
    for (const char* const mark : {"“", "”"}) boost::replace_all(text, mark, "\"");
    boost::replace_all(text, "’", "'");
    return text;
}
