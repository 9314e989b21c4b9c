#include "Sandbox/Server/Auth/AuthAreas.h"

namespace {

constexpr char WELCOME_MAIL[] = "This address is now the name of an account in the sandbox.";

Result<void> Create(CAuthServer& server, CAuthPeer&, const AuthMsgCreateAccount& request,
                    NetAccountCreateResult& answer) {
    answer.accountName = request.name;
    CAccounts& accounts = server.GetAccounts();
    TRY(accounts.GetDatabase().Together([&]() -> Result<void> {
        Account account = TRY(accounts.Create(request.name, request.verifier));
        account.territory = server.territory;
        return accounts.Save(account);
    }));
    server.sendMail(request.name, WELCOME_MAIL);
    return {};
}

Result<void> ChangeName(CAuthServer& server, CAuthPeer& peer, const AuthMsgChangeName& request,
                        NetChangeNameResult& answer) {
    Account account = TRY(server.GetAccounts().Get(peer.account));
    answer.oldName = account.name;
    answer.newName = request.newName;
    if (!CAuthServer::CheckProof(peer, account, request.proof.bytes))
        return NetRefuse(NET_ERR_WRONG_PASSWORD);
    account.name = request.newName;
    account.mail = NET_MAIL_VALIDATION_PENDING;
    TRY(server.GetAccounts().Save(account));
    server.sendMail(account.name, WELCOME_MAIL);
    return {};
}

Result<void> ResendMail(CAuthServer& server, CAuthPeer& peer, const AuthMsgResendMail&,
                        NetResendMailResult&) {
    Account account = TRY(server.GetAccounts().Get(peer.account));
    account.mail = NET_MAIL_VALIDATION_PENDING;
    TRY(server.GetAccounts().Save(account));
    server.sendMail(account.name, WELCOME_MAIL);
    return {};
}

Result<void> AcceptLicence(CAuthServer& server, CAuthPeer& peer, const AuthMsgAcceptLicence& request,
                           AuthMsgDone&) {
    return server.GetAccounts().Change(peer.account,
                                       [&](Account& account) { account.acceptedLicence = request.version; });
}

Result<void> SetData(CAuthServer& server, CAuthPeer& peer, const AuthMsgSetAccountData& request,
                     AuthMsgDone&) {
    return server.GetAccounts().Change(peer.account, [&](Account& account) { account.data = request.data; });
}

}  // namespace

void AuthServeAccounts(CAuthServer& server) {
    server.Serve(Create, AUTH_FOR_ANYBODY);
    server.Serve(ChangeName);
    server.Serve(ResendMail);
    server.Serve(AcceptLicence);
    server.Serve(SetData);
}
