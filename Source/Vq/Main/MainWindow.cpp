#include "Vq/Main/MainWindow.h"

#include <algorithm>

#include "Engine/Event/Event.h"
#include "Engine/Event/EventInput.h"
#include "Vq/Main/Client.h"
#include "Vq/Main/Display.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"

namespace {

constexpr uint32_t FRAME_RATE_BACKGROUND = 60, FRAME_RATE_MIN = 15, FRAME_RATE_MAX = 400;

// Before and after everything that draws in EVENT_RENDER.
constexpr int FRAME_BEGIN = 1000, FRAME_END = -1000;

class MainWindow {
public:
    Result<void> Open() {
        auto device = TRY(DisplayCreate());
        m_device = std::move(device);
        // A playback needs nobody who looks.
        if (!GrDeviceGetWindow() && !EventIsPlayback())
            return Fail("There is no desktop to open a window on");
        return {};
    }

private:
    void Update() {
        DisplaySavePreferences();
        UpdateFrameRate();
    }

    void UpdateFrameRate() {
        if (const uint32_t wanted = ParamGetValue(PARAM_VALUE_FPS)) return EventSetFrameRate(wanted);
        const uint32_t told = GrDeviceGetMetric(GR_METRIC_DESKTOP_REFRESH_RATE);
        const uint32_t refreshRate = told ? told : 60;
        const uint32_t limits[] = {FRAME_RATE_MAX, 30, 60, refreshRate};
        uint32_t rate = std::min(limits[PrefGetEnum(PREF_ENUM_FPS_LIMIT)],
                                 EventHasWindowFocus() ? FRAME_RATE_MAX : FRAME_RATE_BACKGROUND);
        // Then the display spaces the frames, and a second clock at nearly its rate would drop some. The
        // limit is for displays that don't wait.
        if (rate >= refreshRate && GrDeviceGetMetric(GR_METRIC_VSYNC)) rate = refreshRate + refreshRate / 8;
        EventSetFrameRate(std::clamp(rate, FRAME_RATE_MIN, FRAME_RATE_MAX));
    }

    HGrDevice m_device;
    EventHandler m_onTick = EventRegister(EVENT_TICK, [this] { Update(); });
    EventHandler m_onError =
        EventRegister(INPUT_DEVICE_ERROR, [] { ClientFail(Fail("Driver internal error encountered.")); });
    EventHandler m_onFrameBegin = EventRegister(
        EVENT_RENDER, [] { GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH | GR_CLEAR_STENCIL, 0xFF000000); },
        FRAME_BEGIN);
    EventHandler m_onFrameEnd = EventRegister(
        EVENT_RENDER, [] { GrDeviceEndFrame(); }, FRAME_END);
};

}  // namespace

Result<ModuleState> MainWindowOpen() {
    const auto window = std::make_shared<MainWindow>();
    TRY(window->Open());
    return window;
}
