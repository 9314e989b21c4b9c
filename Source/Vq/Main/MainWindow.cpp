#include "Vq/Main/MainWindow.h"

#include <algorithm>

#include "Base/Os/Window/Window.h"
#include "Base/Rtl/Log.h"
#include "Engine/Event/Event.h"
#include "Engine/Event/EventInput.h"
#include "Vq/Main/Client.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"

namespace {

constexpr uint32_t FRAME_RATE_BACKGROUND = 60, FRAME_RATE_MIN = 15, FRAME_RATE_MAX = 400;

class MainWindow final : IWindowOwner {
public:
    Result<void> Open() {
        auto window = WindowCreate({.title = CLIENT_TITLE, .owner = this});
        // A playback needs nobody who looks.
        if (!window && !EventIsPlayback()) return window.GetFailure();
        m_window = window ? std::move(*window) : WindowCreateNull();
        if (const auto placed = m_window->SetPlacement(GetWantedPlacement()); !placed) return placed;
        m_window->Show();
        return {};
    }

private:
    static WindowPlacement GetWantedPlacement() {
        const auto get = [](EPrefValue pref) { return PrefGetValue(pref); };
        if (PrefGetFlag(PREF_FLAG_BORDERLESS_DUE)) {
            PrefSetValue(PREF_VALUE_SCREEN_BORDERLESS, WINDOW_MONITOR);
            PrefSetFlag(PREF_FLAG_BORDERLESS_DUE, false);
        }
        const bool isWindowed = PrefGetFlag(PREF_FLAG_WINDOWED) || ParamGetFlag(PARAM_FLAG_WINDOWED);
        if (!isWindowed || ParamGetFlag(PARAM_FLAG_MCE))
            return {.mode = WINDOW_FULL_SCREEN,
                    .size = {get(PREF_VALUE_SCREEN_SIZE_X), get(PREF_VALUE_SCREEN_SIZE_Y)},
                    .refreshRate = get(PREF_VALUE_REFRESH)};
        const Coord2i position = {int32_t(get(PREF_VALUE_WINDOW_POS_X)),
                                  int32_t(get(PREF_VALUE_WINDOW_POS_Y))};
        return {.mode = EWindowMode(get(PREF_VALUE_SCREEN_BORDERLESS)),
                .position = position,
                .size = {get(PREF_VALUE_WINDOW_SIZE_X), get(PREF_VALUE_WINDOW_SIZE_Y)},
                .resetPosition = position == Coord2i()};
    }

    void OnWindowMoved(Coord2i position) override {
        if (m_window->GetPlacement().mode != WINDOW_FRAMED) return;
        PrefSetValue(PREF_VALUE_WINDOW_POS_X, uint32_t(position.x));
        PrefSetValue(PREF_VALUE_WINDOW_POS_Y, uint32_t(position.y));
    }
    void OnWindowResized(Coord2u size) override {
        if (m_window->GetPlacement().mode != WINDOW_FRAMED) return;
        PrefSetValue(PREF_VALUE_WINDOW_SIZE_X, size.x);
        PrefSetValue(PREF_VALUE_WINDOW_SIZE_Y, size.y);
    }
    void OnWindowWantsFullScreen(bool fullScreen) override {
        PrefSetFlag(PREF_FLAG_WINDOWED, !fullScreen);
        const auto placed = m_window->SetPlacement(GetWantedPlacement());
        if (!placed) LogPrintf(LOG_ERROR, "The window can't change: %s", placed.Error());
    }
    void OnWindowDisplayChanged() override { m_refreshRate = 0; }

    void UpdateFrameRate() {
        if (const uint32_t wanted = ParamGetValue(PARAM_VALUE_FPS)) return EventSetFrameRate(wanted);
        if (!m_refreshRate) m_refreshRate = FindRefreshRate();
        const uint32_t limits[] = {FRAME_RATE_MAX, 30, 60, m_refreshRate};
        const uint32_t rate = std::min(limits[PrefGetEnum(PREF_ENUM_FPS_LIMIT)],
                                       EventHasWindowFocus() ? FRAME_RATE_MAX : FRAME_RATE_BACKGROUND);
        EventSetFrameRate(std::clamp(rate, FRAME_RATE_MIN, FRAME_RATE_MAX));
    }
    uint32_t FindRefreshRate() const {
        const TArray<WindowMonitor> monitors = WindowGetMonitors();
        const uint32_t monitor = m_window->GetMonitor();
        const uint32_t rate = monitor < monitors.Count() ? monitors[monitor].refreshRate : 0;
        return rate ? rate : FRAME_RATE_BACKGROUND;
    }

    std::unique_ptr<IWindow> m_window;
    uint32_t m_refreshRate = 0;  // 0 until it is needed
    EventHandler m_onTick = EventRegister(EVENT_TICK, [this] { UpdateFrameRate(); });
};

}  // namespace

Result<ModuleState> MainWindowOpen() {
    const auto window = std::make_shared<MainWindow>();
    if (const auto opened = window->Open(); !opened) return opened.GetFailure();
    return ModuleState(window);
}
