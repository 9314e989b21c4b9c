#include "Vq/Ui/Display/UiDisplay.h"

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Event/Event.h"
#include "Engine/Gr/Dx9/Dx9Driver.h"
#include "Engine/Gr/Gles3/Gles3Driver.h"
#include "Vq/Const/ConstTxtEmb.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Display/DisplayChoice.h"
#include "Vq/Ui/Display/WindowIcon.h"

namespace {

constexpr uint32_t CAPS_SHADERS =
    GR_CAPS_PIXEL_SHADER_1_1 | GR_CAPS_VERTEX_SHADERS_USABLE | GR_CAPS_VERTEX_SHADER_1_1;

struct PreferredMetric {
    EGrMetric metric;
    uint32_t (*get)();
};
constexpr PreferredMetric PREFERRED_METRICS[] = {
    {GR_METRIC_GAMMA, [] { return PrefGetValue(PREF_VALUE_FULLSCREEN_GAMMA); }},
    {GR_METRIC_VSYNC, []() -> uint32_t { return PrefGetFlag(PREF_FLAG_VERTICAL_SYNC); }},
    {GR_METRIC_ANTIALIAS, []() -> uint32_t { return PrefGetEnum(PREF_ENUM_MULTI_SAMPLE); }},
    {GR_METRIC_DETAIL, []() -> uint32_t { return PrefGetEnum(PREF_ENUM_SHADER_QUALITY); }},
    {GR_METRIC_TEXTURE_FILTER, [] { return PrefGetValue(PREF_VALUE_TEX_FILTER_MODE); }},
    {GR_METRIC_TEXTURE_DETAIL, [] { return PrefGetValue(PREF_VALUE_TEXTURE_LOD); }},
};

struct FullScreen {
    Coord2u dims;
    uint32_t colorBits;
    uint32_t refreshRate;  // 0 for the usual rate
};

FullScreen GetPreferredFullScreen() {
    const TArray<GrDisplayMode> modes = GrDeviceGetDisplayModes(GrDeviceGetInterface());
    const auto isOffered = [&](Coord2u dims) {
        return std::ranges::find(modes, dims, &GrDisplayMode::dims) != modes.end();
    };
    Coord2u dims = {PrefGetValue(PREF_VALUE_SCREEN_SIZE_X), PrefGetValue(PREF_VALUE_SCREEN_SIZE_Y)};
    // The stored size may come from another monitor.
    const bool isForeign = modes.IsEmpty() || UiGetPlatformProfile() || (dims.x && !isOffered(dims));
    if (isForeign) dims = {800, 600};
    // Takes the largest mode if the player never chose, or the monitor doesn't offer 800 × 600 either.
    if (!isOffered(dims))
        for (const GrDisplayMode& mode : modes)
            if (mode.dims.x * mode.dims.y > dims.x * dims.y) dims = mode.dims;
    const uint32_t refreshRate = PrefGetValue(PREF_VALUE_REFRESH);
    const bool hasRate = std::ranges::any_of(modes, [&](const GrDisplayMode& mode) {
        return mode.dims == dims && mode.refreshRate == refreshRate;
    });
    return {dims, 24, hasRate && !isForeign ? refreshRate : 0};
}

void SetFullScreen(const FullScreen& fullScreen) {
    GrDeviceSetMetric(GR_MODE_FULLSCREEN, GR_METRIC_WIDTH, fullScreen.dims.x);
    GrDeviceSetMetric(GR_MODE_FULLSCREEN, GR_METRIC_HEIGHT, fullScreen.dims.y);
    GrDeviceSetMetric(GR_MODE_FULLSCREEN, GR_METRIC_COLOR_BITS, fullScreen.colorBits);
    GrDeviceSetMetric(GR_MODE_FULLSCREEN, GR_METRIC_REFRESH_RATE, fullScreen.refreshRate);
}

void SetPreferences() {
    SetFullScreen(GetPreferredFullScreen());
    const auto setWindowed = [](EGrMetric metric, EPrefValue pref) {
        GrDeviceSetMetric(GR_MODE_WINDOWED, metric, PrefGetValue(pref));
    };
    setWindowed(GR_METRIC_WINDOW_X, PREF_VALUE_WINDOW_POS_X);
    setWindowed(GR_METRIC_WINDOW_Y, PREF_VALUE_WINDOW_POS_Y);
    setWindowed(GR_METRIC_WIDTH, PREF_VALUE_WINDOW_SIZE_X);
    setWindowed(GR_METRIC_HEIGHT, PREF_VALUE_WINDOW_SIZE_Y);
    if (const UiPlatformProfile* profile = UiGetPlatformProfile()) {
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WIDTH, profile->windowSize.x);
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_HEIGHT, profile->windowSize.y);
    }

    for (const PreferredMetric& row : PREFERRED_METRICS) DisplayApplyPreference(row.metric);
}

bool TryMode(EGrMode mode) {
    GrDeviceSetMode(mode);
    if (!GrDeviceValidate()) return false;
    if (IWindow* window = GrDeviceGetWindow()) window->SetIcon(WindowIconPaint(), WINDOW_ICON_DIMS);
    return true;
}

bool Open() {
    // A playback doesn't change the screen's mode.
    if (EventIsPlayback()) return TryMode(GR_MODE_WINDOWED);
    const bool wantsWindow =
        PrefGetFlag(PREF_FLAG_WINDOWED) || ParamGetFlag(PARAM_FLAG_WINDOWED) || UiGetPlatformProfile();
    if ((ParamGetFlag(PARAM_FLAG_MCE) || !wantsWindow) && TryMode(GR_MODE_FULLSCREEN)) return true;

    if (PrefGetFlag(PREF_FLAG_BORDERLESS_DUE)) {
        PrefSetValue(PREF_VALUE_SCREEN_BORDERLESS, GR_WINDOW_MONITOR);
        PrefSetFlag(PREF_FLAG_BORDERLESS_DUE, false);
    }
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WINDOW_STYLE, PrefGetValue(PREF_VALUE_SCREEN_BORDERLESS));
    if (TryMode(GR_MODE_WINDOWED)) return true;

    for (const EGrMode mode : {GR_MODE_FULLSCREEN, GR_MODE_WINDOWED})
        GrDeviceSetMetric(mode, GR_METRIC_ANTIALIAS, 0);
    constexpr FullScreen last[] = {{{1024, 768}, 32, 0},
                                   {{1024, 768}, 16, 0},
                                   {{800, 600}, 32, 0},
                                   {{800, 600}, 16, 0},
                                   {{640, 480}, 16, 0}};
    for (const FullScreen& fullScreen : last) {
        SetFullScreen(fullScreen);
        if (TryMode(GR_MODE_FULLSCREEN)) return true;
    }
    return false;
}

Result<HGrDevice> CreateDevice(std::string_view title) {
    static CGles3Driver gles3;
    static CDx9Driver dx9;
    // With both drivers, OpenGL ES is used where there is a GPU, and our software renderer otherwise.
    const bool isForced = ParamGetFlag(PARAM_FLAG_DX9) || ParamGetFlag(PARAM_FLAG_GLES3);
    if (!isForced || ParamGetFlag(PARAM_FLAG_GLES3)) DdiDriverRegister(GR_INTERFACE_GLES3, &gles3);
    if (!isForced || ParamGetFlag(PARAM_FLAG_DX9)) DdiDriverRegister(GR_INTERFACE_DX9, &dx9);
    HGrDevice device = GrDeviceCreate();
    // A GPU can be there and yet not draw in a window, as on a screen of 16-bit colours.
    if (!device && !isForced) device = GrDeviceCreate(GR_INTERFACE_DX9);
    if (!device) return Fail("%s", ConstTxtEmbGet(TEXTEMB_VIDEO_START_FAILED));
    if (const auto adapter = GrDeviceGetAdapterInfo(GrDeviceGetInterface(device)))
        LogPrintf(LOG_DEBUG, "Drawing with: %s", adapter->name);
    GrDeviceSetDefault(device);
    GrDeviceSetTitle(StrFromUtf8(title));
    return device;
}

}  // namespace

Result<HGrDevice> DisplayCreateSmall(Coord2u dims) {
    HGrDevice device = TRY(CreateDevice(ConstTxtEmbGet(TEXTEMB_ALERT_CAPTION)));
    const TArray<WindowMonitor> monitors = WindowGetMonitors();
    if (monitors.IsEmpty()) return Fail("there is no desktop");
    const RectI area = monitors[0].workArea;
    const auto center = [](int32_t from, int32_t to, uint32_t size) {
        return static_cast<uint32_t>((from + to - static_cast<int32_t>(size)) / 2);
    };
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WINDOW_X, center(area.x0, area.x1, dims.x));
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WINDOW_Y, center(area.y0, area.y1, dims.y));
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WIDTH, dims.x);
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_HEIGHT, dims.y);
    if (!TryMode(GR_MODE_WINDOWED)) return Fail("no window opens");
    return device;
}

Result<HGrDevice> DisplayCreate() {
    HGrDevice device = TRY(CreateDevice(CLIENT_TITLE));
    SetPreferences();
    if (!Open()) return Fail("%s", ConstTxtEmbGet(TEXTEMB_VIDEO_START_FAILED));
    if (ParamGetFlag(PARAM_FLAG_NOSHADERS)) GrDeviceDisableCaps(CAPS_SHADERS);
    return device;
}

void DisplayApplyPreference(EGrMetric metric) {
    const PreferredMetric* row = std::ranges::find(PREFERRED_METRICS, metric, &PreferredMetric::metric);
    ASSERT(row != std::end(PREFERRED_METRICS));
    for (const EGrMode mode : {GR_MODE_FULLSCREEN, GR_MODE_HIDDEN, GR_MODE_WINDOWED})
        GrDeviceSetMetric(mode, metric, row->get());
}

void DisplaySavePreferences() {
    const auto save = [](EPrefValue pref, EGrMetric metric) {
        PrefSetValue(pref, GrDeviceGetMetric(metric));
    };
    const EGrMode mode = GrDeviceGetMode();
    if (mode == GR_MODE_HIDDEN || EventIsPlayback() || UiGetPlatformProfile() || DisplayIsOnTrial()) return;
    if (mode == GR_MODE_WINDOWED) save(PREF_VALUE_SCREEN_BORDERLESS, GR_METRIC_WINDOW_STYLE);
    if (mode == GR_MODE_FULLSCREEN) {
        save(PREF_VALUE_SCREEN_SIZE_X, GR_METRIC_WIDTH);
        save(PREF_VALUE_SCREEN_SIZE_Y, GR_METRIC_HEIGHT);
    } else if (GrDeviceGetMetric(GR_METRIC_WINDOW_STYLE) == GR_WINDOW_FRAMED) {
        save(PREF_VALUE_WINDOW_POS_X, GR_METRIC_WINDOW_X);
        save(PREF_VALUE_WINDOW_POS_Y, GR_METRIC_WINDOW_Y);
        save(PREF_VALUE_WINDOW_SIZE_X, GR_METRIC_WIDTH);
        save(PREF_VALUE_WINDOW_SIZE_Y, GR_METRIC_HEIGHT);
    }
    PrefSetFlag(PREF_FLAG_WINDOWED, mode != GR_MODE_FULLSCREEN);
}

void DisplayFollowSession(Coord2u size) {
    // A minimised window has no size.
    if (!EventIsPlayback() || !size.x || !size.y) return;
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WIDTH, size.x);
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_HEIGHT, size.y);
}

uint32_t UiGetFrameRateLimit(uint32_t requested, uint32_t refreshRate, bool hasVerticalSync) {
    constexpr uint32_t lowest = 15, highest = 400;
    if (const uint32_t wanted = ParamGetValue(PARAM_VALUE_FPS)) return wanted;
    if (!refreshRate) refreshRate = 60;
    const uint32_t limits[] = {highest, 30, 60, refreshRate};
    uint32_t rate = std::min(limits[PrefGetEnum(PREF_ENUM_FPS_LIMIT)], requested ? requested : highest);
    // With vertical sync the display paces the frames. A limit close to its rate would drop some of them, so
    // it is raised out of the way.
    if (rate >= refreshRate && hasVerticalSync) rate = refreshRate + refreshRate / 8;
    return std::clamp(rate, lowest, highest);
}

void UiSetFrameRateLimit(uint32_t requested) {
    EventSetFrameRate(UiGetFrameRateLimit(requested, GrDeviceGetMetric(GR_METRIC_DESKTOP_REFRESH_RATE),
                                          GrDeviceGetMetric(GR_METRIC_VSYNC)));
}

const UiPlatformProfile* UiGetPlatformProfile() {
    static constexpr UiPlatformProfile profiles[] = {{u"SteamDeck", {1280, 800}, 96, 2, 1}};
    for (const UiPlatformProfile& profile : profiles)
        if (!StrCmpI(profile.name, ParamGetString(PARAM_STRING_MOCK))) return &profile;
    return nullptr;
}
