// What the client wants of the Steam platform: whether it runs under it, on which device, and a ticket that
// proves the user to the portal. This build has no binding to the platform, so it is inactive unless a
// stand-in is set. For the interactive thread.
//
//     const CSteamStandIn steam({.userId = 7});                    // a test
//     if (SteamIsActive()) Use(SteamGetTicket());
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

bool SteamIsActive();
bool SteamIsDeck();
// Nothing when the platform is inactive or doesn't give one.
std::optional<std::string> SteamGetTicket();

struct SteamUser {
    uint64_t userId = 1;
    bool isOnDeck = false;
    bool getsTickets = true;
};

// Makes the platform active as long as it lives.
class CSteamStandIn {
public:
    explicit CSteamStandIn(const SteamUser& user);
    ~CSteamStandIn();
    CSteamStandIn(const CSteamStandIn&) = delete;
    CSteamStandIn& operator=(const CSteamStandIn&) = delete;

    // The platform's side, for a portal in the same process and on any thread: whom the ticket was given to.
    // Each ticket serves once.
    static std::optional<uint64_t> Redeem(std::string_view ticket);
};
