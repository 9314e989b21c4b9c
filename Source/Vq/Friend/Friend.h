// The player's friends, those he ignores, and those he has met lately. The first two lists are the server's:
// a call asks, and the table changes with the answer. One table for the process, on the interactive thread;
// UiMsgFriend.h tells of changes.
//
//     FriendAdd(name, name, FRIEND_CATEGORY_FRIEND);
//     for (uint32_t cursor = 0; const Friend* each = FriendGetNext(cursor);) AddRow(*each);
#pragma once

#include "Net/Auth/NetTypes.h"
#include "Vq/Ui/Msg/UiMsgFriend.h"

enum EFriendCategory : uint8_t {
    FRIEND_CATEGORY_NONE,
    FRIEND_CATEGORY_FRIEND,
    FRIEND_CATEGORY_IGNORED,
    // The server doesn't know of these two.
    FRIEND_CATEGORY_PARTY,
    FRIEND_CATEGORY_TRADE,
    FRIEND_CATEGORIES,
};
enum EFriendStatus : uint8_t {
    FRIEND_STATUS_OFFLINE,
    FRIEND_STATUS_ONLINE,
    FRIEND_STATUS_BUSY,
    FRIEND_STATUS_AWAY,
    FRIEND_STATUSES,
    FRIEND_STATUS_UNKNOWN = FRIEND_STATUSES,
};

// It keeps its address while it is listed.
struct Friend {
    uint32_t id = 0;
    EFriendCategory category;
    EFriendStatus status;
    NetGuid user = {};           // none where the server doesn't know of the entry
    NetCharacterName name;       // under which he is listed
    NetCharacterName character;  // that he was last seen with
    uint32_t mission = 0;        // where he is, or 0
};

// Between these two the table follows the network client, in the current event context.
void FriendInit();
void FriendShutdown();
void FriendClear();

// Returns the entry where the server needn't be asked, and else null. Neither name is empty.
const Friend* FriendAdd(std::u16string_view characterName, std::u16string_view friendName,
                        EFriendCategory category);
// The ids must be live.
void FriendRemove(uint32_t id);
void FriendRename(uint32_t id, std::u16string_view newName);
void FriendSetCategory(uint32_t id, EFriendCategory category);
const Friend& FriendGet(uint32_t id);
// Why the server has refused one of these, in words for a plain text.
CodedView FriendGetRefusal(uint32_t result, std::u16string_view friendName);

// Null where there is none.
const Friend* FriendFind(uint32_t id);
const Friend* FriendGetNext(uint32_t& cursor);
const Friend* FriendFindByName(std::u16string_view friendName);
const Friend* FriendFindByCharacter(std::u16string_view characterName);
const Friend* FriendFindByGuid(const NetGuid& user);
uint32_t FriendGetCategoryCount(EFriendCategory category);
bool FriendIsIgnored(std::u16string_view characterName);

void FriendSetMyStatus(EFriendStatus status);
EFriendStatus FriendGetMyStatus();
