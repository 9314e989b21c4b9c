#include "Sandbox/Server/Auth/AuthAreas.h"

namespace {

Result<void> List(CAuthServer& server, CAuthPeer& peer, const AuthMsgListCharacters&,
                  NetCharacterListResult&) {
    return server.SendCharacters(peer.account);
}

Result<void> Play(CAuthServer& server, CAuthPeer& peer, const AuthMsgPlayCharacter& request,
                  NetCharacterPlayResult& answer) {
    const NetCharacterInfo info = TRY(server.GetAccounts().FindOwnCharacter(peer.account, request.name)).info;
    if (info.playCode) return NetRefuse(info.playCode);
    TRY(server.GetAccounts().Change(peer.account,
                                    [&](Account& account) { account.lastCharacter = info.id; }));
    answer.id = info.id;
    // A game server may have made the character only just now.
    return server.SendCharacters(peer.account);
}

// The rules of a game count on its players' characters staying as they are.
Result<Character> FindIdleCharacter(CAuthServer& server, CAuthPeer& peer, std::u16string_view name) {
    Character character = TRY(server.GetAccounts().FindOwnCharacter(peer.account, name));
    for (const CGamePlayer* player : server.GetGame().GetPlayers())
        if (player->GetSeat().game.characterId == character.info.id)
            return NetRefuse(NET_ERR_ALREADY_LOGGED_IN);
    return character;
}

Result<void> Delete(CAuthServer& server, CAuthPeer& peer, const AuthMsgDeleteCharacter& request,
                    NetCharacterDeleteResult& answer) {
    answer.name = request.name;
    const Character character = TRY(FindIdleCharacter(server, peer, request.name));
    TRY(server.GetAccounts().DeleteCharacter(character.info.id));
    return server.SendCharacters(peer.account);
}

Result<void> UsePaidRename(CAccounts& accounts, const NetGuid& id) {
    Account account = TRY(accounts.Get(id));
    const uint32_t bought = TRY(accounts.CountItems(id, NET_ACCOUNT_ITEM_PAID_RENAME));
    if (account.paidRenamesUsed++ >= bought) return NetRefuse(NET_ERR_NO_RENAME_BOUGHT);
    return accounts.Save(account);
}

Result<void> Rename(CAuthServer& server, CAuthPeer& peer, const AuthMsgRenameCharacter& request,
                    NetCharacterRenameResult& answer) {
    answer.oldName = request.oldName;
    answer.newName = request.newName;
    Character character = TRY(FindIdleCharacter(server, peer, request.oldName));
    const bool isRequired = character.info.playCode == NET_ERR_RENAME_REQUIRED;
    if (!request.isPaid && !isRequired) return NetRefuse(NET_ERR_NO_RENAME_BOUGHT);
    if (request.newName == character.info.name) return NetRefuse(NET_ERR_CHARACTER_NAME_TAKEN);

    character.info.name = request.newName;
    if (isRequired) character.info.playCode = NET_SUCCESS;
    CAccounts& accounts = server.GetAccounts();
    TRY(accounts.GetDatabase().Together([&]() -> Result<void> {
        if (request.isPaid) TRY(UsePaidRename(accounts, peer.account));
        return accounts.SaveCharacter(character);
    }));
    return server.SendCharacters(peer.account);
}

Result<void> SetSummary(CAuthServer& server, CAuthPeer& peer, const AuthMsgSetSummary& request,
                        AuthMsgDone&) {
    Character character = TRY(server.GetAccounts().GetCharacter(request.id));
    if (character.account != peer.account) return NetRefuse(NET_ERR_NO_SUCH_CHARACTER);
    character.info.summary = request.summary;
    TRY(server.GetAccounts().SaveCharacter(character));
    return server.SendCharacters(peer.account);
}

Result<void> RequestGame(CAuthServer& server, CAuthPeer& peer, const AuthMsgRequestGame& request,
                         NetGameServerResult& answer) {
    answer.gameType = request.game.gameType;
    answer.mission = request.game.mission;
    const GameSeat seat = TRY(server.GetGame().Reserve(peer.account, request.game));
    answer.gameType = seat.game.gameType;
    answer.mission = seat.game.mission;
    answer.server = server.GetGame().GetAddress();
    answer.seat = seat.id;
    return {};
}

Result<void> GetTicket(CAuthServer& server, CAuthPeer& peer, const AuthMsgGetTicket& request,
                       AuthMsgTicket& answer) {
    answer.ticket = TRY(server.GetGame().IssueTicket(peer.account, request.seat));
    return {};
}

Result<void> CountDistricts(CAuthServer& server, CAuthPeer&, const AuthMsgCountDistricts& request,
                            NetDistrictCounts& answer) {
    answer.mission = request.mission;
    answer.key = request.key;
    server.GetGame().CountDistricts(request.gameType, answer);
    return {};
}

}  // namespace

void AuthServeCharacters(CAuthServer& server) {
    server.Serve(List);
    server.Serve(Play);
    server.Serve(Delete);
    server.Serve(Rename);
    server.Serve(SetSummary);
    server.Serve(RequestGame);
    server.Serve(GetTicket);
    server.Serve(CountDistricts);
}
