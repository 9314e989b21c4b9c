#include "Vq/Ui/Game/Talk/GmNpc.h"

#include "Base/Services/Url.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Gadget/Cli/GadgetCli.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Talk/GmNpcOption.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

constexpr float GAP = 4;
constexpr uint32_t REPLY_BACK = 127, REPLY_CLOSE = 128, REPLY_ONWARD = 130;

constexpr TFrameMsg<uint32_t> PAGE_MSG_REPLY;
constexpr TFrameMsg<FrameNothing, FrameId> PAGE_MSG_GET_FIRST_OPTION;
constexpr TFrameNotify<> PAGE_NOTIFY_CLOSE;
constexpr TFrameNotify<UiNpcOption> PAGE_NOTIFY_BUTTON;

// The type of link for a reply within the text.
uint32_t GetLinkType(uint32_t reply) {
    constexpr uint32_t plain = 11, close = 15, onward = 21, back = 26;
    return reply == REPLY_BACK ? back : reply == REPLY_CLOSE ? close : reply == REPLY_ONWARD ? onward : plain;
}

class CPage final : public CUiPanel {
    enum { TEXT, OPTION, LINK };  // there may be many children with code OPTION or LINK

public:
    void OnFrameCreate(const UiNpcInteract& talk) {
        m_speaker = talk.kind;
        AddMarkup(TEXT, talk.text, {.color = UI_COLOR_TEXT, .styles = CTL_TEXTML_STYLE_HIDE_LINKS});
        FrameRegisterMsg(m_frame, UI_MSG_NPC_OPTION, UI_MSG_URL_DECLINED, UI_MSG_URL_OPENED);
    }

    void Arrange(CFrameMargins& margins) override {
        const float optionWidth = std::min(margins.GetRect().Width(), 250.0f);
        margins.PlaceRow(Child(TEXT));
        margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        for (const FrameId option : GetOptions()) {
            margins.PlaceCenteredRow(option, {.width = FrameExactly(optionWidth)});
            margins.Shrink(GAP, FRAME_MARGINS_TOP);
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_NPC_OPTION, [&](const UiNpcOption& option) {
            option.type == CHAR_DIALOG_OPTION_BUTTON ? FrameNotify(m_frame, PAGE_NOTIFY_BUTTON, option)
                                                     : AddOption(OPTION, option);
        });
        msg.On(PAGE_MSG_REPLY, [&](uint32_t reply) { Reply(reply); });
        msg.On(PAGE_MSG_GET_FIRST_OPTION, [&](FrameId& first) {
            if (const TArray<FrameId> options = GetOptions(); !options.IsEmpty()) first = options[0];
        });
        if ((msg.Is(UI_MSG_URL_DECLINED) || msg.Is(UI_MSG_URL_OPENED)) && m_replyAfterLink)
            Reply(*m_replyAfterLink);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TEXT, CTL_TEXTML_NOTIFY_LINKS, [&](const TArray<CtlTextMlLink>& links) {
            while (const FrameId old = Child(LINK)) FrameDestroy(old);
            for (const CtlTextMlLink& link : links)
                AddOption(LINK, {GetLinkType(link.id), TextEncodeId(TEXT_ID_LITERAL, link.text), link.id, 0});
        });
        notify.On(NPC_OPTION_NOTIFY_CHOSEN, [&](const UiNpcOption& option) {
            const bool opensPage = option.type == CHAR_DIALOG_OPTION_LINK && option.extra != URL_ID_NONE &&
                                   option.extra < URL_IDS;
            if (!opensPage || option.reply == REPLY_CLOSE) return Reply(option.reply);
            m_replyAfterLink = option.reply;
            UiOpenUrlById(option.extra);
        });
    }

private:
    TArray<FrameId> GetOptions() const {
        TArray<FrameId> options = CtlGetChildren(m_frame);
        options.RemoveIf([](FrameId child) { return FrameGetChildCode(child) == TEXT; });
        return options;
    }

    // The gamepad's cursor goes to the first option.
    void AddOption(uint32_t code, const UiNpcOption& option) const {
        Create(code, GmNpcOptionProc(option), FRAME_STYLE_MEASURED);
        FrameGamepadRegister(m_frame);
    }

    void Reply(uint32_t reply) {
        if (reply == REPLY_CLOSE) return FrameNotify(m_frame, PAGE_NOTIFY_CLOSE);
        if (std::exchange(m_hasReplied, true)) return;
        if (m_speaker == UI_SPEAKER_GADGET) return CharCliGadgetReply(reply);
        CharCliDialogReply(reply);
    }

    EUiSpeaker m_speaker = UI_SPEAKER_CHAR;
    bool m_hasReplied = false;
    std::optional<uint32_t> m_replyAfterLink;
};
constinit const TFrameProc<UiNpcInteract> GmNpcPageProc = FrameProcOf<CPage>("GmNpcPage");

constexpr TFrameMsg<UiNpcOption> BUTTONS_MSG_ADD;

// The row of buttons under the page, from the right. A button's user data is its reply.
class CButtonRow final : public CUiPanel {
public:
    void Arrange(CFrameMargins& margins) override {
        for (const FrameId button : CtlGetChildren(m_frame)) {
            margins.Place(button, FRAME_MARGINS_RIGHT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X,
                          {.width = FrameAtLeast(100)});
            margins.Shrink(GAP, FRAME_MARGINS_RIGHT);
        }
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(BUTTONS_MSG_ADD, [&](const UiNpcOption& option) {
            FrameSetUserData(AddButton(0, option.text), UiNpcOption{option.type, {}, option.reply, 0});
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, NPC_OPTION_NOTIFY_CHOSEN, FrameGetUserData<UiNpcOption>(notify.frame));
        });
    }
};
constinit const TFrameProc<> ButtonRowProc = FrameProcOf<CButtonRow>("GmNpcButtons");

class CNpc final : public CUiPanel {
    enum { TITLE, BUTTONS, VIEW };

public:
    void OnFrameCreate(const UiNpcInteract& talk) {
        ASSERT(!talk.text.IsEmpty());
        if (AvValidate(talk.agent)) {
            const CodedView name = talk.kind == UI_SPEAKER_GADGET ? GadgetCliAgentGetName(talk.agent)
                                                                  : CharCliAgentGetName(talk.agent);
            AddText(TITLE, name, {.textStyle = TEXT_STYLE_HEADER2});
        }
        Create(VIEW, UiCtlViewProc({FRAME_STYLE_MEASURED, GmNpcPageProc(talk)}),
               FRAME_STYLE_MEASURED | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float leastWidth = 272, besideIt = 300;  // the title, and the HUD above and below
        const float greatestHeight = FrameGetScreenSize().y - besideIt;
        margins.PlaceRow(Child(TITLE));
        margins.PlaceBottomRow(Child(BUTTONS));
        margins.Place(Child(VIEW), FRAME_MARGINS_FILL,
                      margins.IsMeasuring()
                          ? FrameMarginsParams{FrameAtLeast(leastWidth), FrameAtMost(greatestHeight)}
                          : FrameMarginsParams{});
    }

    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        landing.redirect = Child(BUTTONS) ? FrameGetRelative(Child(BUTTONS), FRAME_REL_FIRST_CHILD)
                                          : FrameSendMsg(Child(VIEW), PAGE_MSG_GET_FIRST_OPTION);
        if (!landing.redirect) landing.redirect = Child(TITLE);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(VIEW, PAGE_NOTIFY_CLOSE, [&] { FrameClose(m_frame); });
        notify.On(VIEW, PAGE_NOTIFY_BUTTON, [&](const UiNpcOption& option) {
            if (!Child(BUTTONS)) Create(BUTTONS, ButtonRowProc(), FRAME_STYLE_MEASURED);
            FrameSendMsg(Child(BUTTONS), BUTTONS_MSG_ADD, option);
        });
        notify.On(BUTTONS, NPC_OPTION_NOTIFY_CHOSEN, [&](const UiNpcOption& option) {
            FrameSendMsg(Child(VIEW), PAGE_MSG_REPLY, option.reply);
        });
    }
};

}  // namespace

constinit const TFrameProc<UiNpcInteract> GmNpcProc = FrameProcOf<CNpc>("GmNpc");
