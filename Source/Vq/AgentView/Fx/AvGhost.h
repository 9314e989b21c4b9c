// Ghosts: effect models that stand in the world by themselves, or ride on an agent. One ends after its
// lifetime or on request, and stays until its particles have run out. Nothing happens to a ghost that has
// gone.
//
//     const GhostId ripple = AvGhostCreateOnAgent(model, RIPPLE, INFINITY, agent, GHOST_FLAG_WATER_EFFECT);
//     AvGhostFollowAgent(ripple, agent);
//     AvGhostDestroy(AvGhostFindWaterEffect(agent), 0);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Model/Model.h"

struct GhostId {
    uint32_t index = 0, serial = 0;

    explicit operator bool() const { return serial; }  // whether it ever named one
    bool operator==(const GhostId&) const = default;
};

enum EGhostFlags : uint32_t {
    GHOST_FLAG_CENTER_ON_BODY = 0x1,  // not at the agent's feet
    GHOST_FLAG_SKIP_PRELOAD = 0x2,    // AvGhostCreate waits for the file
    GHOST_FLAG_MODEL_OPTION = 0x4,    // AvGhostCreate gives its sounds priority
    GHOST_FLAG_WATER_EFFECT = 0x8,    // lies on the water under its agent
};

// What ghosts know of an agent's view.
struct AvGhostBody {
    Coord3f position;
    Coord2f direction;
    float height;
    const HModel* animatedModel;  // null until its points are valid
};
using AvBodyFinder = std::optional<AvGhostBody> (*)(AgentId agent);

void AvGhostInit(AvBodyFinder findBody);
void AvGhostShutdown();

// A lifetime of 0 is as long as the sequence, and an infinite one has no end. A model without the sequence
// plays its first.
// None while the file isn't loaded.
GhostId AvGhostCreate(const FilePath& file, uint32_t sequence, float lifetime, const Coord3f& position,
                      uint32_t flags = 0);
GhostId AvGhostCreateAtPoint(const HModel& model, uint32_t sequence, float lifetime, const Coord3f& position,
                             uint32_t flags = 0);
// Where the agent is now.
GhostId AvGhostCreateOnAgent(const HModel& model, uint32_t sequence, float lifetime, AgentId agent,
                             uint32_t flags = 0);

void AvGhostFollowAgent(GhostId ghost, AgentId agent);
// It spans from the agent that it follows to this one.
void AvGhostSetBeamTarget(GhostId ghost, AgentId target);
void AvGhostSetFaceTarget(GhostId ghost, AgentId target);
void AvGhostSetFacing(GhostId ghost, Coord2f direction);
void AvGhostSetScale(GhostId ghost, float scale);  // 0 leaves it
void AvGhostSetColor(GhostId ghost, uint32_t colorId);
void AvGhostPlaySequence(GhostId ghost, uint32_t sequence);
// Called once, when its end begins; not by AvGhostDestroyNow.
void AvGhostSetDestroyCallback(GhostId ghost, void (*callback)(GhostId));

void AvGhostDestroy(GhostId ghost, float delaySeconds);
void AvGhostDestroyNow(GhostId ghost);
GhostId AvGhostFindWaterEffect(AgentId agent);

// Appends what is to be drawn. Returns whether there was anything.
bool AvGhostUpdateAll(float seconds, TArray<HGrModel>& models);
size_t AvGhostGetCount();
