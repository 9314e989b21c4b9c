#include "Vq/Ui/Game/Chat/GmChat.h"

#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Comm/Assets.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Name/GmChatText.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Chat/Assets.h"
#include "Vq/Ui/Game/Chat/GmChatControls.h"
#include "Vq/Ui/Game/Chat/GmChatLog.h"
#include "Vq/Ui/Game/Chat/GmChatText.h"
#include "Vq/Ui/Game/Chat/GmChatWords.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/GmChatMsg.h"
#include "Vq/Ui/Msg/UiMsgFriend.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"

namespace {

// Preferences store the values of both enums.
enum EChatState : uint32_t { CHAT_STATE_HIDDEN, CHAT_STATE_WINDOW, CHAT_STATE_LINE, CHAT_STATES };
enum EChatTab : uint32_t { TAB_LOCAL, TAB_ALLIANCE, TAB_GUILD, TAB_PARTY, TAB_TRADE, TAB_WHISPER, CHAT_TABS };

struct Tab {
    ECommMark mark;
    TextId caption;
    uint32_t key;  // together with Shift
    uint32_t color;
};
constexpr Tab TABS[CHAT_TABS] = {
    {COMM_MARK_LOCAL, TEXT_CHAT_TAB_LOCAL, '1', 0xFFFFFFFF},
    {COMM_MARK_ALLIANCE, TEXT_CHAT_TAB_ALLIANCE, '5', 0xFFFFC060},
    {COMM_MARK_GUILD, TEXT_CHAT_TAB_GUILD, '2', 0xFF00FF60},
    {COMM_MARK_PARTY, TEXT_CHAT_TAB_PARTY, '3', 0xFF80C0FF},
    {COMM_MARK_TRADE, TEXT_CHAT_TAB_TRADE, '4', 0xFFFFC0C4},
    {COMM_MARK_WHISPER, TEXT_CHAT_TAB_WHISPER, KEY_APOSTROPHE, 0xFFE0E0E0},
};
constexpr EChatTab TAB_ORDER[] = {TAB_LOCAL, TAB_GUILD, TAB_PARTY, TAB_TRADE, TAB_ALLIANCE, TAB_WHISPER};

// Lengths in characters. A whisper's recipient and comma count as part of its text.
constexpr size_t TEXT_MAX = 120, NAME_MAX_LENGTH = 19;

EChatTab FindTab(uint32_t key) {
    return static_cast<EChatTab>(std::ranges::find(TABS, key, &Tab::key) - TABS);
}
bool IsFirstUse() { return MissionCliIsInOutpost() && PrefGetFlag(PREF_FLAG_HINT_CHAT); }

class CChat final : public CFrameClass {
    enum { BUTTON, MESSAGE, NAME, FILTERS, LOG, TAB_STRIP };

public:
    static FrameRecipe Base() { return UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK); }

    void OnFrameCreate() {
        CreateChildren();
        EnableTabs(GuildCliGetPlayerGuildId() != 0);
        const ChatFragment message = ChatEditGetMessage(), name = ChatEditGetWhisperName();
        CtlEditSetText(Child(NAME), name.text.empty() ? ChatEditGetWhisperPartner() : name.text);
        SetMessage(message.text);

        auto state = static_cast<EChatState>(PrefGetValue(PREF_VALUE_CHAT_STATE));
        if (state >= CHAT_STATES) state = CHAT_STATE_HIDDEN;
        if (state == CHAT_STATE_HIDDEN && IsFirstUse()) state = CHAT_STATE_LINE;
        const auto tab = static_cast<EChatTab>(PrefGetValue(PREF_VALUE_CHAT_TAB));
        SetState(state, ChooseTab(tab == TAB_WHISPER && IsEmpty(NAME) ? TAB_LOCAL : tab));
        if (message.hadFocus && !message.text.empty()) m_regainsFocus = Child(MESSAGE);
        if (name.hadFocus && !name.text.empty()) m_regainsFocus = Child(NAME);
        if (m_regainsFocus) FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);

        CtlEditAutoCompleteSetCandidates(Child(NAME), ChatEditGetNameSet());
        for (const Tab& each : TABS) FrameRegisterHotKey(m_frame, each.key, FRAME_KEY_SHIFT);
        FrameRegisterHotKey(m_frame, CONST_KEY_CHAT_COMMAND, FRAME_KEY_ANY_MODIFIERS);
        FrameRegisterMsg(m_frame, UI_MSG_CHAT_NAME_SET, UI_MSG_GUILD_JOINED, UI_MSG_GUILD_CLEARED,
                         UI_MSG_CHAT_INSERT_LINK, UI_MSG_CHAT_WHISPER);
    }

    // Returns the focus to the edit line once it is visible: a loading screen may still cover it.
    void OnFramePrepare(float) override {
        if (!FrameIsVisible(m_regainsFocus) && FrameIsShown(m_regainsFocus)) return;
        FrameSetFocus(m_regainsFocus);
        FrameUnregisterMsg(m_frame, FRAME_MSG_PREPARE);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = available; }
    void Arrange(CFrameMargins& margins) override {
        constexpr float lineHeight = 26, nameWidth = 160;
        constexpr uint32_t fromLeft = FRAME_MARGINS_LEFT | FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CONSUME_X;
        CFrameMargins line = margins;
        line.Place(Child(BUTTON), fromLeft, {FrameExactly(lineHeight), FrameExactly(lineHeight)});
        line.Shrink(2, FRAME_MARGINS_LEFT);
        if (m_tab == TAB_WHISPER)
            line.Place(Child(NAME), fromLeft, {FrameExactly(nameWidth), FrameExactly(lineHeight)});
        line.Place(Child(MESSAGE), FRAME_MARGINS_FILL_X | FRAME_MARGINS_BOTTOM,
                   {.height = FrameExactly(lineHeight)});
        margins.Shrink(lineHeight, FRAME_MARGINS_BOTTOM);
        // The tabs' room is always kept free, so that the log's lines don't move under the pointer when the
        // tabs appear.
        CFrameMargins tabs = margins;
        margins.Shrink(tabs.PlaceBottomRow(Child(TAB_STRIP)).Height(), FRAME_MARGINS_BOTTOM);
        if (m_state == CHAT_STATE_WINDOW) margins.PlaceRow(Child(FILTERS));
        margins.Shrink(3, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_TOP);
        margins.Place(Child(LOG), FRAME_MARGINS_FILL);
    }

    // Only the full window has a background.
    void OnFrameUpdateContent(const FrameMsgUpdateContent&) override {
        if (m_state != CHAT_STATE_WINDOW) Stop();
    }
    void OnFrameDrawElement(const FrameMsgDrawElement&, HGrModel&) override {
        if (m_state != CHAT_STATE_WINDOW) Stop();
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key != CONST_KEY_CHAT_COMMAND) return SelectTab(FindTab(key.key));
        Open(CHAT_STATE_LINE, m_tab);
        SetMessage(std::u16string(1, COMM_MARK_COMMAND));
        FrameSetFocus(Child(MESSAGE));
    }
    // Ignores the character that the tab's key has typed.
    void OnFrameChar(const FrameMsgChar&) override { FrameUnregisterAllKeys(m_frame); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BUTTON, CTL_BTN_NOTIFY_CLICKED, [&] {
            SetState(m_state == CHAT_STATE_HIDDEN ? CHAT_STATE_WINDOW : CHAT_STATE_HIDDEN, m_tab);
        });
        notify.On(LOG, CHAT_LOG_NOTIFY_WHISPER, [&](std::u16string_view name) { StartWhisper(name); });
        notify.On(TAB_STRIP, CTL_PAGE_NOTIFY_SHOWN, [&](uint32_t tab) {
            SetState(m_state, static_cast<EChatTab>(tab));
            Focus();
        });
        if (notify.childCode == MESSAGE || notify.childCode == NAME) OnEditNotify(notify);
    }

    void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
        notify.On(FRAME_NOTIFY_DESTROYED, [&] {
            ChatEditSetMessage({CtlEditGetText(Child(MESSAGE)), m_typesIn == MESSAGE});
            ChatEditSetWhisperName({CtlEditGetText(Child(NAME)), m_typesIn == NAME});
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CHAT_MSG_CLOSE, [&] { SetState(CHAT_STATE_HIDDEN, m_tab); });
        msg.On(CHAT_MSG_FOCUS, [&] { Focus(); });
        msg.On(CHAT_MSG_IS_CLOSED, [&](bool& isClosed) { isClosed = m_state == CHAT_STATE_HIDDEN; });
        msg.On(CHAT_MSG_OPEN_WINDOW, [&] { Open(CHAT_STATE_WINDOW, m_tab); });
        msg.On(CHAT_MSG_OPEN_LINE, [&] { Open(CHAT_STATE_LINE, m_tab); });
        const auto startWhisper = [&](std::u16string_view name) { StartWhisper(name); };
        msg.On(CHAT_MSG_WHISPER, startWhisper);
        msg.On(UI_MSG_CHAT_WHISPER, startWhisper);
        msg.On(UI_MSG_CHAT_NAME_SET, [&](std::span<const CodedString> names) {
            CtlEditAutoCompleteSetCandidates(Child(NAME), names);
        });
        msg.On(UI_MSG_GUILD_JOINED, [&] { EnableTabs(true); });
        msg.On(UI_MSG_GUILD_CLEARED, [&] {
            EnableTabs(false);
            SetState(m_state, ChooseTab(m_tab));
        });
        msg.On(UI_MSG_CHAT_INSERT_LINK, [&](std::u16string_view link) { InsertLink(link); });
    }

private:
    void CreateChildren() {
        Create(BUTTON,
               GmCtlPictureBtnProc({.cells = {.sheet = PICTURE_CHAT_BUTTON, .hovered = 0, .checked = 1},
                                    .margin = {2, 2, 2, 2}}),
               CTL_BTN_STYLE_CLICK_ON_PRESS, u"BtnStateSwitch");
        const FrameId message =
            Create(MESSAGE, UiCtlEditProc(), CTL_EDIT_STYLE_KEEP_SELECTION | CTL_EDIT_STYLE_ENABLE_IME,
                   u"EditMessage");
        const FrameId name =
            Create(NAME, UiCtlEditAutoProc(),
                   CTL_EDIT_AUTOCOMPLETE_STYLE_SHOW_ALWAYS | CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC |
                       CTL_EDIT_STYLE_MULTIWORD | CTL_EDIT_STYLE_CAPITALIZE | CTL_EDIT_STYLE_ENABLE_IME,
                   u"EditName");
        for (const FrameId edit : {message, name}) FrameAddClass(edit, GmChatEditClassProc());
        CtlEditSetMaxLength(name, NAME_MAX_LENGTH + 1);
        CtlEditSetHint(name, TextEncodeId(TEXT_CHAT_HINT_NAME));
        Create(FILTERS, GmChatFiltersProc(), FRAME_STYLE_PARENT_LAYOUT, u"Filters");
        Create(LOG, GmChatLogProc(), 0, u"Log");
        const FrameId strip =
            Create(TAB_STRIP, GmChatTabsProc(), CTL_PAGE_STYLE_MULTI_ROW | FRAME_STYLE_MEASURED, u"Tabs");
        for (const EChatTab tab : TAB_ORDER) {
            const bool isCrowd = tab == TAB_PARTY && MissionCliIsObserver();
            const TextId caption = isCrowd ? TEXT_CHAT_TAB_OBSERVERS : TABS[tab].caption;
            CtlPageAddPage(strip, TextEncodeId(caption), 0, tab, CtlDefProc());
        }
    }

    // Tabs and states

    void EnableTabs(bool hasGuild) {
        const auto enable = [&](EChatTab tab, bool isOn) {
            (isOn ? CtlPageEnableTab : CtlPageDisableTab)(Child(TAB_STRIP), tab);
        };
        for (const EChatTab tab : {TAB_GUILD, TAB_ALLIANCE}) enable(tab, hasGuild);
        for (const EChatTab tab : {TAB_LOCAL, TAB_TRADE}) enable(tab, !MissionCliIsObserver());
    }

    bool IsEnabled(EChatTab tab) const {
        return tab < CHAT_TABS && CtlPageIsTabEnabled(Child(TAB_STRIP), tab);
    }

    // TAB_PARTY is never disabled.
    EChatTab ChooseTab(EChatTab wanted) const {
        for (const EChatTab tab : {wanted, TAB_LOCAL, TAB_ALLIANCE, TAB_GUILD})
            if (IsEnabled(tab)) return tab;
        return TAB_PARTY;
    }

    void SetState(EChatState state, EChatTab tab) {
        if (state == m_state && tab == m_tab) return;
        if (state != m_state) {
            PrefSetValue(PREF_VALUE_CHAT_STATE, state);
            FrameSendMsg(Child(LOG), CHAT_LOG_MSG_SET_ACTIVE, state == CHAT_STATE_WINDOW);
        }
        if (tab != m_tab && m_tab != CHAT_TABS) PrefSetValue(PREF_VALUE_CHAT_TAB, tab);
        m_state = state;
        m_tab = tab;

        const bool isOpen = state != CHAT_STATE_HIDDEN;
        FrameShow(Child(FILTERS), state == CHAT_STATE_WINDOW);
        FrameShow(Child(MESSAGE), isOpen);
        FrameShow(Child(NAME), isOpen && tab == TAB_WHISPER);
        FrameShow(Child(TAB_STRIP), isOpen);
        CtlBtnSetChecked(Child(BUTTON), isOpen);
        CtlPageShowPage(Child(TAB_STRIP), tab);
        GmTakeMouse(m_frame, state == CHAT_STATE_WINDOW);
        FrameClearContent(m_frame);
        FrameInvalidateLayout(m_frame);
        UpdateHint();
        CheckText();
    }

    // An open window stays as it is.
    void Open(EChatState state, EChatTab tab) {
        SetState(m_state == CHAT_STATE_HIDDEN ? state : m_state, tab);
    }
    void Focus() { FrameSetFocus(Child(m_tab == TAB_WHISPER && IsEmpty(NAME) ? NAME : MESSAGE)); }

    void SelectTab(EChatTab tab) {
        if (!IsEnabled(tab)) return;
        if (tab == TAB_WHISPER) return StartWhisper({});
        Open(CHAT_STATE_LINE, tab);
        SetMessage({});
        Focus();
    }

    void StartWhisper(std::u16string_view name) {
        if (!name.empty() || IsEmpty(NAME))
            CtlEditSetText(Child(NAME), name.empty() ? ChatEditGetWhisperPartner() : ChatCopyName(name));
        Open(CHAT_STATE_LINE, TAB_WHISPER);
        SetMessage({});
        Focus();
    }

    // How to begin is said only until the player has.
    void UpdateHint() {
        CtlEditSetHint(Child(MESSAGE), m_tab == TAB_WHISPER ? TextEncodeId(TEXT_CHAT_HINT_MESSAGE)
                                       : IsFirstUse()       ? TextEncodeId(TEXT_CHAT_HINT_FIRST)
                                                            : CodedView());
    }

    // Edit lines

    bool IsEmpty(uint32_t edit) const { return !CtlEditGetTextLength(Child(edit)); }
    std::u16string GetRecipient() const { return m_tab == TAB_WHISPER ? CtlEditGetText(Child(NAME)) : u""; }
    size_t GetRoom() const { return m_tab == TAB_WHISPER ? TEXT_MAX - 1 - GetRecipient().size() : TEXT_MAX; }

    void SetMessage(std::u16string_view text) {
        CtlEditSetMaxLength(Child(MESSAGE), TEXT_MAX + 1);
        CtlEditSetText(Child(MESSAGE), text);
        CheckText();
    }

    void OnEditNotify(const FrameNotifyMsg& notify) {
        const uint32_t edit = notify.childCode;
        // If a line loses the focus because the map ends, it gets it back on the next one.
        notify.On(CTL_EDIT_NOTIFY_FOCUS, [&] { m_typesIn = edit; });
        notify.On(CTL_EDIT_NOTIFY_BLUR, [&] {
            if (FrameIsVisible(notify.frame) && !FrameIsDestroying(FrameGetParent(m_frame)))
                m_typesIn.reset();
        });
        notify.On(CTL_EDIT_NOTIFY_CHANGED, [&] { CheckText(); });
        notify.On(CTL_EDIT_NOTIFY_TAB, [&] { FrameSetFocus(Child(edit == NAME ? MESSAGE : NAME)); });
        notify.On(CTL_EDIT_NOTIFY_ESCAPE, [&] { Leave(edit); });
        notify.On(NAME, CTL_EDIT_NOTIFY_ENTER, [&] { IsEmpty(NAME) ? Leave(NAME) : Focus(); });
        notify.On(MESSAGE, CTL_EDIT_NOTIFY_ENTER, [&] {
            if (m_failures) return;
            Send();
            Leave(MESSAGE);
        });
        notify.On(CHAT_EDIT_NOTIFY_KEY, [&](const FrameMsgKey& key) { OnEditKey(edit, key); });
    }

    void OnEditKey(uint32_t edit, const FrameMsgKey& key) {
        if (edit == MESSAGE && (key.key == KEY_UP || key.key == KEY_DOWN)) {
            if (const auto line = key.key == KEY_UP ? ChatEditHistoryOlder() : ChatEditHistoryNewer())
                SetMessage(*line);
        } else if (IsEmpty(edit) && key.modifiers & KEY_MODIFIER_SHIFT && FindTab(key.key) != CHAT_TABS) {
            SelectTab(FindTab(key.key));
            FrameSetKeyCapture(m_frame, FRAME_KEY_PRIORITY | FRAME_KEY_ANY_MODIFIERS);
        }
    }

    void Leave(uint32_t edit) {
        if (edit == MESSAGE) {
            SetMessage({});
            ChatEditHistoryReset();
        }
        if (FrameHasFocus(Child(edit))) FrameSetFocus({});
        if (m_state == CHAT_STATE_LINE) SetState(CHAT_STATE_HIDDEN, m_tab);
    }

    void Send() {
        const std::u16string typed = CtlEditGetText(Child(MESSAGE)), recipient = GetRecipient();
        const std::u16string line = GmChatCompose(TABS[m_tab].mark, recipient, typed);
        if (line.empty()) return;
        ChatEditHistoryAdd(typed);
        if (!GmChatDoWord(typed, recipient)) {
            PrefSetValue(PREF_VALUE_CHAT_TAB, m_tab);
            CommCliSendText(line, typed.starts_with(COMM_MARK_COMMAND) ? AvGetManualTarget() : 0);
        }
        if (IsFirstUse()) PrefSetFlag(PREF_FLAG_HINT_CHAT, false);
        UpdateHint();
    }

    // Marks characters that the readers of the line couldn't see.
    void CheckText() {
        if (m_tab == CHAT_TABS) return;
        const FrameId edit = Child(MESSAGE);
        CtlEditSetMaxLength(edit, GetRoom() + 1);
        const std::u16string typed = CtlEditGetText(edit);
        const bool staysInDistrict = m_tab == TAB_LOCAL || m_tab == TAB_PARTY || m_tab == TAB_TRADE;
        const ChatText checked = GmChatTextFilter(
            typed, TEXT_MAX + 2, static_cast<ETextLanguage>(MissionCliGetDistrictLanguage()),
            !staysInDistrict || MissionCliIsObserver() || MissionCliDistrictAllowsAnyScript());
        TArray<uint32_t> marks;
        for (size_t i = 0; checked.failureFlags && i < typed.size(); ++i)
            marks.Add(i >= checked.filtered.size() || checked.filtered[i] != typed[i]);
        CtlEditSetCharAttributes(edit, marks);

        const bool isPlain = checked.failureFlags || typed.starts_with(COMM_MARK_COMMAND);
        FrameSendMsg(edit, CHAT_EDIT_MSG_SET_COLOR, isPlain ? UI_COLOR_WHITE : TABS[m_tab].color);
        if (std::exchange(m_failures, checked.failureFlags) == checked.failureFlags) return;
        FrameSendMsg(edit, CHAT_EDIT_MSG_SET_WARNING,
                     m_failures & CHAT_TEXT_FAILURE_NO_SCRIPT      ? TEXT_COMM_BAD_CHARACTERS.id
                     : m_failures & CHAT_TEXT_FAILURE_OTHER_SCRIPT ? TEXT_CHAT_OTHER_SCRIPT.id
                                                                   : TEXT_ID_NONE);
    }

    void InsertLink(std::u16string_view link) {
        Open(CHAT_STATE_WINDOW, m_tab);
        const std::u16string text = CtlEditGetText(Child(MESSAGE)).append(link);
        if (text.size() > GetRoom())
            return CommCliPostCodedText(COMM_TYPE_ERROR, TextEncodeId(TEXT_CHAT_LINK_TOO_LONG));
        SetMessage(text);
    }

    // Neither state nor tab is set until the window has been built.
    EChatState m_state = CHAT_STATES;
    EChatTab m_tab = CHAT_TABS;
    uint32_t m_failures = 0;            // EChatTextFailureFlags
    std::optional<uint32_t> m_typesIn;  // the edit line with the focus
    FrameId m_regainsFocus;
};

}  // namespace

constinit const TFrameProc<> GmChatProc = FrameProcOf<CChat>("GmChat");
