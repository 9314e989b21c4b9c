#include "Vq/Net/Cli/Login.h"

namespace {

constexpr TransactionRule LOGIN_RULE = {.kind = NET_TRANSACTION_LOGIN, .needsLogin = false};

// Whether the session may still exist, although the server didn't accept its token.
bool IsPassing(ENetError error) {
    return error == NET_ERR_CANCELED || error == NET_ERR_CONNECT_FAILED || error == NET_ERR_TIMEOUT ||
           error == NET_ERR_CONNECTION_LOST;
}

}  // namespace

CLogin::CLogin(CNetLoop& loop, const NetServers& servers, CAuthLink& link, const NetPoster& post)
    : m_link(link), m_post(post) {
    if (!servers.portal.empty()) m_portal.emplace(loop, servers.portal, servers.portalAuthority);
    link.onOpen = [this] {
        m_link.Tell(AuthMsgSetLanguage{m_language});
        Resume();
    };
    link.onLost = [this] { SetLoggedIn(false); };
    link.channel.On([this](const AuthMsgSessionEnded&) {
        m_token.reset();
        SetLoggedIn(false);
    });
}

bool CLogin::Begin(const Attempt& attempt) {
    if (m_attempt && !m_attempt->isQuiet) {
        m_post(NET_EVENT_LOGIN, {.result = NET_ERR_TRANSACTION_IN_PROGRESS, .accountName = attempt.account});
        return false;
    }
    m_link.Forget(NET_TRANSACTION_LOGIN);
    m_attempt = attempt;
    UpdateGate();
    return true;
}

void CLogin::Start(const NetAccountName& account, const CSecret& password,
                   const NetCharacterName& character) {
    if (!Begin({.account = account, .character = character})) return;
    // DOMAIN\user asks for the sign-in of a Windows domain.
    if (account.View().find(u'\\') != std::u16string_view::npos) return Fail(NET_ERR_NOT_SUPPORTED);
    if (m_portal)
        return SignInAtPortal(CPortalDocument()
                                  .Add(PortalField::PROVIDER, PORTAL_PROVIDER_PASSWORD)
                                  .Add(PortalField::LOGIN_NAME, StrToUtf8(account))
                                  .Add(PortalField::PASSWORD, password.Utf8()));

    const AuthMsgGetChallenge request = {.name = account, .nonce = CptRandom<sizeof(ScramNonce)>()};
    m_link.Ask(LOGIN_RULE, request, {}, [this, request, password](const AuthMsgChallenge& challenge) {
        Prove(request, challenge, password);
    });
}

void CLogin::Prove(const AuthMsgGetChallenge& request, const AuthMsgChallenge& challenge,
                   const CSecret& password) {
    if (challenge.result) return Fail(challenge.result, m_link.GetAddress());
    const ScramProof proof = ScramProve(password, AuthGetExchange(request, challenge));
    m_link.Ask(LOGIN_RULE, AuthMsgProve{.proof = {proof.proof}}, {},
               [this, proof](const AuthMsgSession& session) {
                   if (session.result)
                       return Fail(session.result,
                                   session.result == NET_ERR_BAD_LOGIN ? NetAddress() : m_link.GetAddress());
                   if (!CptIsEqual(session.signature.bytes, proof.serverSignature))
                       return Fail(NET_ERR_SERVER_NOT_TRUSTED, m_link.GetAddress());
                   Enter(session.token, STAGE_ENTER);
               });
}

void CLogin::StartWithKeptSession() {
    if (!Begin({.account = m_accountName})) return;
    if (m_token) return Enter(*m_token, STAGE_RESUME);
    if (!m_portalSession) return Fail(NET_ERR_LOGIN_REQUIRED);
    m_attempt->portalSession = m_portalSession->key;
    GetToken(m_portalSession->gameAccount);
}

// Doesn't use the portal: the account may have logged in elsewhere meanwhile, and only the player may end
// that session.
void CLogin::Resume() {
    if (!m_token || m_attempt || m_isLoggedIn || !m_link.IsOpen()) return;
    Begin({.isQuiet = true});
    Enter(*m_token, STAGE_RESUME);
}

void CLogin::Enter(const NetToken& token, EStage stage) {
    m_attempt->stage = stage;
    UpdateGate();
    const auto done = [this, token](const NetLoginResult& result) {
        if (result.result == NET_SUCCESS) m_token = token;
        Finish(result);
    };
    m_link.Ask(LOGIN_RULE, AuthMsgEnter{.token = token, .character = m_attempt->character},
               {.accountName = m_attempt->account}, done);
}

void CLogin::Fail(ENetError error, const NetAddress& server) {
    Finish({.result = error, .accountName = m_attempt->account, .server = server});
}

void CLogin::Finish(const NetLoginResult& result) {
    const Attempt attempt = *std::exchange(m_attempt, std::nullopt);
    if (result.result == NET_SUCCESS) {
        // Requests that still wait were meant for the previous account.
        if (std::exchange(m_accountId, result.accountId) != result.accountId && !m_accountName.IsEmpty())
            m_link.CancelWaitingForLogin();
        m_accountName = result.accountName;
        if (attempt.stage == STAGE_ENTER) m_portalSession.reset();
        if (!attempt.portalSession.empty()) m_portalSession = {attempt.portalSession, attempt.account};
        m_link.Tell(AuthMsgSetStatus{m_status});
    } else if (attempt.stage == STAGE_ENTER || (attempt.stage == STAGE_RESUME && !IsPassing(result.result))) {
        // The server may have replaced the old session by the new one, so neither token can be used.
        m_token.reset();
        m_link.Tell(AuthMsgLogout{});
    }

    // If the server has forgotten the session, the portal may still have its own.
    const bool isForgotten = attempt.stage == STAGE_RESUME && result.result == NET_ERR_LOGIN_REQUIRED;
    if (isForgotten && !attempt.isQuiet && m_portalSession) {
        StartWithKeptSession();
        return SetLoggedIn(false);
    }
    // The result comes first, as it has the account's name for those who handle the new state.
    if (!attempt.isQuiet) m_post(NET_EVENT_LOGIN, result);
    SetLoggedIn(m_token && (m_isLoggedIn || result.result == NET_SUCCESS));
    Resume();
}

void CLogin::SetLoggedIn(bool isLoggedIn) {
    if (std::exchange(m_isLoggedIn, isLoggedIn) != isLoggedIn) m_post(NET_EVENT_LOGIN_STATE, {isLoggedIn});
    UpdateGate();
}

void CLogin::UpdateGate() {
    const bool isChanging = m_attempt && m_attempt->stage == STAGE_ENTER;
    if (m_isLoggedIn && !isChanging)
        m_link.SetGate(LOGIN_GATE_OPEN);
    else
        m_link.SetGate(m_token || m_attempt ? LOGIN_GATE_WAIT : LOGIN_GATE_CLOSED);
}

void CLogin::Cancel() {
    if (!m_attempt || m_attempt->isQuiet) return;
    if (m_portal) m_portal->Cancel();
    m_link.Forget(NET_TRANSACTION_LOGIN);
    Fail(NET_ERR_CANCELED);
}

void CLogin::Logout() {
    m_token.reset();
    m_portalSession.reset();
    m_link.Forget(NET_TRANSACTION_LOGIN);
    m_link.CancelAll();
    m_link.Tell(AuthMsgLogout{});
    // Logging out always posts the state once, even if it hasn't changed.
    m_isLoggedIn = false;
    Cancel();
    m_attempt.reset();
    m_accountName = {};
    m_status = NET_FRIEND_OFFLINE;
    UpdateGate();
    m_post(NET_POSTED_LOGGED_OUT);
    m_post(NET_EVENT_LOGIN_STATE, {false});
}

void CLogin::ChangeName(const NetAccountName& newName, const CSecret& password) {
    const auto finish =
        [this, names = NetChangeNameResult{.oldName = m_accountName, .newName = newName}](ENetError error) {
            NetChangeNameResult result = names;
            result.result = error;
            if (!error) m_accountName = names.newName;
            m_post(NET_EVENT_CHANGE_NAME, result);
        };
    const AuthMsgGetChallenge request = {.name = m_accountName, .nonce = CptRandom<sizeof(ScramNonce)>()};
    m_link.Ask({NET_TRANSACTION_CHANGE_NAME}, request, {}, [=, this](const AuthMsgChallenge& challenge) {
        if (challenge.result) return finish(challenge.result);
        const ScramProof proof = ScramProve(password, AuthGetExchange(request, challenge));
        m_link.Ask({NET_TRANSACTION_CHANGE_NAME},
                   AuthMsgChangeName{.newName = newName, .proof = {proof.proof}}, {},
                   [finish](const NetChangeNameResult& answer) { finish(answer.result); });
    });
}

void CLogin::SetLanguage(uint8_t language) {
    m_language = language;
    m_link.Tell(AuthMsgSetLanguage{language});
}

void CLogin::SetStatus(ENetFriendStatus status) {
    m_status = status;
    if (m_isLoggedIn) m_link.Tell(AuthMsgSetStatus{status});
}
