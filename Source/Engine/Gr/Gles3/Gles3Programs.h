// GLSL shader programs of the context. Texts that come out equal are compiled once, and equal pairs linked
// once, whatever materials they belong to.
#pragma once

#include "Engine/Gr/Gles3/Gles3State.h"

class CGles3Program final : public CDrvProgram {
public:
    explicit CGles3Program(GLuint name) : m_name(name) {}
    ~CGles3Program() override { glDeleteProgram(m_name); }
    CGles3Program(const CGles3Program&) = delete;
    CGles3Program& operator=(const CGles3Program&) = delete;

    GLuint GetName() const { return m_name; }

private:
    GLuint m_name;
};

class CGles3Programs {
public:
    CGles3Programs() = default;
    ~CGles3Programs();
    CGles3Programs(const CGles3Programs&) = delete;
    CGles3Programs& operator=(const CGles3Programs&) = delete;

    // As IDrvPipeline::CreateProgram.
    std::shared_ptr<CDrvProgram> Create(const DrvProgramSource& source, CGles3State& state);

private:
    struct Shader {
        std::string text;
        GLuint name;  // 0: it doesn't compile
    };
    struct Linked {
        GLuint vertexShader, pixelShader;
        // Equal texts may read other things from the same places.
        TArray<ShaderConstantUse> vertexConstants, pixelConstants;
        std::shared_ptr<CGles3Program> program;  // null: they don't fit
    };

    GLuint GetShader(GLenum type, const std::string& text);
    GLuint GetPixelShader(const DrvProgramSource& source);
    std::shared_ptr<CGles3Program> Link(GLuint vertexShader, GLuint pixelShader);
    void DropIdle();

    TArray<Shader> m_shaders;
    TArray<Linked> m_linked;
};
