// Which servers the client talks to, and how it knows them. Switches come before the installation's settings
// (section "Tessarine": "AuthServer", "FileServer", "Domain", "Port", "ServerKey", "Portal",
// "PortalAuthority").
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
    // To be tried in turn. Both are empty without a key: the client then talks to nobody.
    TArray<NetHost> auth;
    TArray<NetHost> file;
    std::optional<DhNumber> key;  // the public value of all message servers

    std::string portal;           // "https://host:port"; empty where players log in directly
    std::string portalAuthority;  // a PEM file to trust in place of the system's certificate authorities
};

// The failure names the switch or setting that is wrong.
Result<NetServers> NetReadServers();

// The thread of all the client's sockets. It starts with the first call.
CNetLoop& NetGetLoop();
