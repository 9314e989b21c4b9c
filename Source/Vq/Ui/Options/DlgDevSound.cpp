// The developers' window that tunes the sound.
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Sound/Snd.h"
#include "Engine/Sound/SndSound.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Options/OptPage.h"
#include "Vq/Ui/Options/Options.h"

namespace {

constexpr std::string_view CATEGORIES[] = {
    "default", "fires",  "watfall", "shrine",  "skillb",  "skills",  "skillw", "axehit",
    "hamhit",  "swohit", "arrhit",  "maghit",  "woosh",   "plyvoc",  "monvoc", "ambloop",
    "ambone",  "feet",   "chamhit", "caxehit", "cmaghit", "carrhit", "speech",
};
constexpr int32_t QUIETEST = -4000;  // in hundredths of a decibel
constexpr float UNITS_PER_FOOT = 12;

// Settings that are kept when the window closes.
int32_t s_falloffPercent = 150, s_minPercent = 30, s_maxPercent = 400, s_defaultFeet = 40;

float Fraction(int32_t percent) { return static_cast<float>(percent) / 100; }

CodedView Literal(std::u16string_view text) { return TextEncodeId(TEXT_ID_LITERAL, text); }

OptRow Tuning(std::u16string_view name, int32_t& value, CtlSliderRange range) {
    const auto set = [&value](int32_t chosen) {
        value = chosen;
        SndSetRolloff(Fraction(s_falloffPercent), Fraction(s_minPercent), Fraction(s_maxPercent),
                      static_cast<float>(s_defaultFeet) * UNITS_PER_FOOT);
    };
    return OptSlider(name, Literal(name), {[&value] { return value; }, set}, range);
}

OptRow Category(std::string_view name) {
    const uint32_t key = SndKeyFromName(name);
    const auto set = [key](int32_t volume) {
        SndCategoryGet(key).volume = volume;
        SndSoundsUpdateVolumes();
    };
    set(0);
    return OptSlider({}, Literal(StrFromUtf8(name)), {[key] { return SndCategoryGet(key).volume; }, set},
                     {QUIETEST, 0})
        .Shows([](int32_t volume) { return Literal(StrPrintf(u"%d", volume)); });
}

class CTuningPage final : public COptPage {
public:
    void OnFrameCreate() {
        const auto percent = [](int32_t value) { return Literal(StrPrintf(u"%u%%", value)); };
        const auto feet = [](int32_t share) { return static_cast<float>(s_defaultFeet) * Fraction(share); };
        std::vector<OptRow> rows = {
            Tuning(u"FallOff", s_falloffPercent, {0, 300}).Shows([](int32_t value) {
                return Literal(StrPrintf(u"%.2f", Fraction(value)));
            }),
            Tuning(u"MinDist", s_minPercent, {0, 100}).Shows(percent),
            Tuning(u"MaxDist", s_maxPercent, {1, 1000}).Shows(percent),
            Tuning(u"DefDist", s_defaultFeet, {0, 500}).Shows([](int32_t value) {
                return Literal(StrPrintf(u"%u'", value));
            }),
            OptNote({}, [=] { return Literal(StrPrintf(u"DefMinDist: %.2f'", feet(s_minPercent))); })
                .BesideNext(),
            OptNote({}, [=] { return Literal(StrPrintf(u"DefMaxDist: %.2f'", feet(s_maxPercent))); }),
        };
        for (const std::string_view name : CATEGORIES) rows.push_back(Category(name));
        m_look = {.labelledGap = m_look.gap, .labelGap = 0, .leastLabelWidth = 64, .sliderWidth = 192};
        Build(std::move(rows));
    }
};
constinit const TFrameProc<> DlgDevSoundPageProc = FrameProcOf<CTuningPage>("DlgDevSoundPage");

class CDevSoundWindow final : public CFrameClass {
    static constexpr float WIDTH = 404, SCREEN_MARGIN = 20;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP;
        return UiCtlTipProc();
    }

    // The page is taller than a small screen, so it scrolls.
    void OnFrameCreate() {
        FrameSetTitle(m_frame, Literal(u"DlgDevSound"));
        Create(0, UiCtlViewProc({0, DlgDevSoundPageProc()}),
               FRAME_STYLE_FILL_PARENT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameSetPosSize(m_frame, {SCREEN_MARGIN, SCREEN_MARGIN},
                        {WIDTH, FrameGetScreenSize().y - 2 * SCREEN_MARGIN});
    }
};

}  // namespace

constinit const TFrameProc<> DlgDevSoundProc = FrameProcOf<CDevSoundWindow>("DlgDevSound");
