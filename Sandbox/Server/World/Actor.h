// Whoever and whatever stands in a game: characters, gadgets, and items on the ground. The game owns them;
// rules remember one by its agent, and forget it in OnActorRemove.
#pragma once

#include "Sandbox/Server/Game/States.h"
#include "Sandbox/Server/Move/MoveWorld.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Protocol/AgentDefs.h"

class CGame;
class CPlayer;

// Characters with the same token are allies. Those of CHAR_TEAM_TOWNSFOLK are nobody's foes.
constexpr uint32_t TEAM_PLAYERS = 1, TEAM_RIVALS = 2, TEAM_MONSTERS = 3;

// The one thing that an actor is busy with. Destroying it ends it.
class IActivity {
public:
    virtual ~IActivity() = default;
    // Whether it only passes the time, and ends as soon as the player turns.
    virtual bool IsPastime() const { return false; }
};

class CActor : public CStates {
public:
    CActor(CGame& game, const AgentMsgCreate& description, CPlayer* player);
    ~CActor();

    CGame& game;
    const AgentId agent;
    const AgentDef def;
    const uint32_t defData;  // a character's class id, a gadget's index, an item's id
    uint32_t teamToken;      // see JoinTeam
    CPlayer* const player;   // whose own character it is

    bool IsCharacter() const { return def == VQ_AGENTDEF_CHAR; }
    // Returns true from its agent's creation until it is being removed.
    bool IsShown() const { return m_isShown; }
    // The dead don't walk, and take no errands.
    bool isDead = false;

    AgentPoint GetPoint() const;
    float GetDistance(const CActor& other) const;
    void JoinTeam(uint32_t token);

    // Starts the activity in place of what it did. A player's walking ends his character's activity too.
    void Begin(std::unique_ptr<IActivity> activity);
    void Interrupt() { Begin(nullptr); }
    IActivity* GetActivity() const { return m_activity.get(); }
    // Begins an activity that runs after the target until it is within reach, stops, turns to it and calls
    // the function. Nothing is called when the target goes, or can't be reached.
    using Errand = std::function<void(CActor& actor, CActor& target)>;
    void Approach(const CActor& target, float reach, Errand errand);

private:
    friend class CGame;

    const AgentPoint m_firstPoint;
    bool m_isShown = false;
    std::unique_ptr<IActivity> m_activity;
};

// How near an actor must be for talking, picking up and opening.
constexpr float ACTOR_ARMS_REACH = 110;

// Takes an actor to another one, who may be moving. The owner calls Step until it has arrived.
class CPursuit {
public:
    static constexpr uint32_t STEP_MS = 50;
    enum EProgress { UNDER_WAY, ARRIVED, HOPELESS };

    // Halts the actor when it has arrived.
    EProgress Step(CActor& actor, const CActor& target, float reach);

private:
    void GoAside(const CActor& actor, const AgentPoint& goal);

    AgentPoint m_goal = AGENT_INVALID_POSITION;
    uint32_t m_stepsStanding = 0, m_detours = 0;
    bool m_isOnDetour = false;
};
