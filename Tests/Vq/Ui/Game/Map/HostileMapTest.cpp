// Whatever a server says, the maps live on. A driver that only records draws them.
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"

namespace {

template <class Message>
void Hear(const Message& message) {
    MsgChannelGet().Deliver(message);
}

TEST(HostileMap, LivesWithAllThatAServerCanSay) {
    CPlayStage stage({.mission = MISSION_RUIN});
    stage.ui.ForgiveErrors("");
    stage.Command(CONST_KEY_PANEL_MAP);
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    stage.Wait(1);
    CRandom random(47);
    const auto pick = [&](uint32_t count) { return random.GetUnsigned() % count; };
    const auto pickPlace = [&]() -> GameMsgPlace {
        constexpr float FAR[] = {0, 1, 1e4f, 1e9f, 3e38f, INFINITY, NAN};
        return {FAR[pick(7)] * (random.GetFloat() - 0.5f), FAR[pick(7)], uint16_t(pick(3))};
    };
    const auto pickMarker = [&]() -> CharMsgQuestMarker { return {pickPlace(), pick(MISSIONS + 1)}; };
    const std::function<void()> acts[] = {
        [&] {
            Hear(CharMsgExploredBegin{32 * pick(33), 16 * pick(65), pick(3)});
        },
        [&] {
            CharMsgExploredPiece piece;
            for (uint32_t i = pick(64); i; --i) piece.words.Add(random.GetUnsigned());
            Hear(piece);
        },
        [&] {
            Hear(CharMsgExplore{{pick(600), pick(600)}});
        },
        [&] {
            const GameMsgPlace at = pickPlace();
            Hear(CharMsgMarkerSet{pick(40) * 0x4000'0001 + 1,
                                  {at.x, at.y, at.plane},
                                  uint8_t(pick(256)),
                                  pick(4),
                                  pick(2) ? FileId{0x5D3B} : pick(3) * 0x1234,
                                  {}});
        },
        [&] { Hear(CharMsgMarkerRemove{pick(40) * 0x4000'0001 + 1}); },
        [&] {
            Hear(CharMsgQuestTake{pick(20), pickMarker(), 0, {}});
        },
        [&] {
            Hear(CharMsgQuestActive{pick(20), pickMarker()});
        },
        [&] { Hear(CharMsgQuestRemove{pick(20)}); },
        [&] {
            Hear(CharMsgMissionUnlock{pick(MISSIONS), pick(2) == 1});
        },
        [&] { Hear(CharMsgMissionSets{}); },
        [&] {
            Hear(GuildMsgLocation{
                pick(MISSIONS), uint8_t(pick(256)), uint8_t(pick(2)), pick(9999), {}, {}, {}});
        },
        [&] {
            Hear(GuildMsgLocationsEnd{pick(9), uint8_t(pick(256))});
        },
        [&] { Hear(GuildMsgHall{pick(2) ? MISSION_HALL : pick(MISSIONS + 1)}); },
        [&] { Hear(PartyMsgHardMode{pick(2) == 1}); },
        [&] { Hear(PartyMsgLeader{pick(2) == 1}); },
        [&] { Hear(CharMsgPartyFlag{pickPlace()}); },
        [&] { stage.ui.PlayAtRandom(pick); },
    };
    for (uint32_t i = 0; i < 3000; ++i) {
        acts[pick(std::size(acts))]();
        if (i % 8 == 0) stage.ui.Step(100);
        // What has been closed at random opens again.
        if (i % 100 == 0 && !stage.GetChild(CONTROL_WORLD_MAP)) stage.Command(CONST_KEY_PANEL_WORLD_MAP);
        if (i % 100 == 50 && !stage.GetDialog(DLG_MAP_WINDOW)) stage.Command(CONST_KEY_PANEL_MAP);
    }
    stage.ui.ReleaseAll();
    stage.ui.ForgiveErrors("");
}

}  // namespace
