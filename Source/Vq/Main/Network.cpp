#include "Vq/Main/Network.h"

#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/PrefStore.h"

namespace {

class Network {
public:
    explicit Network(const NetServers& servers) : m_client(NetGameClientInitialize(NetGetLoop(), servers)) {}
    ~Network() { PrefSetServerSender(PREF_LOCATION_ACCT, nullptr); }

private:
    void TellLanguage() {
        const uint32_t language = PrefGetValue(PREF_VALUE_LANGUAGE);
        if (std::exchange(m_language, language) != language) NetGameClientSetTextLanguage(language);
    }
    // Changes wait while nobody is logged in.
    static void OnLoginState(const NetLoginState& state) {
        PrefSetServerSender(PREF_LOCATION_ACCT, state.isLoggedIn ? NetGameClientSetAuthData : nullptr);
    }

    const std::shared_ptr<void> m_client;
    std::optional<uint32_t> m_language;
    const EventHandler m_onTick = EventRegister(EVENT_TICK, [this] { TellLanguage(); });
    const EventHandler m_onLoginState = EventRegister(NET_EVENT_LOGIN_STATE, OnLoginState);
};

}  // namespace

Result<ModuleState> NetworkStart() { return std::make_shared<Network>(TRY(NetReadServers())); }
