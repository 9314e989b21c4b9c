#include "Sandbox/Server/Portal/PortalRules.h"

#include <bit>

#include "Platform/Steam/Steam.h"

namespace {

constexpr size_t SESSIONS_MAX = 4096;
constexpr uint64_t SIGN_IN_MS = 10 * 60'000;
constexpr uint64_t SESSION_MS = 24 * 3'600'000;
constexpr uint32_t MISTAKES_MAX = 5;
constexpr uint64_t LOCK_MS = 60'000;
constexpr uint32_t CODES = 1'000'000;
constexpr size_t DISPLAY_NAME_MIN = 3;
constexpr size_t DISPLAY_NAME_MAX = 27;

}  // namespace

CPortalDocument CPortalRules::Answer(std::string_view path, const CPortalDocument& request,
                                     const std::string& clientAddress) {
    const Result<CPortalDocument> reply = Route(path, request, clientAddress);
    return reply ? *reply : CPortalDocument::FromError(NetGetError(reply));
}

Result<CPortalDocument> CPortalRules::Route(std::string_view path, const CPortalDocument& request,
                                            const std::string& clientAddress) {
    std::erase_if(m_sessions, [&](const auto& session) { return session.second.endMs <= m_loop.GetMs(); });
    if (path == PORTAL_CREATE_SESSION) return CreateSession(clientAddress);

    const auto found = m_sessions.find(CptSha256(CptBytes(request.Get(PortalField::SESSION))));
    if (found == m_sessions.end()) return NetRefuse(NET_ERR_LOGIN_REQUIRED);
    Session& session = found->second;
    if (path == PORTAL_LOGIN) return Login(session, request);
    if (path == PORTAL_UPGRADE_LOGIN) return UpgradeLogin(session, request);
    if (path != PORTAL_GAME_ACCOUNTS && path != PORTAL_TOKEN) return NetRefuse(NET_ERR_BAD_REQUEST);

    CPortalDocument reply;
    for (const Account& account : TRY(ListGameAccounts(session))) {
        const std::string name = StrToUtf8(account.name);
        if (path == PORTAL_GAME_ACCOUNTS)
            reply.Add(PortalField::GAME_ACCOUNT, name);
        else if (name == request.Get(PortalField::GAME_ACCOUNT))
            return reply.Add(PortalField::TOKEN, CptToHex(m_auth.CreateSession(account.id, true).bytes));
    }
    if (path == PORTAL_TOKEN) return NetRefuse(NET_ERR_NO_SUCH_ACCOUNT);
    return reply;
}

Result<CPortalDocument> CPortalRules::CreateSession(const std::string& clientAddress) {
    if (m_sessions.size() >= SESSIONS_MAX) return NetRefuse(NET_ERR_SERVER_BUSY);
    const std::string key = CptToHex(CptRandom<sizeof(NetToken)>());
    m_sessions[CptSha256(CptBytes(key))] = {m_loop.GetMs() + SIGN_IN_MS, clientAddress};
    return CPortalDocument().Add(PortalField::SESSION, key);
}

Failure CPortalRules::CountMistake(const NetGuid& account, ENetError error) {
    Mistakes& mistakes = m_mistakes[account];
    mistakes = {mistakes.count + 1, m_loop.GetMs()};
    return NetRefuse(error);
}

Result<Account> CPortalRules::CheckPassword(const CPortalDocument& request) {
    const auto account = m_auth.GetAccounts().FindByName(StrFromUtf8(request.Get(PortalField::LOGIN_NAME)));
    // As much work without an account, so that the time doesn't tell.
    const ScramVerifier kept = account ? account->verifier : ScramVerifier();
    const ScramVerifier given =
        ScramMakeVerifier(CSecret::FromUtf8(request.Get(PortalField::PASSWORD)), kept.salt, kept.iterations);
    if (!account) return NetRefuse(NET_ERR_BAD_LOGIN);

    const Mistakes& mistakes = m_mistakes[account->id];
    if (mistakes.count >= MISTAKES_MAX && m_loop.GetMs() < mistakes.lastMs + LOCK_MS)
        return NetRefuse(NET_ERR_PORTAL_TOO_MANY_TRIES);
    if (!CptIsEqual(given.storedKey.bytes, kept.storedKey.bytes))
        return CountMistake(account->id, NET_ERR_BAD_LOGIN);
    return account;
}

Result<Account> CPortalRules::CheckTicket(const CPortalDocument& request) {
    const std::optional<uint64_t> user = CSteamStandIn::Redeem(request.Get(PortalField::TICKET));
    if (!user) return NetRefuse(NET_ERR_BAD_TICKET);
    CAccounts& accounts = m_auth.GetAccounts();
    if (auto bound = accounts.FindByPlatformUser(*user)) return bound;
    if (request.Get(PortalField::CREATE_NEW) != "1") return NetRefuse(NET_ERR_BAD_LOGIN);

    std::u16string name = StrFromUtf8(request.Get(PortalField::DISPLAY_NAME));
    if (name.size() < DISPLAY_NAME_MIN || name.size() > DISPLAY_NAME_MAX)
        return NetRefuse(NET_ERR_DISPLAY_NAME_REQUIRED);
    std::ranges::replace(name, u' ', u'.');
    // No password fits a verifier of zeros.
    const Account account = {.id = CptRandom<sizeof(NetGuid)>(),
                             .name = name + u"@platform",
                             .territory = m_auth.territory,
                             .platformUser = *user};
    TRY(accounts.Save(account));
    return accounts.Get(account.id);
}

Result<CPortalDocument> CPortalRules::Login(Session& session, const CPortalDocument& request) {
    session.account.reset();
    session.awaitedCode.reset();
    const std::string_view provider = request.Get(PortalField::PROVIDER);
    if (provider != PORTAL_PROVIDER_PASSWORD && provider != PORTAL_PROVIDER_STEAM)
        return NetRefuse(NET_ERR_NOT_SUPPORTED);
    const Account account =
        TRY(provider == PORTAL_PROVIDER_STEAM ? CheckTicket(request) : CheckPassword(request));

    session.account = account.id;
    ENetSecondFactor factor = account.secondFactor;
    if (factor >= NET_SECOND_FACTORS) factor = NET_SECOND_FACTOR_EMAIL;
    if (account.trustedAddress == session.clientAddress) factor = NET_SECOND_FACTOR_NONE;
    if (factor != NET_SECOND_FACTOR_NONE) {
        session.awaitedCode =
            StrPrintf("%06u", std::bit_cast<uint64_t>(CptRandom<sizeof(uint64_t)>()) % CODES);
        m_auth.sendMail(account.name, "Your code is " + *session.awaitedCode);
    }
    return CPortalDocument().Add(PortalField::SECOND_FACTOR, PORTAL_SECOND_FACTORS[factor]);
}

Result<CPortalDocument> CPortalRules::UpgradeLogin(Session& session, const CPortalDocument& request) {
    if (!session.account || !session.awaitedCode) return NetRefuse(NET_ERR_BAD_REQUEST);
    // One guess for each code.
    if (!CptIsEqual(CptBytes(*session.awaitedCode), CptBytes(request.Get(PortalField::CODE))))
        return CountMistake(*std::exchange(session.account, std::nullopt), NET_ERR_WRONG_SECOND_FACTOR);
    session.awaitedCode.reset();
    if (request.Get(PortalField::TRUST) == "1")
        TRY(m_auth.GetAccounts().Change(
            *session.account, [&](Account& account) { account.trustedAddress = session.clientAddress; }));
    return CPortalDocument();
}

// The session must have signed in completely, and from then on it lasts.
Result<TArray<Account>> CPortalRules::ListGameAccounts(Session& session) {
    if (!session.account || session.awaitedCode) return NetRefuse(NET_ERR_LOGIN_REQUIRED);
    session.endMs = m_loop.GetMs() + SESSION_MS;
    m_mistakes.erase(*session.account);
    TArray<Account> accounts = TRY(m_auth.GetAccounts().ListOwnedBy(*session.account));
    accounts.Insert(0, TRY(m_auth.GetAccounts().Get(*session.account)));
    return accounts;
}
