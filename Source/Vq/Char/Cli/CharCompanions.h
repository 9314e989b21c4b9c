// The player's companions: all heroes that he has, the heroes in the world, pets, and everyone's morale.
// Records are valid until the next message.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"

class CCharCompanions {
public:
    void Listen(CMsgChannel& channel);
    void Forget(AgentId agent);
    void Reset() { *this = {}; }

    std::span<const CharHeroData> GetHeroPool() const { return m_pool.GetAll(); }
    const CharHeroData* FindHeroData(uint32_t hero) const { return m_pool.Find(hero); }
    std::span<const CharHero> GetHeroes() const { return m_heroes.GetAll(); }
    const CharHero* FindHero(AgentId agent) const { return m_heroes.Find(agent); }
    std::span<const CharPet> GetPets() const { return m_pets.GetAll(); }
    const CharPet* FindPet(AgentId agent) const { return m_pets.Find(agent); }
    // The point to which all companions were sent.
    const std::optional<AgentPoint>& GetPartyFlag() const { return m_partyFlag; }
    uint32_t GetMorale(AgentId agent) const;  // 0 while unknown

    // All do nothing for an agent that is no hero, or a hero that the player doesn't have.
    void SetLevel(AgentId agent, uint32_t level);
    void SetLook(uint32_t hero, const CharHeroLook& look, std::u16string_view name);
    void SetDisabled(uint32_t hero, bool isDisabled);

private:
    struct Morale {
        AgentId agent;
        uint32_t morale;
    };

    void OnHeroAdd(const CharMsgHeroAdd& message) { OnMercenaryAdd({message.data, {}, {}}); }
    void OnMercenaryAdd(const CharMsgMercenaryAdd& message);
    void OnHeroActivate(const CharMsgHeroActivate& message);
    void OnHeroDeactivate(const CharMsgHeroDeactivate& message);
    void OnHeroDisable(const CharMsgHeroDisable& message) { SetDisabled(message.hero, true); }
    void OnHeroEnable(const CharMsgHeroEnable& message) { SetDisabled(message.hero, false); }
    void OnHeroComposite(const CharMsgHeroComposite& message);
    void OnHeroFlag(const CharMsgHeroFlag& message);
    void OnPartyFlag(const CharMsgPartyFlag& message);
    void OnAiMode(const CharMsgAiModeSet& message);
    void OnAiTarget(const CharMsgAiTarget& message);
    void OnPetAdd(const CharMsgPetAdd& message);
    void OnPetRemove(const CharMsgPetRemove& message);
    void OnPetRename(const CharMsgPetRename& message);
    void OnMorale(const CharMsgMorale& message);

    bool RemoveHero(AgentId agent);
    bool RemovePet(AgentId agent);

    TSortedArray<CharHeroData, &CharHeroData::hero, HEROES> m_pool;
    TCharByAgent<CharHero> m_heroes;  // all of them are in m_pool too
    TCharByAgent<CharPet> m_pets;
    TCharByAgent<Morale> m_morales;
    std::optional<AgentPoint> m_partyFlag;
};
