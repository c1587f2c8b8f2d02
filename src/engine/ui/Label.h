#pragma once

#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TextPages.h"

namespace engine {

BOOST_DESCRIBE_ENUM(TextAlign, Start, Center, End, Left, Right)
BOOST_DESCRIBE_ENUM(TextVerticalAlign, Top, Middle, Bottom)
BOOST_DESCRIBE_ENUM(TextOverflow, Show, Grow, Ellipsis, Cut)

/** Text with tags (see TextLayout), in its element's rectangle. Inline pictures are sprites, by name. */
class Label : public Graphic, public LayoutSource {
  public:
    Field<std::string> Text{this};
    Field<std::string> Font{this, "Noto Sans"};
    Field<float> Size{this, 28};
    /** Above 0, the text shrinks down to this size until it fits. */
    Field<float> MinSize{this, 0};
    Field<bool> Bold{this, false};
    Field<bool> Italic{this, false};
    Field<TextAlign> Align{this, TextAlign::Start};
    Field<TextVerticalAlign> VerticalAlign{this, TextVerticalAlign::Middle};
    Field<bool> Wrap{this, true};
    Field<TextOverflow> Overflow{this, TextOverflow::Show};
    Field<int> MaxLines{this, 0};
    Field<float> LineSpacing{this, 1};
    /** Tags mean nothing: for what a player typed. */
    Field<bool> Literal{this, false};
    Field<float> OutlineWidth{this, 0};
    Field<engine::Color> OutlineColor{this, {0, 0, 0, 1}};
    /** The shadow is moved by so much, right and up, and then blurred. */
    Field<Vec2> ShadowOffset{this};
    Field<float> ShadowBlur{this, 0};
    Field<engine::Color> ShadowColor{this, {0, 0, 0, 0.6f}};
    /** So many characters are seen, as the eye counts them. */
    Field<int> VisibleCharacters{this, std::numeric_limits<int>::max()};

    /** How many there are. */
    int CharacterCount();
    /** For carets, selections and sizes. In units from the element's top left corner, y down. */
    TextLayout& Layout();

    /** The language of all labels, as in "pt_BR": decides letter forms, line breaks and where a line starts. */
    static void SetLanguage(const std::string& language);
    /** Lets all labels look for their letters anew, after fonts have come. */
    static void ForgetFonts();
    /** Whether letters in <wave> and the like move. */
    static void SetEffects(bool on);

    float PreferredWidth() override;
    float PreferredHeight() override;
    bool Refresh(float pixelScale) override;
    void Paint(Painter& painter, Element& element) override;
    /** Letters have the colour already: emoji, pictures and coloured words have their own. */
    engine::Color Tint() const override { return {1, 1, 1, Color->A}; }
    void OnFieldChange() override;

  private:
    TextLayout layout_{TextPages::Get().Fonts, &Label::PictureSize};
    static std::optional<TextSize> PictureSize(std::string_view name);
    bool styleIsStale_ = true;
    int language_ = -1;
    int version_ = -1;
    const std::vector<TextQuad>* quads_ = nullptr;
};
BOOST_DESCRIBE_STRUCT(Label, (Graphic),
                      (Text, Font, Size, MinSize, Bold, Italic, Align, VerticalAlign, Wrap, Overflow, MaxLines,
                       LineSpacing, Literal, OutlineWidth, OutlineColor, ShadowOffset, ShadowBlur, ShadowColor,
                       VisibleCharacters))

}  // namespace engine
