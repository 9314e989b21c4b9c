#include "Vq/Main/MainWindow.h"

#include <algorithm>

#include "Engine/Event/Event.h"
#include "Engine/Event/EventInput.h"
#include "Vq/Const/ConstTxtEmb.h"
#include "Vq/Main/Client.h"
#include "Vq/Main/Display.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"

namespace {

constexpr uint32_t FRAME_RATE_BACKGROUND = 60, FRAME_RATE_MIN = 15, FRAME_RATE_MAX = 400;

HGrDevice s_device;

class MainWindow {
public:
    ~MainWindow() { s_device = nullptr; }

    Result<void> Open() {
        s_device = TRY(DisplayCreate());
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

    EventHandler m_onTick = EventRegister(EVENT_TICK, [this] { Update(); });
    EventHandler m_onError = EventRegister(
        INPUT_DEVICE_ERROR, [] { ClientFail(Fail("%s", ConstTxtEmbGet(TEXTEMB_VIDEO_DRIVER_ERROR))); });
};

}  // namespace

Result<ModuleState> MainWindowOpen() {
    const auto window = std::make_shared<MainWindow>();
    TRY(window->Open());
    return window;
}

const HGrDevice& MainWindowGetDevice() { return s_device; }
