// What a GPU interface does for drawing: it builds shader programs, and sets states and constants. Only
// what changes comes here, except that states come whole and are compared by the pipeline.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Gr/Driver/DrvPass.h"

// Constants that the interface's programs read beyond those that byte code names.
enum EDrvConstant : uint32_t {
    DRV_CONSTANT_FACTOR = 0x80000000,  // the colour factor of stages
    DRV_CONSTANT_HAZE,                 // the colour that the pass has in it
    DRV_CONSTANT_BUMP,                 // a matrix for each stage
    DRV_CONSTANT_INSTANCES,            // what each instance has for itself, for one after the other
};

struct DrvConstant {
    uint32_t id;     // EShaderConstant, a material constant, or EDrvConstant
    uint32_t count;  // of four floats each
    int32_t place;   // where the interface takes it
    uint32_t held;   // see CDrvProgram::GetHeld
};

// A vertex and a pixel program together, as the interface runs them.
class CDrvProgram {
public:
    virtual ~CDrvProgram() = default;

    // Tells where the program takes a constant. It holds zeros there.
    void AddConstant(uint32_t id, uint32_t count, int32_t place);

    // Constants of which each instance has its own, in the order in which the program's array holds them. It
    // has room for SHADER_INSTANCE_REGISTERS.
    void SetInstanceConstants(std::span<const ShaderConstantUse> constants, int32_t place);

    std::span<const DrvConstant> GetSharedConstants() const { return std::span(m_constants).first(m_shared); }
    // The constants that depend on what is drawn.
    std::span<const DrvConstant> GetDrawConstants() const { return std::span(m_constants).subspan(m_shared); }
    std::span<const ShaderConstantUse> GetInstanceConstants() const { return m_instanceConstants; }
    uint32_t GetInstanceSize() const { return m_instanceSize; }  // registers of one
    const DrvConstant& GetInstanceArray() const { return m_instances; }
    // For interfaces whose programs share their registers: all constants come again before the next draw.
    void ForgetHeld();
    // What the program has in the constant's place now.
    Coord4f* GetHeld(const DrvConstant& constant) { return m_held.data() + constant.held; }

private:
    TArray<DrvConstant> m_constants;
    size_t m_shared = 0;
    TArray<ShaderConstantUse> m_instanceConstants;
    uint32_t m_instanceSize = 0;
    DrvConstant m_instances{};
    TArray<Coord4f> m_held;
};

struct DrvProgramSource {
    const ShaderCode& vertexCode;
    uint32_t fvf;  // EGrFvf of the vertices
    // Either code or stages
    const ShaderCode* pixelCode;
    std::span<const ShaderStage> stages;
    bool hasDiffuse;   // the vertex program writes a colour for the stages
    bool isInstanced;  // constants for which DrvIsInstanceConstant holds are each instance's own
    ShaderPixelOptions options;
};

struct DrvDepthStates {
    bool tests = true;
    bool writes = true;
    EShaderCompare compare = SHADER_COMPARE_LESS_EQUAL;
    float bias = 0;  // units of depth; negative ones bring it nearer

    bool operator==(const DrvDepthStates&) const = default;
};

// Where a draw stands, and how its textures lie.
bool DrvIsInstanceConstant(const ShaderConstantUse& use);

class IDrvPipeline {
public:
    // Equal sources share what they can. Null when the vertex program can't be built; for a pixel program
    // that can't be, the interface has a stand-in.
    virtual std::shared_ptr<CDrvProgram> CreateProgram(const DrvProgramSource& source) = 0;

    virtual void SetProgram(CDrvProgram& program) = 0;
    // Sets a constant of the current program.
    virtual void SetConstant(const DrvConstant& constant, std::span<const Coord4f> values) = 0;
    virtual void SetPassStates(const DrvPassStates& states) = 0;
    virtual void SetSamplers(std::span<const DrvTexture> textures) = 0;
    virtual void SetDepthStates(const DrvDepthStates& states) = 0;
    virtual void SetColorWrites(uint32_t mask) = 0;  // bits 0 to 3: red, green, blue, alpha
    // Whether a back buffer with several samples smooths the edges of what is drawn next.
    virtual void SetAntialias(bool /*isOn*/) {}
    // Only for interfaces that keep it as a state: programs get the ambient light of their lights.
    virtual void SetAmbientColor(uint32_t /*color*/) {}

protected:
    ~IDrvPipeline() = default;
};
