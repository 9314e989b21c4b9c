#include "Vq/Main/Network.h"

#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/PrefStore.h"

namespace {

class Network {
public:
    explicit Network(const ModuleDesc& desc) : m_client(NetGameClientInitialize(desc.loop, desc.servers)) {}
    ~Network() { PrefSetServerSender(PREF_LOCATION_ACCT, nullptr); }

private:
    // Changes wait while nobody is logged in.
    static void OnLoginState(const NetLoginState& state) {
        PrefSetServerSender(PREF_LOCATION_ACCT, state.isLoggedIn ? NetGameClientSetAuthData : nullptr);
    }

    const std::shared_ptr<void> m_client;
    const EventHandler m_onLoginState = EventRegister(NET_EVENT_LOGIN_STATE, OnLoginState);
};

}  // namespace

Result<ModuleState> NetworkStart(const ModuleDesc& desc) { return std::make_shared<Network>(desc); }
