// Logging in, directly or through the portal, and again after the connection was lost. Each start ends in one
// NET_EVENT_LOGIN. For the network's thread. Tokens never leave this thread.
#pragma once

#include "Net/Portal/PortalClient.h"
#include "Vq/Net/Cli/AuthLink.h"
#include "Vq/Net/Cli/NetPoster.h"

class CLogin {
public:
    CLogin(CNetLoop& loop, const NetServers& servers, CAuthLink& link, const NetPoster& post);

    void Start(const NetAccountName& account, const CSecret& password, const NetCharacterName& character);
    void StartByPlatform(const std::string& ticket, bool createsAccount, const std::u16string& displayName);
    void StartWithKeptSession();
    // Continue a log-in through the portal that waits for the player.
    void GiveSecondFactor(const CSecret& code, bool trustsAddress);
    void ChooseGameAccount(const NetAccountName& name);

    void Cancel();
    void Logout();

    void ChangeName(const NetAccountName& newName, const CSecret& password);
    // Sent again on each new connection.
    void SetLanguage(uint8_t language);
    void SetStatus(ENetFriendStatus status);

private:
    enum EStage { STAGE_SIGN_IN, STAGE_SECOND_FACTOR, STAGE_GAME_ACCOUNT, STAGE_ENTER, STAGE_RESUME };
    struct Attempt {
        EStage stage = STAGE_SIGN_IN;
        bool isQuiet = false;  // started by Resume: the result isn't reported
        NetAccountName account = {};
        NetCharacterName character = {};
        std::string portalSession = {};
    };
    struct PortalSession {
        std::string key;
        NetAccountName gameAccount;
    };

    bool Begin(const Attempt& attempt);
    void Prove(const AuthMsgGetChallenge& request, const AuthMsgChallenge& challenge,
               const CSecret& password);
    void Enter(const NetToken& token, EStage stage);
    void Resume();
    void Finish(const NetLoginResult& result);
    void Fail(ENetError error, const NetAddress& server = {});
    void SetLoggedIn(bool isLoggedIn);
    void UpdateGate();

    // In LoginPortal.cpp.
    void AskPortal(const char* path, CPortalDocument request,
                   std::function<void(const CPortalDocument&)> onSuccess);
    void SignInAtPortal(const CPortalDocument& credentials);
    void ListGameAccounts();
    void GetToken(const NetAccountName& gameAccount);

    CAuthLink& m_link;
    const NetPoster& m_post;
    std::optional<CPortalClient> m_portal;
    std::optional<Attempt> m_attempt;

    // From the last successful log-in.
    std::optional<NetToken> m_token;
    std::optional<PortalSession> m_portalSession;
    NetGuid m_accountId = {};
    NetAccountName m_accountName;
    bool m_isLoggedIn = false;

    uint8_t m_language = 0;
    ENetFriendStatus m_status = NET_FRIEND_OFFLINE;
};
