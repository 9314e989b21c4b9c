#include "Engine/Gr/Gles3/Gles3Presenter.h"

#include "Base/Rtl/Log.h"

namespace {

// One triangle that covers the screen.
constexpr char VERTEX_TEXT[] = R"(#version 300 es
out highp vec2 place;
void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0;
    place = vec2(corner.x, -corner.y) * 0.5 + 0.5;
    gl_Position = vec4(corner, 0.0, 1.0);
}
)";
constexpr char PIXEL_TEXT[] = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
uniform float power;
in vec2 place;
out vec4 color;
void main() {
    color = vec4(pow(texture(picture, place).rgb, vec3(power)), 1.0);
}
)";

void Attach(GLuint program, GLenum type, const char* text) {
    const GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);
}

}  // namespace

CGles3Presenter::~CGles3Presenter() { glDeleteProgram(m_program); }

void CGles3Presenter::Show(CGles3Targets& targets, Coord2u surfaceDims, float gamma) {
    if (gamma != 1) {
        ShowWithGamma(targets, surfaceDims, gamma);
    } else {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, targets.ResolveBackBuffer());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        const Coord2u dims = targets.GetBackBufferDims();
        glBlitFramebuffer(0, 0, static_cast<GLint>(dims.x), static_cast<GLint>(dims.y), 0,
                          static_cast<GLint>(surfaceDims.y), static_cast<GLint>(surfaceDims.x), 0,
                          GL_COLOR_BUFFER_BIT, dims == surfaceDims ? GL_NEAREST : GL_LINEAR);
    }
    targets.BindTarget();
}

void CGles3Presenter::ShowWithGamma(CGles3Targets& targets, Coord2u surfaceDims, float gamma) {
    if (!m_program) {
        m_program = glCreateProgram();
        Attach(m_program, GL_VERTEX_SHADER, VERTEX_TEXT);
        Attach(m_program, GL_FRAGMENT_SHADER, PIXEL_TEXT);
        glLinkProgram(m_program);
        m_powerPlace = glGetUniformLocation(m_program, "power");
        glUseProgram(m_program);
        glUniform1i(glGetUniformLocation(m_program, "picture"), SHADER_TEXTURES_MAX);
    }
    targets.ResolveBackBuffer();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, static_cast<GLsizei>(surfaceDims.x), static_cast<GLsizei>(surfaceDims.y));
    for (const GLenum capability : {GL_BLEND, GL_CULL_FACE, GL_DEPTH_TEST, GL_STENCIL_TEST})
        glDisable(capability);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glUseProgram(m_program);
    glUniform1f(m_powerPlace, 1 / gamma);
    targets.BindResolved();
    glBindVertexArray(0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}
