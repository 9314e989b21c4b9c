// The device behind its handle, for the files of this folder.
#pragma once

#include <memory>

#include "Engine/Gr/Device/GrDebug.h"
#include "Engine/Gr/Device/GrPerf.h"
#include "Engine/Gr/Device/IGrDevice.h"

struct GrHaze {
    uint32_t color = 0;
    float nearDistance = 0, farDistance = 0;
    float rangeStart = 0, rangeEnd = 0;
};

// What a new device can take over from another one.
struct GrDeviceSettings {
    std::array<std::array<std::optional<uint32_t>, GR_METRICS>, GR_MODES> metrics;
    EGrMode mode = GR_MODES;
    std::string title = "Untitled";

    std::optional<uint32_t> GetMetric(EGrMetric metric) const {
        if (mode == GR_MODES) return {};
        return metrics[mode][metric];
    }
};

// The series of the frame-time graph.
class CGrFrameTime {
public:
    struct Times {
        float ms, smoothMs;
    };
    // Called at each frame's end.
    Times Step();

private:
    uint64_t m_lastFrame = 0;  // file time
    // The next device goes on from there.
    static inline float s_smooth = 0.03f;  // seconds
    static inline float s_carry = 0;       // by how much the smooth series lags behind
};

class CGrDevice final : public CGrIdObject {
public:
    CGrDevice(EGrInterface interface, IDdiDriver& driver);
    ~CGrDevice() override;

    bool IsInFrame() const { return m_inFrame; }
    bool IsInSubFrame() const { return m_inSubFrame; }
    void BeginSubFrame();
    // Whether the driver drew everything where it belongs, also when no sub-frame was open.
    bool EndSubFrame();
    // Over a picture that is about to be shown or read.
    void DrawOverlay();
    void EndFrame();
    bool Flush();
    // Adds the command and sends all that waits.
    template <class Command>
    bool Send(const Command& command) {
        queue.Add(command);
        return Flush();
    }

    // Has the driver apply what waits. On failure it goes on waiting.
    bool ApplySettings();
    void MarkPending(uint32_t settings) { m_pending |= settings; }
    void SetMode(EGrMode mode, bool markPending);
    void SetMetric(EGrMode mode, EGrMetric metric, uint32_t value, bool markPending);
    void NotifyReset();
    void SendHaze();
    void SendHazeRange();

    const EGrInterface interface;
    CDdiQueue queue;
    GrDeviceSettings settings;
    TArray<GrHaze> hazeStack{GrHaze()};
    TArray<Coord4f> constants;  // by constant id
    HGrTexture cursor, target, depthTarget;
    bool usesDepth = true;
    RectF viewport = {0, 0, 1, 1};
    bool isViewportInUse = true;  // a texture is drawn as a whole until a viewport is set for it
    TArray<Plane> clipPlanes;
    bool isTargetSet = true;  // else the driver refused it
    EGrDebug debugMode = GR_DEBUG_NONE;
    std::unique_ptr<CGrDebug> debug;
    std::array<float, GR_LAYERS> layerTriangles{};
    uint32_t resetCount = 0;

private:
    bool m_inFrame = false;
    bool m_inSubFrame = false;
    bool m_wasReset = false;  // since the last frame was shown
    uint32_t m_pending = DDI_SETTINGS_NEW_MODE;
    CGrFrameTime m_frameTime;
    HGrPerfGraph m_frameTimeGraph;
};

// The default device for a null handle.
CGrDevice& GrDeviceResolve(const HGrDevice& device);

IDdiDevices& GrDeviceGetServices();
IGrPerfOverlay* GrPerfGetOverlay();
void GrPerfEndFrame();
