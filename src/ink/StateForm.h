#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "ink/Json.h"
#include "json/Document.h"

// What the writer and the reader of the saved form have in common. It calls everything by name, so that a changed story
// can take it up.

namespace ink::form {

constexpr int VERSION = 1;
// By Frame::Kind.
constexpr std::string_view FRAME_KINDS[] = {"main", "function", "line function", "tunnel", "thread", "former thread"};

// Values by name. What lies in a knot stands in an object of its own, named with the point: "knot.":{"stitch":1}.
class ByKnot {
  public:
    // Adds a name, and returns the text to which its value is to be written.
    std::string& Add(std::string_view name) {
        const std::string_view knot = name.substr(0, name.find('.') + 1);
        if (!last_ || last_->first != knot) last_ = &*texts_.try_emplace(knot).first;
        std::string& text = last_->second;
        text += text.empty() ? "" : ",";
        text += '"';
        text += name.substr(knot.size());
        text += "\":";
        return text;
    }
    void Write(std::string& out) const {
        char separator = '{';
        for (const auto& [knot, text] : texts_) {
            out += std::exchange(separator, ',');
            if (!knot.empty()) out.append("\"").append(knot).append("\":{");
            out += text;
            if (!knot.empty()) out += '}';
        }
        if (separator == '{') out += '{';
        out += '}';
    }
    // Calls take(name, value) for each value, also where they do not stand by knot.
    template <class Take>
    static void Read(const jsontext::Value& values, Take take) {
        for (const auto& [name, value] : values.Members()) {
            const std::string knot(name);
            if (!value.IsObject()) {
                take(knot, value);
                continue;
            }
            for (const auto& [rest, inner] : value.Members()) take(knot + std::string(rest), inner);
        }
    }

  private:
    std::map<std::string_view, std::string> texts_;  // "" for what lies in no knot
    std::pair<const std::string_view, std::string>* last_ = nullptr;
};

}  // namespace ink::form
