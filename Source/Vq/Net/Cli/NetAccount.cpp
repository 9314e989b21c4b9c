// What the interactive thread knows of the authentication server and the account, from posted messages alone.
#include <map>

#include "Base/File/Archive.h"
#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Net/Auth/Announcements.h"
#include "Vq/Net/Cli/NetState.h"

namespace {

constexpr size_t SERVER_INFOS_MAX = 256;

struct ServerState {
    std::optional<ENetTerritory> territory;
    bool hasAnnouncements = false;
    std::map<NetGuid, NetServerInfo> infos;
} s_server;

struct AccountState {
    bool isLoggedIn = false;
    NetLoginResult login;
    ENetTerritory districtTerritory = TERRITORY_AMERICA;
    NetGameAccounts gameAccounts;
    NetAccountRights rights;
    NetAccountItems items;
    NetAccountData data;
    TArray<NetCharacterInfo> characters;
} s_account;

void DropDeletedCharacters() {
    s_account.characters.RemoveIf([](const NetCharacterInfo& character) { return character.isDeleted; });
}

NetCharacterInfo* FindCharacter(const NetGuid& id) {
    const auto found = std::ranges::find(s_account.characters, id, &NetCharacterInfo::id);
    return found == s_account.characters.end() ? nullptr : &*found;
}

// Known characters keep their places, since a screen may be showing the list.
void OnCharacters(const AuthMsgCharacters& list) {
    if (s_account.characters.Count() > NET_CHARACTERS_MAX) DropDeletedCharacters();
    for (NetCharacterInfo& character : s_account.characters) character.isDeleted = true;
    for (const NetCharacterInfo& character : list.all) {
        if (NetCharacterInfo* known = FindCharacter(character.id))
            *known = character;
        else
            s_account.characters.Add(character);
    }
}

NetCharacterInfo* FindListed(std::u16string_view name) {
    const auto found = std::ranges::find_if(s_account.characters, [&](const NetCharacterInfo& character) {
        return !character.isDeleted && !StrCmpI(character.name, name);
    });
    return found == s_account.characters.end() ? nullptr : &*found;
}

void OnDeleted(const NetCharacterDeleteResult& deleted) {
    if (deleted.result != NET_SUCCESS) return;
    if (NetCharacterInfo* character = FindListed(deleted.name)) character->isDeleted = true;
}

void OnRenamed(const NetCharacterRenameResult& renamed) {
    if (renamed.result != NET_SUCCESS) return;
    NetCharacterInfo* character = FindListed(renamed.oldName);
    if (!character) return;
    character->name = renamed.newName;
    if (character->playCode == NET_ERR_RENAME_REQUIRED) character->playCode = NET_SUCCESS;
}

void OnAccountData(const AuthMsgAccountData& message) { s_account.data = message.data; }

void OnLogin(const NetLoginResult& login) {
    if (login.result != NET_SUCCESS) return;
    // A player who logs in again with the same account stays in the same district.
    if (login.accountId != s_account.login.accountId || s_account.login.accountName.IsEmpty())
        s_account.districtTerritory = login.territory;
    s_account.login = login;
    s_account.isLoggedIn = true;
    DropDeletedCharacters();
}

// Returns whether the file has changed.
Result<bool> StoreAnnouncements(const AuthMsgAnnouncements& message) {
    const ByteArray file = TRY(AuthUnpackAnnouncements(message));
    if (!ArchiveGetDefault()) return Fail("There is no archive");
    const bool exists = FileExists(NET_ANNOUNCEMENTS_FILE);
    if (file.IsEmpty()) {
        if (exists) TRY(FileDelete(NET_ANNOUNCEMENTS_FILE));
        return exists;
    }
    if (const auto stored = FileRead(NET_ANNOUNCEMENTS_FILE); stored && *stored == file) return false;
    TRY(FileWrite(NET_ANNOUNCEMENTS_FILE, file));
    return true;
}

class Listener {
public:
    Listener() {
        m_channel.Register(MsgHandlers<OnCharacters, OnAccountData>());
        m_channel.Register(MsgHandlers<&Listener::OnAnnouncements>(), *this);
        m_handlers.Add(
            NetRegisterBytes(NET_POSTED_AUTH_MESSAGE, [this](auto bytes) { m_channel.Dispatch(bytes); }));
        // Posted after the last messages about the account, so none can arrive later.
        m_handlers.Add(NetRegisterBytes(NET_POSTED_LOGGED_OUT.id, [](auto) { NetAccountForget(); }));

        On(NET_EVENT_TERRITORY,
           [](const NetServerTerritory& server) { s_server.territory = server.territory; });
        On(NET_EVENT_SERVER_INFO, [](const NetServerInfo& info) {
            if (s_server.infos.size() < SERVER_INFOS_MAX) s_server.infos[info.id] = info;
        });
        On(NET_EVENT_LOGIN, OnLogin);
        On(NET_EVENT_LOGIN_STATE,
           [](const NetLoginState& state) { s_account.isLoggedIn = state.isLoggedIn; });
        On(NET_EVENT_CHOOSE_GAME_ACCOUNT,
           [](const NetGameAccounts& accounts) { s_account.gameAccounts = accounts; });
        On(NET_EVENT_ACCOUNT_RIGHTS, [](const NetAccountRights& rights) { s_account.rights = rights; });
        On(NET_EVENT_ACCOUNT_ITEMS, [](const NetAccountItems& items) { s_account.items = items; });
        On(NET_EVENT_CHANGE_NAME, [](const NetChangeNameResult& change) {
            if (change.result == NET_SUCCESS) s_account.login.accountName = change.newName;
        });
        On(NET_EVENT_CHARACTER_LIST, DropDeletedCharacters);
        On(NET_EVENT_CHARACTER_DELETE, OnDeleted);
        for (const auto event : {NET_EVENT_CHARACTER_RENAME, NET_EVENT_CHARACTER_PAID_RENAME})
            On(event, OnRenamed);
        On(NET_EVENT_CHARACTER_PLAY, [](const NetCharacterPlayResult& play) {
            if (play.result == NET_SUCCESS) s_account.login.characterId = play.id;
        });
    }
    ~Listener() {
        s_server = {};
        s_account = {};
    }

private:
    template <class Record>
    void On(TEventMessage<Record> event, auto function) {
        m_handlers.Add(EventRegister(event, function, NET_HANDLER_PRIORITY));
    }

    // Only the last message of a step is unpacked, however many the server sends.
    void OnAnnouncements(const AuthMsgAnnouncements& message) {
        m_storing = EventTimerAdd(0, [bytes = ByteArray(TMsgEncoded(message).Bytes())] {
            const Result<bool> isNew = StoreAnnouncements(*MsgDecode<AuthMsgAnnouncements>(bytes));
            if (!isNew)
                return LogPrintfThrottled(LOG_ERROR, "Can't store the announcements: %s", isNew.Error());
            s_server.hasAnnouncements = true;
            if (*isNew) NetPoster()(NET_EVENT_ANNOUNCEMENTS);
        });
    }

    CMsgChannel m_channel;
    TArray<EventHandler> m_handlers;
    EventTimer m_storing;
};

}  // namespace

std::shared_ptr<void> NetAccountStart() { return std::make_shared<Listener>(); }

void NetAccountForget() { s_account = {}; }

void NetAccountSetSummary(const NetGuid& id, std::span<const std::byte> summary) {
    if (NetCharacterInfo* character = FindCharacter(id)) character->summary = summary;
}

std::optional<ENetTerritory> NetGameClientGetLoginStatus() { return s_server.territory; }

ENetError NetGameClientCheckAuth() {
    if (s_account.isLoggedIn) return NET_SUCCESS;
    return s_server.territory ? NET_ERR_LOGIN_REQUIRED : NET_ERR_NO_AUTH_SERVER;
}

std::optional<NetServerInfo> NetGameClientFindServerInfo(const NetGuid& id) {
    const auto found = s_server.infos.find(id);
    return found == s_server.infos.end() ? std::nullopt : std::optional(found->second);
}

std::optional<FileId> NetGameClientGetChatFilterFileId() {
    return s_server.hasAnnouncements ? std::optional(NET_ANNOUNCEMENTS_FILE) : std::nullopt;
}

std::span<const NetAccountName> NetGameClientPortalGetGameAccounts() { return s_account.gameAccounts.names; }
bool NetGameClientIsLoggedIn() { return s_account.isLoggedIn; }
ENetLoginProvider NetGameClientGetLoginProvider() {
    return s_account.login.isByPortal ? NET_LOGIN_PORTAL : NET_LOGIN_DIRECT;
}
std::u16string_view NetGameClientGetAccountName() { return s_account.login.accountName; }
uint32_t NetGameClientGetAccountType() { return s_account.login.accountType; }
ENetTerritory NetGameClientGetTerritory() { return s_account.login.territory; }
NetGuid NetGameClientGetSessionGuid() { return s_account.login.sessionId; }
uint64_t NetGameClientGetAccountAccess() { return s_account.rights.access; }
uint64_t NetGameClientGetAccountFeatures() { return s_account.rights.features; }
uint32_t NetGameClientGetPaidRenamesUsed() { return s_account.login.paidRenamesUsed; }
void NetGameClientAddPaidRenameUsed() { ++s_account.login.paidRenamesUsed; }
std::span<const std::byte> NetGameClientGetAuthData() { return s_account.data; }
ENetTerritory NetGameClientGetDistrictTerritory() { return s_account.districtTerritory; }

uint32_t NetGameClientGetAccountItemCount(uint32_t kind) { return s_account.items.GetCount(kind); }

void NetGameClientSetLanguage(int32_t districtTerritory) {
    if (NetIsDistrictTerritory(districtTerritory))
        s_account.districtTerritory = static_cast<ENetTerritory>(districtTerritory);
}

std::optional<NetCharacterInfo> NetGameClientGetCharacter(size_t index) {
    return index < s_account.characters.Count() ? std::optional(s_account.characters[index]) : std::nullopt;
}

std::optional<NetCharacterInfo> NetGameClientFindCharacter(std::u16string_view name) {
    // A new character may have the name of a deleted one.
    std::optional<NetCharacterInfo> found;
    for (const NetCharacterInfo& character : s_account.characters) {
        const bool isMeant =
            name.empty() ? character.id == s_account.login.characterId : !StrCmpI(character.name, name);
        if (isMeant && (!found || found->isDeleted)) found = character;
    }
    return found;
}
