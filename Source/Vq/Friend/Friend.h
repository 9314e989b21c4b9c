// The player's friends, players whom he ignores, and players whom he has met lately. The server keeps the
// first two lists: a change is a request, and the table follows the answer. One table for the process, on the
// interactive thread. UiMsgFriend.h has the broadcasts of changes.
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
    // The server doesn't know the entries of these two categories.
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

// An entry keeps its address while it is in the table.
struct Friend {
    uint32_t id = 0;
    EFriendCategory category;
    EFriendStatus status;
    NetGuid user = {};           // zero if the server doesn't know the entry
    NetCharacterName name;       // the name in the list
    NetCharacterName character;  // the character that he was last seen with
    uint32_t mission = 0;        // where he is; 0 if unknown
};

// Between these two calls the table follows the network client, in the current event context.
void FriendInit();
void FriendShutdown();
void FriendClear();

// Returns the entry if the server needn't be asked, otherwise null. Names must not be empty.
const Friend* FriendAdd(std::u16string_view characterName, std::u16string_view friendName,
                        EFriendCategory category);
// The ids must be live.
void FriendRemove(uint32_t id);
void FriendRename(uint32_t id, std::u16string_view newName);
void FriendSetCategory(uint32_t id, EFriendCategory category);
const Friend& FriendGet(uint32_t id);

// Null if there is none.
const Friend* FriendFind(uint32_t id);
const Friend* FriendGetNext(uint32_t& cursor);
const Friend* FriendFindByName(std::u16string_view friendName);
const Friend* FriendFindByCharacter(std::u16string_view characterName);
const Friend* FriendFindByGuid(const NetGuid& user);
uint32_t FriendGetCategoryCount(EFriendCategory category);
bool FriendIsIgnored(std::u16string_view characterName);

void FriendSetMyStatus(EFriendStatus status);
EFriendStatus FriendGetMyStatus();
