// The remembered password. The keyring may wait for the player, so each request has its own thread, which
// first waits for the previous one.
#include <mutex>

#include "Base/Os/Exe.h"
#include "Base/Os/Thread.h"
#include "Base/Rtl/Log.h"
#include "Platform/Keyring/Keyring.h"
#include "Vq/Net/Cli/NetState.h"

namespace {

constexpr char16_t PLAYBACK_PASSWORD[] = u"xxxxxxxx";
constexpr size_t REALM_BYTES = 8;

template <class T>
ENetError Report(const Result<T>& result, ELogSeverity severity) {
    if (!result) LogPrintf(severity, "%s", result.Error());
    return result ? NET_SUCCESS : NET_ERR_NO_KEYRING;
}

class Credentials {
public:
    explicit Credentials(const NetServers& servers) : m_realm(NetCredentialsGetRealm(servers)) {
        s_instance = this;
    }
    ~Credentials() {
        s_instance = nullptr;
        m_stop.request_stop();
    }

    void Read() {
        Run([this] {
            const auto found = KeyringRead(m_realm, m_stop.get_token());
            if (!found) return m_post(NET_EVENT_CREDENTIAL_READ, {Report(found, LOG_ERROR)});
            if (!*found) return m_post(NET_EVENT_CREDENTIAL_READ, {NET_ERR_NO_CREDENTIAL});
            ExchangePassword((*found)->password);
            m_post(NET_EVENT_CREDENTIAL_READ, {NET_SUCCESS, (*found)->accountName});
        });
    }
    void Write(const KeyringCredential& credential) {
        Run([this, credential] {
            m_post(NET_EVENT_CREDENTIAL_WRITE,
                   {Report(KeyringWrite(m_realm, credential, m_stop.get_token()), LOG_PLAYER)});
        });
    }
    void Delete() {
        Run([this] {
            m_post(NET_EVENT_CREDENTIAL_DELETE,
                   {Report(KeyringDelete(m_realm, m_stop.get_token()), LOG_DEBUG)});
        });
    }
    CSecret ExchangePassword(const CSecret& password) {
        const std::scoped_lock lock(m_mutex);
        return std::exchange(m_password, password);
    }

    static inline Credentials* s_instance;

private:
    void Run(std::function<void()> job) {
        const auto before = std::make_shared<std::jthread>(std::move(m_last));
        m_last = ExeThreadCreate("Keyring", [before, job = std::move(job)](std::stop_token) {
            if (before->joinable()) before->join();
            job();
        });
    }

    const std::string m_realm;
    const NetPoster m_post = {};
    std::mutex m_mutex;
    CSecret m_password;
    std::stop_source m_stop;
    std::jthread m_last;
};

}  // namespace

std::string NetCredentialsGetRealm(const NetServers& servers) {
    std::string place = InGetUserDataPath();
    if (!servers.portal.empty()) place += '\0' + servers.portal + '\0' + servers.portalAuthority;
    const Sha256Hash realm = CptHmac(servers.key.value_or(DhNumber()), CptBytes(place));
    return CptToHex(std::span(realm).first(REALM_BYTES));
}

std::shared_ptr<void> NetCredentialsStart(const NetServers& servers) {
    return std::make_shared<Credentials>(servers);
}

void NetCredentialsForget() { NetGameClientCredentialTakePassword(); }

void NetGameClientCredentialRead() {
    if (Credentials::s_instance) Credentials::s_instance->Read();
}

CSecret NetGameClientCredentialTakePassword() {
    return Credentials::s_instance ? Credentials::s_instance->ExchangePassword({})
                                   : CSecret(PLAYBACK_PASSWORD);
}

void NetGameClientCredentialWrite(std::u16string_view account, std::u16string_view password) {
    if (Credentials::s_instance) Credentials::s_instance->Write({std::u16string(account), CSecret(password)});
}

void NetGameClientCredentialDelete() {
    if (Credentials::s_instance) Credentials::s_instance->Delete();
}
