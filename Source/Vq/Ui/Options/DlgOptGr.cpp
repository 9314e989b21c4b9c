// The graphics page: the display, the interface's size, and one slider for the overall quality.
#include "Base/Rtl/Recall.h"
#include "Base/Rtl/Str.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Display/DisplayChoice.h"
#include "Vq/Ui/Display/UiDisplay.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Options/OptPage.h"

namespace {

// Quality

constexpr int32_t QUALITY_LEVELS = 4;
constexpr struct {
    UiSetting setting;
    int32_t byLevel[QUALITY_LEVELS];
} QUALITY[] = {
    {PREF_ENUM_TERRAIN_QUALITY, {1, 2, 3, 3}}, {PREF_ENUM_REFLECTIONS, {0, 1, 2, 3}},
    {PREF_ENUM_SHADER_QUALITY, {1, 2, 3, 3}},  {PREF_VALUE_TEX_FILTER_MODE, {0, 0, 0, 1}},
    {PREF_ENUM_SHADOW_QUALITY, {1, 2, 3, 4}},  {PREF_VALUE_TEXTURE_LOD, {1, 0, 0, 0}},
    {PREF_FLAG_POST_PROCESS, {0, 0, 1, 1}},    {PREF_FLAG_PLAYER_RESOLUTION, {0, 0, 0, 1}},
};

// The level nearest to the present settings, which the player may have changed one by one.
int32_t GetQuality() {
    if (PrefGetEnum(PREF_ENUM_REFLECTIONS) == 3 && PrefGetEnum(PREF_ENUM_SHADOW_QUALITY) == 4) return 3;
    if (PrefGetFlag(PREF_FLAG_POST_PROCESS)) return 2;
    return std::clamp(PrefGetEnum(PREF_ENUM_TERRAIN_QUALITY) - 1, 0, 2);
}

void SetQuality(int32_t level) {
    for (const auto& [setting, byLevel] : QUALITY) UiSettingSet(setting, byLevel[level]);
}

// Antialiasing: off, FXAA (by post-processing), then the device's levels

enum : int32_t { ANTIALIAS_OFF, ANTIALIAS_FXAA };

OptChoices GetAntialiasChoices() {
    constexpr struct {
        uint32_t caps;
        TextId text;
    } levels[] = {{GR_CAPS_SAMPLES_2, TEXT_OPT_SAMPLES_2.id},
                  {GR_CAPS_SAMPLES_3, TEXT_OPT_SAMPLES_3.id},
                  {GR_CAPS_SAMPLES_4, TEXT_OPT_SAMPLES_4.id},
                  {GR_CAPS_SAMPLES_8, TEXT_OPT_SAMPLES_8.id}};
    const uint32_t caps = GrDeviceGetMetric(GR_METRIC_CAPS);
    OptChoices choices = {{TEXT_OPT_OFF, ANTIALIAS_OFF}};
    if (caps & GR_CAPS_PIXEL_SHADER_3_0 && PrefGetFlag(PREF_FLAG_POST_PROCESS))
        choices.push_back({TEXT_OPT_FXAA, ANTIALIAS_FXAA});
    if (Recall(GrDeviceGetMode() == GR_MODE_FULLSCREEN && GrDeviceGetMetric(GR_METRIC_DIALOG_BOX)))
        return choices;
    for (int32_t value = ANTIALIAS_FXAA; const auto& level : levels)
        if (++value; caps & level.caps) choices.push_back({level.text, value});
    return choices;
}

int32_t GetAntialias() {
    if (const uint32_t level = DisplayGetChoice().antialias)
        return ANTIALIAS_FXAA + static_cast<int32_t>(level);
    const bool hasFxaa = PrefGetFlag(PREF_FLAG_POST_PROCESS) && PrefGetFlag(PREF_FLAG_POST_PROC_FXAA);
    return hasFxaa ? ANTIALIAS_FXAA : ANTIALIAS_OFF;
}

// The interface's size

OptChoices GetScaleChoices() {
    OptChoices choices = {{TEXT_OPT_SCALE_SMALL, UI_SCALE_SMALLEST},
                          {TEXT_OPT_SCALE_NORMAL, 0},
                          {TEXT_OPT_SCALE_LARGE, 1},
                          {TEXT_OPT_SCALE_LARGER, 2}};
    if (!NetGameClientPlatformIsSteamDeck() && FeatureEnabled(FEATURE_LARGEST_FONTS))
        choices.insert(choices.end(), {{TEXT_OPT_SCALE_HUGE, 3}, {TEXT_OPT_SCALE_LARGEST, 4}});
    return choices;
}

bool CanScale() { return !UiGetPlatformProfile() && !UiSettingsIsWindowSmall() && !FrameIsUiScaleAuto(); }

class CGraphicsPage final : public COptPage {
    enum : uint32_t { CONFIRMATION = FIRST_FREE_CODE, REFUSAL };
    static constexpr uint32_t TRIAL_SECONDS = 15;
    // In the list of resolutions, the window styles come first.
    static constexpr int32_t FIRST_FULL_SCREEN = GR_WINDOW_MONITOR + 1;

public:
    void OnFrameCreate() {
        Build({
            OptHeading(TEXT_OPT_GRAPHICS_HEADING),
            OptList(u"DropResolution", TEXT_OPT_RESOLUTION,
                    {[this] { return GetResolution(); }, [this](int32_t row) { SetResolution(row); }},
                    GetResolutionChoices())
                .Stacked()
                .BesideNext(),
            OptList(u"DropRefresh", TEXT_OPT_REFRESH,
                    {[this] { return GetRate(); }, [this](int32_t rate) { SetRate(rate); }},
                    [this] { return GetRateChoices(); })
                .Stacked()
                .EnabledWhile([this] { return GetResolution() >= FIRST_FULL_SCREEN; }),
            OptList(u"DropScale", TEXT_OPT_SCALE,
                    {FrameGetUiScale, [](int32_t scale) { UiSettingSet(UiSettingsGetScale(), scale); }},
                    GetScaleChoices)
                .Stacked()
                .BesideNext()
                .EnabledWhile(CanScale),
            OptList(u"DropMultiSample", TEXT_OPT_ANTIALIAS,
                    {GetAntialias, [this](int32_t value) { SetAntialias(value); }}, GetAntialiasChoices)
                .Stacked(),
            OptSwitch(u"ChkDpiScaling", TEXT_OPT_DPI, PREF_FLAG_DPI_SCALING).EnabledWhile([] {
                return !UiGetPlatformProfile();
            }),
            OptSlider(u"SliderQuality", TEXT_OPT_QUALITY, {GetQuality, SetQuality}, {0, QUALITY_LEVELS - 1})
                .Stacked()
                .Ends(TEXT_OPT_QUALITY_LOW, TEXT_OPT_QUALITY_HIGH),
            OptFrame(u"Advanced", DlgOptGrAdvancedProc()),
        });
        FrameRegisterMsg(m_frame, FRAME_MSG_TEXT_INPUT_MODE);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        COptPage::OnFrameNotify(notify);
        notify.On(CONFIRMATION, DLG_MSG_NOTIFY_YES, [&] { m_trial.Keep(); });
        // The trial ends if the box closes for any reason. After a Yes, Revert does nothing.
        notify.On(CONFIRMATION, FRAME_NOTIFY_DESTROYED, [&] {
            m_trial.Revert();
            RefreshSoon();
        });
    }

    void OnMessage(FrameMsg& msg) override {
        COptPage::OnMessage(msg);
        // While an input method is active, the full screen can't use multisampling.
        msg.On(FRAME_MSG_TEXT_INPUT_MODE, [&] { RefreshSoon(); });
    }

private:
    OptChoices GetResolutionChoices() const {
        OptChoices choices = {{TEXT_OPT_WINDOW_FRAMED, GR_WINDOW_FRAMED},
                              {TEXT_OPT_WINDOW_WORK_AREA, GR_WINDOW_WORK_AREA},
                              {TEXT_OPT_WINDOW_MONITOR, GR_WINDOW_MONITOR}};
        for (const auto& [dims, rates] : m_resolutions)
            choices.push_back({TextEncodeId(TEXT_OPT_FULL_SCREEN, StrPrintf(u"%u x %u", dims.x, dims.y)),
                               static_cast<int32_t>(choices.size())});
        return choices;
    }

    int32_t GetResolution() const {
        const DisplayChoice choice = DisplayGetChoice();
        if (choice.mode != GR_MODE_FULLSCREEN) return choice.style;
        const auto found = std::ranges::find(m_resolutions, choice.dims, &DisplayResolution::dims);
        if (found == m_resolutions.end()) return GR_WINDOW_FRAMED;
        return FIRST_FULL_SCREEN + static_cast<int32_t>(found - m_resolutions.begin());
    }

    OptChoices GetRateChoices() const {
        OptChoices choices = {{TEXT_OPT_REFRESH_USUAL, 0}};
        if (const int32_t row = GetResolution() - FIRST_FULL_SCREEN; row >= 0)
            for (const uint32_t rate : m_resolutions[static_cast<size_t>(row)].refreshRates)
                if (rate) choices.push_back({TextEncodeId(TEXT_OPT_HERTZ, rate), static_cast<int32_t>(rate)});
        return choices;
    }

    // The usual one where the display doesn't offer the present one.
    int32_t GetRate() const {
        const auto rate = static_cast<int32_t>(DisplayGetChoice().refreshRate);
        return std::ranges::count(GetRateChoices(), rate, &OptChoice::value) ? rate : 0;
    }

    void SetResolution(int32_t row) {
        DisplayChoice choice = {.antialias = DisplayGetChoice().antialias};
        if (row < FIRST_FULL_SCREEN) {
            choice.style = static_cast<EGrWindowStyle>(row);
        } else {
            choice.mode = GR_MODE_FULLSCREEN;
            choice.dims = m_resolutions[static_cast<size_t>(row - FIRST_FULL_SCREEN)].dims;
        }
        Try(choice);
    }

    void SetRate(int32_t rate) {
        DisplayChoice choice = DisplayGetChoice();
        choice.refreshRate = static_cast<uint32_t>(rate);
        Try(choice);
    }

    void SetAntialias(int32_t value) {
        DisplayChoice choice = DisplayGetChoice();
        choice.antialias = static_cast<uint32_t>(std::max(value - ANTIALIAS_FXAA, 0));
        if (Try(choice) != DISPLAY_REFUSED) UiSettingSet(PREF_FLAG_POST_PROC_FXAA, value == ANTIALIAS_FXAA);
    }

    EDisplayOutcome Try(const DisplayChoice& choice) {
        const EDisplayOutcome outcome = m_trial.Try(choice);
        if (outcome == DISPLAY_REFUSED) UiMsgBoxCreate(m_frame, REFUSAL, TextEncodeId(TEXT_OPT_MODE_REFUSED));
        if (outcome == DISPLAY_ON_TRIAL) {
            const FrameId box = Create(
                CONFIRMATION, DlgTimeoutProc({CodedString(TextEncodeId(TEXT_OPT_KEEP_MODE)), TRIAL_SECONDS}));
            DlgMsgSetYesText(box, TextEncodeId(TEXT_OPT_KEEP));
            DlgMsgSetNoText(box, TextEncodeId(TEXT_OPT_REVERT));
        }
        return outcome;
    }

    const TArray<DisplayResolution> m_resolutions =
        DisplayGetResolutions(GrDeviceGetDisplayModes(GrDeviceGetInterface()));
    CDisplayTrial m_trial;
};

}  // namespace

constinit const TFrameProc<> DlgOptGrProc = FrameProcOf<CGraphicsPage>("DlgOptGr");
