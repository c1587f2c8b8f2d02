#pragma once

#include "Find.h"

namespace game {

/** Texts that can be seen, but not to their last letter, and keys that have no text. */
inline std::vector<std::string> IncompleteTexts() {
    std::vector<std::string> found;
    for (Canvas* const canvas : Canvas::All()) {
        for (Label* const label : canvas->Object().GetAllInChildren<Label>()) {
            const std::string& text = label->Text;
            const size_t last = text.find_last_not_of(" \n");
            if (!label->IsRunning() || IsFadedOut(label->Object()) || last == std::string::npos) continue;
            TextLayout& layout = label->Layout();
            const int end = layout.PositionOfByte(last);
            if (*label->VisibleCharacters <= end) continue;
            int shown = -1;
            for (const TextQuad& quad : layout.Quads(TextPages::Get().Atlas, canvas->PixelScale()))
                shown = std::max(shown, quad.Character);
            // The three letters of "ffi" can be one sign.
            if (shown < end - 2 || text.starts_with("MISSING:")) found.push_back(label->Object().Path() + ": " + text);
        }
    }
    return found;
}

}  // namespace game
