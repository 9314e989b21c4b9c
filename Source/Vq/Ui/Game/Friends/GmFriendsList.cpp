#include "Vq/Ui/Game/Friends/GmFriendsList.h"

#include <bitset>

#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Name/GmName.h"
#include "Vq/Net/Cli/NetEvents.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Actions/GmCharAction.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlPersonRow.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Friends/Assets.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Widgets/Assets.h"
#include "Vq/Ui/Widgets/UiMissionImage.h"

namespace {

enum EGroup : uint32_t { GROUP_ONLINE, GROUP_OFFLINE, GROUP_IGNORED, GROUP_PARTY, GROUP_TRADE, GROUPS };

struct Group {
    TextId title;
    uint32_t color;
    uint32_t actions;
};
template <class... Actions>
constexpr uint32_t Bits(Actions... actions) {
    return ((1u << actions) | ...);
}
constexpr Group s_groups[GROUPS] = {
    {TEXT_FRIENDS_ONLINE.id, UI_COLOR_GOLD,
     Bits(CHAR_ACTION_WHISPER, CHAR_ACTION_UNFRIEND, CHAR_ACTION_IGNORE, CHAR_ACTION_RENAME)},
    {TEXT_FRIENDS_OFFLINE.id, UI_COLOR_DISABLED,
     Bits(CHAR_ACTION_UNFRIEND, CHAR_ACTION_IGNORE, CHAR_ACTION_RENAME)},
    {TEXT_FRIENDS_IGNORED.id, UI_COLOR_TEXT,
     Bits(CHAR_ACTION_BEFRIEND, CHAR_ACTION_STOP_IGNORING, CHAR_ACTION_RENAME)},
    {TEXT_FRIENDS_PARTY.id, UI_COLOR_TEXT,
     Bits(CHAR_ACTION_WHISPER, CHAR_ACTION_BEFRIEND, CHAR_ACTION_IGNORE)},
    {TEXT_FRIENDS_TRADE.id, UI_COLOR_TEXT,
     Bits(CHAR_ACTION_WHISPER, CHAR_ACTION_BEFRIEND, CHAR_ACTION_IGNORE)},
};
std::bitset<GROUPS> s_closedGroups;  // the groups that the player has closed

EGroup GetGroup(const Friend& person) {
    switch (person.category) {
        case FRIEND_CATEGORY_FRIEND:
            return person.status == FRIEND_STATUS_OFFLINE || person.status == FRIEND_STATUS_UNKNOWN
                       ? GROUP_OFFLINE
                       : GROUP_ONLINE;
        case FRIEND_CATEGORY_IGNORED: return GROUP_IGNORED;
        case FRIEND_CATEGORY_PARTY: return GROUP_PARTY;
        case FRIEND_CATEGORY_TRADE: return GROUP_TRADE;
        default: return GROUPS;
    }
}

class CFriendRow final : public CGmListRow {
    enum { MENU = GM_CTL_PERSON_ROW_MENU };

public:
    static FrameRecipe Base() { return GmCtlPersonRowProc(); }

    void OnFrameMouseFocus(bool) override { Tint(); }
    // Forwards the menu's notification, since the list gets only those of its rows.
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MENU, CHAR_ACTION_NOTIFY_CHOSEN, [&] { FrameNotify(m_frame, notify.GetContent()); });
    }

private:
    void Build() override { Create(MENU, GmCharActionProc(), FRAME_STYLE_MEASURED); }
    void Refresh() override {
        const Friend* found = FriendFind(GetId());
        const EGroup group = found ? GetGroup(*found) : GROUPS;
        if (group == GROUPS) return;
        const Friend& person = *found;
        const uint32_t actions = s_groups[group].actions;
        FrameSendMsg(Child(MENU), CHAR_ACTION_MSG_SET_MENU, {actions, std::u16string(person.name)});
        const bool canWhisper = actions & Bits(CHAR_ACTION_WHISPER);
        GmCtlPersonRowShow(m_frame, {.name = CodedString(DescribePerson(person, group)),
                                     .status = DescribeStatus(person.status),
                                     .color = s_groups[group].color,
                                     .whisperTo = canWhisper ? std::u16string(person.character) : u""});
        m_color = s_groups[group].color;
        m_canWhisper = canWhisper;
        Tint();
    }
    void Tint() const {
        CtlTextSetColor(Child(GM_CTL_PERSON_ROW_NAME),
                        m_canWhisper && FrameHasMouseFocus(m_frame) ? UI_COLOR_HOVERED : m_color);
    }

    // A friend's character and place are shown only while he can be met.
    static CodedView DescribePerson(const Friend& person, EGroup group) {
        const std::u16string_view name = person.name, character = person.character;
        if (group == GROUP_OFFLINE || group == GROUP_IGNORED) return TextEncodeId(TEXT_ID_LITERAL, name);
        const CodedView shown = character.empty() || character == name
                                    ? TextEncodeId(TEXT_ID_LITERAL, name)
                                    : TextEncodeId(TEXT_FRIENDS_AS, name, character);
        if (!person.mission) return shown;
        return TextEncodeId(TEXT_AV_WITH_TAG, shown,
                            TextEncodeId(ConstMissionGetClientData(person.mission).name));
    }
    static CodedString DescribeStatus(EFriendStatus status) {
        if (status == FRIEND_STATUS_BUSY) return CodedString(TextEncodeId(TEXT_FRIENDS_BUSY));
        if (status == FRIEND_STATUS_AWAY) return CodedString(TextEncodeId(TEXT_FRIENDS_AWAY));
        return {};
    }

    uint32_t m_color = UI_COLOR_TEXT;
    bool m_canWhisper = false;
};
constinit const TFrameProc<uint32_t> RowProc = FrameProcOf<CFriendRow>("GmFriendsListEntry");

class CNameBox final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC | CTL_EDIT_STYLE_MULTIWORD |
                  CTL_EDIT_STYLE_CAPITALIZE | CTL_EDIT_STYLE_ENABLE_IME;
        return UiCtlEditProc();
    }
    void OnFrameCreate(TextId hint) {
        CtlEditSetHint(m_frame, TextEncodeId(hint));
        CtlEditSetMaxLength(m_frame, FRIEND_NAME_ROOM);
    }
};
constinit const TFrameProc<TextId> NameBoxProc = FrameProcOf<CNameBox>("GmFriendsListName");

// The player's own name and status, above his friends.
class COwnStatus final : public CUiPanel {
    enum { NAME, LABEL, STATUS };
    struct Choice {
        EFriendStatus status;
        TextId text;
    };
    static constexpr Choice STATUSES[] = {{FRIEND_STATUS_ONLINE, TEXT_PERSON_ONLINE.id},
                                          {FRIEND_STATUS_AWAY, TEXT_PERSON_AWAY.id},
                                          {FRIEND_STATUS_BUSY, TEXT_PERSON_BUSY.id},
                                          {FRIEND_STATUS_OFFLINE, TEXT_PERSON_OFFLINE.id}};

public:
    void OnFrameCreate() {
        // Whoever watches a match is none of its players.
        AddText(NAME,
                MissionCliIsObserver() ? TextEncodeId(TEXT_ID_LITERAL, MissionCliGetCharacterName())
                                       : CharCliPlayerGetName(MissionCliGetPlayerId()),
                {.textStyle = TEXT_STYLE_HEADER2,
                 .color = UI_COLOR_GOLD,
                 .fontFlags = GR_FONT_FLAG_SHADOW,
                 .styles = CTLTEXT_STYLE_SINGLE_LINE});
        AddText(LABEL, TEXT_FRIENDS_MY_STATUS, {.styles = CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_VCENTER});
        Create(STATUS, UiCtlDropListProc(), FRAME_STYLE_MEASURED);
        for (const Choice& choice : STATUSES) CtlDropListAddItem(Child(STATUS), TextEncodeId(choice.text));
        const auto mine = std::ranges::find(STATUSES, FriendGetMyStatus(), &Choice::status);
        if (mine != std::end(STATUSES))
            CtlDropListSelect(Child(STATUS), static_cast<size_t>(mine - std::begin(STATUSES)));
    }
    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 6;
        margins.PlaceRow(Child(NAME));
        CFrameMargins status = margins;
        const float height = FrameMeasureUnbounded(Child(STATUS)).y;
        status.Place(Child(LABEL), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                     {.height = FrameAtLeast(height)});
        status.Shrink(gap, FRAME_MARGINS_LEFT);
        status.PlaceRow(Child(STATUS));
        margins.Shrink(height + gap, FRAME_MARGINS_TOP);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(STATUS, CTL_DROPLIST_NOTIFY_SELECTED,
                  [](size_t index) { FriendSetMyStatus(STATUSES[index].status); });
    }
};
constinit const TFrameProc<> OwnStatusProc = FrameProcOf<COwnStatus>("GmFriendsListStatus");

class CFriendsPanel final : public CUiPanel {
    enum { LIST, RENAME };
    // A box to add a name. Its category is the code of its part in the list.
    struct Box {
        EFriendCategory category;
        uint32_t most;
        TextId hint;
    };
    static constexpr Box BOXES[] = {{FRIEND_CATEGORY_FRIEND, 100, TEXT_FRIENDS_ADD.id},
                                    {FRIEND_CATEGORY_IGNORED, 20, TEXT_FRIENDS_ADD_IGNORED.id}};
    static constexpr uint32_t PART_STATUS = FRIEND_CATEGORY_NONE;

public:
    void OnFrameCreate() {
        Create(LIST, UiCtlViewProc({0, GmCtlGroupListProc(RowProc)}),
               FRAME_STYLE_PARENT_LAYOUT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        GmCtlGroupListRefreshOn(Child(LIST), UI_MSG_FRIEND_ADD, UI_MSG_FRIEND_REMOVE, UI_MSG_FRIEND_UPDATE);
        FrameRegisterMsg(m_frame, UI_MSG_FRIEND_ADD, UI_MSG_FRIEND_UPDATE, UI_MSG_FRIEND_ERROR);
    }

    void Arrange(CFrameMargins& margins) override { margins.Place(Child(LIST), FRAME_MARGINS_FILL); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_FRIEND_ADD, [&](const Friend* person) { EndAdding(*person); });
        msg.On(UI_MSG_FRIEND_UPDATE, [&](const UiFriendUpdate& update) { EndAdding(*update.entry); });
        msg.On(UI_MSG_FRIEND_ERROR, [&] {
            for (Adding& adding : m_adding) adding.request.End();
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_OPEN,
                  [](const GmCtlGroupOpen& group) { s_closedGroups[group.code] = !group.isOpen; });
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_PART, [&](const FrameNotifyMsg& box) {
            const auto leave = [&](bool empties) {
                if (empties) CtlEditSetText(box.frame, {});
                FrameSetFocus({});
            };
            box.On(CTL_EDIT_NOTIFY_ENTER,
                   [&] { Add(static_cast<EFriendCategory>(box.childCode), box.frame); });
            box.On(CTL_EDIT_NOTIFY_ESCAPE, [&] { leave(true); });
            box.On(CTL_EDIT_NOTIFY_TAB, [&] { leave(false); });
        });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {
            row.On(CHAR_ACTION_NOTIFY_CHOSEN, [&](ECharAction action) {
                if (const Friend* person = FriendFind(row.childCode)) Do(action, *person);
            });
        });
    }

private:
    static void Fill(TArray<GmCtlGroup>& groups) {
        groups.Add({.code = GROUPS, .parts = {{PART_STATUS, OwnStatusProc(), FRAME_STYLE_MEASURED}}});
        std::array<TArray<const Friend*>, GROUPS> people;
        for (uint32_t cursor = 0; const Friend* person = FriendGetNext(cursor);)
            if (const EGroup group = GetGroup(*person); group != GROUPS) people[group].Add(person);
        for (uint32_t group = 0; group < GROUPS; ++group) {
            std::ranges::sort(people[group],
                              [](const Friend* a, const Friend* b) { return StrCmpI(a->name, b->name) < 0; });
            GmCtlGroup& shown = groups.Emplace();
            shown.code = group;
            shown.title = CodedString(TextEncodeId(s_groups[group].title));
            shown.isOpen = !s_closedGroups[group];
            for (const Friend* person : people[group]) shown.ids.Add(person->id);
        }
        for (const Box& box : BOXES)
            if (FriendGetCategoryCount(box.category) < box.most)
                groups[1 + (box.category == FRIEND_CATEGORY_FRIEND ? GROUP_ONLINE : GROUP_IGNORED)].parts.Add(
                    {box.category, NameBoxProc(box.hint)});
    }

    // A name that has been asked for, in the box of its category.
    struct Adding {
        EFriendCategory category;
        std::u16string name;
        CGmRequest request;
    };

    // Adds a name, or moves a listed person to the other category.
    void Add(EFriendCategory category, FrameId box) {
        std::u16string name = CtlEditGetText(box);
        GmNameNormalize(name);
        Adding& adding = *std::ranges::find(m_adding, category, &Adding::category);
        if (name.empty() || adding.request.IsWaiting()) return;
        const Friend* known = FriendFindByName(name);
        if (known && known->category == category) return CtlEditSetText(box, {});
        adding.name = name;
        adding.request.Begin();
        known ? FriendSetCategory(known->id, category) : void(FriendAdd(name, name, category));
    }
    // Ends the waiting once the person is listed. The server may write the name differently, and a person who
    // is listed under another name keeps that.
    void EndAdding(const Friend& person) {
        for (Adding& adding : m_adding) {
            const bool isHis = !StrCmpI(person.name, adding.name) || !StrCmpI(person.character, adding.name);
            if (!adding.request.IsWaiting() || person.category != adding.category || !isHis) continue;
            const FrameId box = GetBox(adding.category);
            if (box) CtlEditSetText(box, {});
            adding.request.End();
            // Gives the keys back to walking, unless the player is typing elsewhere by now.
            if (box && FrameHasFocus(box)) FrameSetFocus({});
        }
    }
    FrameId GetBox(EFriendCategory category) const { return GmCtlGroupListGetPart(Child(LIST), category); }

    void Do(ECharAction action, const Friend& person) const {
        switch (action) {
            case CHAR_ACTION_WHISPER: return FrameBroadcastMsg(UI_MSG_CHAT_WHISPER, person.character.View());
            case CHAR_ACTION_BEFRIEND: return FriendSetCategory(person.id, FRIEND_CATEGORY_FRIEND);
            case CHAR_ACTION_IGNORE: return FriendSetCategory(person.id, FRIEND_CATEGORY_IGNORED);
            case CHAR_ACTION_UNFRIEND:
            case CHAR_ACTION_STOP_IGNORING: return FriendRemove(person.id);
            case CHAR_ACTION_RENAME:
                FrameDestroy(Child(RENAME));
                Create(RENAME, GmFriendsListRenameProc(person.id), FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
                return;
            default: return;
        }
    }

    Adding MakeAdding(EFriendCategory category) {
        return {category, {}, CGmRequest([this, category] {
                    const auto adding = std::ranges::find(m_adding, category, &Adding::category);
                    if (const FrameId box = GetBox(category)) FrameEnable(box, !adding->request.IsWaiting());
                })};
    }
    Adding m_adding[2] = {MakeAdding(FRIEND_CATEGORY_FRIEND), MakeAdding(FRIEND_CATEGORY_IGNORED)};
};
constinit const TFrameProc<> PanelProc = FrameProcOf<CFriendsPanel>("GmFriendsListPanel");

// The window, or a log-in while there is none: the list belongs to an account.
class CFriends final : public CFrameClass {
    enum { PANEL, REAUTH };

public:
    void OnFrameCreate() {
        FrameRegisterMsg(m_frame, FRAME_MSG_NET);
        Show(NetGameClientIsLoggedIn());
    }
    void OnFrameNet(const FrameMsgNet& net) override {
        net.On(NET_EVENT_LOGIN_STATE, [&](const NetLoginState& state) { Show(state.isLoggedIn); });
    }

private:
    void Show(bool isLoggedIn) const {
        FrameDestroyChildren(m_frame);
        Create(isLoggedIn ? PANEL : REAUTH, isLoggedIn ? PanelProc() : UiReauthProc(),
               FRAME_STYLE_FILL_PARENT);
    }
};

}  // namespace

constinit const TFrameProc<> GmFriendsListProc = FrameProcOf<CFriends>("GmFriendsList");
