#include "Base/Rtl/Find.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Party/GmParty.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

// Gives each hero of the player a slot, which he keeps while he is in the party. A new hero gets the lowest
// free slot, or none if all are taken.
void FollowParty() {
    TArray<GmHeroCommander>& commanders = GmContextGet().heroCommanders;
    TArray<PartyHero> heroes;
    for (const PartyHero& hero : PartyCliGetHeroes(PARTY_OWN))
        if (hero.owner == MissionCliGetPlayerId() && hero.hero != HERO_UNUSED &&
            !FindBy(heroes, &PartyHero::hero, hero.hero))
            heroes.Add(hero);

    const auto isGone = [&](const GmHeroCommander& each) {
        return !FindBy(heroes, &PartyHero::hero, each.hero);
    };
    for (const GmHeroCommander& commander : TArray(commanders))
        if (isGone(commander)) FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_CLOSE, commander.hero);
    commanders.RemoveIf(isGone);

    TArray<AgentId> renumbered;
    for (uint32_t index = 0; const PartyHero& hero : heroes) {
        if (GmHeroCommander* known = FindBy(commanders, &GmHeroCommander::hero, hero.hero)) {
            if (std::exchange(known->rosterIndex, index) != index) renumbered.Add(hero.agent);
        } else {
            uint32_t slot = 0;
            while (GmHeroCommanderGetBySlot(slot)) ++slot;
            if (slot < GM_COMMANDERS) commanders.Add({hero.hero, slot, index});
        }
        ++index;
    }
    for (const AgentId agent : renumbered) FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_REINDEX, agent);
}

// Opens the windows that were open before a change of map or layout.
void ReopenHeroCommanders() {
    for (const GmHeroCommander& commander : TArray(GmContextGet().heroCommanders))
        if (PrefIsWindowVisible(DLG_HERO_COMMANDERS[commander.slot].pref))
            FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_OPEN, commander.hero);
}

FrameId FindHeroCommander(const IGmView& view, uint32_t hero) {
    const GmHeroCommander* commander = GmHeroCommanderFind(hero);
    return commander ? view.children.Get(DLG_HERO_COMMANDERS[commander->slot]) : FrameId();
}

void OpenHeroCommander(IGmView& view, uint32_t hero) {
    const GmHeroCommander* commander = GmHeroCommanderFind(hero);
    const CharHeroData* data = CharCliHeroFindByHero(hero);
    if (commander && data && data->agent)
        GmSend(view.OpenDialog(DLG_HERO_COMMANDERS[commander->slot]), GM_MSG_SET_AGENT, data->agent);
}

const GmDialog<AgentId>* FindPetCommander(AgentId owner) {
    if (owner == CharCliAgentGetControlled()) return &DLG_PET_COMMANDER;
    const CharHero* hero = CharCliHeroFind(owner);
    const GmHeroCommander* commander = hero ? GmHeroCommanderFind(hero->hero) : nullptr;
    return commander ? &DLG_HERO_PET_COMMANDERS[commander->slot] : nullptr;
}

void OpenPetCommander(IGmView& view, AgentId agent) {
    const CharPet* pet = CharCliPetFind(agent);
    const GmDialog<AgentId>* dialog = pet ? FindPetCommander(pet->owner) : nullptr;
    if (!dialog) return;
    // The dialog may be open for another pet. Closing it also updates that pet's row in the party's window.
    if (const FrameId open = view.children.Get(*dialog)) FrameClose(open);
    view.OpenDialog(*dialog, agent);
}

void ClosePetCommanders(const IGmView& view, AgentId agent) {
    const auto close = [&](const GmDialog<AgentId>& dialog) {
        if (const FrameId frame = view.children.Get(dialog);
            frame && FrameSendMsg(frame, PET_COMMANDER_MSG_GET_AGENT) == agent)
            FrameClose(frame);
    };
    close(DLG_PET_COMMANDER);
    std::ranges::for_each(DLG_HERO_PET_COMMANDERS, close);
}

}  // namespace

void GmCommandersJoin(IGmView& view) {
    view.On(UI_MSG_PARTY_ASSIGNED, [] {
        FollowParty();
        ReopenHeroCommanders();
    });
    view.On(GM_VIEW_MSG_BUILT, [] { ReopenHeroCommanders(); });
    view.On(UI_MSG_PARTY_EXTRA_MEMBERS, [](const TUiOfParty<uint32_t>& change) {
        if (change.party == PARTY_OWN) FollowParty();
    });
    view.On(UI_MSG_PARTY_HERO_ADDED, [](const TUiOfParty<const PartyHero*>& added) {
        if (added.party == PARTY_OWN) FollowParty();
    });
    view.On(UI_MSG_PARTY_HERO_REMOVED, [](const UiPartyHeroRemoved& removed) {
        if (removed.party == PARTY_OWN) FollowParty();
    });
    view.On(UI_MSG_HERO_COMMANDER_OPEN, [&](uint32_t hero) { OpenHeroCommander(view, hero); });
    view.On(UI_MSG_HERO_COMMANDER_CLOSE, [&](uint32_t hero) {
        if (const FrameId frame = FindHeroCommander(view, hero)) FrameClose(frame);
    });
    view.On(UI_MSG_HERO_COMMANDER_TOGGLE, [&](uint32_t hero) {
        FrameBroadcastMsg(
            FindHeroCommander(view, hero) ? UI_MSG_HERO_COMMANDER_CLOSE : UI_MSG_HERO_COMMANDER_OPEN, hero);
    });
    view.On(UI_MSG_COMMANDER_OPEN_FOR, [&](AgentId pet) { OpenPetCommander(view, pet); });
    view.On(UI_MSG_COMMANDERS_CLOSE_FOR, [&](AgentId pet) { ClosePetCommanders(view, pet); });
    view.On(UI_MSG_COMMANDER_TOGGLE_FOR, [&](AgentId pet) {
        FrameBroadcastMsg(UI_MSG_COMMANDER_IS_OPEN_FOR, pet) ? ClosePetCommanders(view, pet)
                                                             : OpenPetCommander(view, pet);
    });
}
