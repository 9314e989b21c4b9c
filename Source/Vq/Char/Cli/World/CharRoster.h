// The characters' identities: players, the classes of all others, and traits of single agents. Records are
// valid until the next message.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharSceneMsg.h"

struct CharClass {
    uint32_t index = 0;
    CharClassData data;
    CodedString name;
    TMsgList<FileId, MONSTER_COMPOSITE_MAX_DWORDS> composites;
};

// Values that aren't 0 or empty replace those of the agent's class.
struct CharTraits {
    AgentId agent = 0;
    CharLook look;
    uint32_t level = 0, modelValue = 0;
    CodedString name;
};

class CCharRoster {
public:
    explicit CCharRoster(ICharHost& host) : m_host(host) {}
    void Listen(CMsgChannel& channel);
    void Reset() { m_known = {}; }

    // All three return an empty record for an unknown id.
    const CharPlayer& GetPlayer(uint32_t player) const;
    const CharClass& GetClass(uint32_t classId) const;
    const CharTraits& GetTraits(AgentId agent) const;
    std::span<const CharPlayer> GetPlayers() const { return m_known.players.GetAll(); }
    const CharClassData* FindClassData(uint32_t classId) const;
    CodedView GetOwnName() const { return m_known.ownName; }

    CharTraits* EditTraits(AgentId agent) { return m_known.traits.FindOrAdd(agent); }  // null when full
    void ForgetTraits(AgentId agent) { m_known.traits.Remove(agent); }

    uint32_t GetTeamToken() const { return m_known.teamToken; }
    ECharAllegiance GetAllegiance(AgentId agent) const;
    bool IsAlly(AgentId agent) const { return m_known.allies.Find(agent); }
    uint32_t GetAllyClassId(AgentId agent) const;
    std::span<const AgentId> GetHenchmen() const { return m_known.henchmen; }

private:
    static constexpr size_t RECORDS_MAX = 8192;
    struct Ally {
        AgentId agent;
        uint32_t teamToken, classId;
    };
    struct Known {
        TSortedArray<CharPlayer, &CharPlayer::id, RECORDS_MAX> players;
        TSortedArray<CharClass, &CharClass::index, RECORDS_MAX> classes;
        TCharByAgent<CharTraits> traits;
        TCharByAgent<Ally> allies;
        TArray<AgentId> henchmen;  // ascending
        CodedString ownName;
        uint32_t teamToken = 0;
    };

    void OnTeamToken(const CharMsgTeamToken& message) { m_known.teamToken = message.teamToken; }
    void OnClassSet(const CharMsgClassSet& message);
    void OnClassComposites(const CharMsgClassComposites& message);
    void OnPlayerName(const CharMsgPlayerName& message) { PutPlayer(message.player, 0, {}, message.name); }
    void OnPlayerSet(const CharMsgPlayerSet& message);
    void OnPlayerRemove(const CharMsgPlayerRemove& message);
    void OnPlayerBadges(const CharMsgPlayerBadges& message);
    void OnPlayerTitle(const CharMsgPlayerTitle& message);
    void OnPartySize(const CharMsgPlayerPartySize& message);
    void OnLeader(const CharMsgPlayerLeader& message);
    void OnOwnName(const CharMsgOwnName& message) { m_known.ownName = GameMsgGetCoded(message.name); }
    void OnModelValue(const CharMsgModelValue& message);
    void OnName(const CharMsgName& message);
    void OnAllyAdd(const CharMsgAllyAdd& message);
    void OnHenchmanOffer(const CharMsgHenchmanOffer& message);
    void OnLeave(const CharMsgLeave& message) { Leave(message.agent); }

    bool PutPlayer(uint32_t id, AgentId agent, const CharClassData& data, std::u16string_view name);
    void LeaveLeader(CharPlayer& player);
    void Leave(AgentId agent);
    void TellParties(const Ally& ally, void (*tell)(uint32_t party, AgentId agent)) const;

    ICharHost& m_host;
    Known m_known;
};
