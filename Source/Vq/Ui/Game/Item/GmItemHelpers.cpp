#include "Vq/Ui/Game/Item/GmItemHelpers.h"

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"

uint32_t GmItemGetAgentInventory(AgentId agent) {
    if (agent == CharCliAgentGetControlled()) return ItemCliGetPlayerInventoryId();
    const CharHero* hero = CharCliHeroFind(agent);
    return hero ? hero->inventory : 0;
}
