#pragma once

#include <compare>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class FontFace;
class FontStack;

/**
 * The fonts of the system and of the game. One for the process; whoever lays out text shares it. Fonts are opened when
 * a letter needs them and then stay. The same letters get the same fonts every time. Main thread only.
 */
class FontLibrary {
  public:
    /** `files` are fonts that the game brings along, known by their family names. std::runtime_error without any font.
     */
    explicit FontLibrary(const std::vector<std::filesystem::path>& files = {});
    ~FontLibrary();

    struct Request {
        std::string Family;
        /** As in TextStyle. */
        std::string Language;
        /** One of ICU's UScriptCode. */
        int Script = 0;
        bool Bold = false;
        bool Italic = false;
        auto operator<=>(const Request&) const = default;
    };
    /** For TextLayout: the fonts to ask for letters of a script, the best one first. Slow once for each request. */
    FontStack& Stack(const Request& request);
    FontStack& Emojis();
    /** The family's own font, which says how high lines are. */
    FontFace& Main(const std::string& family);

    /**
     * Fonts that are not there yet: a line for each as fontconfig describes it, with the file where it will be. `fetch`
     * is asked for that file when a text has letters of it. Until it has come and LookAgain was called, other fonts
     * help out.
     */
    void Expect(const std::string& descriptions, std::function<void(const std::string& file)> fetch);
    void LookAgain();

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
