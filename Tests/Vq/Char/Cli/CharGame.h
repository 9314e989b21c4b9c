// The real clients in a game without a server: the caller says what the server would, and the views only take
// notes. The ground brings the context, and may bring a map.
#pragma once

#include "Base/Rtl/Prop.h"
#include "Engine/Agent/Agent.h"
#include "Net/Msg/MsgChannel.h"
#include "Net/Msg/MsgConn.h"
#include "Net/Msg/MsgDef.h"
#include "Vq/AgentView/Link/AvRecording.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Protocol/AgentDefs.h"
#include "Vq/Protocol/MissionEntryMsg.h"

struct CharGameRegistration {
    CharGameRegistration() { ClientsRegister(); }
};

class CCharBareGround {
    PropContext m_context{true};
    CPropScope m_scope{&m_context};
};

template <class Ground = CCharBareGround>
class TCharGame : CharGameRegistration, public Ground {
public:
    static constexpr uint32_t PLAYER = 3, OWN_TEAM = 1, OTHER_TEAM = 2;
    static constexpr AgentId OWN = 1;
    static constexpr float SPEED = 300;

    TCharGame() {
        CharCliSetConnection(&sent);
        AgentSetWorldRect({-8192, -8192, 8192, 8192});
    }
    ~TCharGame() {
        AgentClear(true);
        CharCliSetConnection(nullptr);
    }

    // Whether all were accepted.
    static bool Deliver(const auto&... messages) {
        return ((MsgChannelGet().Deliver(messages) == MSG_OK) & ...);
    }

    // With the player's own character, under their control.
    void Enter(EMissionMap map, const AgentPoint& at = {0, 0}) {
        Deliver(MissionMsgEnter{{.player = PLAYER, .mission = MISSION_TOWN, .map = map}},
                CharMsgTeamToken{OWN_TEAM});
        AddPlayer(OWN, PLAYER, OWN_TEAM, at);
        Deliver(AgentMsgValue{OWN, CHAR_CONTROL_TAKE | CHAR_CONTROL_NEW_PLAYER});
        Play(0);
        views.Take();
        sent.Take();
    }
    void AddPlayer(AgentId agent, uint32_t player, uint32_t team, const AgentPoint& at = {0, 0}) {
        const uint32_t appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, CHAR_PROFESSION_DROVER);
        Deliver(CharMsgPlayerSet{player, agent, appearance, CHAR_PROFESSION_NONE, 0, 0, u"Ada Quill"});
        AddAgent(agent, VQ_AGENTDEF_CHAR, CHAR_CLASS_PLAYER_BASE + player, team, at);
    }
    // The monster has a class of its own, with its number.
    void AddMonster(AgentId agent, uint32_t team, uint32_t classFlags = 0, const AgentPoint& at = {0, 0}) {
        Deliver(CharMsgClassSet{agent, 0, 0, CharModelValue(), 0, classFlags, CHAR_PROFESSION_NONE, 4, {}});
        AddAgent(agent, VQ_AGENTDEF_CHAR, CHAR_CLASS_MONSTER_BASE + agent, team, at);
    }
    // The agent looks along x.
    void AddAgent(AgentId agent, AgentDef def, uint32_t defData, uint32_t team = 0,
                  const AgentPoint& at = {0, 0}) {
        AgentMsgCreate create = {};
        create.agent = agent;
        create.def = static_cast<uint8_t>(def);
        create.defData = defData;
        create.teamToken = team;
        create.flags = AGENT_FLAG_TURN_WHILE_MOVING;
        create.point = AgentMsgFromPoint(at);
        create.direction = Coord2f{1, 0};
        create.maxSpeed = SPEED;
        create.moveSpeed = AGENT_MAX_MOVE_SPEED;
        create.targetPoint = create.segmentPoint = AgentMsgFromPoint(AGENT_INVALID_POSITION);
        Deliver(create);
        Play(0);
    }
    // On both ends' clocks. At least one frame, which delivers the agents' notifications.
    static void Play(uint32_t ms) {
        constexpr uint32_t FRAME_MS = 20;
        do {
            const uint32_t step = std::min(ms, FRAME_MS);
            Deliver(AgentMsgTimeAdvance{step});
            AgentUpdate(step);
            ms -= step;
        } while (ms);
    }

    CMsgRecorder sent;
    CAvRecording views;
};
