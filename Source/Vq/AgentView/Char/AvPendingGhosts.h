// Starts the effects that characters cause, as ghosts (Fx/AvGhost.h). An effect whose file is still being
// read waits, so that the frame doesn't.
//
//     ghosts.Launch({.file = AV_FILE_LEVEL_GAINED, .owner = agent, .isOnBody = true});
#pragma once

#include <optional>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Engine/Agent/World/AgentTypes.h"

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
    explicit CAvPendingGhosts(const CAvManager& manager) : m_manager(manager) {}

    void Launch(const PendingGhost& ghost);
    void Update();
    // Drops effects that come from the agent or aim at it.
    void Forget(AgentId agent);
    // Ends the ripples around the agent, and drops those that are still waiting.
    void LeaveWater(AgentId agent);

private:
    void Create(const PendingGhost& ghost) const;

    const CAvManager& m_manager;
    TArray<PendingGhost> m_waiting;
};
