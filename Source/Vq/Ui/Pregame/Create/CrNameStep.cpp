// The panels of the last step: the name, the mode of play, and the camera's help.
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Pregame/Create/CrPanels.h"
#include "Vq/Ui/Widgets/UiNameCreator.h"

namespace {

constexpr float PADDING = 14;

class CrName final : public CUiPanel {
public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(CrContext* context) {
        m_context = context;
        AddText(CR_NAME_LABEL, TEXT_CREATE_NAME, {.textStyle = TEXT_STYLE_HEADER1, .color = UI_COLOR_GOLD});
        Create(CR_NAME_ENTRY, UiNameCreatorProc(NAME_CREATOR_CHARACTER), FRAME_STYLE_MEASURED);
    }

    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(CR_NAME_LABEL));
        margins.Shrink(4, FRAME_MARGINS_TOP);
        margins.Shrink(16, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(CR_NAME_ENTRY));
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CR_NAME_ENTRY, UI_NAME_CREATOR_NOTIFY_CHANGED, [&] {
            UiPlaySound(SOUND_CREATE_TYPED);
            m_context->SetNameValid(UiNameCreatorIsValid(Child(CR_NAME_ENTRY)));
        });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] { FrameAddClass(m_frame, UiArtPanelProc()); });
    }

private:
    CrContext* m_context = nullptr;
};

struct PlayMode {
    ECreateFlags flag;
    TextId label, tip;
    EUiModeIcon icon;
};
constexpr PlayMode PLAY_MODES[] = {
    {CREATE_FLAG_FIRST_RULE, TEXT_MODE_FIRST_RULE, TEXT_CREATE_FIRST_RULE_TIP, UI_MODE_ICON_FIRST_RULE},
    {CREATE_FLAG_SECOND_RULE, TEXT_MODE_SECOND_RULE, TEXT_CREATE_SECOND_RULE_TIP, UI_MODE_ICON_SECOND_RULE},
};

// A check box with the mode's icon between its mark and its caption.
class CModeBox final : public CFrameClass {
    enum { ICON };

public:
    static FrameRecipe Base(const PlayMode& mode, uint32_t& styles) {
        styles |= CTL_BTN_STYLE_CHECK;
        return UiCtlBtnProc(TextEncodeId(mode.label));
    }

    void OnFrameCreate(const PlayMode& mode) { FrameIgnoreMouse(Create(ICON, UiCtlModeIconProc(mode.icon))); }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const CtlBtnMetrics metrics = CtlBtnGetMetrics(m_frame);
        const float size = layout.size.y;
        FrameSetPosSize(Child(ICON), {metrics.markSize.x + (metrics.markGap - size) / 2, 0}, {size, size});
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_BTN_MSG_GET_METRICS, [&](CtlBtnMetrics& metrics) {
            PassOn();
            metrics.markGap += metrics.markGap + metrics.markSize.x;
        });
    }
};
constinit const TFrameProc<PlayMode> CrModeBoxProc = FrameProcOf<CModeBox>("CrModeBox");

class CrModes final : public CtlInstance {
    static constexpr uint32_t COUNT = std::size(PLAY_MODES);

public:
    static FrameRecipe Base() { return UiArtPanelProc(); }

    void OnFrameCreate(CrContext* context) {
        m_context = context;
        for (uint32_t code = 0; code < COUNT; ++code) {
            const FrameId box = Create(code, CrModeBoxProc(PLAY_MODES[code]), FRAME_STYLE_MEASURED);
            FrameSetTip(box, UI_TIP_STYLE_NARROW, UiTipTextProc(TextEncodeId(PLAY_MODES[code].tip)));
            FrameSetTipPlacement(box, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT);
        }
        FrameRegisterMsg(m_frame, CR_MSG_CHAPTER_CHANGED, CR_MSG_FLAGS_CHANGED);
        Refresh();
    }

    void BuildLayout(Ui::CLayout& layout) override {
        const auto addRows = [&] {
            for (uint32_t code = 0; code < COUNT; ++code)
                layout.AddChild(code, PLACE_LEFT, PLACE_TOP).SetSpacing({0, 2, 0, 2});
        };
        layout.Column(PLACE_FILL, PLACE_TOP, addRows)
            .SetSpacing({PADDING, PADDING / 2, PADDING, PADDING / 2});
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent&) override {
        if (m_context->IsPvp()) Stop();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (uint32_t code = 0; code < COUNT; ++code)
            notify.On(code, CTL_BTN_NOTIFY_CLICKED,
                      [&] { m_context->SetFlags(PLAY_MODES[code].flag, CtlBtnIsChecked(Child(code))); });
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* change : {&CR_MSG_CHAPTER_CHANGED, &CR_MSG_FLAGS_CHANGED})
            msg.On(*change, [&] { Refresh(); });
    }

private:
    void Refresh() const {
        for (uint32_t code = 0; code < COUNT; ++code) {
            const ECreateFlags flag = PLAY_MODES[code].flag;
            const bool isOffered =
                !m_context->IsPvp() && (flag != CREATE_FLAG_SECOND_RULE || m_context->GetChapter() == 1);
            FrameShow(Child(code), isOffered);
            CtlBtnSetChecked(Child(code), m_context->TestFlags(flag));
        }
    }

    CrContext* m_context = nullptr;
};

class CCameraHelp final : public CUiPanel {
    enum : uint32_t { TEXT, IMAGE };

public:
    static FrameRecipe Base() { return UiArtPanelProc(); }

    void OnFrameCreate() {
        AddText(TEXT, TEXT_CREATE_CAMERA_HELP,
                {.color = UI_COLOR_WHITE, .fontFlags = GR_FONT_FLAG_SHADOW, .name = u"TxtHelp"});
        Create(IMAGE,
               CtlImgProc({UiArtCreateMaterial(UiArtLoadTexture(PICTURE_CREATE_MOUSE), GR_TEXFLAG_FADED),
                           {64, 128}}),
               0, u"ImgHelp");
        FrameSetForm(m_frame, u"CharCreate-CameraHelp");
    }
};

}  // namespace

constinit const CrPanelProc CrNameProc = FrameProcOf<CrName>("CrName");
constinit const CrPanelProc CrModesProc = FrameProcOf<CrModes>("CrModes");
constinit const CrPanelProc CrCameraHelpProc = FrameProcOf<CCameraHelp>("CrCameraHelp");
