/*
 * Turns an author's `Shade` function and a list of values into linked GPU programs, one for a set
 * of keyword bits and, where needed, for a form of drawing. `Load` reads the files and
 * test-compiles them; `ProgramWith` later finds, shares or builds the program, with `CodeWith`
 * joining the source, `Attach` compiling it and `Compile` linking it to one shared vertex shader.
 * Code that fails is replaced by a magenta program of the same layout, so callers get a usable
 * record either way. `Attach` also notes the time, from which a step in the frame loop tells when
 * the compiler can be released.
 */
#include "engine/draw/Shader.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Memory.h"
#include "engine/core/Pattern.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/ShaderProgram.h"
#include "engine/scene/Engine.h"

namespace engine {
namespace {

// `_ToPicture` holds the two rows of a 2x3 matrix. `_MaskPlace` is a scale and an offset from clip
// space to the mask: (0.5, 0.5, 0.5, 0.5) takes -1..1 to 0..1. `color` and `dark` leave here with
// the alpha multiplied in, which `Tinted` counts on.
constexpr const char* VERTEX_CODE = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uvOfVertex;
layout(location = 2) in vec4 colorOfVertex;
layout(location = 3) in vec4 darkOfVertex;
uniform vec3 _ToPicture[2];
uniform vec4 _Tint;
uniform vec4 _MaskPlace;
out vec4 color;  // first: one software driver confuses it with the place on the picture otherwise
out vec2 uv;
out vec3 dark;
out vec4 colorAsGiven;
out vec2 maskUv;
void main() {
    vec3 place = vec3(position, 1);
    gl_Position = vec4(dot(_ToPicture[0], place), dot(_ToPicture[1], place), 0, 1);
    uv = uvOfVertex;
    maskUv = gl_Position.xy * _MaskPlace.xy + _MaskPlace.zw;
    vec4 tinted = colorOfVertex * _Tint;
    color = vec4(tinted.rgb * tinted.a, tinted.a);
    dark = darkOfVertex.rgb * _Tint.rgb * tinted.a;
    colorAsGiven = colorOfVertex;
}
)";

constexpr const char* PIXEL_HEAD = R"(
precision highp float;
precision highp int;
precision highp sampler2D;  // less precision is slower where the processor draws
in vec4 color;
in vec2 uv;
in vec3 dark;
in vec4 colorAsGiven;
in vec2 maskUv;
out vec4 result;
uniform sampler2D _Mask;
)";

constexpr const char* PIXEL_MAIN = R"(
vec4 Tinted(vec4 texel) {
#if defined UNTINTED && defined WHITE
    return texel;
#elif defined UNTINTED
    return color * texel;
#endif
    texel.rgb = mix(texel.rgb, _OverlayColor.rgb * texel.a, _OverlayColor.a);
    vec4 tinted = vec4(color.rgb * texel.rgb + dark * (texel.a - texel.rgb), color.a * texel.a);
    return tinted * vec4(_Color.rgb * _Color.a, _Color.a);
}
vec4 Shade();
void main() {
#if defined JUST_COLOR
    result = color;
#elif defined JUST_PICTURE && defined WHITE
    result = texture(_MainTex, uv);
#elif defined JUST_PICTURE
    result = color * texture(_MainTex, uv);
#else
    result = Shade();
#endif
#ifdef MASKED
    result *= texture(_Mask, maskUv).a;
#endif
}
#line 1
)";

constexpr const char* PLAIN_CODE = "vec4 Shade() { return Tinted(texture(_MainTex, uv)); }";
// Reads no uniform or texture, so it compiles whatever values the failed shader declares.
constexpr const char* BROKEN_CODE = "vec4 Shade() { return vec4(1, 0, 1, 1); }";

/** For all programs: it is always the same. */
GLuint VertexShader() {
    static GLuint shader = 0;
    static int display = 0;
    // Names of GL objects mean nothing in another display's context, so a changed number has the
    // shader made anew.
    if (std::exchange(display, Display::Number()) == Display::Number()) return shader;
    shader = glCreateShader(GL_VERTEX_SHADER);
    glShaderSource(shader, 1, &VERTEX_CODE, nullptr);
    glCompileShader(shader);
    return shader;
}

// When `Attach` last ran; 0 once the step below has dealt with it.
double lastCompiled = 0;

/** Empty when all is well; else the line in the author's code, if the driver tells, and the reason. */
std::string Attach(const GpuName& program, const std::string& code) {
    lastCompiled = Time::Real();
    const GLuint shader = glCreateShader(GL_FRAGMENT_SHADER);
    const char* text = code.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    GLint isFine = 0;
    char log[2048] = "";
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
    if (!isFine) glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    glDeleteShader(shader);  // for real when the program goes
    if (isFine) return {};
    static const Pattern form(R"(\b\d+:(\d+)(?:\(\d+\))?:\s*([^\n]*))");
    const auto found = form.Find(log);
    // Either result is never empty, even if the driver's log is, so a failure can't pass for
    // success. A log of "0:12(5): error: x" becomes "12: error: x"; one in another format is kept
    // whole after a space. Both fit behind the file name and colon in `Complain`.
    return found.empty() ? std::string(" ") + log : std::string(found[1]) + ": " + std::string(found[2]);
}

/**
 * Releases the shader compiler, which takes 7 MB in some drivers, some seconds after it was last needed: to start it
 * again holds up a frame, and a start or a new scene needs many shaders, one after the other. Drivers also compile when
 * something is first drawn in a new way. Nobody hears of that, but their compiler's code then lies in memory.
 */
const FrameStep releasing(FramePhase::Drawing, [] {
    constexpr double patience = 5;
    static double lastLook = 0;
    // With a last compile at 10 s, frames before 15 s return here; the next look is then at 20 s
    // at the earliest, later if something compiles meanwhile.
    if (!Display::Get() || Time::Real() - std::max(lastLook, lastCompiled) < patience) return;
    lastLook = Time::Real();
    const bool hasCompiled = std::exchange(lastCompiled, 0) > 0;
    if (hasCompiled) glReleaseShaderCompiler();
    if (hasCompiled || HasMuchCodeCome()) RunOnPool(ReturnFreeMemory).Forget();
});

Ref<Shader> BuiltIn(const char* code) {
    return Assets::Add(std::make_unique<Shader>(ShaderValues{}, code, "the engine's shader"));
}

}  // namespace

// Null only when there is no .glsl file; the .json may be missing. A bad .json gives a magenta
// shader at once, while bad code is kept and `ProgramWith` replaces it when drawing.
std::unique_ptr<Shader> Shader::Load(const std::string& name) {
    const auto path = GetDirectories().Assets / "shaders" / name;
    const std::string codeFile = path.string() + ".glsl", valuesFile = path.string() + ".json";
    const auto code = ReadFile(codeFile);
    if (!code) return nullptr;
    try {
        const auto values = ReadFile(valuesFile);
        auto shader = std::make_unique<Shader>(
            values ? ReadWholeRecord<ShaderValues>(*values, valuesFile) : ShaderValues{}, *code, codeFile);
        // Compiles it once to hear of mistakes now; the program itself is made when something is first drawn with it.
        shader->Complain(Attach(GpuName(GpuName::Kind::Program), shader->CodeWith(0)));
        return shader;
    } catch (const std::exception& error) {
        LogError(error.what());
        return std::make_unique<Shader>(ShaderValues{}, BROKEN_CODE, codeFile);
    }
}

Ref<Shader> Shader::Plain() {
    static Ref<Shader> plain;
    if (!plain) plain = BuiltIn(PLAIN_CODE);
    return plain;
}

Ref<Shader> Shader::Broken() {
    static Ref<Shader> broken;
    if (!broken) broken = BuiltIn(BROKEN_CODE);
    return broken;
}

Shader::Shader(ShaderValues values, std::string code, std::string file)
    : code_(std::move(code)), file_(std::move(file)) {
    // The built-in values go in first, so that the shader's own can override them. They change
    // nothing by themselves: `_Color` multiplies by one and an overlay with alpha 0 mixes nothing
    // in.
    values_.Textures = {{"_MainTex", {}}};
    values_.Colors = {{"_Color", {1, 1, 1, 1}}, {"_OverlayColor", {0, 0, 0, 0}}};
    for (auto& [name, value] : values.Colors) values_.Colors.Set(name, value);
    for (auto& [name, value] : values.Textures) values_.Textures.Set(name, std::move(value));
    values_.Floats = std::move(values.Floats);
    values_.Keywords = std::move(values.Keywords);
    values_.Blend = values.Blend;
}
Shader::~Shader() = default;

// Bit i stands for the i-th entry of `Values().Keywords`, as `CodeWith` reads it: with INVERT and
// GLOW known, GLOW alone gives 2. Unknown names are ignored. Bits 27 to 31 are taken by `White` up
// to `Masked`.
uint32_t Shader::BitsOf(const std::vector<std::string>& keywords) const {
    uint32_t bits = 0;
    for (size_t i = 0; i < values_.Keywords.size(); ++i) {
        if (std::find(keywords.begin(), keywords.end(), values_.Keywords[i]) != keywords.end()) bits |= 1u << i;
    }
    return bits;
}

const Shader::Program& Shader::ProgramWith(uint32_t keywords, uint64_t form) const {
    const auto isThere = [](const auto& program) { return program && program->Name && !program->Name.IsLost(); };
    auto& forms = programs_[keywords];
    auto& program = forms[form];
    if (isThere(program)) return *program;
    // A program that the driver hasn't yet compiled for any form can still serve this one, so only
    // when all that are there have `HasCompiled` set is another built.
    for (const auto& [other, shared] : forms) {
        if (!isThere(shared) || shared->HasCompiled) continue;
        program = shared;
        program->HasNewForm = true;
        return *program;
    }
    std::string problem;
    program = Compile(keywords, problem);
    if (!problem.empty()) {
        Complain(problem);
        // Built with this shader's values, so that `Floats` and `Colors` keep the length and order
        // callers index by. Success also empties `problem`.
        program = Shader(values_, BROKEN_CODE, file_).Compile(keywords, problem);
    }
    if (!problem.empty()) {
        // A GPU that is losing its memory refuses every program. This frame then draws nothing, but ends as usual.
        program->Name = {};
        // A failed `Compile` returns before filling these. GL ignores a uniform set at -1.
        program->Floats.resize(values_.Floats.Count(), -1);
        program->Colors.resize(values_.Colors.Count(), -1);
    }
    return *program;
}

void Shader::Complain(const std::string& problem) const {
    if (problem.empty() || hasComplained_) return;
    // A GPU that is losing its memory refuses every program, and that is no mistake of this one.
    if (!Attach(GpuName(GpuName::Kind::Program), Shader({}, BROKEN_CODE, {}).CodeWith(0)).empty()) return;
    // Set only after the test above, so that a failing GPU doesn't use up the one message a real
    // mistake gets.
    hasComplained_ = true;
    LogError(file_ + ":" + problem);
}

std::string Shader::CodeWith(uint32_t keywords) const {
    // The order matters: GLSL wants `#version` first, the defines must precede the code that tests
    // them, and the uniforms must precede `Tinted`, which uses them.
    std::string head = "#version 300 es\n";
    for (size_t i = 0; i < values_.Keywords.size(); ++i) {
        if (keywords & 1u << i) head += "#define " + values_.Keywords[i] + "\n";
    }
    if (keywords & Masked) head += "#define MASKED\n";
    if (keywords & Program::JustPicture) head += "#define JUST_PICTURE\n";
    if (keywords & Program::JustColor) head += "#define JUST_COLOR\n";
    if (keywords & Program::Untinted) head += "#define UNTINTED\n";
    if (keywords & Program::White) head += "#define WHITE\n";
    head += PIXEL_HEAD;
    for (const auto& [name, value] : values_.Floats) head += "uniform float " + name + ";\n";
    for (const auto& [name, value] : values_.Colors) head += "uniform vec4 " + name + ";\n";
    for (const auto& [name, value] : values_.Textures) head += "uniform sampler2D " + name + ";\n";
    return head + PIXEL_MAIN + code_;
}

std::unique_ptr<Shader::Program> Shader::Compile(uint32_t keywords, std::string& problem) const {
    auto program = std::make_unique<Program>();
    glAttachShader(program->Name, VertexShader());
    problem = Attach(program->Name, CodeWith(keywords));
    if (!problem.empty()) return program;
    glLinkProgram(program->Name);
    GLint isFine = 0;
    glGetProgramiv(program->Name, GL_LINK_STATUS, &isFine);
    if (!isFine) {
        char log[2048] = "";
        glGetProgramInfoLog(program->Name, sizeof log, nullptr, log);
        problem = std::string(" ") + log;
        return program;
    }

    // Gives -1 for a uniform that the linked program doesn't use; it is stored all the same, to
    // keep the places aligned with the values.
    const auto place = [&](const std::string& name) { return glGetUniformLocation(program->Name, name.c_str()); };
    program->ToPicture = place("_ToPicture");
    program->Tint = place("_Tint");
    program->MaskPlace = place("_MaskPlace");
    for (const auto& [name, value] : values_.Floats) program->Floats.push_back(place(name));
    for (const auto& [name, value] : values_.Colors) program->Colors.push_back(place(name));
    // `glUniform1i` acts on the program in use, and this one stays in use afterwards. Textures get
    // units 0, 1, 2 and so on in the order of the values, once and for all; the mask has its fixed
    // unit 15.
    glUseProgram(program->Name);
    int unit = 0;
    for (const auto& [name, value] : values_.Textures) glUniform1i(place(name), unit++);
    glUniform1i(place("_Mask"), Program::MaskUnit);
    return program;
}

}  // namespace engine
