// Works out the values of shader constants (uniforms) and gives programs those that have changed.
#pragma once

#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Driver/DrvDrawQueue.h"

// The lights of one draw, with those in high slots first.
struct DrvLights {
    uint32_t directionalCount = 0, omniCount = 0;
    const DrvLight* directional[8];
    const DrvLight* omni[8];
    Coord3f ambient{};
};

class CDrvConstants {
public:
    CDrvConstants(const DrvDevice& device, CDrvDrawQueue& queue);

    // Reads the device's state, which doesn't change until the next batch.
    void BeginBatch();

    // What the next draws have in common. After a change, and for a new pass or program, SendShared is due.
    void SetCamera(const GrFrustum& camera);
    void SetLights(uint32_t lightMask, bool ignoresDirectional);
    const DrvLights& GetLights() const { return m_lights; }

    void SendShared(CDrvProgram& program, const DrvPass& pass);
    void SendDraw(CDrvProgram& program, const DrvPass& pass, const DrvItem& item);
    // What the items don't share, for a program with instances.
    void SendInstances(CDrvProgram& program, const DrvPass& pass, std::span<const DrvItem> items);

private:
    // A matrix as programs read it: a register for each component of the product.
    struct Registers {
        Coord4f rows[4];
    };

    using Values = std::span<const Coord4f>;

    Values GetShared(uint32_t id, const DrvPass& pass);
    Values GetDraw(uint32_t id, const DrvPass& pass, const DrvItem& item);
    Values GetTexTransform(uint32_t coord, const DrvPass& pass, const DdiDraw& draw);
    Values GetBumps(const DrvPass& pass, const DdiDraw& draw);
    Values GetMaterialConstant(uint32_t constantId, const DdiDraw& draw) const;
    Values Hold(const Coord4f& value) { return {&(m_scratch[0] = value), 1}; }
    Values Transform(const Registers& matrix, const GrMatrix& world);
    void Send(CDrvProgram& program, const DrvConstant& constant, Values values);

    const DrvDevice& m_device;
    CDrvDrawQueue& m_queue;

    std::span<const Coord4f> m_deviceConstants;
    float m_time = 0;
    DrvLights m_lights;
    Coord3f m_eye{};
    Registers m_view, m_projection, m_viewProjection;
    std::array<Coord4f, 3 * SHADER_BONES_MAX> m_scratch;  // holds the last value that was worked out
};
