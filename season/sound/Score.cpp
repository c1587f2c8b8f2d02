/*
 * Cuts a line into words and reads the name=value pairs among them. Settings remembers each name
 * that Get is asked for, so that End can find a given name nobody wanted; End therefore comes
 * after the last Get.
 */
#include "Score.h"

#include <cctype>
#include <sstream>

#include "Harmony.h"

Words Split(const std::string& text, char at) {
    Words words;
    std::istringstream in(text);
    for (std::string word; std::getline(in, word, at);)
        if (!word.empty()) words.push_back(word);
    return words;
}

Settings::Settings(const Words& words, size_t from) {
    for (size_t i = from; i < words.size(); ++i) {
        size_t equals = words[i].find('=');
        if (equals == std::string::npos) throw Error("expected name=value, not " + words[i]);
        values_[words[i].substr(0, equals)] = words[i].substr(equals + 1);
    }
}

void Settings::End() const {
    for (const auto& [name, value] : values_)
        if (!asked_.contains(name)) throw Error("what is " + name + "= here?");
}

double Settings::Get(const std::string& name, double otherwise) const {
    asked_.insert(name);
    auto found = values_.find(name);
    if (found == values_.end()) return otherwise;
    const std::string& value = found->second;
    // A letter in front means a note: a4 gives 440.
    return std::isalpha(static_cast<unsigned char>(value[0])) ? Hertz(Key(value)) : std::stod(value);
}
