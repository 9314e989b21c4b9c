// One simulated player: his habits, and how he answers the game.
//
//     void OnInvite(CSimPlayer& player, const GuildMsgInviteAdd& invite) {
//         player.React(GuildMsgAccept{{0, invite.key, invite.kind}});
//     }
//     void SimAnswerInvites(SimAnswers& answers) { answers.Register(MsgHandlers<OnInvite>()); }
//
// Each area has a file of its own for its answers, which may keep what they need in his states.
#pragma once

#include <set>
#include <string>

#include "Base/Rtl/Random.h"
#include "Sandbox/Server/Sim/SimCast.h"
#include "Sandbox/Server/Sim/SimPlayers.h"
#include "Sandbox/Server/World/World.h"

// One channel for all simulated players.
using SimAnswers = TMsgChannel<CSimPlayer>;
void SimAnswerInvites(SimAnswers& answers);
void SimAnswerTrades(SimAnswers& answers);

class CSimPlayer final : public CSimClient, public CStates {
public:
    static constexpr uint32_t REACTION_MS = 1200;

    CSimPlayer(CSimPlayers& all, CServerPort& port, CAuthServer& auth, Character itsCharacter,
               const SimRole& role, uint32_t index);

    // Sends it after a while, in place of another of its kind that he hasn't sent yet.
    template <class Message>
    void React(const Message& message, uint32_t afterMs = REACTION_MS) {
        std::optional<CNetTimer>& timer = GetState<TReaction<Message>>().timer;
        if (!timer) timer.emplace(m_loop);
        timer->Start(afterMs, [=, this] { MsgConnSend(*this, message); });
    }
    template <class Message>
    void Forget() {
        GetState<TReaction<Message>>().timer.reset();
    }
    const SimRole& GetRole() const { return m_role; }
    // Null while he isn't in a game, and has no character there.
    CPlayer* FindSelf() const;

private:
    template <class Message>
    struct TReaction {
        std::optional<CNetTimer> timer;
    };

    uint32_t Draw(size_t count) { return static_cast<uint32_t>((m_random.GetUnsigned() >> 8) % count); }
    auto Pick(const auto& list) { return list[Draw(std::size(list))]; }
    void Wait(uint32_t leastSeconds, uint32_t mostSeconds) {
        m_waitSeconds = leastSeconds + Draw(mostSeconds - leastSeconds);
    }
    void WalkTo(const AgentPoint& point) { MsgConnSend(*this, CharMsgWalkToPoint{CharMsgFromPoint(point)}); }
    bool IsReal(const CPlayer* player) const { return !m_all.Contains(player->character.account); }

    void Think();
    void Duel(CPlayer* self);
    GameDesc ChooseDistrict() const;
    void Arrive();
    void AppearAtHaunt();
    AgentPoint FindPlaceAt(CGame& game, std::string_view spot) const;
    void Accompany(CPlayer& self, CPlayer& player);
    void InvitePasserBy(CPlayer& self);
    void PassTime(CPlayer& self);
    void Settle(CPlayer& self);
    void Chat(CPlayer& self);

    void OnGameMessage(const MsgDef& def, std::span<const std::byte> bytes) override;
    void OnWhisper(const NetWhisper& whisper) override;

    CNetLoop& m_loop;
    CSimPlayers& m_all;
    const SimRole& m_role;
    CWorld& m_world;
    const CGuildBook& m_guilds;
    const uint32_t m_index;
    CRandom m_random;
    CNetTimer m_thought, m_reaction;

    GameDesc m_district;
    uint32_t m_waitSeconds = 0;
    std::set<std::u16string> m_invited;  // the characters' names
    bool m_isOnline = false;
    bool m_isArriving = false, m_isUnderWay = false;
};
