// Any messages of a game server reach the whole client while its game view stands, between the player's
// input and with any of its windows open. Starting the client takes seconds, so one serves many inputs: what
// is found may need those before it.
#include <cstdlib>

#include "Base/Rtl/Random.h"
#include "Fuzz/Vq/Clients/All/GameMessages.h"
#include "Sandbox/Server/Match/Cups.h"
#include "Tests/Vq/Ui/Game/Fixture/Observe.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"

// A party is formed, takes heroes along, and sets out.
static void PlayParty(CGameStage& stage, CBarePlayer& leader) {
    CBarePlayer& friendly = stage.AddPlayer(u"Ben Marl", MISSION_RUIN);
    const auto tell = [&](CBarePlayer& player, const auto& message) {
        MsgConnSend(player, message);
        stage.Advance(300);
    };
    tell(friendly, PartyMsgInviteByName{u"Ada Quill"});
    tell(leader, PartyMsgInviteByName{u"Ben Marl"});
    for (uint32_t hero = 1; hero <= 2; ++hero) tell(leader, CharMsgHeroInvite{hero});
    tell(leader, PartyMsgBattleJoin{});
    tell(friendly, PartyMsgBattleLeave{});
    tell(leader, CharMsgHeroKick{1});
    tell(friendly, PartyMsgLeave{});
}

// What the next bytes of an input are for: a window, something that the player does, or a message.
enum EDeed : uint8_t { WINDOW, INPUT, MESSAGE = 4, DEEDS = 32 };

// Those that need nothing from whoever opens them.
static constexpr EGmDialog WINDOWS[] = {
    DLG_ATTRIBUTES,    DLG_AUTO_TOURN,   DLG_FEAT_BOARD,       DLG_FRIENDS,        DLG_GUILD,
    DLG_HAIR_STYLE,    DLG_HELP_GUIDE,   DLG_INVENTORY,        DLG_INV_AGGREGATE,  DLG_INV_AUXILIARY,
    DLG_INV_EQUIP_SET, DLG_MAP_WINDOW,   DLG_MERCENARY_ROSTER, DLG_OBSERVE_SELECT, DLG_PARTY_BATTLE,
    DLG_PARTY_MINIONS, DLG_PARTY_SEARCH, DLG_PVP_ITEM_CREATE,  DLG_QUEST,          DLG_SCORE_CHART};

// Somebody reads the lists of all tournaments.
static void PlayTournaments(CGameStage& stage, CBarePlayer& reader) {
    MsgConnSend(stage.GetPlayer(reader), CharMsgOpenWindow{0, CHAR_WINDOW_TOURNAMENTS, 0});
    for (const Cup& cup : CupGetAll()) MsgConnSend(reader, MissionMsgTournRequestParties{cup.id, 1, 0});
    stage.Advance(300);
}

// A match, as whoever watches hears of it.
static void WatchMatch(CGameStage& stage, CBarePlayer& player) {
    MsgConnSend(player, MissionMsgObserveRefresh{});
    stage.Advance(300);
    MsgConnSend(player, MissionMsgObserve{player.heard.Find<MissionMsgObservable>()[1].key});
    stage.Advance(15'000);
}

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds = FuzzMakeSeeds(FuzzRecordGame(MISSION_COUNTRY), std::byte{MESSAGE}, 400);
    for (ByteArray& seed : FuzzMakeSeeds(FuzzRecordGame(MISSION_RUIN, PlayParty), std::byte{MESSAGE}, 400))
        seeds.push_back(std::move(seed));
    for (ByteArray& seed :
         FuzzMakeSeeds(FuzzRecordGame(MISSION_TOWN, PlayTournaments), std::byte{MESSAGE}, 4000))
        seeds.push_back(std::move(seed));
    for (ByteArray& seed : FuzzMakeSeeds(FuzzRecordGame(MISSION_ARENA, WatchMatch), std::byte{MESSAGE}, 400))
        seeds.push_back(std::move(seed));
    CRandom random(1);
    for (int i = 0; i < 8; ++i) {
        ByteArray& seed = seeds.emplace_back();
        for (int j = 0; j < 400; ++j) seed.Add(std::byte(random.GetUnsigned() >> (j % 3 ? 29 : 24)));
    }
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    constexpr uint32_t inputsForEachClient = 300;
    static uint32_t s_count = 0;
    static auto& s_stage = *new std::optional<CPlayStage>;
    // Nobody takes the last client apart, so static objects must not end under it.
    static const int s_onExit = std::atexit([] { std::_Exit(0); });
    ASSERT(!s_onExit);
    if (s_count++ % inputsForEachClient == 0 || !s_stage->GetView()) {
        s_stage.emplace();
        // Every second one watches a match.
        if (s_count / inputsForEachClient % 2 == 0) Observe(*s_stage);
    }

    const auto choose = [&](uint32_t count) { return FuzzChoose(input, count); };
    while (!input.empty() && s_stage->GetView()) {
        const uint32_t deed = choose(DEEDS);
        if (deed == WINDOW)
            GmViewGet().OpenDialog(WINDOWS[choose(std::size(WINDOWS))]);
        else if (deed < MESSAGE)
            s_stage->ui.PlayAtRandom(choose);
        else
            MsgChannelGet().Dispatch(FuzzTakeMessage(input));
    }
    s_stage->ui.ReleaseAll();
    s_stage->ui.Step();
}
