// Whatever a server says of parties and heroes, the windows live on, and show what the party client knows.
#include "Base/Rtl/Find.h"
#include "Engine/Controls/Ctl.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Doll/GmPosseRoster.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Party/PtSearch.h"
#include "Vq/Ui/Game/Party/PtUtil.h"

namespace {

using Codes = std::vector<uint32_t>;

Codes GetChildCodes(FrameId list, uint32_t first, uint32_t end) {
    Codes codes;
    for (const FrameId child : CtlGetChildren(list))
        if (const uint32_t code = FrameGetChildCode(child); code >= first && code < end)
            codes.push_back(code);
    return codes;
}

void AddOnce(Codes& codes, uint32_t code) {
    if (!std::ranges::count(codes, code)) codes.push_back(code);
}

Codes GetMembers() {
    Codes members;
    for (const PartyPlayer& player : PartyCliGetPlayers(PARTY_OWN)) {
        AddOnce(members, PtGetRow({GM_PARTY_PLAYER, player.id}));
        for (const PartyHero& hero : PartyCliGetHeroes(PARTY_OWN))
            if (hero.owner == player.id) AddOnce(members, PtGetRow({GM_PARTY_HERO, hero.agent}));
    }
    for (const PartyHenchman& henchman : PartyCliGetHenchmen(PARTY_OWN))
        AddOnce(members, PtGetRow({GM_PARTY_HENCHMAN, henchman.agent}));
    return members;
}

Codes GetDolls() {
    constexpr uint32_t FIRST_DOLL = 0x100'0000;
    Codes dolls = {FIRST_DOLL + CharCliAgentGetControlled()};
    for (const PartyHero& hero : PartyCliGetHeroes(PARTY_OWN))
        if (hero.owner == MissionCliGetPlayerId() && hero.agent) AddOnce(dolls, FIRST_DOLL + hero.agent);
    return dolls;
}

Codes GetAdverts() {
    std::vector<std::array<uint32_t, 4>> sorted;
    for (uint32_t cursor = 0; const PartySearchEntry* advert = PartyCliSearchEnum(cursor);) {
        const bool isIncoming = PartyCliSearchTestIncoming(advert->id),
                   isOutgoing = PartyCliSearchTestOutgoing(advert->id);
        sorted.push_back({*PtSearchCategoryToIndex(advert->category), 3u - isIncoming - 2 * isOutgoing,
                          advert->order, advert->id});
    }
    std::ranges::sort(sorted);
    Codes adverts;
    for (const auto& advert : sorted) adverts.push_back(advert[3]);
    return adverts;
}

TEST(HostileParty, TheWindowsShowWhatIsKnown) {
    CPlayStage stage;
    stage.ui.ForgiveErrors("");
    const FrameId roster = stage.ui.Open(GmPosseRosterProc(), {100, 300, 500, 400});
    const UiTarget search = stage.ui.Open(PtSearchProc(), {500, 100, 1100, 600});
    const FrameId adverts = search.Find("PtSearchPartyList/GmCtlGroupList");
    TArray<const MsgDef*> defs = MsgChannelGet().GetDefs();
    defs.RemoveIf([](const MsgDef* def) {
        const std::string_view name = def->id.name;
        return !name.starts_with("PartyMsg") && !name.starts_with("CharMsgHero");
    });
    ASSERT_GT(defs.Count(), 40u);

    CRandom random(29);
    const auto pick = [&](uint32_t count) { return random.GetUnsigned() % count; };
    for (uint32_t i = 0; i < 6000; ++i) {
        std::array<std::byte, 64> choices;
        // Small ids meet again.
        for (std::byte& choice : choices) choice = std::byte(pick(pick(8) ? 8 : 256));
        std::span<const std::byte> rest = choices;
        ByteArray message;
        MsgGenerate(*defs[pick(static_cast<uint32_t>(defs.Count()))], rest, message);
        MsgChannelGet().Dispatch(message);
        if (i % 4) continue;
        stage.ui.Step(50);
        ASSERT_EQ(GetChildCodes(roster, 0x100'0000, ~0u), GetDolls()) << i;
        ASSERT_EQ(GetChildCodes(adverts, 1, 0x1'0000), GetAdverts()) << i;
        ASSERT_LE(GmContextGet().heroCommanders.Count(), size_t{GM_COMMANDERS}) << i;
        if (!stage.GetChild(CONTROL_PARTY_MAIN)) continue;
        const UiTarget window(stage.ui, stage.GetChild(CONTROL_PARTY_MAIN));
        const uint32_t first = PtGetRow({GM_PARTY_PLAYER, 0}), end = PtGetRow({GM_PARTY_MINION, 0});
        ASSERT_EQ(GetChildCodes(window.Find("PtRoster"), first, end), GetMembers()) << i;
    }
    stage.ui.Monkey(5, 300);
    stage.ui.ForgiveErrors("");
}

}  // namespace
