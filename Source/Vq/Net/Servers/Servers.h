// The client's servers, and the key that identifies them. Command-line switches take precedence over the
// installation's settings (section "Tessarine": "AuthServer", "FileServer", "Domain", "Port", "ServerKey",
// "Portal", "PortalAuthority").
//
//     const NetServers servers = TRY(NetReadServers());
//     if (servers.key) conn.StartClient(MSG_CHANNEL_FILE, *servers.key);
#pragma once

#include "Base/Crypt/Keys.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Net/Conn/NetAddress.h"
#include "Net/Conn/NetLoop.h"

constexpr uint16_t NET_DEFAULT_PORT = 7480;

struct NetServers {
    // Tried in turn. Both lists are empty without a key: the client then has no servers.
    TArray<NetHost> auth;
    TArray<NetHost> file;
    std::optional<DhNumber> key;  // the public value of all message servers

    std::string portal;           // "https://host:port"; empty where players log in directly
    std::string portalAuthority;  // a PEM file that replaces the system's certificate authorities
};

// The failure names the wrong switch or setting.
Result<NetServers> NetReadServers();

// The thread for all of the client's sockets. Starts at the first call.
CNetLoop& NetGetLoop();
