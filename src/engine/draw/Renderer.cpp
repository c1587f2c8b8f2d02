#include "engine/draw/Renderer.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <utility>

#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/DrawPlan.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Material.h"
#include "engine/draw/ShaderProgram.h"

namespace engine {
namespace {

void SetBlend(BlendMode mode) {
    // Colours have alpha multiplied in. Alpha itself says afterwards how much of a transparent target is covered.
    switch (mode) {
        case BlendMode::Normal:
            return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::Additive:
            return glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::Multiply:
            return glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::Screen:
            return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
        case BlendMode::Replace:
            return glBlendFunc(GL_ONE, GL_ZERO);
    }
}

void SetVisible(const PixelArea& area, int shiftX = 0, int shiftY = 0) {
    glScissor(area.Left + shiftX, area.Bottom + shiftY, area.Right - area.Left, area.Top - area.Bottom);
}

const Material& MaterialOf(const DrawPlan::Command& command) {
    return command.Style.Material ? *command.Style.Material : *Material::Plain();
}

constexpr DrawList::Corners fullPicture = {Vec2{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};

}  // namespace

/** Does commands one after the other, and leaves alone what is set already. */
class Renderer::Pass {
  public:
    explicit Pass(Renderer& owner) : owner_(owner) {}
    void Run(const DrawPlan::Command& command, const DrawPlan::Mask* mask);

  private:
    void Use(const Shader& shader, const Material& material, uint32_t keywords);
    void Bind(int unit, const Ref<const Texture>& texture) {
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_2D, texture ? texture->texture_ : owner_.white_->texture_);
    }

    Renderer& owner_;
    unsigned vertexArray_ = 0;
    const Shader::Program* program_ = nullptr;
    const Material* material_ = nullptr;
};

void Renderer::Pass::Run(const DrawPlan::Command& command, const DrawPlan::Mask* mask) {
    const Material& material = MaterialOf(command);
    const Ref<Shader> shader = material.GetShader() ? material.GetShader() : Shader::Broken();
    Use(*shader, material, shader->BitsOf(material.Keywords()) | (mask ? Shader::Masked : 0));
    Bind(0, command.Style.Texture ? command.Style.Texture : material.GetTexture("_MainTex"));

    const Affine& to = command.ToPicture;
    const float rows[] = {to.A, to.C, to.X, to.B, to.D, to.Y};
    glUniform3fv(program_->ToPicture, 2, rows);
    glUniform4f(program_->Tint, command.Tint.R, command.Tint.G, command.Tint.B, command.Tint.A);
    if (mask) {
        Bind(Shader::Program::MaskUnit, Ref<const Texture>(owner_.maskSheet_.get()));
        glUniform2i(program_->MaskShift, mask->ShiftX, mask->ShiftY);
    }

    if (vertexArray_ != command.VertexArray) glBindVertexArray(vertexArray_ = command.VertexArray);
    glDrawElements(GL_TRIANGLES, static_cast<int>(command.IndexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(command.FirstIndex * sizeof(uint32_t)));
    ++owner_.counts_.DrawCalls;
}

void Renderer::Pass::Use(const Shader& shader, const Material& material, uint32_t keywords) {
    const Shader::Program& program = shader.ProgramWith(keywords);
    if (program_ == &program && material_ == &material) return;
    if (program_ != &program) glUseProgram(program.Name);
    program_ = &program;
    material_ = &material;

    const ShaderValues& values = shader.Values();
    size_t i = 0;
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
        // The first is the main one, which changes more often.
        if (unit > 0) Bind(unit, material.GetTexture(name));
        ++unit;
    }
}

Renderer::Renderer() : white_(std::make_unique<Texture>(Picture(1, 1, Color32()))) {
    cover_.AddQuad({}, fullPicture, DrawList::WholeTexture, {});
    glEnable(GL_BLEND);
    glEnable(GL_SCISSOR_TEST);
}
Renderer::~Renderer() = default;

Renderer::Into::Into(Texture& texture) : previous_(std::exchange(Display::Get()->GetRenderer().target_, &texture)) {}
Renderer::Into::~Into() {
    Texture* const texture = std::exchange(Display::Get()->GetRenderer().target_, previous_);
    texture->MakeMipmaps();
}

void Renderer::BindTarget() const { glBindFramebuffer(GL_FRAMEBUFFER, target_ ? target_->Framebuffer() : 0); }

void Renderer::Clear(const Color& color) {
    BindTarget();
    glDisable(GL_SCISSOR_TEST);
    glClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
}

void Renderer::Draw(const DrawList& list, const View& view) {
    // Textures have their top row first, a window its bottom row.
    const Affine toTarget = target_ ? Affine{1, 0, 0, -1, 0, 0} * view.ToPicture : view.ToPicture;
    const DrawPlan plan(list, toTarget, view.Width, view.Height, counts_);
    if (plan.SheetHeight > 0) DrawMasks(plan);

    BindTarget();
    glViewport(0, 0, view.Width, view.Height);
    Pass pass(*this);
    for (const auto& command : plan.Commands) {
        SetBlend(command.Style.Blend ? *command.Style.Blend : MaterialOf(command).GetBlend());
        SetVisible(command.Visible);
        pass.Run(command, command.Mask < 0 ? nullptr : &plan.Masks[command.Mask]);
    }
}

void Renderer::DrawMasks(const DrawPlan& plan) {
    const int width = maskSheet_ ? maskSheet_->Width() : 0, height = maskSheet_ ? maskSheet_->Height() : 0;
    if (width < plan.Width || height < plan.SheetHeight) {
        maskSheet_ = std::make_unique<Texture>(std::max(width, plan.Width), std::max(height, plan.SheetHeight));
    }
    const DrawPlan cover(cover_, {}, plan.Width, plan.Height, counts_);

    glBindFramebuffer(GL_FRAMEBUFFER, maskSheet_->Framebuffer());
    glDisable(GL_SCISSOR_TEST);
    glClearColor(1, 1, 1, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);

    Pass pass(*this);
    for (const DrawPlan::Mask& mask : plan.Masks) {
        if (mask.Visible.IsEmpty()) continue;
        glViewport(mask.ShiftX, mask.ShiftY, plan.Width, plan.Height);
        // The shape goes to alpha, and white is multiplied by that: as often as masks lie in each other.
        for (const DrawPlan::Mask* shape = &mask; shape; shape = plan.ParentOf(*shape)) {
            glColorMask(false, false, false, true);
            SetVisible(mask.Visible, mask.ShiftX, mask.ShiftY);
            if (shape != &mask) glClear(GL_COLOR_BUFFER_BIT);
            SetBlend(BlendMode::Normal);
            for (const auto& command : shape->Shape) {
                const PixelArea visible = command.Visible.Intersection(mask.Visible);
                if (visible.IsEmpty()) continue;
                SetVisible(visible, mask.ShiftX, mask.ShiftY);
                pass.Run(command, nullptr);
            }
            glColorMask(true, true, true, false);
            SetVisible(mask.Visible, mask.ShiftX, mask.ShiftY);
            glBlendFunc(GL_ZERO, GL_DST_ALPHA);
            pass.Run(cover.Commands[0], nullptr);
        }
    }
    glColorMask(true, true, true, true);
}

std::unique_ptr<Texture> Renderer::Process(const Texture& source, const Material& material, TextureOptions options) {
    auto result = std::make_unique<Texture>(source.Width(), source.Height(), options);
    DrawList list;
    list.AddQuad({&source, &material, BlendMode::Replace}, fullPicture, DrawList::WholeTexture, {});
    const Into into(*result);
    Draw(list, {{}, source.Width(), source.Height()});
    return result;
}

void Renderer::DrawScreen() {
    Camera::DrawAll();
    const Display& display = *Display::Get();
    const View view = View::OfPixels(display.Width(), display.Height());
    Drawable::DrawAll(Drawable::Space::Screen, {}, screen_, view);
    Draw(screen_, view);
    screen_.Clear();  // so that it refers to nothing that could be released
}

}  // namespace engine
