// How a character walks and turns. The controlled character does so at once, predicted along the map's paths,
// and the server follows. Others only turn to face someone.
#pragma once

#include "Engine/Agent/Agent.h"
#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Protocol/CharMoveMsg.h"

class CCharWalker {
public:
    CCharWalker(AgentId agent, uint32_t status) : m_agent(agent), m_status(status) {}

    // The host of the player who controls the character, or null.
    void SetController(ICharHost* host);
    void SetStatus(uint32_t status);
    void SetHeld(bool isHeld);
    void ForbidTurning() { m_neverTurns = true; }
    void OnCreate() { m_facing = AgentGetDirection(m_agent); }
    void OnMoveDone(uint32_t cookie);
    void OnMoveStopped(uint32_t cookie);

    bool IsDead() const;
    bool IsHeld() const { return m_isHeld; }
    bool HasJustWalked() const;
    void Face(AgentId other);

    // The rest is only for the controlled character in a map. Both functions return false if no path leads
    // there.
    bool WalkDirection(Coord2f unitDirection, Coord2f motion, EAgentFacing kind);
    bool WalkToPoint(const AgentPoint& goal);
    // Ends the prediction, and leaves the character to the server.
    void StopMoving();
    // Stops the character, and tells the server unless that knows the position already.
    void ReportPosition();
    void ForgetReport() { m_reported.reset(); }

    void Turn(float rotation);
    // The direction in which the character faces when it stands. It turns there by itself only while the sync
    // is on.
    Coord2f GetFacing() const { return m_facing; }
    void SetFacing(Coord2f direction);
    void EnableFacingSync(bool isOn);

private:
    using Path = std::array<AgentPoint, CHAR_PATH_POINTS>;
    struct Turning {
        float radians, rate;

        bool operator==(const Turning&) const = default;
    };

    bool IsPredicted() const;
    bool MayTurn() const { return m_controller && !IsDead() && !m_isHeld; }
    bool IsMoving() const { return AgentGetVelocity(m_agent) != Coord2f{}; }

    bool TakePath(std::span<const AgentPoint> points);
    void StartLeg(bool isFirst);
    void EndWalk();
    void NoteWalking();
    void WatchMovement();

    void ArmFacingSync();
    void SyncFacing();
    void SendTurn(Turning turning);

    const AgentId m_agent;
    uint32_t m_status;
    ICharHost* m_controller = nullptr;
    bool m_isHeld = false, m_neverTurns = false, m_syncsFacing = false;

    // The remaining legs of the path.
    Path m_path;
    size_t m_nextLeg = 0, m_legCount = 0;
    uint32_t m_cookie = 0;
    Coord2f m_direction = {};  // (0, 0) on the way to a point
    EAgentFacing m_kind = AGENT_FACING_FORWARD;
    std::optional<uint32_t> m_lastWalkMs;
    std::optional<AgentPoint> m_reported;

    Coord2f m_facing = {};
    float m_rotation = 0;
    std::optional<Turning> m_lastTurn;

    CAgentTimer m_facingSync{[this] { SyncFacing(); }, 0};
    CAgentTimer m_movementWatch{[this] { WatchMovement(); }, 1};
};
