// What the modules of this folder share: a player's belongings, and the one way to change them.
//
//     OwnerChange(player, [&](Belongings& mine) { return mine.Add(ware) ? OWNER_DONE : TEXT_REFUSED_NO_ROOM; });
#pragma once

#include "Sandbox/Server/Items/Assets.h"
#include "Sandbox/Server/Items/Belongings.h"
#include "Sandbox/Server/Items/Items.h"

// The text that tells him why not, or none.
using Refusal = TextId;
constexpr Refusal OWNER_DONE = TEXT_ID_NONE;
inline Refusal OwnerRefuseUnless(bool isFine, Refusal refusal = TEXT_REFUSED) {
    return isFine ? OWNER_DONE : refusal;
}

// Only OwnerChange and OwnerTryChange may change them.
Belongings& OwnerGet(CPlayer& player);
// The function gets a copy. Unless it refuses, that is saved, told and shown.
bool OwnerChange(CPlayer& player, const std::function<Refusal(Belongings&)>& change);
// Leaves it to the caller to tell the player why not.
Refusal OwnerTryChange(CPlayer& player, const std::function<Refusal(Belongings&)>& change);
void OwnerRefuse(CPlayer& player, Refusal refusal);

// An item that he has, and can get at here: not in storage outside a town, nor yet to be accepted.
Pocket OwnerReach(CPlayer& player, Belongings& belongings, ItemId item);
inline Pocket OwnerReach(CPlayer& player, ItemId item) { return OwnerReach(player, OwnerGet(player), item); }
ItemId OwnerMakeId(CGame& game);
// The inventory of the hero whom the agent is; 0 unless he is this player's.
InventoryId OwnerFindHero(CPlayer& player, AgentId agent);

// Why the ware may not lie there, or OWNER_DONE.
Refusal PackingCheckPlace(CPlayer& player, const Pocket& place, const Ware& ware);

// The modules.
void PackingAddRules(CGameServer& server);
void UsablesAddRules(CGameServer& server);
void CraftsAddRules(CGameServer& server);
void MatchGearAddRules(CGameServer& server);
void GroundAddRules(CGameServer& server);
void MerchantsAddRules(CGameServer& server);
void StarterGive(Belongings& belongings, const PlayerProfile& profile);
Worn StarterGetArms(uint32_t profession);
// What a character who is no player's is seen to strike with.
Worn GearGetShown(CActor& actor);
// Sets the actor's arms by what it wears.
void GearApply(CActor& actor);
