#include "Vq/Ui/Display/DisplayChoice.h"

#include <map>
#include <set>

#include "Base/Rtl/Recall.h"
#include "Engine/Event/Event.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Const/ConstTxtEmb.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Display/UiDisplay.h"

namespace {

constexpr Coord2u SMALLEST_DIMS = {800, 600};
constexpr uint32_t LEAST_COLOR_BITS = 24;

std::optional<DisplayChoice> s_accepted;  // while another is on trial

struct Metric {
    EGrMode mode;
    EGrMetric metric;
    uint32_t value;
};

TArray<Metric> GetModeMetrics(const DisplayChoice& choice) {
    TArray<Metric> metrics;
    if (choice.mode == GR_MODE_FULLSCREEN) {
        metrics.Add({choice.mode, GR_METRIC_WIDTH, choice.dims.x});
        metrics.Add({choice.mode, GR_METRIC_HEIGHT, choice.dims.y});
        metrics.Add({choice.mode, GR_METRIC_REFRESH_RATE, choice.refreshRate});
    } else if (choice.mode == GR_MODE_WINDOWED) {
        metrics.Add({choice.mode, GR_METRIC_WINDOW_STYLE, choice.style});
        // A frameless window takes the monitor's size, and the device keeps no other. So the player's size is
        // restored.
        if (choice.style == GR_WINDOW_FRAMED && GrDeviceGetModeMetric(choice.mode, GR_METRIC_WINDOW_STYLE)) {
            metrics.Add({choice.mode, GR_METRIC_WIDTH, PrefGetValue(PREF_VALUE_WINDOW_SIZE_X)});
            metrics.Add({choice.mode, GR_METRIC_HEIGHT, PrefGetValue(PREF_VALUE_WINDOW_SIZE_Y)});
        }
    }
    return metrics;
}

TArray<Metric> GetMetrics(const DisplayChoice& choice) {
    // A playback keeps its window, whose size DisplayFollowSession sets.
    TArray<Metric> metrics = EventIsPlayback() ? TArray<Metric>() : GetModeMetrics(choice);
    for (const EGrMode mode : {GR_MODE_FULLSCREEN, GR_MODE_HIDDEN, GR_MODE_WINDOWED})
        if (mode != GR_MODE_FULLSCREEN || !GrDeviceGetModeMetric(mode, GR_METRIC_DIALOG_BOX))
            metrics.Add({mode, GR_METRIC_ANTIALIAS, choice.antialias});
    return metrics;
}

// A monitor may stay dark in a mode that it offers; a window is always visible.
bool MayShowNothing(const DisplayChoice& choice, DisplayChoice accepted) {
    accepted.antialias = choice.antialias;
    return choice.mode == GR_MODE_FULLSCREEN && choice != accepted;
}

}  // namespace

DisplayChoice DisplayGetChoice() {
    DisplayChoice choice = {.mode = GrDeviceGetMode(), .antialias = GrDeviceGetMetric(GR_METRIC_ANTIALIAS)};
    if (choice.mode == GR_MODE_WINDOWED)
        choice.style = static_cast<EGrWindowStyle>(GrDeviceGetMetric(GR_METRIC_WINDOW_STYLE));
    if (choice.mode == GR_MODE_FULLSCREEN) {
        choice.dims = {GrDeviceGetMetric(GR_METRIC_WIDTH), GrDeviceGetMetric(GR_METRIC_HEIGHT)};
        choice.refreshRate = GrDeviceGetMetric(GR_METRIC_REFRESH_RATE);
    }
    // A playback returns the recorded player's choice, though its own window is another.
    choice.mode = Recall(choice.mode);
    choice.style = Recall(choice.style);
    choice.dims = {Recall(choice.dims.x), Recall(choice.dims.y)};
    choice.refreshRate = Recall(choice.refreshRate);
    return choice;
}

bool DisplayApplyChoice(const DisplayChoice& choice) {
    // Reading a metric applies those that were set before, so all are read before the first is set.
    TArray<Metric> metrics = GetMetrics(choice);
    metrics.RemoveIf([](const Metric& m) { return GrDeviceGetModeMetric(m.mode, m.metric) == m.value; });
    for (const auto& [mode, metric, value] : metrics) GrDeviceSetMetric(mode, metric, value);
    if (!EventIsPlayback()) GrDeviceSetMode(choice.mode);
    // The driver reports success even if it has fallen back to another mode.
    return Recall(GrDeviceValidate() && GrDeviceGetMode() == choice.mode);
}

TArray<DisplayResolution> DisplayGetResolutions(std::span<const GrDisplayMode> modes) {
    std::map<std::pair<uint32_t, uint32_t>, std::set<uint32_t>> ratesBySize;
    for (const auto& [dims, colorBits, refreshRate] : modes)
        if (colorBits >= LEAST_COLOR_BITS && dims.x >= SMALLEST_DIMS.x && dims.y >= SMALLEST_DIMS.y)
            ratesBySize[{dims.x, dims.y}].insert({0, refreshRate});

    TArray<DisplayResolution> resolutions;
    for (const auto& [size, rates] : ratesBySize) {
        DisplayResolution resolution = {{size.first, size.second}, {}};
        for (const uint32_t rate : rates) resolution.refreshRates.Add(rate);
        resolutions.Add(std::move(resolution));
    }
    return resolutions;
}

EDisplayOutcome CDisplayTrial::Try(const DisplayChoice& choice) {
    if (!s_accepted) s_accepted = DisplayGetChoice();
    if (!DisplayApplyChoice(choice)) {
        Revert();
        return DISPLAY_REFUSED;
    }
    if (MayShowNothing(choice, *s_accepted)) return DISPLAY_ON_TRIAL;
    Keep();
    return DISPLAY_ACCEPTED;
}

void CDisplayTrial::Keep() {
    if (!s_accepted) return;
    const DisplayChoice choice = DisplayGetChoice();
    if (choice.mode == GR_MODE_FULLSCREEN) PrefSetValue(PREF_VALUE_REFRESH, choice.refreshRate);
    if (choice.antialias != s_accepted->antialias)
        PrefSetEnum(PREF_ENUM_MULTI_SAMPLE, static_cast<int32_t>(choice.antialias));
    s_accepted.reset();
    DisplaySavePreferences();
}

void CDisplayTrial::Revert() {
    if (!s_accepted) return;
    const bool isBack = DisplayApplyChoice(*s_accepted);
    s_accepted.reset();
    if (isBack) return;
    AlertShow(ConstTxtEmbGet(TEXTEMB_VIDEO_REVERT_FAILED));
    EventQuit();
}

bool DisplayIsOnTrial() { return s_accepted.has_value(); }
