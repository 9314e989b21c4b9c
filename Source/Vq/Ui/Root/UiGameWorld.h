// Work of the "Game" frame besides switching screens: requesting games, creating and destroying the map, and
// updating the character's summary.
#pragma once

#include "Vq/Mission/MsnSummary.h"
#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Screen/UiScreens.h"

// Where the player wants to go. Without a key and a mission, the server decides.
struct UiDestination {
    NetGuid key = {};
    uint32_t mission = MISSIONS;
    ENetTerritory territory = TERRITORY_CURRENT;
    int32_t language = NET_LANGUAGE_ANY;
    uint32_t district = 0;

    bool operator==(const UiDestination&) const = default;
};
UiDestination UiGameGetDestination(const UiDistrict& district);
// For a character that enters the world.
UiDestination UiGameGetDestination(const UiPlay& play, const std::optional<CharacterSummary>& summary);

// During a game, asks the server to let the party travel together. False when the player travels alone
// instead.
bool UiGameTravelWithParty(const UiDestination& destination, bool asksParty);
void UiGameRequest(const UiDestination& destination);

void UiGameCreateMap(const UiMapOffer& offer);
// Loads what the player sees first in the map, so that no frame of the game has to wait for it.
void UiGameLoadView(const UiMapOffer& offer);
void UiGameDestroyMap();

// Stores the present district as the preferred one.
void UiGameStoreDistrict();
// Updates the summary, with the present mission unless another is given, and sends it to the server if it has
// changed.
void UiGameStoreSummary(CharacterSummary& summary, uint32_t mission = MISSIONS, uint32_t mapValue = 0);
