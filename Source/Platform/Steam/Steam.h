// The Steam platform, as far as the client uses it: whether it is active, on which device, and a ticket that
// identifies the user to the portal. This build isn't connected to Steam, so the platform is inactive unless
// a stand-in is set. For the interactive thread.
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
// Nothing if the platform is inactive or doesn't issue a ticket.
std::optional<std::string> SteamGetTicket();

struct SteamUser {
    uint64_t userId = 1;
    bool isOnDeck = false;
    bool getsTickets = true;
};

// Activates the platform while it exists.
class CSteamStandIn {
public:
    explicit CSteamStandIn(const SteamUser& user);
    ~CSteamStandIn();
    CSteamStandIn(const CSteamStandIn&) = delete;
    CSteamStandIn& operator=(const CSteamStandIn&) = delete;

    // Returns the user to whom the ticket was issued. Each ticket can be used only once. For a portal in the
    // same process; any thread may call.
    static std::optional<uint64_t> Redeem(std::string_view ticket);
};
