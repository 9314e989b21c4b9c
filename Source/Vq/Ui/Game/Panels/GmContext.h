// What the game's panels keep for as long as a character is played, from one map to the next. The interface's
// root owns it, and makes a new one for each character. On the interactive thread.
//
//     const std::shared_ptr<void> context = GmContextCreate(ModulesGetPanels());
//     GmContextGet().mapWindowZoom = 2;
#pragma once

#include <map>
#include <optional>

#include "Vq/Ui/Game/Panels/GmPanels.h"

// One of the player's heroes who are in the party.
struct GmHeroCommander {
    uint32_t hero;
    uint32_t slot;         // its dialog, below DLG_AGENT_COMMANDERS, for as long as he stays
    uint32_t rosterIndex;  // his place among them now
};

// A point of a world's map.
struct GmMapPoint {
    uint32_t world;
    Coord2f at;
};

struct GmContext {
    static constexpr uint32_t BATTLE_NONE = 11;

    // How the deck builder's list stood: for the controlled character, and then for each hero.
    std::array<uint32_t, 1 + DLG_AGENT_COMMANDERS> deckBuilderState = {};
    TArray<GmHeroCommander> heroCommanders;
    std::optional<float> celebrationSeconds;  // of the second level, before the deck builder opens
    float mapWindowZoom = 1;
    std::optional<GmMapPoint> lastPlace;  // where the world map showed the character
    uint32_t battleGuideSelection = BATTLE_NONE;
    std::u16string battleGuideDuelOpponent, battleGuideGuildOpponent;
    uint32_t partySearchTab = 0;
    std::map<uint32_t, uint32_t> tournamentInstances;  // by tournament, the one that was looked at last
};

// One at a time. It also holds the table, and what that lists as `whileLoggedIn`.
[[nodiscard]] std::shared_ptr<void> GmContextCreate(GmPanels panels);
// While there is one.
GmContext& GmContextGet();

// Null where there is none.
const GmHeroCommander* GmHeroCommanderFind(uint32_t hero);
const GmHeroCommander* GmHeroCommanderGetBySlot(uint32_t slot);

// Pets are numbered behind the heroes; 0 for none.
size_t GmPetGetNumber(AgentId pet);
