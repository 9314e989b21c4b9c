// Professions and attributes of the player's characters. A rank changes at once, and stays pending until the
// server confirms it. Pending changes are applied again on top of whatever the server sends meanwhile.
#pragma once

#include <bitset>

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"

struct CharProfessions {
    AgentId agent;
    ECharProfession primary = CHAR_PROFESSION_ANY, secondary = CHAR_PROFESSION_ANY;  // ANY: unknown
    uint32_t secondaryBits = 0;
    bool flag = false;

    // A primary attribute needs its profession as the primary one.
    bool Allows(ECharAttrib attribute) const;
};

class CCharAttribs {
public:
    explicit CCharAttribs(ICharHost& host) : m_host(host) {}
    void Listen(CMsgChannel& channel);
    void Forget(AgentId agent);
    void Reset();

    CharProfessions GetProfessions(AgentId agent) const;

    // The server may forget an agent whose panel is still open. An agent without attributes has no points,
    // and rank 0 everywhere.
    CharAttrib Get(AgentId agent, ECharAttrib attribute) const;
    // Attributes of the agent's professions, and others whose rank isn't 0; ascending.
    TArray<CharAttrib> GetListed(AgentId agent) const;
    uint32_t GetPointsAvail(AgentId agent) const;
    uint32_t GetPointsTotal(AgentId agent) const;

    // Both do nothing if the change isn't possible.
    void Increase(AgentId agent, ECharAttrib attribute);
    void Decrease(AgentId agent, ECharAttrib attribute);
    // Requests a template's ranks, at most the first 16. Nothing changes until the server answers.
    void Load(AgentId agent, std::span<const std::pair<ECharAttrib, uint32_t>> ranks);

private:
    struct Change {
        uint32_t sequence;
        ECharAttrib attribute;
        int32_t delta, pointsDelta;
    };
    struct Rank {
        int32_t base = 0, value = 0;
    };
    struct State {
        AgentId agent;
        std::array<Rank, CHAR_ATTRIBS> ranks = {};
        std::bitset<CHAR_ATTRIBS> listed = {};
        int32_t pointsAvail = 0;
        uint32_t pointsTotal = 0;
        TArray<Change> pending = {};
        TArray<uint32_t> freeSequences = {};
        uint32_t nextSequence = 0;

        void ApplyRank(Change& change);
        void ApplyPoints(Change& change);
        void TakeBackFirst();
    };

    void OnProfessions(const CharMsgProfessions& message);
    void OnSecondaryChoices(const CharMsgSecondaryChoices& message);
    void OnCreate(const CharMsgAttribCreate& message);
    void OnConfirm(const CharMsgAttribConfirm& message);
    void OnPointsAvail(const CharMsgAttribPointsAvail& message);
    void OnPointsTotal(const CharMsgAttribPointsTotal& message);
    void OnList(const CharMsgAttribList& message);
    void OnSet(const CharMsgAttribSet& message);

    State* FindForServer(AgentId agent);
    uint32_t Begin(State& state, ECharAttrib attribute, int32_t delta, int32_t pointsDelta);
    void Relist(State& state);
    void TellRank(AgentId agent, ECharAttrib attribute) const;
    void TellPoints(AgentId agent) const;

    ICharHost& m_host;
    TCharByAgent<CharProfessions> m_professions;
    TCharByAgent<State> m_states;
};
