#include "Vq/Main/Network.h"

#include "Vq/Alert/Alert.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/PrefStore.h"

namespace {

class Network {
public:
    explicit Network(const ModuleDesc& desc) : m_client(NetGameClientInitialize(desc.loop, desc.servers)) {}
    ~Network() { PrefSetServerSender(PREF_LOCATION_ACCT, nullptr); }

private:
    // Without a log-in, changes to the preferences wait.
    static void OnLoginState(const NetLoginState& state) {
        PrefSetServerSender(PREF_LOCATION_ACCT, state.isLoggedIn ? NetGameClientSetAuthData : nullptr);
    }

    void OnStored(const NetStoredResult& result) {
        if (result.what != NET_STORED_ACCOUNT_DATA) return;
        const bool hasFailed = result.result == NET_ERR_INTERNAL;
        if (hasFailed) PrefSendAgain(PREF_LOCATION_ACCT);
        if (hasFailed && !m_hasFailed)
            AlertShow(
                "The server can't store your options at the moment. The game tries again until it works; "
                "what isn't stored when you leave is lost.",
                MESSAGE_BOX_WARNING);
        m_hasFailed = hasFailed;
    }

    const std::shared_ptr<void> m_client;
    bool m_hasFailed = false;
    const EventHandler m_onLoginState = EventRegister(NET_EVENT_LOGIN_STATE, OnLoginState);
    const EventHandler m_onStored =
        EventRegister(NET_EVENT_STORED, [this](const NetStoredResult& result) { OnStored(result); });
};

}  // namespace

Result<ModuleState> NetworkStart(const ModuleDesc& desc) { return std::make_shared<Network>(desc); }
