// A game in which the test is the server: its messages go through the real clients to the agent views. It
// needs a context that was made after ClientsRegister, a device and the sandbox's files, as ViewStage.h has.
//
//     const AgentId wolf = world.AddMonster({200, 0});
//     world.Send(CharMsgEventWith{CHAR_EVENT_ATTACK, wolf, hero, 0});
//     world.Pass(1.5f);
#pragma once

#include "Engine/Map/Map.h"
#include "Net/Msg/MsgChannel.h"
#include "Net/Msg/MsgConn.h"
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Const/ConstOutfit.h"
#include "Vq/Protocol/CharEventMsg.h"
#include "Vq/Protocol/GadgetMsg.h"

struct ViewPlace {
    ViewPlace(float x, float y, float facingRadians = 0) : at{x, y}, facingRadians(facingRadians) {}
    ViewPlace(Coord2f at, float facingRadians = 0) : at(at), facingRadians(facingRadians) {}

    Coord2f at;
    float facingRadians;
};

class CViewWorld {
public:
    static constexpr uint32_t OWN_TEAM = 1, OTHER_TEAM = 2, HEALTH = 200;

    // With nobody in it yet.
    CViewWorld(FileId map, EMissionMap kind);
    ~CViewWorld();

    template <class... Messages>
    void Send(const Messages&... messages) {
        (ASSERT(MsgChannelGet().Deliver(messages) == MSG_OK), ...);
    }

    // The first is the local player, and is controlled.
    AgentId AddPlayer(ViewPlace place, uint32_t profession = 1, ECharSex sex = CHAR_SEX_MALE);
    AgentId AddMonster(ViewPlace place, FileId model = BEASTS_WOLF,
                       uint32_t classFlags = CHAR_CLASS_FLAG_CORPSE, uint32_t team = OTHER_TEAM);
    AgentId AddGadget(ViewPlace place, FileId model);
    // With a source, it is dropped by that.
    AgentId AddLoot(ViewPlace place, AgentId source = 0);
    void Remove(AgentId agent);

    uint32_t MakeItem(EItemType type, FileId file, uint32_t flags = 0);
    void Equip(AgentId agent, EItemEquipSlot slot, EItemType type, FileId model);
    void Dress(AgentId agent, uint32_t profession, EOutfitGrade grade = OUTFIT_STARTER);
    void WalkTo(AgentId agent, Coord2f goal);

    // A frame up to where it would be drawn: `models` has the views' own.
    void Frame(float seconds = 0.02f);
    void Pass(float seconds, float frameSeconds = 0.02f);
    // The two halves of a frame: the agents and the map, and then the views.
    void StepWorld(float seconds);
    void StepViews(float seconds);

    MapCamera camera = {{0, -600, -300}, {0, 0, -40}};
    TArray<HGrModel> models;
    AvModelRange agentModels;
    CMsgRecorder sent;
    double now = 0;  // in seconds

private:
    AgentId Spawn(ViewPlace place, AgentDef def, uint32_t defData, uint32_t team);

    AgentId m_lastAgent = 0;
    uint32_t m_lastPlayer = 0, m_lastClass = 0, m_lastItem = 0;
    uint32_t m_ms = 0;
};
