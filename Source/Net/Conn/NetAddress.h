// A server's address: a name, as in settings, or the 24 bytes of an IP address, as in messages.
//
//     const NetAddress address = *NetAddressParse({"127.0.0.1", 7480});
//     LogPrintf(LOG_DEBUG, "%s", NetAddressFormat(address));                   127.0.0.1:7480
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

struct NetHost {
    std::string name;  // or an IP address as text
    uint16_t port = 0;
};

enum ENetFamily : uint16_t { NET_FAMILY_NONE, NET_FAMILY_IPV4 = 4, NET_FAMILY_IPV6 = 6 };

struct NetAddress {
    ENetFamily family = NET_FAMILY_NONE;
    uint16_t port = 0;
    std::array<uint8_t, 16> host = {};  // IPv4 takes the first four
    uint32_t scope = 0;                 // IPv6: the link

    bool IsEmpty() const { return *this == NetAddress(); }
    bool operator==(const NetAddress&) const = default;
};
static_assert(sizeof(NetAddress) == 24);

// Nothing if the name isn't an IP address: that needs NetLookUp.
std::optional<NetAddress> NetAddressParse(const NetHost& host);
// The name is empty if the address has no family.
NetHost NetAddressGetHost(const NetAddress& address);
std::string NetAddressFormat(const NetAddress& address);
