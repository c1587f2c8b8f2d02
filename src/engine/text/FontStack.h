#pragma once

#include <fontconfig/fontconfig.h>

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class FontFace;

/** A face, and what has to be done to its letters because there is no bold or italic one. */
struct FontChoice {
    FontFace* Face = nullptr;
    bool Embolden = false;
    bool Slant = false;
    bool operator==(const FontChoice&) const = default;
};

/** Fonts in order of preference. */
class FontStack {
  public:
    struct Candidate {
        FcCharSet* Letters;  // lives as long as the library's configuration
        std::string File;
        int Index;
        bool Embolden;
        bool Slant;
        FontFace* Face = nullptr;
    };
    using OpenFace = std::function<FontFace*(const std::string& file, int index)>;

    FontStack(std::vector<Candidate> candidates, OpenFace open);

    /** Moves the first font that has this letter to the front. */
    void PutFirst(char32_t letter);

    /** The first font that has all of these letters, else the first of them, else the first font, if there is one. */
    FontChoice Find(std::u32string_view letters);

  private:
    bool Has(const Candidate& candidate, std::u32string_view letters) const;

    std::vector<Candidate> candidates_;
    OpenFace open_;
    std::unordered_map<char32_t, size_t> found_;
};

}  // namespace engine
