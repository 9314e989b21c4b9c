#include "Tests/Vq/Char/Cli/CharGameTest.h"
#include "Vq/Const/ConstCostume.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Protocol/ItemMsg.h"

namespace {

constexpr AgentId WOLF = 10, FRIEND = 11;

class Characters : public TCharGameTest<> {
protected:
    Characters() { Enter(MISSION_MAP_GAME); }

    void MakeItem(uint32_t item, EItemType type, FileId file = 1) {
        Tell(ItemMsgCreateGeneral{item, {file, type, 0, 0, 0u, 0, 0, 0}});
    }
};

TEST_F(Characters, EveryMessageHasItsHandler) {
    for (const MsgDef* def : MsgChannelGet().GetDefs()) {
        if (def->id.code < 0x30 || def->id.code > 0x115) continue;
        ByteArray message;
        std::span<const std::byte> zeros;
        MsgGenerate(*def, zeros, message);
        EXPECT_NE(MsgChannelGet().Dispatch(message).status, MSG_UNKNOWN_CODE) << def->id.name;
    }
}

TEST_F(Characters, TeamAndClassDecideWhatOneIsToThePlayer) {
    const struct {
        uint32_t team, flags;
        ECharAllegiance allegiance;
    } CASES[] = {
        {OWN_TEAM, CHAR_CLASS_FLAG_HENCHMAN | CHAR_CLASS_FLAG_TOWNSFOLK, CHAR_ALLEGIANCE_PARTY},
        {OWN_TEAM, CHAR_CLASS_FLAG_TOWNSFOLK | CHAR_CLASS_FLAG_MINION, CHAR_ALLEGIANCE_TOWNSFOLK},
        {OWN_TEAM, CHAR_CLASS_FLAG_MINION, CHAR_ALLEGIANCE_MINION},
        {OWN_TEAM, 0, CHAR_ALLEGIANCE_ALLY},
        {CHAR_TEAM_ANIMAL, 0, CHAR_ALLEGIANCE_NEUTRAL},
        {CHAR_TEAM_TOWNSFOLK, 0, CHAR_ALLEGIANCE_TOWNSFOLK},
        {OTHER_TEAM, CHAR_CLASS_FLAG_HERO, CHAR_ALLEGIANCE_FOE},
    };
    for (AgentId agent = 20; const auto& [team, flags, allegiance] : CASES) {
        AddMonster(++agent, team, flags);
        EXPECT_EQ(CharCliAgentGetDisplayKind(agent), allegiance);
        EXPECT_EQ(CharCliSkillTargetIsValid(SKILL_TARGET_FOE, agent), allegiance == CHAR_ALLEGIANCE_FOE);
    }

    AddMonster(WOLF, OTHER_TEAM, CHAR_CLASS_FLAG_CORPSE);
    EXPECT_FALSE(CharCliSkillTargetIsValid(SKILL_TARGET_CORPSE, WOLF));
    Tell(CharMsgStatus{WOLF, CHAR_STATUS_DEAD});
    EXPECT_TRUE(CharCliSkillTargetIsValid(SKILL_TARGET_CORPSE, WOLF));
    EXPECT_FALSE(CharCliSkillTargetIsValid(SKILL_TARGET_FOE, WOLF));
    Tell(CharMsgStatus{WOLF, CHAR_STATUS_DEAD | CHAR_STATUS_SPENT});
    EXPECT_FALSE(CharCliSkillTargetIsValid(SKILL_TARGET_CORPSE, WOLF));
}

TEST_F(Characters, ABlowTurnsItsGiverAndReachesPoolsAndViews) {
    constexpr uint32_t SKILL = 77;
    AddMonster(WOLF, OTHER_TEAM, 0, {0, -200});
    Tell(CharMsgEvent{CHAR_EVENT_HEALTH_MAX, OWN, 200});
    views.Take();
    Tell(CharMsgEventWith{CHAR_EVENT_ATTACK, WOLF, OWN, 0}, CharMsgEvent{CHAR_EVENT_ATTACK_STRIKE, WOLF, 0},
         CharMsgEvent{CHAR_EVENT_CAUSE, OWN, SKILL}, CharMsgChangeBy{CHAR_CHANGE_DAMAGE, OWN, WOLF, -0.25f},
         CharMsgChangeBy{CHAR_CHANGE_DAMAGE_CRITICAL, OWN, WOLF, -0.5f});
    EXPECT_EQ(views.Take(), (AvReports{{WOLF, Av::Attack{OWN, 0}},
                                       {WOLF, Av::WaitStrike{}},
                                       {OWN, Av::ChangeHealth{WOLF, -0.25f, SKILL, 0}},
                                       {OWN, Av::ChangeHealth{WOLF, -0.5f, 0, AV_DAMAGE_CRITICAL}}}));
    EXPECT_EQ(CharCliAgentGetVitals(OWN).health.Peek(AgentGetTime()), 50);
    Play(1000);
    EXPECT_NEAR(AgentGetDirection(WOLF).y, 1, 0.001f);

    EXPECT_FALSE(Deliver(CharMsgChange{CHAR_CHANGE_DAMAGE, OWN, 0.5f}));
    EXPECT_FALSE(Deliver(CharMsgEventWith{CHAR_EVENT_LOOK_MODEL, OWN, CHAR_LOOK_PARTS, 1}));
    EXPECT_FALSE(Deliver(CharMsgEvent{CHAR_EVENT_LEVEL, UINT32_MAX, 1}));
    Tell(CharMsgClientFlags{CHAR_CLIENT_FLAG_SYNTH}, CharMsgChange{CHAR_CHANGE_DAMAGE, OWN, -2});
    EXPECT_EQ(CharCliAgentGetVitals(OWN).health.Peek(AgentGetTime()), 0);
    EXPECT_TRUE(views.Take().empty());
}

TEST_F(Characters, EquipmentComesInTheServersOrderWithBundlesAndAuras) {
    std::string notes;
    On(UI_MSG_CHAR_BUNDLE_TAKEN, [&](const UiAgentValue&) { notes += "taken "; });
    On(UI_MSG_CHAR_BUNDLE_DROPPED, [&](AgentId) { notes += "dropped "; });
    MakeItem(1, ITEM_TYPE_BUNDLE);
    MakeItem(2, ITEM_TYPE_BUNDLE);
    Tell(CharMsgEquipment{OWN, {1, 0, 12, 13, 14, 15, 16, 0, 0}}, CharMsgWeapons{OWN, {2, 0}});
    EXPECT_EQ(CharCliAgentGetItem(OWN, ITEM_EQUIP_BOOTS), 13u);
    EXPECT_EQ(CharCliAgentGetItem(OWN, ITEM_EQUIP_HELM), 16u);
    EXPECT_EQ(CharCliControlledGetBundle(), 2u);
    Tell(CharMsgEquipSlot{OWN, 0, 0});
    CharCliDropBundle();
    EXPECT_EQ(notes, "taken taken dropped ");
    EXPECT_EQ(sent.TakeDump(), "");

    uint32_t set = 1;
    while (set < COSTUME_HAT_COUNT && ConstCostumeGetHatAura(set) == COSTUME_AURA_NONE) ++set;
    ASSERT_LT(set, COSTUME_HAT_COUNT);
    EXPECT_NE(ConstAuraGet(ConstCostumeGetHatAura(set)).file, 0u);
    MakeItem(3, ITEM_TYPE_BUNDLE, ConstCostumeGetHatModel(set, 0));
    Tell(CharMsgEquipSlot{OWN, ITEM_EQUIP_COSTUME_HAT, 3});
    views.Take();
    Tell(CharMsgEquipSlot{OWN, ITEM_EQUIP_COSTUME_HAT, 0});
    EXPECT_EQ(views.Take(), (AvReports{{OWN, Av::SetAura{ConstCostumeGetHatAura(set), false}},
                                       {OWN, Av::Unequip{ITEM_EQUIP_COSTUME_HAT}}}));
}

TEST_F(Characters, WhatAPartyListsOutlastsItsAgent) {
    const CodedString name(TextEncodeId(TEXT_ID_LITERAL, u"Burr"));
    Tell(CharMsgAllyAdd{FRIEND, OWN_TEAM, CHAR_CLASS_MONSTER_BASE + FRIEND});
    for (const AgentId agent : {WOLF, FRIEND}) {
        AddMonster(agent, OWN_TEAM);
        Tell(CharMsgName{agent, name.GetWords()}, CharMsgModelValue{agent, 0x00FF'FFFF});
        EXPECT_EQ(CharCliCharacterGetModelId(agent), CharModelValue());
        Tell(AgentMsgRemove{agent});
    }
    Play(0);
    EXPECT_EQ(CharCliAgentGetName(WOLF), TextEncodeId(TEXT_ID_UNKNOWN));
    EXPECT_EQ(CharCliAgentGetName(FRIEND), CodedView(name));
    EXPECT_EQ(CharCliMinionGetClassData(FRIEND).level, 4u);
    Tell(CharMsgLeave{FRIEND});
    EXPECT_EQ(CharCliAgentGetName(FRIEND), TextEncodeId(TEXT_ID_UNKNOWN));

    Tell(CharMsgPlayerName{9, u"Ben Marl"}, CharMsgPlayerLeader{9, PLAYER},
         CharMsgPlayerPartySize{PLAYER, 2});
    EXPECT_EQ(CharCliPlayerGetPartySize(9), 2u);
    Tell(CharMsgPlayerRemove{9});
    EXPECT_EQ(CharCliPlayerFindByName(u"Ben Marl"), 9u);
    On(UI_MSG_PLAYER_PARTY_CHANGED, [](uint32_t player) { ADD_FAILURE() << player << " has gone"; });
    Tell(CharMsgPlayerPartySize{PLAYER, 1});
}

TEST_F(Characters, OnlyAPlayerOfTheOwnTeamIsControlledAndNoneAfterAReset) {
    AddMonster(WOLF, OWN_TEAM);
    AddPlayer(FRIEND, 4, OTHER_TEAM);
    views.Take();
    AddAgent(12, VQ_AGENTDEF_CHAR, CHAR_CLASS_MONSTER_BASE + 999);
    for (const AgentId agent : {WOLF, FRIEND, 12u}) Tell(AgentMsgValue{agent, CHAR_CONTROL_TAKE});
    Play(0);
    EXPECT_TRUE(views.Take().empty());

    // The player's agent comes again, as after a cinematic.
    Tell(AgentMsgRemove{OWN});
    Play(0);
    CharCliCancelAction();
    AddAgent(OWN, VQ_AGENTDEF_CHAR, CHAR_CLASS_PLAYER_BASE + PLAYER, OWN_TEAM);
    CharCliFollow(WOLF);
    EXPECT_EQ(sent.Take().Count(), 1u);

    CharCliSetCameraInside(true);
    CharCliSetHeading({0, 1});
    CharCliReset();
    CharCliFollow(WOLF);
    Play(1000);
    EXPECT_EQ(sent.TakeDump(), "");
}

TEST_F(Characters, ASkillIsSentOnlyWhenReadyAndStopsTheWalkUnlessItIsQuick) {
    const auto findSkill = [](ESkillType type) {
        uint32_t id = 1;
        while (ConstSkillGetData(id).type != type || ConstSkillGetData(id).flags & SKILLFLAG_WHILE_MOVING)
            ++id;
        return id;
    };
    const uint32_t attack = findSkill(SKILL_TYPE_ATTACK), guard = findSkill(SKILL_TYPE_GUARD);
    int stops = 0;
    On(UI_MSG_WALK_STOPPED, [&](const auto&...) { ++stops; });
    Tell(CharMsgSkillBar{OWN, {attack, guard, findSkill(SKILL_TYPE_PASSIVE)}, {}, true});
    for (const uint32_t hotKey : {0, 1, 2, 3})
        EXPECT_EQ(CharCliSkillUseOnTarget(OWN, hotKey, WOLF, false), hotKey < 2);
    EXPECT_EQ(stops, 1);
    EXPECT_EQ(*sent.Find<CharMsgUseAttackSkill>()[0].action.used.skill, attack);
    EXPECT_EQ(*sent.Find<CharMsgUseSkill>()[0].action.used.skill, guard);
    EXPECT_TRUE(CharCliSkillbarIsSlotPending(OWN, 0));
    Tell(CharMsgRecharge{{OWN, attack, 0}, 5});
    EXPECT_FALSE(CharCliSkillUseOnTarget(OWN, 0, WOLF, false));
}

TEST_F(Characters, AnObserverRanksTheTeamsByWhatIsNearItsFocus) {
    std::vector<std::vector<uint32_t>> rankings;
    On(UI_MSG_OBSERVER_TEAMS,
       [&](std::span<const uint32_t> teams) { rankings.emplace_back(teams.begin(), teams.end()); });
    AddPlayer(FRIEND, 4, OTHER_TEAM, {2501, 0});
    Tell(CharMsgMarkerSet{1, {1251, 0, 0}, 0, 0, 0, {}}, CharMsgObserveMarker{1, false},
         CharMsgObserveAgent{OWN, false});
    Play(5000);
    Tell(CharMsgObserveAgent{0, false});
    Play(6000);
    const std::vector<uint32_t> own = {OWN_TEAM, OTHER_TEAM}, other = {OTHER_TEAM, OWN_TEAM};
    EXPECT_EQ(rankings, (std::vector{other, own, own}));
}

}  // namespace
