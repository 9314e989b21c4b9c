// The page with the guild's message of the day, and its history below.
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"
#include "Vq/Ui/Game/Guild/GuildTransaction.h"
#include "Vq/Ui/Game/Panels/GmCtlEdit.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

namespace {

// The message of the day, edited in place. New messages from others aren't shown while the player edits. His
// own shows at once when it has been sent, and goes again if the server refuses it.
class CMotd final : public CUiPanel {
    enum { TITLE, AUTHOR, MESSAGE, EDIT, CANCEL, SUBMIT };
    static constexpr size_t ROOM = 256;

public:
    void OnFrameCreate() {
        AddText(TITLE, TEXT_GUILD_MOTD_TITLE,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        AddButton(EDIT, TEXT_GUILD_MOTD_EDIT, {.classFlags = UI_CTL_BTN_SMALL});
        AddButton(SUBMIT, TEXT_OK, {.classFlags = UI_CTL_BTN_SMALL});
        AddButton(CANCEL, TEXT_CANCEL, {.classFlags = UI_CTL_BTN_SMALL});
        Create(MESSAGE, GmCtlEditProc(),
               FRAME_STYLE_PARENT_LAYOUT | CTL_EDIT_STYLE_MULTILINE | CTL_EDIT_STYLE_NO_NEWLINE |
                   CTL_EDIT_STYLE_ENABLE_IME);
        CtlEditSetMaxLength(Child(MESSAGE), ROOM);
        AddText(AUTHOR, TEXT_ID_EMPTY, {.styles = CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_RIGHT});
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_MOTD, UI_MSG_GUILD_RANK, UI_MSG_GUILD_TRANSACTION_RESULT,
                         UI_MSG_MISSION_GAME_CLOSED);
        ShowButtons();
        ShowMessage();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_GUILD_MOTD, [&](const UiGuildMotd&) { Withdraw(); });
        msg.On(UI_MSG_MISSION_GAME_CLOSED, [&] { Withdraw(); });
        msg.On(UI_MSG_GUILD_TRANSACTION_RESULT, [&](const UiGuildResult& result) {
            if (!m_sent || result.transaction != m_transaction || result.result == GUILD_RESULT_OK) return;
            Withdraw();
            UiMsgBoxCreate({}, 0, TextEncodeId(TEXT_GUILD_MOTD_REFUSED));
        });
        msg.On(UI_MSG_GUILD_RANK, [&](EGuildRank) {
            if (m_isEditing && !GuildIsOfficer()) SetEditing(false);
            ShowButtons();
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(EDIT, CTL_BTN_NOTIFY_CLICKED, [&] { SetEditing(true); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { SetEditing(false); });
        notify.On(SUBMIT, CTL_BTN_NOTIFY_CLICKED, [&] { Submit(); });
        notify.On(MESSAGE, CTL_EDIT_NOTIFY_ENTER, [&] { CtlBtnClick(Child(SUBMIT)); });
        notify.On(MESSAGE, CTL_EDIT_NOTIFY_ESCAPE, [&] { CtlBtnClick(Child(CANCEL)); });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float gap = 4;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        CFrameMargins head = margins;
        const float height = FrameMeasureUnbounded(Child(EDIT)).y;
        for (const uint32_t button : {CANCEL, SUBMIT, EDIT})
            if (GuildIsOfficer()) {
                head.Place(Child(button), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
                head.Shrink(gap, FRAME_MARGINS_RIGHT);
            }
        head.PlaceRow(Child(TITLE));
        margins.Shrink(std::max(height, FrameMeasureUnbounded(Child(TITLE)).y) + gap, FRAME_MARGINS_TOP);
        margins.PlaceBottomRow(Child(AUTHOR));
        margins.Shrink(gap, FRAME_MARGINS_BOTTOM);
        margins.Place(Child(MESSAGE), FRAME_MARGINS_FILL);
    }

private:
    void SetEditing(bool isEditing) {
        m_isEditing = isEditing;
        ShowButtons();
        ShowMessage();
        FrameSetFocus(isEditing ? Child(MESSAGE) : FrameId());
    }

    void Submit() {
        m_sent = CtlEditGetText(Child(MESSAGE));
        m_transaction = GuildTransactionMakeId();
        SetEditing(false);
        GuildCliSetMotd(std::u16string(*m_sent), m_transaction);
    }
    // Drops the sent message, so that the server's shows again.
    void Withdraw() {
        m_sent.reset();
        if (!m_isEditing) ShowMessage();
    }

    void ShowButtons() const {
        const bool isOfficer = GuildIsOfficer();
        for (const uint32_t button : {EDIT, SUBMIT, CANCEL}) {
            FrameShow(Child(button), isOfficer);
            FrameEnable(Child(button), isOfficer && m_isEditing == (button != EDIT));
        }
        FrameInvalidateLayout(m_frame);
    }
    void ShowMessage() const {
        UiGuildMotd motd = GuildCliGetMotd();
        if (m_sent) motd = {*m_sent, m_sent->empty() ? u"" : GuildCliGetCharacterName()};
        CtlEditSetText(Child(MESSAGE), motd.text);
        CtlEditSetReadOnly(Child(MESSAGE), !m_isEditing);
        CtlTextSetCodedText(Child(AUTHOR), m_isEditing ? TextEncodeId(TEXT_GUILD_MOTD_EDITING)
                                           : motd.author.empty()
                                               ? TextEncodeId(TEXT_ID_EMPTY)
                                               : TextEncodeId(TEXT_GUILD_MOTD_AUTHOR, motd.author));
    }

    std::optional<std::u16string> m_sent;
    uint32_t m_transaction = 0;
    bool m_isEditing = false;
};
constinit const TFrameProc<> MotdProc = FrameProcOf<CMotd>("GuildMotd");

class CStatus final : public CUiPanel {
    enum { MOTD, HISTORY };

public:
    void OnFrameCreate() {
        for (const FrameId panel : {Create(MOTD, MotdProc(), FRAME_STYLE_PARENT_LAYOUT),
                                    Create(HISTORY, GuildHistoryProc(), FRAME_STYLE_PARENT_LAYOUT)})
            FrameAddClass(panel, UiCtlPanelProc());
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float gap = 8, leastHeight = 110;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        const float height = std::max(leastHeight, std::floor(layout.size.y * 0.4f));
        margins.PlaceRow(Child(MOTD), {.height = FrameExactly(height)});
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.Place(Child(HISTORY), FRAME_MARGINS_FILL);
    }
};

}  // namespace

constinit const TFrameProc<> GuildStatusProc = FrameProcOf<CStatus>("GuildStatus");
