// What the "Game" frame does beside switching screens: asking for games, making and ending the map, and
// keeping the character's summary.
#pragma once

#include "Vq/Mission/MsnSummary.h"
#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Screen/UiScreens.h"

// With neither a key nor a mission it is wherever the server sees fit.
struct UiDestination {
    NetGuid key = {};
    uint32_t mission = MISSIONS;
    ENetTerritory territory = TERRITORY_CURRENT;
    int32_t language = NET_LANGUAGE_ANY;
    uint32_t district = 0;

    bool operator==(const UiDestination&) const = default;
};
UiDestination UiGameGetDestination(const UiDistrict& district);
// Of a character that enters the world.
UiDestination UiGameGetDestination(const UiPlay& play, const std::optional<CharacterSummary>& summary);

// In a game the party travels together, and its server is asked. False when the player goes alone instead.
bool UiGameTravelWithParty(const UiDestination& destination, bool asksParty);
void UiGameRequest(const UiDestination& destination);

void UiGameCreateMap(const UiMapOffer& offer);
// What the player sees first there, so that no frame of the game waits for it.
void UiGameLoadView(const UiMapOffer& offer);
void UiGameDestroyMap();

// Remembers the district that the player is in, for his next journeys.
void UiGameStoreDistrict();
// Without a mission, with that which he is in. The server is told when anything has changed.
void UiGameStoreSummary(CharacterSummary& summary, uint32_t mission = MISSIONS, uint32_t mapValue = 0);
