#pragma once

#include "engine/draw/Texture.h"
#include "engine/text/FontLibrary.h"
#include "engine/text/GlyphAtlas.h"

namespace engine {

/** The letters of all canvases: fonts, their pictures, and the textures that hold them. */
class TextPages {
  public:
    static TextPages& Get();

    FontLibrary Fonts;
    GlyphAtlas Atlas;

    /** Once for each picture of a frame, before its texts are asked for their letters. */
    void BeginPicture();
    /** Sends new letters to the GPU. */
    void Upload();
    const Texture* PageTexture(int page) const { return textures_.at(page).Get(); }

  private:
    int64_t frame_ = -1;
    /** The number of the display that has the textures. */
    int display_ = 0;
    std::vector<Ref<Texture>> textures_;
};

}  // namespace engine
