// GLSL shader programs of the context. Vertex and pixel programs are built by themselves, and texts that come
// out equal only once: one pixel program serves a material in all light and weather. Compilers take most of
// the time that a new material needs, and what they make most of the driver's memory.
#pragma once

#include "Engine/Gr/Gles3/Gles3State.h"

class CGles3Program;

// A vertex or a pixel program.
struct Gles3Stage {
    explicit Gles3Stage(GLuint stageName) : name(stageName) {}
    ~Gles3Stage() { glDeleteProgram(name); }
    Gles3Stage(const Gles3Stage&) = delete;
    Gles3Stage& operator=(const Gles3Stage&) = delete;

    const GLuint name;
    const CGles3Program* user = nullptr;  // whose constants it holds
};
using Gles3StageRef = std::shared_ptr<Gles3Stage>;

// Two of them together.
class CGles3Program final : public CDrvProgram {
public:
    CGles3Program(Gles3StageRef vertex, Gles3StageRef pixel);
    ~CGles3Program() override;
    CGles3Program(const CGles3Program&) = delete;
    CGles3Program& operator=(const CGles3Program&) = delete;

    void Use(CGles3State& state);
    void SetConstant(int32_t place, std::span<const Coord4f> values) const;
    // Negative when neither stage reads it.
    int32_t FindConstant(const char* name) const;

private:
    const std::array<Gles3StageRef, 2> m_stages;
    GLuint m_name = 0;
};

class CGles3Programs {
public:
    // As IDrvPipeline::CreateProgram.
    std::shared_ptr<CDrvProgram> Create(const DrvProgramSource& source, CGles3State& state);

private:
    struct Built {
        std::string text;
        Gles3StageRef stage;  // null: it doesn't compile
    };
    struct Linked {
        Gles3StageRef vertex, pixel;
        // Equal texts may read other things from the same places.
        TArray<ShaderConstantUse> vertexConstants, pixelConstants;
        std::shared_ptr<CGles3Program> program;
    };

    const Built& GetStage(GLenum type, const std::string& text);
    Built GetPixelStage(const DrvProgramSource& source);
    void DropIdle(CGles3State& state);

    TArray<Built> m_stages;
    TArray<Linked> m_linked;
};
