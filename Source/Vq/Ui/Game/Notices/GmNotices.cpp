#include "Vq/Ui/Game/Notices/GmNotices.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Notices/Assets.h"
#include "Vq/Ui/Game/Notices/GmQueuedMessage.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Widgets/UiPlacementContainer.h"

namespace {

CodedView OrNothing(CodedView text) { return text.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : text; }

class CNotifyText final : public CGmQueuedMessage {
    enum { TEXT };
    static constexpr float SECONDS_MIN = 4;

public:
    void OnFrameCreate(const CodedString& text) {
        FrameIgnoreMouse(m_frame);
        AddText(TEXT, OrNothing(text),
                {TEXT_STYLE_HEADER2, UI_COLOR_TEXT, GR_FONT_FLAG_OUTLINE,
                 CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER});
    }

    void Arrange(CFrameMargins& margins) override { margins.Place(Child(TEXT), FRAME_MARGINS_CENTER); }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TEXT, CTLTEXT_NOTIFY_DECODED, [&] {
            SetSeconds(
                std::max(SECONDS_MIN, GetReadingTime(CtlTextGetDecodedText(notify.frame)) + FADE_SECONDS));
        });
    }
};

class CHint final : public CGmQueuedMessage {
    enum { TEXT, PICTURE, SKILL };
    enum { FOR_MOUSE, FOR_HANDHELD, FOR_GAMEPAD };
    static constexpr uint32_t ELEMENT_FIRST_SLOT = 6, SLOTS = 8;
    static constexpr float PICTURE_EDGE = 96, SKILL_EDGE = 64;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP;
        return UiCtlHintProc();
    }

    void OnFrameCreate(const UiMsgHint& hint) {
        // The hint may cover buttons that are needed at once.
        FrameIgnoreMouse(m_frame);
        m_element = hint.element;
        if (hint.ms) SetSeconds(static_cast<float>(hint.ms) / 1000 + FADE_SECONDS);
        FrameSetTextStyle(m_frame, TEXT_STYLE_HEADER1);
        CodedView text = hint.texts[FOR_MOUSE];
        FileId picture = hint.pictures[FOR_MOUSE];
        for (const auto& [device, isInUse] : {std::pair{FOR_HANDHELD, NetGameClientPlatformIsSteamDeck()},
                                              {FOR_GAMEPAD, FrameIsGamepadActive()}}) {
            if (isInUse && !hint.texts[device].IsEmpty()) text = hint.texts[device];
            if (isInUse && hint.pictures[device]) picture = hint.pictures[device];
        }
        if (const uint32_t slot = m_element - ELEMENT_FIRST_SLOT; slot < SLOTS)
            AddSkill(CharCliSkillbarGetSlot(CharCliAgentGetControlled(), slot).skill.skill);
        else if (picture)
            AddPicture(picture);
        FrameIgnoreMouse(AddMarkup(TEXT, OrNothing(text)));
    }

    void OnFrameRect(const FrameMsgRectChanged&) override { FrameInvalidateLayout(m_frame); }
    void Arrange(CFrameMargins& margins) override {
        const uint32_t outer = GmCornerOf(m_frame).GetOuterEdge();
        if (const FrameId image = Child(PICTURE) ? Child(PICTURE) : Child(SKILL)) {
            const FrameLength edge = FrameExactly(Child(PICTURE) ? PICTURE_EDGE : SKILL_EDGE);
            margins.Place(image, outer | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X, {edge, edge});
            margins.Shrink(4, outer);
        }
        margins.Place(Child(TEXT), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TEXT, CTL_TEXTML_NOTIFY_DECODED,
                  [&] { SetSeconds(GetReadingTime(CtlTextMlGetDecodedText(notify.frame)) + FADE_SECONDS); });
    }

private:
    void OnShown() override {
        FrameBroadcastMsg(UI_MSG_HINT_ELEMENT, m_element);
        FrameActivate(m_frame);
    }

    void AddSkill(uint32_t skill) {
        if (skill)
            FrameSendMsg(FrameIgnoreMouse(Create(SKILL, GmCtlSkImageProc())),
                         GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
    }

    void AddPicture(FileId file) {
        if (const HGrTexture texture = UiArtLoadTexture(file))
            Create(PICTURE,
                   CtlImgProc({UiArtCreateMaterial(texture, GR_TEXFLAG_FADED), {PICTURE_EDGE, PICTURE_EDGE}}),
                   CTL_IMG_STYLE_FIT);
    }

    uint32_t m_element = 0;
};

struct BlurbRow {
    CharBlurb blurb;
    bool isFirst;
};

class CBlurbRow final : public CUiPanel {
    enum { TEXT, BULLET };

public:
    void OnFrameCreate(const BlurbRow& row) {
        const bool isHeading = row.blurb.flags & CharMsgBlurbAdd::IS_HEADING;
        FrameSetTextStyle(FrameIgnoreMouse(m_frame), isHeading ? TEXT_STYLE_HEADER2 : TEXT_STYLE_HEADER1);
        FrameIgnoreMouse(AddMarkup(TEXT, row.blurb.text, {.color = isHeading ? UI_COLOR_GOLD : 0}));
        if (!isHeading && !row.isFirst)
            FrameSendMsg(FrameIgnoreMouse(Create(BULLET, UiCtlBulletProc(), FRAME_STYLE_MEASURED)),
                         UI_CTL_BULLET_MSG_SET_LIT, false);
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 2, 0, 2}; }
    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(BULLET), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
        margins.Place(Child(TEXT), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP);
    }
};
constinit const TFrameProc<BlurbRow> BlurbRowProc = FrameProcOf<CBlurbRow>("GmBlurbRow");

class CBlurbList final : public CFrameClass {
    enum { LIST };
    enum { TIMER_READ, TIMER_FADED };
    static constexpr float SHOWN_SECONDS = 21, FADE_SECONDS = 1, WIDTH_MAX = 500;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP;
        return UiCtlTipProc().WithFlags(UI_CTL_TIP_CLOSE);
    }

    void OnFrameCreate() {
        GmTakeMouse(m_frame, true);
        FrameIgnoreMouse(
            Create(LIST, CtlFrameListProc(),
                   FRAME_STYLE_FILL_PARENT | FRAME_STYLE_PARENT_SIZE | CTL_FRAMELIST_STYLE_OWN_WIDTH));
        for (const CharBlurb& blurb : CharCliGetBlurbs()) Add(blurb);
        if (CharCliGetBlurbs().empty()) FrameSetUserData(m_frame, UI_QUEUED_LATER);
        FrameSetOpacity(m_frame, 0);
        FrameRegisterMsg(m_frame, UI_MSG_BLURB_ADDED, UI_MSG_BLURB_CLEARED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(LIST), {std::min(available.x, WIDTH_MAX), 0});
    }
    void OnFrameClose(bool& refuse) override {
        refuse = true;
        Dismiss();
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && mouse.flags & FRAME_MOUSE_DOUBLE_CLICK) Dismiss();
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == TIMER_FADED) return FrameNotify(m_frame, UI_QUEUED_NOTIFY_HIDE);
        Yield();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_BLURB_ADDED, [&](const CharBlurb* blurb) {
            Add(*blurb);
            if (FrameNotify(m_frame, UI_QUEUED_NOTIFY_IS_ACTIVE)) return Show();
            m_ringsWhenShown = true;
            FrameNotify(m_frame, UI_QUEUED_NOTIFY_AGAIN);
        });
        msg.On(UI_MSG_BLURB_CLEARED, [&] {
            m_isStale = true;
            Yield();
        });
        msg.On(UI_QUEUED_MSG_ACTIVATED, [&] { Show(); });
        msg.On(UI_QUEUED_MSG_DEQUEUED, [&](bool& hides) {
            hides = false;
            FadeOut();
        });
    }

private:
    void Add(const CharBlurb& blurb) {
        if (std::exchange(m_isStale, false) || blurb.flags & CharMsgBlurbAdd::BEGINS_LIST) {
            CtlFrameListClear(Child(LIST));
            m_rows = 0;
        }
        if (!m_rows) m_ringsWhenShown = true;
        CtlFrameListAddItem(Child(LIST), 0, m_rows, BlurbRowProc({blurb, !m_rows}));
        ++m_rows;
    }

    void KillTimers() {
        for (const uint32_t timer : {TIMER_READ, TIMER_FADED}) FrameKillTimer(m_frame, timer);
    }

    void Show() {
        KillTimers();
        FrameFadeOpacity(m_frame, 0, 1, FADE_SECONDS);
        FrameSetTimer(m_frame, TIMER_READ, SHOWN_SECONDS);
        if (std::exchange(m_ringsWhenShown, false)) UiPlaySound(SOUND_BLURB);
        FrameActivate(m_frame);
    }

    void FadeOut() {
        KillTimers();
        FrameFadeOpacity(m_frame, 1, 0, FADE_SECONDS);
        FrameSetTimer(m_frame, TIMER_FADED, FADE_SECONDS);
    }

    void Yield() {
        FadeOut();
        FrameNotify(m_frame, UI_QUEUED_NOTIFY_YIELD);
    }

    void Dismiss() {
        KillTimers();
        GmSetOpacityAtOnce(m_frame, 0);
        FrameNotify(m_frame, UI_QUEUED_NOTIFY_FINISHED);
    }

    uint32_t m_rows = 0;
    bool m_isStale = false, m_ringsWhenShown = false;
};

}  // namespace

constinit const TFrameProc<CodedString> GmNotifyTextProc = FrameProcOf<CNotifyText>("GmNotifyText");
constinit const TFrameProc<UiMsgHint> GmHintProc = FrameProcOf<CHint>("GmHint");
constinit const TFrameProc<> GmBlurbListProc = FrameProcOf<CBlurbList>("GmBlurbList");
