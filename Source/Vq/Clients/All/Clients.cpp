#include "Vq/Clients/All/Clients.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Event/Event.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Gadget/Cli/GadgetCli.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Trade/Cli/TradeCli.h"

namespace {

struct Running {
    Running() { AgentSetConnection(NetGameClientGetGameConn()); }
    // Agents are removed first, while the modules that keep objects for them still exist.
    ~Running() {
        AgentClear(true);
        AgentSetConnection(nullptr);
    }

    EventHandler onTick =
        EventRegister(EVENT_TICK, [](const EventStep& step) { AgentUpdate(step.elapsedMs); });
};

}  // namespace

void ClientsRegister() {
    TextContextRegister();
    AgentContextRegister();
    MissionCliRegister();
    ItemCliRegister();
    CharCliRegister();
    CinematicCliRegister();
    CommCliRegister();
    GadgetCliRegister();
    AccountCliRegister();
    GuildCliRegister();
    PartyCliRegister();
    TradeCliRegister();
}

std::shared_ptr<void> ClientsStart() { return std::make_shared<Running>(); }

void ClientsResetGame() {
    // The account
    AccountCliReset();

    // The cinematic, and the chat's ring
    CinematicCliReset();
    CommCliRingReset();

    // The party
    PartyCliReset();

    // The characters and gadgets
    CharCliReset();
    GadgetCliReset();

    // The items
    ItemCliReset();

    // The guild
    GuildCliResetGame();

    // The trade
    TradeCliReset();
}
