/*
 * Draws the screen with OpenGL ES, and repaints only the areas that changed. DrawDifference opens
 * a recording, which takes in what Clear and Draw get for the same target; what goes to another
 * texture through Into is drawn at once. The recorded pieces are compared with those in Shown, and
 * DrawLayered paints the differing areas, using finished sheets of layers where there are some.
 * PaintLayers fills such sheets, often over several pictures. Masks are drawn before the commands
 * that need them, as that changes framebuffer and viewport.
 */
#include "engine/draw/Renderer.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <chrono>
#include <climits>
#include <ctime>
#include <optional>
#include <utility>

#include "engine/core/Ambience.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/DrawContent.h"
#include "engine/draw/DrawPlan.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/LayerChoice.h"
#include "engine/draw/Material.h"
#include "engine/draw/ShaderProgram.h"
#include "engine/draw/Still.h"

namespace engine {
namespace {

void SetBlend(BlendMode mode) {
    // Colours have alpha multiplied in. Alpha itself says afterwards how much of a transparent target is covered.
    switch (mode) {
        case BlendMode::Normal:
            return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        // The colour below stays in full, while alpha grows as with Normal: 0.5 over 0.5 gives
        // 0.75, not 1.
        case BlendMode::Additive:
            return glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        // The target keeps its part where the source does not cover it: a source of 0.25 with
        // alpha 0.5 over 0.8 gives 0.25 * 0.8 + 0.8 * 0.5 = 0.6. The target's alpha stays as it
        // was.
        case BlendMode::Multiply:
            return glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::Screen:
            return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
        // The target's alpha d stays, as a * d + d * (1 - a) = d, so nothing appears where the
        // target is empty.
        case BlendMode::Atop:
            return glBlendFunc(GL_DST_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::Replace:
            return glBlendFunc(GL_ONE, GL_ZERO);
    }
}

/** The seconds that the processor has worked on this thread. */
double ThreadTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

void SetVisible(const PixelArea& area, int shiftX = 0, int shiftY = 0) {
    // GL wants a corner and a size, not four edges. The shift moves the area to a mask's place on
    // its sheet.
    glScissor(area.Left + shiftX, area.Bottom + shiftY, area.Right - area.Left, area.Top - area.Bottom);
}

const Material& MaterialOf(const DrawPlan::Command& command) {
    return command.Style.Material ? *command.Style.Material : *Material::Plain();
}

BlendMode BlendOf(const DrawPlan::Command& command) {
    return command.Style.Blend ? *command.Style.Blend : MaterialOf(command).GetBlend();
}

/** A factor for the picture's colours that does the same as the material; none when a factor is not enough. */
std::optional<Color> FactorOf(const Material& material) {
    // For a shader without this property GetColor gives opaque white, so the answer is none and
    // the material's full program is used.
    const Color over = material.GetColor("_OverlayColor");
    // A black overlay only darkens, which a factor can do: with alpha 0.25 it leaves 0.75 of each
    // colour. A coloured one adds light, and no factor makes that out of black.
    if (over.A != 0 && (over.R != 0 || over.G != 0 || over.B != 0)) return std::nullopt;
    const float left = 1 - over.A;
    return material.GetColor("_Color") * Color{left, left, left, 1};
}

/** Adds an area, and joins those that waste the least, so that there are only a few. */
void AddArea(PictureVector<PixelArea>& areas, const PixelArea& area) {
    constexpr size_t most = 3;
    if (area.IsEmpty()) return;
    areas.push_back(area);
    while (areas.size() > 1) {
        size_t first = 0, second = 1;
        int64_t least = INT64_MAX;
        for (size_t i = 0; i < areas.size(); ++i) {
            for (size_t j = i + 1; j < areas.size(); ++j) {
                // The pixels that the joint area has in excess, negative where the two overlap.
                // Two squares of 10 by 10 side by side waste nothing and are joined. With a gap of
                // 10 they waste 100, and stay apart as long as there are no more than three areas.
                const int64_t waste = areas[i].Union(areas[j]).Size() - areas[i].Size() - areas[j].Size();
                if (waste < least) least = waste, first = i, second = j;
            }
        }
        if (areas.size() <= most && least > 0) return;
        areas[first] = areas[first].Union(areas[second]);
        areas.erase(areas.begin() + second);
    }
}

/** Makes a sheet on another thread, as room for a large texture takes longer than a frame has. */
Task<> MakeSheet(std::shared_ptr<std::unique_ptr<Texture>> place, int width, int height) {
    *place = co_await Texture::Make(width, height);
}

// From -1 to 1 is the whole of GL's clip space, so a quad with these corners needs no view.
constexpr DrawList::Corners FULL_PICTURE = {Vec2{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};

}  // namespace

/** Runs draw commands one after the other, and sets only what differs from the one before. */
class Renderer::Pass {
  public:
    Pass(Renderer& owner, const DrawPlan& plan) : owner_(owner), width_(plan.Width), height_(plan.Height) {}
    void Run(const DrawPlan::Command& command, const DrawPlan::Mask* mask);

  private:
    /** Stands for all that Mesa's software driver compiles a program anew for; the same for everything elsewhere. */
    uint64_t FormOf(const DrawPlan::Command& command, const Shader& shader, const DrawPlan::Mask* mask) const;
    void Use(const Shader& shader, const Material& material, uint32_t keywords, uint64_t form);
    void Bind(int unit, const Ref<const Texture>& texture) {
        // Without a texture, the single white pixel is bound, so the unit does not keep the
        // texture of an earlier command.
        const unsigned name = (texture ? *texture : *owner_.white_).OnGpu();
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_2D, name);
    }

    Renderer& owner_;
    const int width_, height_;
    // What this pass has set last. All start empty, so the first command sets them whatever GL was
    // left with. While a pass is in use, nothing else may change the program or the vertex array.
    unsigned vertexArray_ = 0;
    const Shader::Program* program_ = nullptr;
    const Material* material_ = nullptr;
};

void Renderer::Pass::Run(const DrawPlan::Command& command, const DrawPlan::Mask* mask) {
    const Material& material = MaterialOf(command);
    const Ref<Shader> shader = material.GetShader() ? material.GetShader() : Shader::Broken();
    uint32_t keywords = shader->BitsOf(material.Keywords()) | (mask ? Shader::Masked : 0);
    // Most of what is seen is a plain picture or colour, for which there are short programs.
    const bool isSimple = !command.HasDark && &material == Material::Plain().Get();
    if (isSimple) keywords |= command.Style.Texture ? Shader::Program::JustPicture : Shader::Program::JustColor;
    Color tint = command.Tint;
    // Moves `_Color` and a black overlay into the tint, for which a shorter program will do: a
    // tint of 0.8, a `_Color` of 0.5 and an overlay of alpha 0.5 become 0.2.
    if (const auto factor = isSimple || command.HasDark ? std::nullopt : FactorOf(material)) {
        keywords |= Shader::Program::Untinted;
        tint = tint * *factor;
    }
    // Each program takes its time and memory, so there is one for white only where it is shorter.
    const bool showsPicture = keywords & (Shader::Program::JustPicture | Shader::Program::Untinted);
    // The tint is tested with the factor already in it, so a material that darkens does not get
    // the program for white.
    if (showsPicture && command.HasWhiteCorners && tint == Color()) keywords |= Shader::Program::White;
    Use(*shader, material, keywords, FormOf(command, *shader, mask));
    // A plain colour needs no texture, so unit 0 is left as it is. A texture of the command goes
    // before the material's.
    if (command.Style.Texture || !isSimple) {
        Bind(0, command.Style.Texture ? command.Style.Texture : material.GetTexture("_MainTex"));
    }

    const Affine& to = command.ToPicture;
    // Row by row: A, C and X make the new x, B, D and Y the new y.
    const float rows[] = {to.A, to.C, to.X, to.B, to.D, to.Y};
    glUniform3fv(program_->ToPicture, 2, rows);
    glUniform4f(program_->Tint, tint.R, tint.G, tint.B, tint.A);
    if (mask) {
        const Texture& masks = *owner_.maskSheets_[mask->Depth % 2];
        Bind(Shader::Program::MaskUnit, Ref<const Texture>(&masks));
        const Vec2 sheet(masks.Width(), masks.Height());
        const Vec2 half = Vec2(width_, height_) / 2;
        // Leads from clip space to a place on the sheet. For a picture 800 wide with a ShiftX of
        // 800 on a sheet 1600 wide, scale is 0.25 and shift 0.75, so -1 comes to 0.5 and 1 to 1.
        const Vec2 scale = half / sheet, shift = (half + Vec2(mask->ShiftX, mask->ShiftY)) / sheet;
        glUniform4f(program_->MaskPlace, scale.X, scale.Y, shift.X, shift.Y);
    }

    if (vertexArray_ != command.VertexArray) glBindVertexArray(vertexArray_ = command.VertexArray);
    // The exchange stands first, so the mark is cleared on a GPU too, and no later draw with this
    // form is timed.
    const bool isNew = std::exchange(program_->HasNewForm, false) && Display::DrawsOnProcessor();
    const double before = isNew ? ThreadTime() : 0;
    // The indices are in a buffer, so the last argument is an offset in bytes: a FirstIndex of 6
    // gives 24.
    glDrawElements(GL_TRIANGLES, static_cast<int>(command.IndexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(command.FirstIndex * sizeof(uint32_t)));
    // To find something compiled takes a few milliseconds at most, to compile it a good part of a frame.
    if (isNew && ThreadTime() - before > 0.008) program_->HasCompiled = true;
    ++owner_.counts_.DrawCalls;
}

uint64_t Renderer::Pass::FormOf(const DrawPlan::Command& command, const Shader& shader,
                                const DrawPlan::Mask* mask) const {
    if (!Display::DrawsOnProcessor()) return 0;
    const Material& material = MaterialOf(command);
    // Must take in the same textures that Run will bind, or a program would count as compiled for
    // a form it has not met.
    uint64_t form = Mix(owner_.target_ != nullptr, static_cast<uint64_t>(BlendOf(command)));
    const auto add = [&](const Texture* texture) {
        if (!texture) texture = owner_.white_.get();
        const auto& [width, height, hasMipmaps, isCompressed, name, framebuffer] = texture->memory_;
        const auto& options = texture->options_;
        // Only whether a side is a power of two counts: 256 and 512 give the same, 300 does not.
        for (const int side : {width, height}) form = Mix(form, std::has_single_bit(static_cast<unsigned>(side)));
        for (const bool is : {hasMipmaps, isCompressed, texture->content_ == Texture::Content::Color,
                              options.Filter == TextureFilter::Smooth, options.Wrap == TextureWrap::Clamp}) {
            form = Mix(form, is);
        }
    };
    for (const auto& [name, value] : shader.Values().Textures) {
        const bool isOwn = name == "_MainTex" && command.Style.Texture;
        add(isOwn ? command.Style.Texture.Get() : material.GetTexture(name).Get());
    }
    if (mask) add(owner_.maskSheets_[mask->Depth % 2].get());
    return form;
}

void Renderer::Pass::Use(const Shader& shader, const Material& material, uint32_t keywords, uint64_t form) {
    const Shader::Program& program = shader.ProgramWith(keywords, form);
    // Uniforms belong to their program, so another material needs its values sent again even when
    // the program stays. The same pair has them already.
    if (program_ == &program && material_ == &material) return;
    if (program_ != &program) glUseProgram(program.Name);
    program_ = &program;
    material_ = &material;

    const ShaderValues& values = shader.Values();
    size_t i = 0;
    // The locations follow the order of the shader's own map, so `i` counts along with it. What
    // the material has beyond that is not looked at.
    for (const auto& [name, value] : values.Floats) {
        glUniform1f(program.Floats[i++], material.GetFloat(name));
    }
    i = 0;
    for (const auto& [name, value] : values.Colors) {
        const Color color = material.GetColor(name);
        glUniform4f(program.Colors[i++], color.R, color.G, color.B, color.A);
    }
    int unit = 0;
    for (const auto& [name, value] : values.Textures) {
        // The first texture is "_MainTex", which Run binds, as it changes more often.
        if (unit > 0) Bind(unit, material.GetTexture(name));
        ++unit;
    }
}

// One picture before it is painted. Pieces has one entry for each background and one for each
// command, in the order of Steps. Layers and Draw name commands by their index in Pieces, so
// whoever removes from one must remove from the other.
struct Renderer::Recording : InPictureMemory {
    // Without a Plan this is a clear with Background; with one, Background means nothing.
    struct Step {
        Color Background;
        std::unique_ptr<DrawPlan> Plan;
    };
    PictureVector<Step> Steps;
    PictureVector<Piece> Pieces;
    const PixelArea All;
    const Texture* const Target;

    void Add(const Color& background) {
        Steps.push_back({background, nullptr});
        Pieces.push_back({MixValue(0, background), All});
    }
    void Add(std::unique_ptr<DrawPlan> plan) {
        PictureVector<uint64_t> masks;
        for (const DrawPlan::Mask& mask : plan->Masks) {
            // The parent's signature goes into its child's, so a change in an outer mask changes
            // what lies in the inner ones. Parents must come before their children. The 1 keeps a
            // mask apart from no mask, which is 0.
            uint64_t signature = mask.Parent < 0 ? 1 : masks[mask.Parent];
            for (const auto& command : mask.Shape) signature = Mix(signature, SignatureOf(command));
            masks.push_back(signature);
        }
        for (const auto& command : plan->Commands) {
            const uint64_t mask = command.Mask < 0 ? 0 : masks[command.Mask];
            // The mask's signature is mixed in, since a command can look different when nothing
            // but its mask has changed.
            Pieces.push_back({Mix(SignatureOf(command), mask), command.Visible, BlendOf(command) == BlendMode::Normal});
        }
        Steps.push_back({{}, std::move(plan)});
    }
    /** Drops what lies under something that fills the picture, except the background. */
    void LeaveOutCovered() {
        // Goes from the top down; `first` becomes the index in Pieces at which the current step
        // begins.
        size_t first = Pieces.size();
        for (size_t i = Steps.size(); i-- > 0;) {
            auto& [background, plan] = Steps[i];
            first -= plan ? plan->Commands.size() : 1;
            // An opaque clear hides all that came before, and so becomes the new first step.
            if (!plan && background.A == 1) {
                Steps.erase(Steps.begin(), Steps.begin() + i);
                Pieces.erase(Pieces.begin(), Pieces.begin() + first);
                return;
            }
            if (!plan) continue;
            auto& commands = plan->Commands;
            // Ends one past the topmost command that covers everything, or at 0 when there is
            // none.
            size_t cover = commands.size();
            while (cover > 0 && commands[cover - 1].Covered != All) --cover;
            if (cover == 0) continue;
            // The covering command stays, and so do step 0 and piece 0, which must be a clear.
            // With a background and one plan whose third of five commands covers all, `first` is 1
            // and `cover` 3: two commands go, and pieces 1 and 2 with them.
            commands.erase(commands.begin(), commands.begin() + cover - 1);
            Steps.erase(Steps.begin() + 1, Steps.begin() + i);
            Pieces.erase(Pieces.begin() + 1, Pieces.begin() + first + cover - 1);
            return;
        }
    }
};

struct Renderer::Shown {
    PictureVector<Piece> Pieces;
    PixelArea All;
    /** What changed in each of the last pictures, the newest first. */
    PictureVector<PictureVector<PixelArea>> Changes;

    PictureVector<PixelArea> ChangesTo(const Recording& next) const {
        if (All != next.All) return {next.All};
        PictureVector<PixelArea> areas;
        const auto& a = Pieces;
        const auto& b = next.Pieces;
        size_t first = 0, end = 0;
        // With unequal counts, the common start and end are left out and all between counts as
        // changed. From A B C to A X B C, `first` is 1 and `end` 2, so only the area of X remains.
        // Subtracting `first` keeps a piece from being counted at both ends.
        if (a.size() != b.size()) {
            while (first < std::min(a.size(), b.size()) && a[first] == b[first]) ++first;
            while (end < std::min(a.size(), b.size()) - first && a[a.size() - 1 - end] == b[b.size() - 1 - end]) ++end;
        }
        const bool isPaired = a.size() == b.size();
        for (size_t i = first; i < a.size() - end; ++i) {
            // The old area is needed as well as the new: something that moved has to vanish from
            // where it was.
            if (!isPaired || a[i] != b[i]) AddArea(areas, a[i].Area);
        }
        for (size_t i = first; i < b.size() - end; ++i) {
            if (!isPaired || a[i] != b[i]) AddArea(areas, b[i].Area);
        }
        return areas;
    }
};

/** The layers that have been painted, and the sheets for them. */
struct Renderer::Layers {
    struct Painted {
        Layer Pieces;
        std::unique_ptr<Texture> Sheet;
        DrawList Quad;
    };
    LayerChoice Choice;
    /** The finished ones, the lowest first. */
    std::vector<Painted> All;
    /** The one that is being painted, a few rows with each picture. */
    std::optional<Painted> Next;
    int RowsDone = 0;
    /** A sheet that no layer needs any more, kept for the next one as long as something moves. */
    std::vector<std::unique_ptr<Texture>> Free;
    /** Where a sheet that another thread makes will appear. */
    std::shared_ptr<std::unique_ptr<Texture>> Coming;
    /** How many times in a row there was nothing new to show. */
    int Unchanged = 0;

    void GoOn(const PictureVector<Piece>& before, const PictureVector<Piece>& next, bool isWhole) {
        // These point into All and Next, so neither may change until Choice has finished with
        // them. The unfinished layer is included, as its pieces may change too.
        std::vector<Layer*> layers;
        for (Painted& layer : All) layers.push_back(&layer.Pieces);
        if (Next) layers.push_back(&Next->Pieces);
        Choice.GoOn(before, next, isWhole, layers);
        Drop([this](const Layer& layer) { return Choice.HasChanged(layer); });
        if (!Next || !Choice.HasChanged(Next->Pieces)) return;
        // Rows already painted show the old pieces, so the layer is given up, but its sheet can
        // serve another.
        Free.push_back(std::move(Next->Sheet));
        Next.reset();
    }
    template <class Condition>
    void Drop(Condition&& isOver) {
        for (Painted& layer : All) {
            // A sheet moved away is the mark by which the layer is then erased from All.
            if (isOver(layer.Pieces)) Free.push_back(std::move(layer.Sheet));
        }
        std::erase_if(All, [](const Painted& layer) { return !layer.Sheet; });
        if (Free.size() > 1) Free.resize(1);
    }
    void Begin(const PictureVector<Piece>& pieces, const PixelArea& all, int64_t drawn) {
        std::vector<Layer> layers;
        for (const Painted& layer : All) layers.push_back(layer.Pieces);
        const auto chosen = Choice.Choose(pieces, all.Size(), drawn, layers);
        if (!chosen) return;
        RowsDone = 0;
        // While no sheet is ready the choice is dropped, and a later picture chooses anew from its
        // own pieces.
        if (auto sheet = TakeSheet(all.Right, all.Top)) Next.emplace(Painted{*chosen, std::move(sheet), {}});
    }
    /** A sheet of this size; none while another thread still makes it. */
    std::unique_ptr<Texture> TakeSheet(int width, int height) {
        // Coming is null when no sheet was asked for, and points to an empty place while one is in
        // the making.
        if (Coming && *Coming) Free.push_back(std::move(*std::exchange(Coming, nullptr)));
        std::erase_if(Free, [&](const auto& sheet) { return sheet->Width() != width || sheet->Height() != height; });
        if (Free.empty()) {
            // The task shares the place, so Coming may be reset before it ends; the sheet then
            // goes away together with the place.
            if (!Coming) MakeSheet(Coming = std::make_shared<std::unique_ptr<Texture>>(), width, height).Forget();
            return nullptr;
        }
        auto sheet = std::move(Free.back());
        Free.pop_back();
        return sheet;
    }
    void Clear() { *this = Layers(); }
};

Renderer::Renderer()
    : white_(std::make_unique<Texture>(Picture(1, 1, Color32()))),
      shown_(std::make_unique<Shown>()),
      layers_(std::make_unique<Layers>()) {
    cover_.AddQuad({}, FULL_PICTURE, DrawList::WholeTexture, {});
    // Both are expected to be on from here: clears and draws limit themselves by setting the
    // scissor area.
    glEnable(GL_BLEND);
    glEnable(GL_SCISSOR_TEST);
}
Renderer::~Renderer() = default;

Renderer::Into::Into(Texture& texture) : previous_(std::exchange(Display::Get()->GetRenderer().target_, &texture)) {
    // Mesa's software driver takes a slot for each picture that is under way at the same time, and each slot keeps the
    // textures of its last picture for good.
    if (Display::DrawsOnProcessor()) glFinish();
}
// The exchange returns the texture that was the target until now, and this one is told that it is
// drawn. Nested ones must end in reverse order, or the wrong target comes back.
Renderer::Into::~Into() { std::exchange(Display::Get()->GetRenderer().target_, previous_)->OnDrawn(); }

void Renderer::BindTarget() const { glBindFramebuffer(GL_FRAMEBUFFER, target_ ? target_->Framebuffer() : 0); }

void Renderer::Clear(const Color& color) {
    // A texture that is drawn while the screen is being recorded is another target, so it is
    // painted at once and is ready when the recording is.
    if (recording_ && target_ == recording_->Target) return recording_->Add(color);
    Clear(color, {0, 0, INT_MAX, INT_MAX});
}

void Renderer::Clear(const Color& color, const PixelArea& area) {
    BindTarget();
    if (target_) {
        const bool isWhole =
            area.Right >= target_->memory_.Width && area.Top >= target_->memory_.Height && area.Left + area.Bottom == 0;
        // A clear of a part with alpha 1 keeps an opaque texture opaque but cannot make it so; any
        // clear with less alpha ends it.
        target_->isOpaque_ = (target_->isOpaque_ || isWhole) && color.A == 1;
    }
    SetVisible(area);
    // Color comes without alpha multiplied in, the target holds it multiplied: white with alpha
    // 0.5 is written as 0.5 four times.
    glClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::Redraw(const DrawPlan& plan, const PixelArea& part) {
    Clear({0, 0, 0, 0}, part);
    Draw(plan, part);
}

void Renderer::Draw(const DrawList& list, const View& view) {
    // Textures have their top row first, a window its bottom row.
    const Affine toTarget = target_ ? Affine{1, 0, 0, -1, 0, 0} * view.ToPicture : view.ToPicture;
    auto plan = std::make_unique<DrawPlan>(list, toTarget, view.Width, view.Height, counts_);
    if (recording_ && target_ == recording_->Target) return recording_->Add(std::move(plan));
    Draw(*plan, {0, 0, view.Width, view.Height});
}

void Renderer::Draw(const DrawPlan& plan, const PixelArea& area, size_t first, size_t end) {
    // `end` may lie beyond the last command, as SIZE_MAX does; `first` may not.
    const auto commands = std::span(plan.Commands).subspan(first, std::min(end, plan.Commands.size()) - first);
    PictureVector<bool> masks(plan.Masks.size());
    bool hasMasks = false;
    for (const auto& command : commands) {
        // Marks the masks of commands that show in this area, so the others cost nothing.
        // DrawMasks adds the parents.
        if (command.Mask >= 0 && !command.Visible.Intersection(area).IsEmpty()) masks[command.Mask] = hasMasks = true;
    }
    // Has to come before BindTarget, the viewport and the new Pass, as it changes all that these
    // set.
    if (hasMasks) DrawMasks(plan, masks);

    BindTarget();
    glViewport(0, 0, plan.Width, plan.Height);
    Pass pass(*this, plan);
    const bool drawsOnProcessor = Display::DrawsOnProcessor();
    for (const auto& command : commands) {
        const PixelArea visible = command.Visible.Intersection(area);
        if (visible.IsEmpty()) continue;
        // Mesa's software driver draws upright rectangles several times faster, if nothing else is under way.
        const bool isEasy = command.IsUpright;
        // Waits only where the kind changes. The renderer remembers the last kind, so this also
        // works from one plan to the next.
        if (drawsOnProcessor && isEasy != lastWasEasy_) glFinish();
        lastWasEasy_ = isEasy;
        const BlendMode blend = BlendOf(command);
        // No other blend mode makes an opaque texture transparent.
        if (target_ && blend == BlendMode::Replace) target_->isOpaque_ = false;
        SetBlend(blend);
        SetVisible(visible);
        pass.Run(command, command.Mask < 0 ? nullptr : &plan.Masks[command.Mask]);
    }
}

void Renderer::Draw(const Recording& recording, const PixelArea& area, size_t first, size_t end) {
    size_t before = 0;
    for (const auto& [background, plan] : recording.Steps) {
        const size_t count = plan ? plan->Commands.size() : 1;
        // `before` counts the pieces in earlier steps. For pieces 3 to 7, a plan of five commands
        // after one background has `before` = 1 and draws its commands 2 to 5, the end not
        // included.
        const size_t from = std::max(first, before), to = std::min(end, before + count);
        if (from < to) plan ? Draw(*plan, area, from - before, to - before) : Clear(background, area);
        before += count;
    }
}

void Renderer::PaintLayers(const Recording& next, const PictureVector<PixelArea>& areas) {
    Layers& layers = *layers_;
    if (shown_->All != next.All) layers.Clear();
    layers.GoOn(shown_->Pieces, next.Pieces, areas.front() == next.All);
    int64_t drawn = 0;
    for (const PixelArea& area : areas) drawn += area.Size();
    // One layer is painted at a time; the next is not chosen until this one is finished or given
    // up.
    if (!layers.Next) layers.Begin(next.Pieces, next.All, drawn);
    if (!layers.Next) return;

    auto& [pieces, sheet, quad] = *layers.Next;
    // Where most of the layer's area is drawn for this picture anyway, its sheet is painted all at once.
    int64_t drawnOfIt = 0;
    // Areas that do not meet can have an intersection of negative size, which must not reduce the
    // sum.
    for (const PixelArea& part : areas) drawnOfIt += std::max<int64_t>(part.Intersection(pieces.Area).Size(), 0);
    // At 192 rows a picture, a height of 2400 takes 13 pictures.
    const int rows = drawnOfIt > pieces.Area.Size() / 2 ? next.All.Top : 192;
    const PixelArea part{0, layers.RowsDone, next.All.Right, std::min(layers.RowsDone + rows, next.All.Top)};
    {
        const Into into(*sheet);
        // Rows are cleared to transparent and get the layer's own pieces alone, so that what lies
        // below can show through later.
        Clear({0, 0, 0, 0}, part);
        Draw(next, part, pieces.First, pieces.End);
    }
    layers.RowsDone = part.Top;
    // Until its last row is done the layer stays out of All, and its pieces are drawn one by one.
    if (part.Top < next.All.Top) return;

    const Rect place{Vec2(pieces.Area.Left, pieces.Area.Bottom), Vec2(pieces.Area.Right, pieces.Area.Top)};
    const Vec2 size(next.All.Right, next.All.Top);
    // The quad refers to the texture itself, which stays in place when the layer is moved into
    // All.
    quad.AddQuad({.Texture = sheet.get()},
                 {place.Min, {place.Min.X, place.Max.Y}, place.Max, {place.Max.X, place.Min.Y}},
                 {place.Min / size, place.Max / size}, {});
    // A layer whose pieces all lie within the new one is no longer needed: 0 to 40 replaces 0 to
    // 25.
    layers.Drop([&](const Layer& layer) { return layer.First >= pieces.First && layer.End <= pieces.End; });
    // DrawLayered goes through All from the bottom up, so the order by First must be kept.
    const auto above = std::find_if(layers.All.begin(), layers.All.end(),
                                    [&](const auto& layer) { return layer.Pieces.First > pieces.First; });
    layers.All.insert(above, std::move(*layers.Next));
    layers.Next.reset();
}

void Renderer::DrawLayered(const Recording& next, const PixelArea& area) {
    // Up to this piece all is drawn. With layers 0 to 30 and 45 to 60 among 80 pieces, it shows a
    // sheet, pieces 30 to 44, a sheet, and pieces 60 to 79.
    size_t done = 0;
    for (const auto& layer : layers_->All) {
        Draw(next, area, done, layer.Pieces.First);
        done = layer.Pieces.End;
        // Nothing lies under the lowest layer, so its pixels are copied without blending. This
        // needs a target texture; without one, DrawDifference has removed all layers.
        if (layer.Pieces.First == 0) {
            glBindFramebuffer(GL_READ_FRAMEBUFFER, layer.Sheet->Framebuffer());
            glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target_->Framebuffer());
            // The scissor also limits a blit, so the area of an earlier draw would cut this one
            // off.
            SetVisible(area);
            glBlitFramebuffer(area.Left, area.Bottom, area.Right, area.Top, area.Left, area.Bottom, area.Right,
                              area.Top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        } else {
            const View view = View::OfPixels(next.All.Right, next.All.Top);
            // The quad is already in the target's pixels, so its view goes in without the turn
            // that Draw gives to a list.
            Draw(DrawPlan(layer.Quad, view.ToPicture, view.Width, view.Height, counts_), area);
        }
    }
    Draw(next, area, done, SIZE_MAX);
}

void Renderer::DrawMasks(const DrawPlan& plan, PictureVector<bool>& which) {
    int deepest = 0;
    // Parents stand before their children, so going backwards marks a parent before its own turn,
    // and its parents after it.
    for (size_t i = which.size(); i-- > 0;) {
        if (!which[i]) continue;
        deepest = std::max(deepest, plan.Masks[i].Depth);
        if (plan.Masks[i].Parent >= 0) which[plan.Masks[i].Parent] = true;
    }
    const DrawPlan cover(cover_, {}, plan.Width, plan.Height, counts_);
    for (int depth = 0; depth <= deepest; ++depth) {
        // A mask reads its parent while it is drawn, and GL cannot read from the texture it draws
        // into. So even depths use one sheet and odd depths the other.
        auto& sheet = maskSheets_[depth % 2];
        const int width = sheet ? sheet->Width() : 0, height = sheet ? sheet->Height() : 0;
        // A sheet grows in either direction but does not shrink, so plans of different sizes do
        // not make it anew in turn.
        if (width < plan.Width || height < plan.SheetHeight) {
            sheet = std::make_unique<Texture>(std::max(width, plan.Width), std::max(height, plan.SheetHeight),
                                              TextureOptions{.Filter = TextureFilter::Sharp});
        }
        glBindFramebuffer(GL_FRAMEBUFFER, sheet->Framebuffer());
        // Each mask has a place of its own on both sheets, so these are only cleared for the first masks on them.
        if (depth < 2) {
            glDisable(GL_SCISSOR_TEST);
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
            glEnable(GL_SCISSOR_TEST);
        }
        SetBlend(BlendMode::Normal);
        Pass pass(*this, plan);
        for (size_t i = 0; i < which.size(); ++i) {
            const DrawPlan::Mask& mask = plan.Masks[i];
            if (!which[i] || mask.Depth != depth) continue;
            // Viewport and scissor are shifted alike, so the shape is drawn as in the picture, but
            // at the mask's place on the sheet.
            glViewport(mask.ShiftX, mask.ShiftY, plan.Width, plan.Height);
            for (const auto& command : mask.Shape) {
                const PixelArea visible = command.Visible.Intersection(mask.Visible);
                if (visible.IsEmpty()) continue;
                SetVisible(visible, mask.ShiftX, mask.ShiftY);
                // The parent is one level up, so it was finished on the other sheet in the round
                // before.
                pass.Run(command, plan.ParentOf(mask));
            }
        }
        // Masks are read by their alpha. It goes to the colours too, as one software driver multiplies part by part.
        glViewport(0, 0, sheet->Width(), sheet->Height());
        SetVisible({0, 0, plan.Width, plan.SheetHeight});
        // White times the alpha on the sheet puts that alpha into all four parts. Masks from two
        // levels before are on this sheet too, and stay the same when it is done again.
        glBlendFunc(GL_DST_ALPHA, GL_ZERO);
        pass.Run(cover.Commands[0], nullptr);
    }
}

std::unique_ptr<Texture> Renderer::Process(const Texture& source, const Material& material, TextureOptions options) {
    auto result = std::make_unique<Texture>(source.Width(), source.Height(), options);
    DrawList list;
    // Replace overwrites all pixels, so the new texture needs no clear.
    list.AddQuad({&source, &material, BlendMode::Replace}, FULL_PICTURE, DrawList::WholeTexture, {});
    const Into into(*result);
    Draw(list, {{}, source.Width(), source.Height()});
    // `into` ends after the pointer has moved to the caller, but the texture itself stays where it
    // is, so it is still told that it was drawn.
    return result;
}

bool Renderer::DrawChanges(int age, bool everything) {
    savesTime_ = Display::DrawsOnProcessor() && !Time::IsStepped();
    Ambience::SetCost(Time::IsStepped() ? Ambience::Cost::None
                      : savesTime_      ? Ambience::Cost::PictureByProcessor
                                        : Ambience::Cost::Picture);
    if (!savesTime_) return DrawDifference(age, everything);

    const auto start = std::chrono::steady_clock::now();
    const bool isNew = DrawDifference(age, everything);
    // GL may only have queued the work; without waiting, the time measured would be too short.
    glFinish();
    const double passed = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    // A part of the frame is left for showing the picture, and more for the game's own work when frames are long.
    const double frame = std::min(0.75 / Display::Get()->RefreshRate(), 0.0125);
    isBusy_ = passed > frame / 2;
    constexpr double longFrame = 0.02;
    // At 60 Hz and 10 ms into the frame, 2.5 ms are left. At 20 ms nothing is, but an eighth of
    // the frame, about 1.6 ms, is still given, or more after a long drawing.
    Still::Paint(std::max({frame - Time::SinceFrame(), frame / 8, passed / 8}), Time::SinceFrame() > longFrame);
    return isNew;
}

bool Renderer::DrawDifference(int age, bool everything) {
    const Display& display = *Display::Get();
    const PixelArea all{0, 0, display.Width(), display.Height()};
    // From here on, Clear and Draw for this target go into the recording.
    recording_.reset(new Recording{{}, {}, {}, all, target_});
    // This is the first step, on which LeaveOutCovered relies.
    Clear({0, 0, 0, 1});
    try {
        DrawScreen();
    } catch (...) {
        // Otherwise later draws to this target would go into a recording that nobody paints.
        recording_.reset();
        throw;
    }
    // Taken out of the member before painting, or Clear and Draw would go on recording.
    const auto next = std::move(recording_);
    next->LeaveOutCovered();
    PictureVector<PixelArea> areas = everything ? PictureVector<PixelArea>{all} : shown_->ChangesTo(*next);
    if (areas.empty()) {
        constexpr int calm = 30;
        // After more than 30 pictures without a change, the spare sheets are given back; finished
        // layers stay.
        if (++layers_->Unchanged > calm) layers_->Free.clear(), layers_->Coming.reset();
        layers_->Choice.Rest();
        return false;
    }
    layers_->Unchanged = 0;

    auto& changes = shown_->Changes;
    // Added before `age` is looked at, so changes[0] belongs to this picture and the list is not
    // empty.
    changes.insert(changes.begin(), areas);
    constexpr size_t oldest = 4;
    if (changes.size() > oldest) changes.pop_back();
    // The target holds the picture from `age` pictures ago. With 1, this picture's changes are
    // enough; with 3, those of the two before are needed too. Below 1, or further back than the
    // list goes, all is painted.
    if (age < 1 || age > static_cast<int>(changes.size())) areas = {all};
    for (int i = 1; i < age && i < static_cast<int>(changes.size()); ++i) {
        for (const PixelArea& area : changes[i]) AddArea(areas, area);
    }
    if (savesTime_ && target_) {
        // Comes before DrawLayered, so a layer finished here is used at once, and before Pieces is
        // replaced, as it compares with the old ones.
        PaintLayers(*next, areas);
    } else {
        layers_->Clear();
    }
    for (const PixelArea& area : areas) DrawLayered(*next, area);
    shown_->Pieces = std::move(next->Pieces);
    shown_->All = all;
    return true;
}

// Needs a picture that was drawn, as the list is empty before. These are the changes of the newest
// picture alone, without those added for `age`.
std::span<const PixelArea> Renderer::Changes() const { return shown_->Changes.front(); }

void Renderer::CopyTarget(const PixelArea& area, int bytesInRow, void* pixels) const {
    BindTarget();
    // GL counts the row in pixels of 4 bytes, so bytesInRow has to be a multiple of 4.
    glPixelStorei(GL_PACK_ROW_LENGTH, bytesInRow / 4);
    constexpr GLenum blueFirst = 0x80E1;  // of GL_EXT_read_format_bgra
    // `pixels` is the start of the whole picture. With 4000 bytes in a row, an area from Left 10
    // and Bottom 20 begins at byte 80040.
    glReadPixels(area.Left, area.Bottom, area.Right - area.Left, area.Top - area.Bottom, blueFirst, GL_UNSIGNED_BYTE,
                 static_cast<char*>(pixels) + area.Bottom * bytesInRow + area.Left * 4);
    // The setting is global, so a later read would otherwise use this row length.
    glPixelStorei(GL_PACK_ROW_LENGTH, 0);
}

void Renderer::DrawScreen() {
    // Cameras come first, so what is in screen space lies over them.
    Camera::DrawAll();
    const Display& display = *Display::Get();
    const View view = View::OfPixels(display.Width(), display.Height());
    Drawable::DrawAll(Drawable::Space::Screen, {}, screen_, view);
    Draw(screen_, view);
    screen_.Clear();  // so that it refers to nothing that could be released
}

}  // namespace engine
