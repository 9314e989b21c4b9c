#include "Vq/Friend/Friend.h"

#include "Base/Rtl/IdTable.h"
#include "Base/Rtl/Log.h"
#include "Engine/Text/Text.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Net/Cli/NetGameClient.h"

static constexpr size_t SERVER_ENTRIES_MAX = 4096;

static TIdTable<Friend, &Friend::name> s_friends;
static EFriendStatus s_myStatus = FRIEND_STATUS_UNKNOWN;
static TArray<EventHandler> s_handlers;

static bool IsLocal(EFriendCategory category) {
    return category == FRIEND_CATEGORY_PARTY || category == FRIEND_CATEGORY_TRADE;
}

static ENetFriendType ToServerType(EFriendCategory category) {
    return category <= FRIEND_CATEGORY_IGNORED ? ENetFriendType(category) : NET_FRIEND_OTHER;
}

static const Friend& Add(const Friend& entry) {
    const Friend& added = s_friends.Add(entry);
    FrameBroadcastMsg(UI_MSG_FRIEND_ADD, &added);
    return added;
}

static void Delete(uint32_t id) {
    s_friends.Remove(id);
    FrameBroadcastMsg(UI_MSG_FRIEND_REMOVE, id);
}

template <class Function>
static void Change(Friend& entry, Function change) {
    const UiFriendUpdate update = {&entry, entry.category, entry.status};
    change();
    FrameBroadcastMsg(UI_MSG_FRIEND_UPDATE, update);
}

// Values that the server leaves out are kept.
static void SetIdentity(Friend& entry, const NetGuid& user, const NetCharacterName& character) {
    if (user != NetGuid()) entry.user = user;
    if (!character.IsEmpty()) entry.character = character;
}

static void AddFromServer(const NetFriendResult& answer) {
    if (answer.friendName.IsEmpty() || s_friends.Count() >= SERVER_ENTRIES_MAX)
        return LogPrintfThrottled(LOG_ERROR, "A friend has no name, or there are too many");
    Friend entry = {.category = EFriendCategory(answer.type),
                    .status = FRIEND_STATUS_UNKNOWN,
                    .name = answer.friendName,
                    .character = answer.friendName};
    SetIdentity(entry, answer.user, answer.characterName);
    Add(entry);
}

static void OnAnswer(const NetFriendResult& answer) {
    if (answer.result != NET_SUCCESS) {
        CommCliPostCodedText(COMM_TYPE_ERROR,
                             TextEncodeId(CommCliGetChannelText(answer.result), answer.friendName.View()));
        return FrameBroadcastMsg(UI_MSG_FRIEND_ERROR);
    }
    const bool hasCategory = answer.type == NET_FRIEND_FRIEND || answer.type == NET_FRIEND_IGNORED;
    Friend* entry = s_friends.FindByName(answer.friendName);
    if (!entry) {
        if (hasCategory) AddFromServer(answer);
    } else if (answer.type == NET_FRIEND_NONE) {
        Delete(entry->id);
    } else {
        Change(*entry, [&] {
            SetIdentity(*entry, answer.user, answer.characterName);
            if (hasCategory) entry->category = EFriendCategory(answer.type);
        });
    }
}

static void OnRenamed(const NetFriendRenameResult& answer) {
    const Friend* renamed = answer.result == NET_SUCCESS ? FriendFindByGuid(answer.user) : nullptr;
    if (renamed && !answer.newName.IsEmpty()) {
        const uint32_t id = renamed->id;
        const Friend* namesake = FriendFindByName(answer.newName);
        if (namesake && namesake != renamed) Delete(namesake->id);
        if (Friend* entry = s_friends.Find(id))
            Change(*entry, [&] { s_friends.Rename(*entry, answer.newName); });
    }
    FrameBroadcastMsg(UI_MSG_FRIEND_RESULT, {answer.newName, answer.result});
}

static void OnMap(const NetFriendMap& notice) {
    if (Friend* entry = s_friends.FindByName(notice.friendName))
        Change(*entry, [&] { entry->mission = notice.mission < MISSIONS ? notice.mission : 0; });
}

static void OnStatus(const NetFriendStatus& notice) {
    Friend* entry = s_friends.FindByName(notice.friendName);
    if (!entry) return;
    Change(*entry, [&] {
        entry->status = std::min(EFriendStatus(notice.status), FRIEND_STATUS_UNKNOWN);
        SetIdentity(*entry, notice.user, notice.characterName);
    });
}

void FriendInit() {
    FriendClear();
    s_handlers.Clear();
    s_handlers.Add(EventRegister(NET_EVENT_FRIEND, OnAnswer));
    s_handlers.Add(EventRegister(NET_EVENT_FRIEND_RENAME, OnRenamed));
    s_handlers.Add(EventRegister(NET_EVENT_FRIEND_MAP, OnMap));
    s_handlers.Add(EventRegister(NET_EVENT_FRIEND_STATUS, OnStatus));
}

void FriendShutdown() {
    FriendSetMyStatus(FRIEND_STATUS_OFFLINE);
    s_handlers.Clear();
    s_friends.Clear();
}

void FriendClear() {
    s_friends.Clear();
    s_myStatus = FRIEND_STATUS_UNKNOWN;
}

const Friend* FriendAdd(std::u16string_view characterName, std::u16string_view friendName,
                        EFriendCategory category) {
    ASSERT(!characterName.empty() && !friendName.empty());
    if (!IsLocal(category)) {
        NetGameClientFriendAdd(characterName, friendName, ToServerType(category));
        return nullptr;
    }
    const NetCharacterName name = friendName;
    if (const Friend* known = FriendFindByName(name)) return known;
    return &Add(
        {.category = category, .status = FRIEND_STATUS_ONLINE, .name = name, .character = characterName});
}

void FriendRemove(uint32_t id) {
    const Friend& entry = FriendGet(id);
    if (IsLocal(entry.category))
        Delete(id);
    else
        NetGameClientFriendUpdate(entry.user, entry.name, NET_FRIEND_NONE);
}

void FriendRename(uint32_t id, std::u16string_view newName) {
    const Friend& entry = FriendGet(id);
    if (!IsLocal(entry.category)) NetGameClientFriendRename(entry.user, newName);
}

void FriendSetCategory(uint32_t id, EFriendCategory category) {
    Friend& entry = s_friends.Get(id);
    if (category == FRIEND_CATEGORY_IGNORED) entry.mission = 0;
    if (!IsLocal(entry.category))
        return NetGameClientFriendUpdate(entry.user, entry.name, ToServerType(category));
    NetGameClientFriendAdd(entry.character, entry.name, ToServerType(category));
    Delete(id);
}

const Friend& FriendGet(uint32_t id) { return s_friends.Get(id); }
const Friend* FriendFind(uint32_t id) { return s_friends.Find(id); }
const Friend* FriendGetNext(uint32_t& cursor) { return s_friends.Next(cursor); }
const Friend* FriendFindByName(std::u16string_view friendName) { return s_friends.FindByName(friendName); }

// The character may also be listed under another name, from a party or a trade. An entry that the player has
// made has priority.
const Friend* FriendFindByCharacter(std::u16string_view characterName) {
    const Friend* best = nullptr;
    for (uint32_t cursor = 0; const Friend* entry = s_friends.Next(cursor);)
        if (entry->character.View() == characterName && (!best || entry->category < best->category))
            best = entry;
    return best;
}

const Friend* FriendFindByGuid(const NetGuid& user) {
    if (user == NetGuid()) return nullptr;
    return s_friends.FindIf([&](const Friend& entry) { return entry.user == user; });
}

uint32_t FriendGetCategoryCount(EFriendCategory category) {
    ASSERT(category < FRIEND_CATEGORIES);
    return s_friends.CountIf([&](const Friend& entry) { return entry.category == category; });
}

bool FriendIsIgnored(std::u16string_view characterName) {
    const Friend* entry = FriendFindByCharacter(characterName);
    return entry && entry->category == FRIEND_CATEGORY_IGNORED;
}

void FriendSetMyStatus(EFriendStatus status) {
    ASSERT(status < FRIEND_STATUSES);
    s_myStatus = status;
    NetGameClientSendFriendStatus(ENetFriendStatus(status));
}

EFriendStatus FriendGetMyStatus() { return s_myStatus; }
