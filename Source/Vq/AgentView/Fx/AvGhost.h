// Ghosts: effect models that stand in the world by themselves or follow an agent. A ghost ends after its
// lifetime or on request, and is kept until its particles have died. Calls for a ghost that no longer exists
// do nothing.
//
//     const GhostId ripple = AvGhostCreateOnAgent(model, RIPPLE, INFINITY, agent, GHOST_FLAG_WATER_EFFECT);
//     AvGhostFollowAgent(ripple, agent);
//     AvGhostDestroy(AvGhostFindWaterEffect(agent), 0);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Model/Model.h"

struct GhostId {
    uint32_t index = 0, serial = 0;

    explicit operator bool() const { return serial; }  // whether the id ever belonged to a ghost
    bool operator==(const GhostId&) const = default;
};

enum EGhostFlags : uint32_t {
    GHOST_FLAG_CENTER_ON_BODY = 0x1,  // at the body's middle, not at the feet
    GHOST_FLAG_SKIP_PRELOAD = 0x2,    // AvGhostCreate waits until the file has been read
    GHOST_FLAG_MODEL_OPTION = 0x4,    // AvGhostCreate gives the ghost's sounds priority
    GHOST_FLAG_WATER_EFFECT = 0x8,    // lies on the water below its agent
};

// The data of an agent's view that ghosts need.
struct AvGhostBody {
    Coord3f position;
    Coord2f direction;
    float height;
    const HModel* animatedModel;  // null until the model's points are valid
};
using AvBodyFinder = std::optional<AvGhostBody> (*)(AgentId agent);

void AvGhostInit(AvBodyFinder findBody);
void AvGhostShutdown();

// A lifetime of 0 means the sequence's length, INFINITY no end. If the model lacks the sequence, its first is
// played.
// No ghost if the file isn't loaded.
GhostId AvGhostCreate(const FilePath& file, uint32_t sequence, float lifetime, const Coord3f& position,
                      uint32_t flags = 0);
GhostId AvGhostCreateAtPoint(const HModel& model, uint32_t sequence, float lifetime, const Coord3f& position,
                             uint32_t flags = 0);
// At the agent's present position.
GhostId AvGhostCreateOnAgent(const HModel& model, uint32_t sequence, float lifetime, AgentId agent,
                             uint32_t flags = 0);

void AvGhostFollowAgent(GhostId ghost, AgentId agent);
// Stretches the ghost from the agent that it follows to `target`.
void AvGhostSetBeamTarget(GhostId ghost, AgentId target);
void AvGhostSetFaceTarget(GhostId ghost, AgentId target);
void AvGhostSetFacing(GhostId ghost, Coord2f direction);
void AvGhostSetScale(GhostId ghost, float scale);  // 0 changes nothing
void AvGhostSetColor(GhostId ghost, uint32_t colorId);
void AvGhostPlaySequence(GhostId ghost, uint32_t sequence);
// Called once when the ghost begins to end, but not by AvGhostDestroyNow.
void AvGhostSetDestroyCallback(GhostId ghost, void (*callback)(GhostId));

void AvGhostDestroy(GhostId ghost, float delaySeconds);
void AvGhostDestroyNow(GhostId ghost);
GhostId AvGhostFindWaterEffect(AgentId agent);

// Appends the models to be drawn. Returns whether there were any.
bool AvGhostUpdateAll(float seconds, TArray<HGrModel>& models);
size_t AvGhostGetCount();
