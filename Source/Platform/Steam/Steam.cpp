#include "Platform/Steam/Steam.h"

#include <mutex>
#include <set>

#include "Base/Crypt/Keys.h"

namespace {

constexpr size_t TICKET_BYTES = 32;

std::mutex s_mutex;
std::optional<SteamUser> s_user;
std::set<std::string> s_tickets;

void SetUser(std::optional<SteamUser> user) {
    const std::scoped_lock lock(s_mutex);
    s_user = user;
    s_tickets.clear();
}

}  // namespace

bool SteamIsActive() { return s_user.has_value(); }

bool SteamIsDeck() { return s_user && s_user->isOnDeck; }

std::optional<std::string> SteamGetTicket() {
    const std::scoped_lock lock(s_mutex);
    if (!s_user || !s_user->getsTickets) return {};
    return *s_tickets.insert(CptToHex(CptRandom<TICKET_BYTES>())).first;
}

CSteamStandIn::CSteamStandIn(const SteamUser& user) { SetUser(user); }

CSteamStandIn::~CSteamStandIn() { SetUser({}); }

std::optional<uint64_t> CSteamStandIn::Redeem(std::string_view ticket) {
    const std::scoped_lock lock(s_mutex);
    if (!s_tickets.erase(std::string(ticket))) return {};
    return s_user->userId;
}
