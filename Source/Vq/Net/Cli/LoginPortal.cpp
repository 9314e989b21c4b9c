// Logging in at the portal, which gives a token for the authentication server.
#include "Vq/Net/Cli/Login.h"

namespace {

const char* ToText(bool flag) { return flag ? "1" : "0"; }

// An unknown kind of second factor is treated as one with a code.
ENetSecondFactor ToSecondFactor(std::string_view name) {
    if (name.empty()) return NET_SECOND_FACTOR_NONE;
    const auto* known = std::ranges::find(PORTAL_SECOND_FACTORS, name);
    if (known == std::end(PORTAL_SECOND_FACTORS)) return NET_SECOND_FACTOR_TOTP;
    return static_cast<ENetSecondFactor>(known - PORTAL_SECOND_FACTORS);
}

}  // namespace

void CLogin::AskPortal(const char* path, CPortalDocument request,
                       std::function<void(const CPortalDocument&)> onSuccess) {
    m_attempt->stage = STAGE_SIGN_IN;
    if (!m_attempt->portalSession.empty()) request.Add(PortalField::SESSION, m_attempt->portalSession);
    m_portal->Post(path, request, [this, onSuccess = std::move(onSuccess)](const CPortalDocument& reply) {
        if (const ENetError error = reply.GetError()) return Fail(error);
        onSuccess(reply);
    });
}

void CLogin::StartByPlatform(const std::string& ticket, bool createsAccount,
                             const std::u16string& displayName) {
    if (!Begin({})) return;
    if (!m_portal || ticket.empty()) return Fail(NET_ERR_NO_PLATFORM);
    SignInAtPortal(CPortalDocument()
                       .Add(PortalField::PROVIDER, PORTAL_PROVIDER_STEAM)
                       .Add(PortalField::TICKET, ticket)
                       .Add(PortalField::CREATE_NEW, ToText(createsAccount))
                       .Add(PortalField::DISPLAY_NAME, StrToUtf8(displayName)));
}

void CLogin::SignInAtPortal(const CPortalDocument& credentials) {
    AskPortal(PORTAL_CREATE_SESSION, {}, [this, credentials](const CPortalDocument& session) {
        m_attempt->portalSession = session.Get(PortalField::SESSION);
        if (m_attempt->portalSession.empty()) return Fail(NET_ERR_PROTOCOL);
        AskPortal(PORTAL_LOGIN, credentials, [this](const CPortalDocument& reply) {
            const ENetSecondFactor factor = ToSecondFactor(reply.Get(PortalField::SECOND_FACTOR));
            if (factor == NET_SECOND_FACTOR_NONE) return ListGameAccounts();
            m_attempt->stage = STAGE_SECOND_FACTOR;
            m_post(NET_EVENT_SECOND_FACTOR, {factor});
        });
    });
}

void CLogin::GiveSecondFactor(const CSecret& code, bool trustsAddress) {
    if (!m_attempt || m_attempt->stage != STAGE_SECOND_FACTOR) return;
    AskPortal(
        PORTAL_UPGRADE_LOGIN,
        CPortalDocument().Add(PortalField::CODE, code.Utf8()).Add(PortalField::TRUST, ToText(trustsAddress)),
        [this](const CPortalDocument&) { ListGameAccounts(); });
}

void CLogin::ListGameAccounts() {
    AskPortal(PORTAL_GAME_ACCOUNTS, {}, [this](const CPortalDocument& reply) {
        NetGameAccounts accounts;
        for (const std::string_view name : reply.GetAll(PortalField::GAME_ACCOUNT))
            if (!accounts.names.IsFull()) accounts.names.Add(StrFromUtf8(name));
        if (accounts.names.Count() == 1) return GetToken(accounts.names[0]);
        m_attempt->stage = STAGE_GAME_ACCOUNT;
        m_post(NET_EVENT_CHOOSE_GAME_ACCOUNT, accounts);
    });
}

void CLogin::ChooseGameAccount(const NetAccountName& name) {
    if (m_attempt && m_attempt->stage == STAGE_GAME_ACCOUNT) GetToken(name);
}

void CLogin::GetToken(const NetAccountName& gameAccount) {
    m_attempt->account = gameAccount;
    AskPortal(PORTAL_TOKEN, CPortalDocument().Add(PortalField::GAME_ACCOUNT, StrToUtf8(gameAccount)),
              [this](const CPortalDocument& reply) {
                  NetToken token = {};
                  if (!CptFromHex(reply.Get(PortalField::TOKEN), token.bytes)) return Fail(NET_ERR_PROTOCOL);
                  Enter(token, STAGE_ENTER);
              });
}
