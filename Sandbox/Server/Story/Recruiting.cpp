#include "Sandbox/Server/Story/Recruiting.h"

#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Vq/Protocol/CharVendorCodes.h"
#include "Vq/Protocol/CharVendorMsg.h"

namespace {

constexpr uint32_t FIRST_CODE = 0x0E00'0000;

// Whether it was done, or else an error for his window.
std::optional<uint32_t> Recruit(CPlayer& player, uint32_t hero) {
    const Result<CBitArray> unlocked = UnlockGetAll(player, UNLOCK_HERO);
    if (!hero || hero > FOLK_HEROES || !unlocked || unlocked->Test(hero)) return CHAR_TRANSACT_ERROR_REFUSED;
    const uint32_t cost = ConstHeroGetClientData(hero).rewardPoints;
    if (FactionsGetPoints(player, FACTION_YARD) < cost) return CHAR_TRANSACT_ERROR_FACTION;
    if (const Result<void> granted = UnlockGrant(player, UNLOCK_HERO, hero); !granted) {
        LogPrintf(LOG_ERROR, "Hero %u stays locked: %s", hero, granted.Error());
        return CHAR_TRANSACT_ERROR_REFUSED;
    }
    FactionsSpend(player, FACTION_YARD, cost);
    return {};
}

}  // namespace

void RecruitingOffer(CTalk& talk) {
    const Result<CBitArray> unlocked = UnlockGetAll(talk.player, UNLOCK_HERO);
    if (!unlocked) return LogPrintf(LOG_ERROR, "Can't read who is unlocked: %s", unlocked.Error());
    CharMsgUnlockHeroes list = {CHAR_TRANSACTION_UNLOCK_HERO, {}};
    for (uint32_t hero = 1; hero <= FOLK_HEROES; ++hero) {
        const FolkData& data = FolkGetData(FolkOfHero(hero));
        list.heroes.Add({hero, data.profession, {data.model}, unlocked->Test(hero)});
    }
    MsgConnSend(talk.player, CharMsgVendor{talk.speaker.agent});
    MsgConnSend(talk.player, CharMsgServicePlain{CHAR_TRANSACTION_UNLOCK_HERO, 0});
    MsgConnSend(talk.player, list);
}

void RecruitingAnswer(CPlayer& player, uint32_t code) {
    if (const std::optional<uint32_t> error = Recruit(player, code - FIRST_CODE))
        MsgConnSend(player, CharMsgTransactFailed{CHAR_TRANSACTION_UNLOCK_HERO, *error});
    else
        MsgConnSend(player, CharMsgTransactDone{CHAR_TRANSACTION_UNLOCK_HERO});
}
