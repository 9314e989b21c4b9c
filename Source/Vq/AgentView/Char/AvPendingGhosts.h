// The effects that characters set off. One whose file is still being read waits for it, so that no frame
// does.
//
//     ghosts.Launch({.file = AV_FILE_LEVEL_GAINED, .owner = agent, .isOnBody = true});
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Map/Props/PrPrimers.h"

class CAvAgent;
class CAvManager;

struct PendingGhost {
    FileId file = 0;  // 0 shows nothing
    AgentId owner = 0;
    std::optional<Coord3f> point = {};  // else it is at its owner
    AgentId target = 0;                 // for a beam, or to turn to
    bool isLocal = false;               // it concerns the controlled character, so its sounds come first
    bool mayLink = false;               // it hangs from the owner's model, if it names a point for that
    bool fitsOwner = false;             // it takes the owner's size, and goes with it
    bool isOnBody = false;              // not at the feet
    bool isOnWater = false;
    uint32_t sequence = 0;
    float seconds = 0;  // 0: as long as its sequence
    uint32_t color = 0;
};

// The model of a row of the table of effects, as this territory shows it. 0 for a row that doesn't exist.
FileId AvGetEffectFile(uint32_t effect);
void AvPreloadSkill(uint32_t skill);
// What makes an effect that was made for a person fit this body.
float AvGetEffectScale(const CAvAgent& view);

class CAvPendingGhosts {
public:
    explicit CAvPendingGhosts(const CAvManager& manager);

    void Launch(const PendingGhost& ghost);
    // Makes what the skill shows once, out of sight, so that its first use holds up no frame. That's done by
    // itself for what every fight shows.
    void Prepare(uint32_t skill);
    // Does so at once with all whose files are there, and has the next frame draw them: nobody may see it.
    // False when there are none left.
    bool PrepareAll();
    void Update();
    void Render(const Coord3f& inView, TArray<HGrModel>& models);
    // Drops those that come from the agent, or aim at it.
    void Forget(AgentId agent);
    // Ends the ripples around the agent, also if they are yet to come.
    void LeaveWater(AgentId agent);

private:
    struct Prepared {
        FileId file;
        bool isMade = false, isDrawn = false;
        HModel model = {};  // keeps its shaders
    };

    void Create(const PendingGhost& ghost) const;
    void PrepareFile(FileId file);
    bool PrepareNext();  // false: there is none

    const CAvManager& m_manager;
    TArray<PendingGhost> m_waiting;
    TArray<Prepared> m_prepared;
    CPrPrimers m_primers;
    bool m_isUnseen = false;
};
