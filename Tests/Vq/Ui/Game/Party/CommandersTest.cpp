#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class Commanders : public testing::Test {
protected:
    void Add(uint32_t hero, uint32_t owner = MissionCliGetPlayerId()) {
        MsgChannelGet().Deliver(PartyMsgHeroAdd{PartyCliGetPartyId(), owner, GetAgent(hero), hero, 20});
    }
    void Remove(uint32_t hero) {
        MsgChannelGet().Deliver(
            PartyMsgHeroRemove{PartyCliGetPartyId(), MissionCliGetPlayerId(), GetAgent(hero)});
    }
    static AgentId GetAgent(uint32_t hero) { return 4000 + hero; }

    // Each hero's slot and place.
    static std::map<uint32_t, std::pair<uint32_t, uint32_t>> List() {
        std::map<uint32_t, std::pair<uint32_t, uint32_t>> list;
        for (const GmHeroCommander& each : GmContextGet().heroCommanders)
            list[each.hero] = {each.slot, each.rosterIndex};
        return list;
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Commanders, KeepTheirSlotsWhileThePartyChanges) {
    using Expected = std::map<uint32_t, std::pair<uint32_t, uint32_t>>;
    const auto& renumbered = ui.Spy(UI_MSG_HERO_COMMANDER_REINDEX);
    Add(9, MissionCliGetPlayerId() + 1);
    for (const uint32_t hero : {12, 5, 30, 5}) Add(hero);
    EXPECT_EQ(List(), (Expected{{12, {0, 0}}, {5, {1, 1}}, {30, {2, 2}}}));
    Remove(12);
    EXPECT_EQ(List(), (Expected{{5, {1, 0}}, {30, {2, 1}}}));
    EXPECT_EQ(renumbered, (std::vector<AgentId>{GetAgent(5), GetAgent(30)}));
    Add(7);
    EXPECT_EQ(List()[7], std::pair(0u, 2u));
    // Seven have one.
    for (const uint32_t hero : {14, 15, 16, 17, 18}) Add(hero);
    EXPECT_EQ(List().size(), size_t{GM_COMMANDERS});
    EXPECT_FALSE(GmHeroCommanderFind(18));
}

TEST_F(Commanders, ComeBackWhereTheyWereOpen) {
    for (const uint32_t hero : {12, 5, 30}) Add(hero);
    PrefSetWindowVisible(PREF_WINDOW_AGENT_COMMANDER_0, false);
    PrefSetWindowVisible(EPrefWindow{PREF_WINDOW_AGENT_COMMANDER_0 + 1}, true);
    const auto& opened = ui.Spy(UI_MSG_HERO_COMMANDER_OPEN);
    MsgChannelGet().Deliver(PartyMsgAssign{PartyCliGetPartyId(), true});
    EXPECT_EQ(opened, std::vector<uint32_t>{5});
}

TEST_F(Commanders, OpenByTheKeysOfAHeroAndAPet) {
    const auto isOpen = [&](const GmDialogBase& dialog) {
        return static_cast<bool>(stage.GetDialog(dialog));
    };
    CharCliHeroAdd(COMPANION_FIRST_HERO);
    ASSERT_TRUE(stage.WaitFor([] { return GmHeroCommanderFind(COMPANION_FIRST_HERO); }));
    stage.Travel(MISSION_COUNTRY);
    CompanionAddPet(stage.client.GetPlayer());
    ASSERT_TRUE(stage.WaitFor([] { return !CharCliGetPets().empty(); }));
    stage.Command(CONST_KEY_PANEL_HERO1 + 1);
    EXPECT_FALSE(isOpen(DLG_HERO_COMMANDERS[0]) || isOpen(DLG_HERO_COMMANDERS[1]));
    for (const bool opens : {true, false}) {
        stage.Command(CONST_KEY_PANEL_HERO1);
        EXPECT_EQ(isOpen(DLG_HERO_COMMANDERS[0]), opens);
    }
    const auto& ordered = ui.Spy(UI_MSG_SKILL_PENDING);
    stage.Command(CONST_KEY_HERO1_SKILL1);
    ASSERT_TRUE(stage.WaitFor([&] { return !ordered.empty(); }));
    EXPECT_EQ(ordered[0].agent, CharCliGetHeroes()[0].agent);
    stage.Command(CONST_KEY_PANEL_PET);
    EXPECT_TRUE(isOpen(DLG_PET_COMMANDER));
    stage.Command(CONST_KEY_PANEL_HERO1);
    stage.Travel(MISSION_TOWN);
    EXPECT_TRUE(isOpen(DLG_HERO_COMMANDERS[0]));
    CharCliHeroKick(COMPANION_FIRST_HERO);
    EXPECT_TRUE(stage.WaitFor([&] { return !isOpen(DLG_HERO_COMMANDERS[0]); }));
}

}  // namespace
