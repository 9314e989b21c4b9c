// Lists of friends and of the ignored. A friend is an account, whichever of its characters it plays.
#include "Base/Rtl/Find.h"
#include "Sandbox/Server/Auth/AuthAreas.h"

namespace {

constexpr size_t FRIENDS_MAX = 200;

constexpr char TABLE[] =
    "CREATE TABLE IF NOT EXISTS Friends (account BLOB REFERENCES Accounts, user BLOB REFERENCES Accounts,"
    " type, characterName TEXT, friendName TEXT, PRIMARY KEY (account, user))";

Result<TArray<NetFriendResult>> ListFriends(CAuthServer& server, const NetGuid& account) {
    TArray<NetFriendResult> friends;
    for (const DbRow& row : TRY(server.GetAccounts().GetDatabase().Query(
             "SELECT user, type, characterName, friendName FROM Friends WHERE account = ?", {account}))) {
        NetFriendResult& entry = friends.Emplace();
        row.Read(entry.user, entry.type, entry.characterName, entry.friendName);
    }
    return friends;
}

// The watcher's entry for the account, if he has it as a friend.
std::optional<NetFriendResult> FindFriend(CAuthServer& server, const CAuthPeer& watcher,
                                          const NetGuid& account) {
    const auto friends = ListFriends(server, watcher.account);
    const NetFriendResult* entry = friends ? FindBy(*friends, &NetFriendResult::user, account) : nullptr;
    return entry && entry->type == NET_FRIEND_FRIEND ? std::optional(*entry) : std::nullopt;
}

// Calls the function for each player who is there and may see the account as a friend, with his entry for it.
void ForEachWatcher(CAuthServer& server, const NetGuid& account, auto function) {
    for (CAuthPeer& watcher : server.GetServer().GetPeers())
        if (watcher.IsLoggedIn() && AuthMayReach(server, watcher.account, account))
            if (const auto entry = FindFriend(server, watcher, account)) function(watcher, *entry);
}

// Who ignores the watcher seems away to him.
void SendStatus(CAuthServer& server, CAuthPeer& watcher, const NetFriendResult& entry) {
    // Without a character the client keeps the last, and can say whom the friend played.
    NetFriendStatus status = {entry.user, entry.friendName, {}, NET_FRIEND_OFFLINE};
    if (const CAuthPeer* peer = server.FindPeer(entry.user);
        peer && AuthMayReach(server, watcher.account, entry.user))
        status.status = peer->status;
    if (const auto account = server.GetAccounts().Get(entry.user);
        account && status.status != NET_FRIEND_OFFLINE)
        if (const auto playing = server.GetAccounts().GetCharacter(account->lastCharacter))
            status.characterName = playing->info.name;
    MsgConnSend(watcher, status);
    if (status.status == NET_FRIEND_OFFLINE) return;
    for (const CGamePlayer* player : server.GetGame().GetPlayers())
        if (player->GetSeat().account == entry.user)
            MsgConnSend(watcher, NetFriendMap{entry.friendName, player->GetSeat().game.mission});
}

// Results that only requests about friends have. The client has a text for each.
constexpr ENetError ALREADY_LISTED{36}, NO_ROOM{37};

// The client keeps its list by the friends' names, so two can't have the same.
Result<void> CheckName(std::span<const NetFriendResult> friends, const NetGuid& user,
                       std::u16string_view name) {
    if (name.empty()) return NetRefuse(NET_ERR_CHARACTER_NAME_INVALID);
    for (const NetFriendResult& other : friends)
        if (other.user != user && !StrCmpI(other.friendName, name)) return NetRefuse(ALREADY_LISTED);
    return {};
}

Result<void> SetFriend(CAuthServer& server, CAuthPeer& peer, const AuthMsgSetFriend& request,
                       NetFriendResult& answer) {
    answer = {request.transaction, NET_SUCCESS,           request.type,
              request.user,        request.characterName, request.friendName};
    if (request.type > NET_FRIEND_OTHER) return NetRefuse(NET_ERR_BAD_REQUEST);
    const TArray<NetFriendResult> friends = TRY(ListFriends(server, peer.account));
    if (request.user == NetGuid()) {
        const auto character = server.GetAccounts().FindCharacter(request.characterName);
        if (!character) return NetRefuse(NET_ERR_NO_SUCH_ACCOUNT);
        if (character->account == peer.account) return NetRefuse(NET_ERR_OWN_CHARACTER);
        answer.user = character->account;
        answer.characterName = character->info.name;
    }
    if (const auto listed = std::ranges::find(friends, answer.user, &NetFriendResult::user);
        listed != friends.end()) {
        answer.friendName = listed->friendName;
        if (request.user != NetGuid()) answer.characterName = listed->characterName;
    } else {
        if (request.user != NetGuid()) return NetRefuse(NET_ERR_NO_SUCH_PLAYER);
        if (friends.Count() >= FRIENDS_MAX) return NetRefuse(NO_ROOM);
        TRY(CheckName(friends, answer.user, answer.friendName));
    }

    const bool wasReached = AuthMayReach(server, answer.user, peer.account);
    CDatabase& database = server.GetAccounts().GetDatabase();
    if (request.type == NET_FRIEND_NONE)
        TRY(database.Run("DELETE FROM Friends WHERE account = ? AND user = ?", {peer.account, answer.user}));
    else
        TRY(database.Run("REPLACE INTO Friends VALUES (?, ?, ?, ?, ?)",
                         {peer.account, answer.user, answer.type, answer.characterName, answer.friendName}));
    if (CAuthPeer* other = server.FindPeer(answer.user);
        other && wasReached != AuthMayReach(server, answer.user, peer.account))
        if (const auto entry = FindFriend(server, *other, peer.account)) SendStatus(server, *other, *entry);
    // After the answer, which makes the entry that the status is for.
    if (answer.type == NET_FRIEND_FRIEND)
        peer.afterAnswer = [&server, &peer, answer] { SendStatus(server, peer, answer); };
    return {};
}

Result<void> RenameFriend(CAuthServer& server, CAuthPeer& peer, const AuthMsgRenameFriend& request,
                          NetFriendRenameResult& answer) {
    answer.user = request.user;
    answer.newName = request.newName;
    const TArray<NetFriendResult> friends = TRY(ListFriends(server, peer.account));
    if (!std::ranges::count(friends, request.user, &NetFriendResult::user))
        return NetRefuse(NET_ERR_NO_SUCH_PLAYER);
    TRY(CheckName(friends, request.user, request.newName));
    return server.GetAccounts().GetDatabase().Run(
        "UPDATE Friends SET friendName = ? WHERE account = ? AND user = ?",
        {request.newName, peer.account, request.user});
}

// Tells friends where a player goes, unless he wants to seem away from the game.
class Whereabouts final : public IGameRules {
public:
    Whereabouts(CGameServer&, CAuthServer& server) : m_server(server) {}

    void OnEnter(CGamePlayer& player) override {
        const GameSeat& seat = player.GetSeat();
        const CAuthPeer* peer = m_server.FindPeer(seat.account);
        if (!peer || peer->status == NET_FRIEND_OFFLINE) return;
        ForEachWatcher(m_server, seat.account, [&](CAuthPeer& watcher, const NetFriendResult& entry) {
            MsgConnSend(watcher, NetFriendMap{entry.friendName, seat.game.mission});
        });
    }

private:
    CAuthServer& m_server;
};

}  // namespace

Result<void> AuthServeFriends(CAuthServer& server) {
    TRY(server.GetAccounts().GetDatabase().Run(TABLE));
    server.Serve(SetFriend);
    server.Serve(RenameFriend);
    server.GetServer().channel.On([&server](CAuthPeer& peer, const AuthMsgSetStatus& set) {
        if (peer.IsLoggedIn()) AuthSetStatus(server, peer, set.status);
    });
    server.GetGame().AddRules<Whereabouts>(server);
    return {};
}

Result<void> AuthSendFriends(CAuthServer& server, CAuthPeer& peer) {
    for (const NetFriendResult& entry : TRY(ListFriends(server, peer.account))) {
        MsgConnSend(peer, AuthMsgFriend{entry});
        if (entry.type == NET_FRIEND_FRIEND) SendStatus(server, peer, entry);
    }
    return {};
}

bool AuthMayReach(CAuthServer& server, const NetGuid& from, const NetGuid& to) {
    const auto ignored = server.GetAccounts().GetDatabase().Query(
        "SELECT 1 FROM Friends WHERE account = ? AND user = ? AND type = ?", {to, from, NET_FRIEND_IGNORED});
    return !ignored || ignored->IsEmpty();
}

void AuthSetStatus(CAuthServer& server, CAuthPeer& peer, ENetFriendStatus status) {
    if (std::exchange(peer.status, status) == status) return;
    ForEachWatcher(server, peer.account, [&](CAuthPeer& watcher, const NetFriendResult& entry) {
        SendStatus(server, watcher, entry);
    });
}
