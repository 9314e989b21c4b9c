// What the game's panels remember while a character is played, from one map to the next. The interface's root
// creates a new context for each character. On the interactive thread.
//
//     const std::shared_ptr<void> context = GmContextCreate(ModulesGetPanels());
//     GmContextGet().mapWindowZoom = 2;
#pragma once

#include <map>
#include <optional>

#include "Base/Rtl/Coord.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"

// A hero of the player's in his party.
struct GmHeroCommander {
    uint32_t hero;
    uint32_t slot;         // the number of his dialog, below GM_COMMANDERS, which he keeps while he stays
    uint32_t rosterIndex;  // his present place among the player's heroes
};

// A point of a world's map.
struct GmMapPoint {
    uint32_t world;
    Coord2f at;
};

struct GmContext {
    static constexpr uint32_t BATTLE_NONE = 11;

    // The selected skills of the deck builder, for the controlled character and then for each hero.
    std::array<uint32_t, 1 + GM_COMMANDERS> deckBuilderState = {};
    TArray<GmHeroCommander> heroCommanders;
    float mapWindowZoom = 1;
    std::optional<GmMapPoint> lastPlace;  // where the world map showed the character
    uint32_t battleGuideSelection = BATTLE_NONE;
    std::u16string battleGuideDuelOpponent, battleGuideGuildOpponent;
    uint32_t partySearchTab = 0;
    std::map<uint32_t, uint32_t> tournamentInstances;  // the last one shown, by tournament
};

// Only one context may exist. It also holds the table of panels, and the objects of its `whileLoggedIn`.
[[nodiscard]] std::shared_ptr<void> GmContextCreate(GmPanels panels);
// There must be a context.
GmContext& GmContextGet();

// Null if there is none.
const GmHeroCommander* GmHeroCommanderFind(uint32_t hero);
const GmHeroCommander* GmHeroCommanderGetBySlot(uint32_t slot);

// Pets are numbered after the heroes. 0 for an agent who is no pet.
size_t GmPetGetNumber(AgentId pet);
