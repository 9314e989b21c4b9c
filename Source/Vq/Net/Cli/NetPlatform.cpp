// Logging in as the user of the Steam platform.
#include "Platform/Steam/Steam.h"
#include "Vq/Net/Cli/Assets.h"
#include "Vq/Net/Cli/NetState.h"

namespace {

constexpr uint32_t PLATFORM_TEXTS[NET_PLATFORM_TEXTS] = {
    PICTURE_PLATFORM_ICON.fileId,      TEXT_PLATFORM_SIGNING_IN.id,      TEXT_PLATFORM_CREATE_ACCOUNT.id,
    TEXT_PLATFORM_CREATE_WARNING.id,   TEXT_PLATFORM_LINKED.id,          TEXT_PLATFORM_LINK.id,
    TEXT_PLATFORM_LINK_DESCRIPTION.id, TEXT_PLATFORM_NO_LINK_WARNING.id, TEXT_PLATFORM_UNLINKED_WARNING.id,
    TEXT_PLATFORM_CONTINUE.id,
};

std::optional<std::string> s_ticket;

}  // namespace

bool NetGameClientPlatformIsActive() { return SteamIsActive(); }

bool NetGameClientPlatformIsSteamDeck() { return SteamIsDeck(); }

void NetGameClientPlatformLink() { EventPost(NET_EVENT_PLATFORM_LINK, {NET_ERR_NOT_SUPPORTED}); }

void NetGameClientPlatformRequestTicket() {
    s_ticket = SteamGetTicket();
    EventPost(NET_EVENT_PLATFORM_TICKET, {s_ticket ? NET_SUCCESS : NET_ERR_NO_PLATFORM});
}

void NetGameClientPlatformCancelTicket() { s_ticket.reset(); }

void NetGameClientPlatformLogin(bool createsAccount, std::u16string_view displayName) {
    // A ticket can be used only once. A new player needs two, as the first log-in only reports that he has no
    // account.
    if (!s_ticket) s_ticket = SteamGetTicket();
    NetRun([ticket = std::exchange(s_ticket, std::nullopt).value_or(""), createsAccount,
            name = std::u16string(displayName)](CNetClient& client) {
        client.login.StartByPlatform(ticket, createsAccount, name);
    });
}

uint32_t NetGameClientPlatformGetText(ENetPlatformText kind) {
    ASSERT(kind < NET_PLATFORM_TEXTS);
    return PLATFORM_TEXTS[kind];
}
