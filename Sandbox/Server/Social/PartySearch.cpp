#include "Sandbox/Server/Social/PartySearch.h"

namespace {

// Its entry has the party's id.
struct Advert {
    std::optional<PartySearchEntry> entry;
    TArray<uint32_t> askedFor;
};

// Null unless the party has one.
Advert* FindAdvert(CParty* party) {
    Advert* advert = party ? party->FindState<Advert>() : nullptr;
    return advert && advert->entry ? advert : nullptr;
}

CParty* FindLedParty(const CPlayer& player) {
    CParty& party = PartyOf(player);
    return &party.GetLeader() == &player && player.game.desc.isOutpost ? &party : nullptr;
}

void Describe(const CParty& party, PartySearchEntry& entry) {
    const CPlayer& leader = party.GetLeader();
    entry.memberCount = static_cast<uint8_t>(party.GetSize());
    entry.heroCount = static_cast<uint8_t>(party.CountHeroes());
    entry.flags = party.isHardMode ? PARTY_SEARCH_FLAG_HARD_MODE : 0;
    entry.leaderName = leader.GetName();
    entry.primary = ECharProfession(leader.profile.GetProfession());
    entry.secondary = ECharProfession(leader.profile.secondaryProfession);
    entry.level = static_cast<uint8_t>(leader.profile.GetLevel());
}

// Which entry is theirs, and so all its requests anew.
void TellOwn(CParty& party) {
    const Advert* own = FindAdvert(&party);
    MsgConnSend(party, PartyMsgSearchOwn{own ? party.id : 0});
    if (!own) return;
    for (const uint32_t id : own->askedFor) MsgConnSend(party, PartyMsgSearchRequestAdd{party.id, id});
    for (CParty& other : PartyGetAll(party.game))
        if (const Advert* advert = FindAdvert(&other);
            advert && std::ranges::count(advert->askedFor, party.id))
            MsgConnSend(party, PartyMsgSearchRequestAdd{other.id, party.id});
}

void DropRequest(CParty& from, CParty& to) {
    TArray<uint32_t>& askedFor = from.GetState<Advert>().askedFor;
    if (!std::ranges::count(askedFor, to.id)) return;
    askedFor.RemoveIf([&](uint32_t id) { return id == to.id; });
    for (CParty* party : {&from, &to}) MsgConnSend(*party, PartyMsgSearchRequestRemove{from.id, to.id});
}

}  // namespace

CPartySearch::CPartySearch(CGameServer& server)
    : CWorldRules(server), m_parties(*server.FindRules<CParties>()) {
    m_parties.Watch(*this);
    Listen(&CPartySearch::OnPublish, &CPartySearch::OnUnpublish, &CPartySearch::OnSetCategory,
           &CPartySearch::OnAsk, &CPartySearch::OnDropRequest);
}

// His client remembers its own entry of the game before.
void CPartySearch::OnPlayerEnter(CPlayer& player) {
    for (CParty& party : PartyGetAll(player.game))
        if (const Advert* advert = FindAdvert(&party))
            MsgConnSend(player, PartyMsgSearchEntry{*advert->entry});
    if (player.GetActor()) TellOwn(PartyOf(player));
}

void CPartySearch::OnPartyChange(CParty& party) {
    Advert* advert = FindAdvert(&party);
    if (!advert) return;
    PartySearchEntry& entry = *advert->entry;
    if (party.isLocked || entry.leaderName.View() != party.GetLeader().GetName()) return OnPartyEnd(party);
    Describe(party, entry);
    MsgConnSend(party.game, PartyMsgSearchSize{party.id, entry.memberCount, entry.heroCount});
    MsgConnSend(party.game, PartyMsgSearchCategory{party.id, entry.category, entry.flags});
    TellOwn(party);
}

void CPartySearch::OnPartyLeave(CParty& party, CPlayer& player) {
    if (FindAdvert(&party)) MsgConnSend(player, PartyMsgSearchOwn{0});
}

void CPartySearch::OnPartyEnd(CParty& party) {
    Advert* advert = FindAdvert(&party);
    if (!advert) return;
    for (CParty& other : PartyGetAll(party.game)) DropRequest(other, party);
    *advert = {};
    MsgConnSend(party.game, PartyMsgSearchRemove{party.id});
    TellOwn(party);
}

void CPartySearch::OnPublish(CPlayer& player, const PartyMsgSearchPublish& message) {
    CParty* party = FindLedParty(player);
    if (!party || party->isLocked) return;
    PartySearchEntry& entry = party->GetState<Advert>().entry.emplace();
    entry.id = party->id;
    entry.district = static_cast<uint16_t>(player.game.desc.district);
    entry.language = TEXT_LANGUAGE_ENGLISH;
    entry.category = message.category;
    entry.description = message.description;
    entry.order = ++m_lastOrder;
    Describe(*party, entry);
    MsgConnSend(player.game, PartyMsgSearchEntry{entry});
    TellOwn(*party);
    OnAsk(player, {message.requestTo});
}

void CPartySearch::OnUnpublish(CPlayer& player, const PartyMsgSearchUnpublish&) {
    if (CParty* party = FindLedParty(player)) OnPartyEnd(*party);
}

void CPartySearch::OnSetCategory(CPlayer& player, const PartyMsgSearchSetCategory& message) {
    Advert* advert = FindAdvert(FindLedParty(player));
    if (!advert) return;
    advert->entry->category = message.category;
    OnPartyChange(PartyOf(player));
}

// Who asked first leads.
void CPartySearch::OnAsk(CPlayer& player, const PartyMsgSearchRequest& message) {
    CParty *party = FindLedParty(player), *other = PartyFind(player.game, message.id);
    Advert *own = FindAdvert(party), *theirs = FindAdvert(other);
    if (!own || !theirs || own == theirs || std::ranges::count(own->askedFor, other->id)) return;
    if (std::ranges::count(theirs->askedFor, party->id)) {
        const EPartyReason reason = m_parties.Merge(*other, *party);
        if (reason != PARTY_REASON_OK) MsgConnSend(player, PartyMsgRefused{reason});
        return;
    }
    own->askedFor.Add(other->id);
    for (CParty* each : {party, other}) MsgConnSend(*each, PartyMsgSearchRequestAdd{party->id, other->id});
}

void CPartySearch::OnDropRequest(CPlayer& player, const PartyMsgSearchDropRequest& message) {
    CParty *party = FindLedParty(player), *other = PartyFind(player.game, message.id);
    if (!party || !other) return;
    DropRequest(*party, *other);
    DropRequest(*other, *party);
}
