#include "Net/Conn/NetAddress.h"

#include <algorithm>
#include <asio/ip/address.hpp>

#include "Base/Rtl/Format.h"

std::optional<NetAddress> NetAddressParse(const NetHost& host) {
    asio::error_code error;
    const asio::ip::address ip = asio::ip::make_address(host.name, error);
    if (error) return {};
    NetAddress address = {.family = ip.is_v4() ? NET_FAMILY_IPV4 : NET_FAMILY_IPV6, .port = host.port};
    if (ip.is_v4()) {
        std::ranges::copy(ip.to_v4().to_bytes(), address.host.begin());
    } else {
        address.host = ip.to_v6().to_bytes();
        address.scope = static_cast<uint32_t>(ip.to_v6().scope_id());
    }
    return address;
}

NetHost NetAddressGetHost(const NetAddress& address) {
    const auto& bytes = address.host;
    switch (address.family) {
        case NET_FAMILY_IPV4:
            return {StrPrintf("%u.%u.%u.%u", bytes[0], bytes[1], bytes[2], bytes[3]), address.port};
        case NET_FAMILY_IPV6: return {asio::ip::address_v6(bytes, address.scope).to_string(), address.port};
        default: return {};
    }
}

std::string NetAddressFormat(const NetAddress& address) {
    const NetHost host = NetAddressGetHost(address);
    if (host.name.empty()) return "";
    return address.family == NET_FAMILY_IPV6 ? StrPrintf("[%s]:%u", host.name, host.port)
                                             : StrPrintf("%s:%u", host.name, host.port);
}
