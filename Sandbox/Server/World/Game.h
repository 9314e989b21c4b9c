// One running map, with its players and actors. What is sent to it goes to all who see it.
//
//     CActor& wolf = game.AddActor(MoveDescribePerson(den, classId), [](CActor& actor) { ... });
//     MsgConnSend(game, CharMsgStatus{wolf.agent, ...});
#pragma once

#include <list>
#include <map>

#include "Sandbox/Content/Places/Places.h"
#include "Sandbox/Server/World/Player.h"

class CWorld;

// Whose players meet in a district, and in which language it is held.
struct TravelRegion {
    ENetTerritory territory = TERRITORY_AMERICA;
    uint32_t language = 0;

    bool operator==(const TravelRegion&) const = default;
};

struct GameDesc {
    uint32_t mission = MISSION_TOWN;
    EPlace place = PLACE_TOWN;
    bool isOutpost = true;  // else there is fighting
    uint32_t district = 1;
    TravelRegion region = {};

    // Whether two teams meet in a ring.
    bool IsBout() const { return place == PLACE_ARENA && !isOutpost; }
    bool operator==(const GameDesc&) const = default;
};

inline AgentPoint GameGetPoint(const PlaceSpot& spot) { return {spot.at.x, spot.at.y, spot.plane}; }

constexpr uint32_t GAME_TICK_MS = 250;

class CGame final : public IMsgConn, public CStates {
public:
    CGame(CWorld& world, uint32_t id, const GameDesc& desc, std::shared_ptr<const PathStaticData> paths);
    // Ends the game, whose players must have left.
    ~CGame();

    CWorld& world;
    const uint32_t id;  // from 1, and never used again
    const GameDesc desc;

    void Send(const MsgDef& def, std::span<const std::byte> bytes) override;
    const PlaceInfo& GetPlace() const { return PLACES[desc.place]; }
    // Returns where those of a team begin, and rise again.
    const PlaceSpot& GetStart(uint32_t teamToken) const;
    // Returns the world in which its agents move, which also has the game's clock and the timers of rules.
    CMoveWorld& GetMoves() { return m_moves; }
    uint32_t GetTime() { return m_moves.GetTime(); }
    // Calls the function after the delay, unless the game closes first. The function finds its actors and
    // players anew, by their ids.
    void Later(uint32_t delayMs, std::function<void()> function);
    CRandom& GetRandom() { return m_random; }
    // Returns where a straight way from there ends, by its length or at a wall.
    std::optional<AgentPoint> Walk(const AgentPoint& from, float radians, float distance);
    // Finds somewhere to stand, up to so far from the point, and with nothing in between.
    AgentPoint FindPointNear(const AgentPoint& point, float radius);
    // Returns the point, or a place beside it if somebody stands there already: first to the side of who
    // faces so.
    AgentPoint FindRoomAt(const AgentPoint& point, float facingRadians = 0);

    // Gives him a player id; he sees nothing yet. It fails for a seat whose character has gone.
    Result<CPlayer*> Admit(CGamePlayer& connection);
    // Tells him all, once his client has the map, and gives him his character there. Without a spot he
    // observes.
    void Enter(CPlayer& player, const PlaceSpot* spot);
    // Takes him out of the game. The world does this when his connection ends.
    void Remove(CPlayer& player);
    // Returns them by id, with those who have yet to enter.
    TArray<CPlayer*> GetPlayers() const;
    CPlayer* FindPlayer(uint32_t playerId) const;

    // `prepare` fills in its states before any rules hear of it.
    using Prepare = std::function<void(CActor&)>;
    CActor& AddActor(AgentMsgCreate description, const Prepare& prepare = {});
    // Removes an actor that is no player's character.
    void RemoveActor(CActor& actor);
    // Returns null for an agent that isn't shown, or has no actor. Any id may be asked for.
    CActor* FindActor(AgentId agent) const;
    // Returns those that are shown, by agent. The list is a copy: whoever removes actors meanwhile goes by
    // their agents.
    TArray<CActor*> GetActors() const;

private:
    void Tick();
    CActor& Announce(AgentMsgCreate& description, CPlayer* player, const Prepare& prepare);
    void Show(CActor& actor);
    void Hide(CActor& actor);
    void Forget(CActor& actor);
    void AddCharacter(CPlayer& player, const PlaceSpot& spot);

    CMoveWorld m_moves;
    CRandom m_random;
    std::list<CAgentTimer> m_laters;
    std::map<uint32_t, std::unique_ptr<CPlayer>> m_players;
    std::map<AgentId, std::unique_ptr<CActor>> m_actors;
};
