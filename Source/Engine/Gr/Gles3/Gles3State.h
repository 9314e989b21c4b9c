// The context's states, so that none is sent twice. Everything in this driver that changes one of these goes
// through here.
//
// Pictures stand in memory as they come from files, with the top row first. Vertex programs turn their
// positions over for that (see Glsl.h), so render targets are textures like any other, reading back needs no
// turning, and viewports count rows from the top. The back buffer is a framebuffer of the driver's own, which
// shares its depth buffer with render targets that aren't larger; presenting turns the finished picture over.
#pragma once

#include <GLES3/gl3.h>

#include <cstdint>

class CGles3State {
public:
    // The context is new, or somebody has changed its states: sends all of them.
    void Reset();

    // Bits 0 to 3: red, green, blue, alpha. Clearing obeys this and the next one.
    void SetColorWrites(uint32_t mask);
    void SetDepthWrites(bool isOn);
    void SetDepthTest(bool isOn);
    void SetDepthCompare(GLenum compare);
    // Units of depth by which everything is brought nearer.
    void SetDepthBias(float bias);
    void SetProgram(GLuint program);

private:
    uint32_t m_colorWrites = 0;
    bool m_depthWrites = false;
    bool m_depthTest = false;
    GLenum m_depthCompare = 0;
    float m_depthBias = 0;
    GLuint m_program = 0;
};
