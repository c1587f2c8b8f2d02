// A window with one triangle, and what that takes: nobody who draws with this driver can need less.
#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <cstdio>

#include "../Clock.h"
#include "../Resident.h"

namespace {

GLuint Compile(GLenum kind, const char* text) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    return shader;
}

}  // namespace

int main() {
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_Window* const window = SDL_CreateWindow("", 0, 0, 720, 1280, SDL_WINDOW_OPENGL);
    if (!window || !SDL_GL_CreateContext(window)) {
        std::fprintf(stderr, "bare-window: %s\n", SDL_GetError());
        return 1;
    }
    const GLuint program = glCreateProgram();
    glAttachShader(program, Compile(GL_VERTEX_SHADER,
                                    "#version 300 es\nvoid main() {"
                                    "gl_Position = vec4(gl_VertexID % 2, gl_VertexID / 2, 0, 1); }"));
    glAttachShader(program, Compile(GL_FRAGMENT_SHADER,
                                    "#version 300 es\nout lowp vec4 color;"
                                    "void main() { color = vec4(1); }"));
    glLinkProgram(program);
    glUseProgram(program);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    SDL_GL_SwapWindow(window);
    glFinish();
    const game::Moment now;
    std::printf("bare-window: %.3f s of the main thread, %.3f s of all; at most %.0f MB\n", now.Main, now.All,
                game::Resident().Most);
}
