#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "Desk.h"

using Words = std::vector<std::string>;
Words Split(const std::string& text, char at = ' ');

// What stands as name=value at the end of a line. A value is a number or a note, which counts as its hertz.
class Settings {
  public:
    Settings(const Words& words, size_t from);
    double Get(const std::string& name, double otherwise) const;
    // To be called when all have been asked for: what is left is a typing mistake.
    void End() const;
    Place At() const { return {Get("volume", 0.7), Get("pan", 0), Get("room", 0.2)}; }

  private:
    std::map<std::string, std::string> values_;
    mutable std::set<std::string> asked_;
};
