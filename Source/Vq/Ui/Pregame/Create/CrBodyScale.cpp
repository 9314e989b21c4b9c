// The slider for the character's height: a measuring rod at the screen's right edge, whose arm rests on the
// character's head.
#include "Engine/Controls/Value/CtlSlider.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Ui/Pregame/Create/CrPanels.h"
#include "Vq/Ui/Pregame/Msg/PregameMsg.h"

namespace {

constexpr float ARM_HEIGHT = 32, ROD_WIDTH = 16, MARKER_WIDTH = 32;

class CScaleSlider final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_SLIDER_STYLE_VERTICAL;
        return CtlSliderProc({CR_BODY_SCALE_MIN, CR_BODY_SCALE_MAX});
    }
    void OnFrameCreate() { FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE); }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element != CTL_SLIDER_ELEMENT_THUMB) return;
        constexpr float GRIP_WIDTH = 87;
        const FrameArt arm = {PICTURE_CREATE_ARM, GR_TEXOP_BLEND, GR_TEXFLAG_TRANSFORM | GR_TEXFLAG_CLAMP};
        model = m_arm = FrameAddArtFrame(m_frame, draw.rect, {1, 1, GRIP_WIDTH, 1}, arm, draw.layer);
        OnFramePrepare(0);
    }

    // The grip sways to be noticed.
    void OnFramePrepare(float seconds) override {
        constexpr float RADIANS_A_SECOND = 5.737337f, REACH = 0.011021f;
        m_phase = std::fmod(m_phase + RADIANS_A_SECOND * seconds, 2 * MATH_PI);
        if (m_arm)
            GrModelSetTexMatrix(m_arm, 0, GrMatrixFromTexRows({1, 0, REACH * std::sin(m_phase)}, {0, 1, 0}));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_SLIDER_MSG_GET_METRICS, [&](CtlSliderMetrics& metrics) {
            metrics = {ROD_WIDTH, {FrameGetClientSize(m_frame).x, ARM_HEIGHT}};
            Stop();
        });
    }

private:
    HGrModel m_arm;
    float m_phase = 0;
};
constinit const TFrameProc<> CrScaleSliderProc = FrameProcOf<CScaleSlider>("CrScaleSlider");

class CMarker final : public CFrameClass {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            FrameAddArtFrame(m_frame, update.frameRect, PICTURE_CREATE_MARKER, FRAME_CONTENT_DECORATION);
    }
};
constinit const TFrameProc<> CrSliderMarkerProc = FrameProcOf<CMarker>("CrSliderMarker");

class CrBodyScale final : public CFrameClass {
    enum : uint32_t { LABEL, SLIDER, MARKER };
    static constexpr float FADE_SECONDS = 1;

public:
    void OnFrameCreate(CrContext* context) {
        m_context = context;
        FrameIgnoreMouse(m_frame);
        // A plain label, since CrLabelProc is for headings of what opens.
        const FrameId label =
            Create(LABEL, CtlTextProc(TextEncodeId(TEXT_CREATE_HEIGHT)),
                   FRAME_STYLE_HIDDEN | CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER, u"Label");
        FrameSetTextStyle(label, TEXT_STYLE_HEADER2);
        CtlTextSetColor(label, UI_COLOR_GOLD);
        CtlTextSetFontFlags(label, GR_FONT_FLAG_SHADOW);
        FrameIgnoreMouse(label);
        FrameIgnoreMouse(Create(MARKER, CrSliderMarkerProc(), FRAME_STYLE_HIDDEN, u"SliderMarker"));
        FrameSetLayer(Create(SLIDER, CrScaleSliderProc(), FRAME_STYLE_HIDDEN, u"ScaleSlider"), 1);
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, CR_MSG_APPEARANCE_CHANGED, CR_MSG_SEX_CHANGED);
        ShowScale();
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, {update.size.x - ROD_WIDTH, 0, update.size.x, update.size.y},
                        PICTURE_CREATE_ROD, FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameShow(bool show) override {
        if (show) FrameFadeOpacity(m_frame, 0, 1, FADE_SECONDS, FRAME_FADE_FROM_SOURCE);
    }
    void OnFrameLayout(const FrameMsgLayout&) override { m_placedTop.reset(); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const auto* moved : {&CTL_SLIDER_NOTIFY_CHANGED, &CTL_SLIDER_NOTIFY_RELEASED})
            notify.On(SLIDER, *moved, [&](int32_t scale) {
                m_context->SetAppearanceProperty(CHAR_APPEARANCE_HEIGHT, CrAppearancePackBodyScale(scale));
                UiPlaySound(SOUND_CREATE_NOTCH);
            });
    }

    void OnFramePrepare(float) override {
        if (!FrameIsVisible(m_frame)) return;
        const auto [low, high] = FrameSendMsg(m_context->GetPregameFrame(), UI_PREGAME_MSG_GET_SCREEN_RANGE);
        const bool isOnScreen = low != high && low >= -1 && high <= 1;
        if (std::exchange(m_isOnScreen, isOnScreen) != isOnScreen)
            for (const uint32_t code : {LABEL, SLIDER, MARKER}) {
                FrameShow(Child(code), true);
                FrameFadeOpacity(Child(code), !isOnScreen, isOnScreen, FADE_SECONDS, FRAME_FADE_FROM_SOURCE);
            }
        // Small motions of the figure don't move the rod, or it would slip from under the pointer.
        constexpr float SMALL_SHARE = 0.1f;
        if (isOnScreen &&
            (!m_placedTop || std::abs(high - *m_placedTop) > SMALL_SHARE * std::abs(*m_placedTop)))
            PlaceSlider(low, high);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CR_MSG_APPEARANCE_CHANGED, [&] { ShowScale(); });
        msg.On(CR_MSG_SEX_CHANGED, [&] { ShowScale(); });
    }

private:
    void ShowScale() const {
        CtlSliderSetValue(Child(SLIDER), CrAppearanceGetBodyScale(m_context->GetAppearanceWord()));
    }

    void PlaceSlider(float low, float high) {
        constexpr Coord2f LABEL_CORNER = {-144, 82};
        m_placedTop = high;
        const FrameId screen = FrameGetParent(m_frame);
        const auto toLocal = [&](float y) {
            return FrameConvertPoint(screen, FrameNdcToLocal(screen, {0, y}), m_frame).y;
        };
        const float width = FrameGetClientSize(m_frame).x, bottom = toLocal(low),
                    height = toLocal(high) - bottom;
        // The arm's upper edge is at the height that it shows.
        FrameSetPosSize(Child(SLIDER), {0, bottom - 1.5f * ARM_HEIGHT}, {width, height + ARM_HEIGHT});
        FrameSetPosSize(Child(MARKER), {width - MARKER_WIDTH, bottom - ARM_HEIGHT}, {MARKER_WIDTH, height});
        FrameSetPosSize(Child(LABEL), LABEL_CORNER + Coord2f{width, bottom},
                        FrameMeasureUnbounded(Child(LABEL)));
    }

    CrContext* m_context = nullptr;
    bool m_isOnScreen = false;
    std::optional<float> m_placedTop;  // in normalised device coordinates
};

}  // namespace

constinit const CrPanelProc CrBodyScaleProc = FrameProcOf<CrBodyScale>("CrBodyScale");
