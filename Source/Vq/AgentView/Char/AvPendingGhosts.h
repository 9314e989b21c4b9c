// Starts the effects that characters cause, as ghosts (Fx/AvGhost.h). An effect whose file is still being
// read waits, so that the frame doesn't.
//
//     ghosts.Launch({.file = AV_FILE_LEVEL_GAINED, .owner = agent, .isOnBody = true});
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Map/Props/PrPrimers.h"

class CAvAgent;
class CAvManager;

struct PendingGhost {
    FileId file = 0;  // 0 for no effect
    AgentId owner = 0;
    std::optional<Coord3f> point = {};  // instead of the owner's position
    AgentId target = 0;                 // the end of a beam, or whom the effect faces
    bool isLocal = false;               // involves the controlled character, so its sounds have priority
    bool mayLink = false;    // may be linked to the owner's model, if the effect names a point for that
    bool fitsOwner = false;  // scales with the owner, and follows it
    bool isOnBody = false;   // at the body's middle instead of the feet
    bool isOnWater = false;
    uint32_t sequence = 0;
    float seconds = 0;  // 0 for the sequence's length
    uint32_t color = 0;
};

// The file of an effect in the effects' table, for this territory. 0 if the row doesn't exist.
FileId AvGetEffectFile(uint32_t effect);
void AvPreloadSkill(uint32_t skill);
// The scale at which an effect made for a human body fits this one.
float AvGetEffectScale(const CAvAgent& view);

class CAvPendingGhosts {
public:
    explicit CAvPendingGhosts(const CAvManager& manager);

    void Launch(const PendingGhost& ghost);
    // Loads the skill's effects and draws them once out of sight, so that the first use doesn't stall a
    // frame. Effects that every fight shows are prepared without this.
    void Prepare(uint32_t skill);
    // Prepares all effects whose files are there at once, and draws them in the next frame, which the player
    // must not see. That also shows everybody as a fight lights them up, one way at a time. False when there
    // is nothing left.
    bool PrepareAll();
    void Update();
    void Render(const Coord3f& inView, TArray<HGrModel>& models);
    // Drops effects that come from the agent or aim at it.
    void Forget(AgentId agent);
    // Ends the ripples around the agent, and drops those that are still waiting.
    void LeaveWater(AgentId agent);

private:
    struct Prepared {
        FileId file;
        bool isMade = false, isDrawn = false;
        HModel model = {};  // keeps its shaders
    };

    void Create(const PendingGhost& ghost) const;
    void PrepareFile(FileId file);
    bool PrepareNext();  // false when there is nothing left to prepare

    const CAvManager& m_manager;
    TArray<PendingGhost> m_waiting;
    TArray<Prepared> m_prepared;
    CPrPrimers m_primers;
    bool m_isUnseen = false;
    size_t m_nextLight = 0;
    TArray<HModel> m_lit;  // in the frame that isn't seen
};
