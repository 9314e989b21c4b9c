#include "Vq/Char/Cli/CharCompanions.h"

void CCharCompanions::Listen(CMsgChannel& channel) {
    using Self = CCharCompanions;
    channel.Register(
        MsgHandlers<&Self::OnHeroAdd, &Self::OnMercenaryAdd, &Self::OnHeroActivate, &Self::OnHeroDeactivate,
                    &Self::OnHeroDisable, &Self::OnHeroEnable, &Self::OnHeroComposite, &Self::OnHeroFlag,
                    &Self::OnPartyFlag, &Self::OnAiMode, &Self::OnAiTarget, &Self::OnPetAdd,
                    &Self::OnPetRemove, &Self::OnPetRename, &Self::OnMorale>(),
        *this);
}

void CCharCompanions::Forget(AgentId agent) {
    RemoveHero(agent);
    RemovePet(agent);
}

uint32_t CCharCompanions::GetMorale(AgentId agent) const {
    const Morale* found = m_morales.Find(agent);
    return found ? found->morale : 0;
}

void CCharCompanions::SetLevel(AgentId agent, uint32_t level) {
    if (const CharHero* hero = FindHero(agent)) m_pool.Find(hero->hero)->level = level;
}

void CCharCompanions::SetLook(uint32_t hero, const CharHeroLook& look, std::u16string_view name) {
    CharHeroData* data = m_pool.Find(hero);
    if (!data) return;
    data->look = look.appearance ? look : CharHeroLook();
    data->name = look.appearance ? name : u"";
}

void CCharCompanions::OnMercenaryAdd(const CharMsgMercenaryAdd& message) {
    const auto& [hero, level, primary, secondary, composites, isFemale, isDisabled] = message.data;
    const CharHeroData* data =
        m_pool.Add({hero, 0, level, primary, secondary, composites, isFemale, isDisabled, {}, {}});
    if (!data) return CharRefuse("HeroDataAdd (hero %d, level %d): Hero already added", *hero, level);
    SetLook(hero, message.look, message.name);
    FrameBroadcastMsg(UI_MSG_CHAR_HERO_DATA_ADDED, data);
}

void CCharCompanions::OnHeroActivate(const CharMsgHeroActivate& message) {
    const auto& [id, agent, inventory, aiMode] = message;
    CharHeroData* data = m_pool.Find(id);
    const CharHero* hero = data && agent ? m_heroes.Add({id, agent, inventory, aiMode}) : nullptr;
    if (!hero)
        return CharRefuse("HeroActivate (hero %d, agent %d, inventoryId %d, aiMode %d): %s", *id, agent,
                          inventory, *aiMode, data ? "Hero already activated" : "Hero not in hero pool");
    data->agent = agent;
    FrameBroadcastMsg(UI_MSG_CHAR_HERO_ACTIVATED, hero);
}

bool CCharCompanions::RemoveHero(AgentId agent) {
    const std::optional<CharHero> hero = m_heroes.Remove(agent);
    if (!hero) return false;
    // The server may have named his next agent before it takes this one away.
    if (CharHeroData& data = *m_pool.Find(hero->hero); data.agent == agent) data.agent = 0;
    FrameBroadcastMsg(UI_MSG_HERO_REMOVED, &*hero);
    return true;
}

void CCharCompanions::OnHeroDeactivate(const CharMsgHeroDeactivate& message) {
    if (!RemoveHero(message.agent))
        CharRefuse("HeroDeactivate (agent %d): Hero not activated", message.agent);
}

void CCharCompanions::SetDisabled(uint32_t hero, bool isDisabled) {
    CharHeroData* data = m_pool.Find(hero);
    if (!data)
        return CharRefuse("%s (hero %d): Hero not in hero pool", isDisabled ? "HeroDisable" : "HeroEnable",
                          hero);
    data->isDisabled = isDisabled;
    FrameBroadcastMsg(isDisabled ? UI_MSG_HERO_DISABLED : UI_MSG_HERO_ENABLED, data);
}

void CCharCompanions::OnHeroComposite(const CharMsgHeroComposite& message) {
    CharHeroData* data = m_pool.Find(message.hero);
    if (!data) return;
    data->composites.back() = message.composite;
    FrameBroadcastMsg(UI_MSG_HERO_LOOK_CHANGED, data);
}

void CCharCompanions::OnHeroFlag(const CharMsgHeroFlag& message) {
    const auto& [agent, place] = message;
    CharHero* hero = m_heroes.Find(agent);
    if (!hero)
        return CharRefuse("CommandMoveToPoint (agent %d, point %f, %f): Hero not activated", agent,
                          place.x.value, place.y.value);
    hero->flag = place.Get();
    FrameBroadcastMsg(UI_MSG_HERO_FLAG_CHANGED, {agent, hero->flag});
}

void CCharCompanions::OnPartyFlag(const CharMsgPartyFlag& message) {
    m_partyFlag = message.place.Get();
    FrameBroadcastMsg(UI_MSG_PARTY_FLAG_CHANGED, m_partyFlag);
}

void CCharCompanions::OnAiMode(const CharMsgAiModeSet& message) {
    if (CharHero* hero = m_heroes.Find(message.agent)) {
        hero->aiMode = message.aiMode;
        FrameBroadcastMsg(UI_MSG_HERO_AI_MODE, hero);
    }
    if (CharPet* pet = m_pets.Find(message.agent)) {
        pet->aiMode = message.aiMode;
        FrameBroadcastMsg(UI_MSG_PET_AI_MODE, {message.agent, message.aiMode});
    }
}

void CCharCompanions::OnAiTarget(const CharMsgAiTarget& message) {
    if (CharHero* hero = m_heroes.Find(message.agent)) {
        hero->target = message.target;
        FrameBroadcastMsg(UI_MSG_HERO_TARGET, hero);
    }
    if (CharPet* pet = m_pets.Find(message.agent)) {
        pet->target = message.target;
        FrameBroadcastMsg(UI_MSG_PET_TARGET, {message.agent, message.target});
    }
}

void CCharCompanions::OnPetAdd(const CharMsgPetAdd& message) {
    const auto& [pet, owner, name, composites, aiMode] = message;
    if (!m_pets.Add({pet, owner, CodedString(GameMsgGetCoded(name)), composites, aiMode}))
        return CharRefuse("PetAdd (agent %d, aiMode %d): Pet already added", pet, *aiMode);
    FrameBroadcastMsg(UI_MSG_PET_ADDED, {pet, aiMode});
}

bool CCharCompanions::RemovePet(AgentId agent) {
    if (!m_pets.Remove(agent)) return false;
    FrameBroadcastMsg(UI_MSG_PET_REMOVED, agent);
    return true;
}

void CCharCompanions::OnPetRemove(const CharMsgPetRemove& message) {
    if (!RemovePet(message.pet)) CharRefuse("PetRemove (agent %d): Pet not added", message.pet);
}

void CCharCompanions::OnPetRename(const CharMsgPetRename& message) {
    CharPet* pet = m_pets.Find(message.pet);
    if (!pet) return CharRefuse("PetRename (agent %d): Pet data not reported", message.pet);
    pet->name = GameMsgGetCoded(message.name);
    FrameBroadcastMsg(UI_MSG_PET_NAME, message.pet);
}

void CCharCompanions::OnMorale(const CharMsgMorale& message) {
    Morale* found = m_morales.FindOrAdd(message.agent);
    if (!found) return CharRefuse("Too many agents have a morale");
    found->morale = message.morale;
    FrameBroadcastMsg(UI_MSG_MORALE_CHANGED, {message.agent, message.morale});
}
