// The sandbox's game, played through the real character client.
#include <gtest/gtest.h>

#include <set>

#include "Engine/Agent/Agent.h"
#include "Engine/Map/Map.h"
#include "Engine/Map/Sight/SightData.h"
#include "Engine/Model/Model.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Fight/Buffs.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Fight/Fights.h"
#include "Sandbox/Server/Fight/Foes.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Gadgets.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Sandbox/Server/Story/Tour.h"
#include "Tests/LogCapture.h"
#include "Tests/Vq/GameStage/GameStage.h"
#include "Vq/AgentView/Link/AvRecording.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

class Play : public testing::Test {
protected:
    explicit Play(GameStageDesc desc = {}) : stage(desc) {
        // Without a map the client knows no trees to walk round.
        if (!desc.loadsMaps) AgentDisableSyncWarning();
    }
    void TearDown() override { EXPECT_EQ(log.Take(), ""); }

    CActor& Own() { return *stage.GetPlayer().GetActor(); }
    CActor& FindNearest(const std::function<bool(CActor&)>& fits) {
        TArray<CActor*> actors = Own().game.GetActors();
        actors.RemoveIf([&](CActor* actor) { return actor->isDead || !fits(*actor); });
        ASSERT(!actors.IsEmpty());
        return **std::ranges::min_element(actors, {},
                                          [&](CActor* actor) { return Own().GetDistance(*actor); });
    }
    CActor& Find(EFolk folk) {
        return FindNearest([&](CActor& actor) { return FolkGetKind(actor) == folk; });
    }

    testing::AssertionResult WaitFor(const std::function<bool()>& isDone, uint32_t limitMs = 60'000) {
        for (uint32_t ms = 0; ms < limitMs; ms += 100) {
            if (isDone()) return testing::AssertionSuccess();
            stage.Advance(100);
        }
        return testing::AssertionFailure() << "not within " << limitMs << " ms";
    }
    void TalkTo(EFolk folk) {
        replies.clear();
        CharCliTalk(Find(folk).agent, false);
        ASSERT_TRUE(WaitFor([&] { return !replies.empty(); }));
    }
    void Reply(TextId text) {
        ASSERT_TRUE(replies.contains(Words(text)));
        CharCliDialogReply(replies[Words(text)]);
        stage.Advance(500);
    }
    void ClearCountry() {
        for (CActor* actor : Own().game.GetActors())
            if (actor->teamToken == TEAM_MONSTERS) Own().game.RemoveActor(*actor);
    }
    void ExpectSameVitals(CActor& actor) {
        const CharVitals& vitals = CharCliAgentGetVitals(actor.agent);
        EXPECT_NEAR(vitals.health.Peek(AgentGetTime()), BodyGetHealth(actor), 1);
        EXPECT_NEAR(vitals.energy.Peek(AgentGetTime()), BodyGetEnergy(actor), 1);
        EXPECT_EQ(vitals.status, BodyOf(actor).status);
    }

    CLogCapture log{LOG_ERROR};
    CGameStage stage;
    CAvRecording views;
    std::map<std::u16string, uint32_t> replies;
    std::u16string said;
    FrameSubscription onPage = FrameSubscribe(UI_MSG_NPC_INTERACT_OPEN, [this](const UiNpcInteract& page) {
        replies.clear();
        said = page.text.GetWords();
    });
    FrameSubscription onOption = FrameSubscribe(UI_MSG_NPC_OPTION, [this](const UiNpcOption& option) {
        replies[std::u16string(option.text.GetWords())] = option.reply;
    });
};

TEST_F(Play, TheQuestGoesFromItsOfferToALevel) {
    stage.Play();
    TalkTo(FOLK_CAPTAIN);
    Reply(TEXT_CAPTAIN_ASK);
    Reply(TEXT_CAPTAIN_ACCEPT);
    ASSERT_TRUE(CharCliQuestGetActive());
    for (const EFolk folk : FOLK_HENCHMEN) {
        const AgentId henchman = Find(folk).agent;
        TalkTo(folk);
        Reply(TEXT_HENCHMAN_ASK);
        EXPECT_TRUE(CompanionIsTaken(*Own().game.FindActor(henchman))) << "somebody else came";
        TalkTo(folk);
        Reply(TEXT_HENCHMAN_DISMISS);
        EXPECT_NE(Find(folk).agent, henchman);
        TalkTo(folk);
        Reply(TEXT_HENCHMAN_ASK);
    }

    CharCliQuestSetMissionActive();
    stage.Travel({MISSION_COUNTRY, true});
    ASSERT_TRUE(CharCliQuestGetActive()) << "the mission's goals end with the map";
    EXPECT_EQ(CompanionsOf(stage.GetPlayer()).Count(), std::size(FOLK_HENCHMEN));
    for (uint32_t i = 0;
         i < QUEST_WOLF_COUNT && !(CharCliQuestGetActive()->flags & CHAR_CHALLENGE_FLAG_RETURN); ++i) {
        CActor& wolf = Find(FOLK_WOLF);
        CharCliAttack(wolf.agent, false);
        ASSERT_TRUE(WaitFor([&] { return wolf.isDead; }));
        stage.Advance(100);
        ExpectSameVitals(wolf);
        ExpectSameVitals(Own());
    }
    EXPECT_TRUE(CharCliQuestGetActive()->flags & CHAR_CHALLENGE_FLAG_RETURN);
    EXPECT_EQ(CharCliTitleGet(SKILL_TITLE_HUNTER).progress.tier, 1u);

    stage.Travel({MISSION_TOWN});
    TalkTo(FOLK_CAPTAIN);
    const uint32_t pay = replies[Words(TEXT_CAPTAIN_REWARD)];
    Reply(TEXT_CAPTAIN_REWARD);
    const uint32_t experience = CharCliGetStat(CHAR_STAT_EXPERIENCE);
    CharCliDialogReply(pay);
    stage.Advance(500);
    EXPECT_EQ(CharCliGetStat(CHAR_STAT_EXPERIENCE), experience) << "paid twice";
    EXPECT_TRUE(CharCliGetQuests().empty());
    EXPECT_EQ(CharCliGetStat(CHAR_STAT_LEVEL), 2u);
    EXPECT_EQ(CharCliAgentGetVitals(Own().agent).health.GetMax(), 120);
}

TEST_F(Play, ErrandsLeadToThoseThatAreOpenAndTakePagesOfAnyBook) {
    stage.Play();
    TalkTo(FOLK_ELDER);
    Reply(TEXT_QUEST_ASK);
    Reply(TEXT_QUEST_ACCEPT);
    QuestAdvance(stage.GetPlayer(), QUEST_LESSON);
    TalkTo(FOLK_ELDER);
    Reply(TEXT_QUEST_DONE);
    EXPECT_EQ(said, Words(TEXT_LESSON_THANKS) + Words(TEXT_LESSON_LEAD));

    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    stage.Teleport(Own().game.FindPointNear(Find(FOLK_FARMER).GetPoint(), 150));
    Ware page = WareOfPage(ITEM_BOOK_TALE, 1);
    ItemsGive(stage.GetPlayer(), {page});
    page.marks = WARE_LENT;
    ItemsGive(stage.GetPlayer(), {page});
    TalkTo(FOLK_FARMER);
    Reply(TEXT_QUEST_ASK);
    Reply(TEXT_QUEST_ACCEPT);
    TalkTo(FOLK_FARMER);
    Reply(TEXT_PAGES_HAND);
    EXPECT_FALSE(CharCliQuestFind(QUEST_PAGES));
    EXPECT_EQ(ItemsCount(stage.GetPlayer(), page), 0u);
}

TEST_F(Play, WhoHasJustComeIsLeftAloneUntilHeMovesOrHasHadTime) {
    stage.Play();
    for (const bool moves : {true, false}) {
        stage.Travel({MISSION_COUNTRY, true});
        ClearCountry();
        FoeAdd(Own().game, {FOLK_WOLF, Own().GetPoint()});
        const auto isHurt = [&] { return BodyGetHealthFraction(Own()) < 1; };
        stage.Advance(5000);
        EXPECT_FALSE(isHurt());
        if (moves) stage.Teleport(Own().game.FindPointNear(Own().GetPoint(), 50));
        EXPECT_EQ(bool(WaitFor(isHurt, 2500)), moves);
        EXPECT_TRUE(WaitFor(isHurt, 10'000));
        stage.Travel({MISSION_TOWN});
    }
}

TEST_F(Play, NobodyIsCalledWhoIsDeadOrGone) {
    stage.Play();
    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    for (const bool falls : {true, false}) {
        CActor& wolf = FoeAdd(Own().game, {FOLK_WOLF, Own().game.FindPointNear(Own().GetPoint(), 500)});
        const AgentId agent = wolf.agent;
        stage.Advance(100);
        CharCliAttack(agent, true);
        stage.Advance(100);
        EXPECT_TRUE(PartyCliGetCaller(0));
        falls ? HarmKill(wolf, nullptr) : Own().game.RemoveActor(wolf);
        CharCliAttack(agent, true);
        CharCliSkillUseOnTarget(Own().agent, 0, agent, true);
        stage.Advance(100);
        EXPECT_FALSE(PartyCliGetCaller(0));
    }
}

TEST_F(Play, NobodyRunsBackToAChestThatIsOpen) {
    stage.Play();
    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    const AgentPoint start = Own().GetPoint();
    const AgentId chest = GadgetAdd(Own().game, GADGET_CHEST, FolkGetSpot(start)).agent;
    for (const bool isOpen : {false, true}) {
        stage.Teleport(*Own().game.Walk(start, 0, 500));
        const AgentPoint here = Own().GetPoint();
        CharCliUseGadget(chest, false);
        stage.Advance(5000);
        EXPECT_EQ(Own().GetPoint().Xy() == here.Xy(), isOpen);
    }
}

TEST_F(Play, BystandersInARowAreWalkedRound) {
    stage.Play();
    const Coord2f here = Own().GetPoint().Xy(), way = Find(FOLK_CAPTAIN).GetPoint().Xy() - here;
    const Coord2f aside = MathNormalize(Coord2f{-way.y, way.x}) * 50;
    for (int place = -2; place <= 2; ++place) {
        const Coord2f at = here + way * 0.5f + aside * static_cast<float>(place);
        FolkAdd(Own().game, FOLK_TOWNSMAN, FolkGetSpot({at.x, at.y, Own().GetPoint().plane}));
    }
    TalkTo(FOLK_CAPTAIN);
}

TEST_F(Play, WhoFallsRisesByTheRoadAndHisFoeGoesHome) {
    stage.Play();
    stage.Travel({MISSION_COUNTRY, true});
    CActor& giant = Find(FOLK_CLAY_GIANT);
    const AgentPoint lair = giant.GetPoint();
    stage.Teleport(Own().game.FindPointNear(lair, 500));
    ASSERT_TRUE(WaitFor([&] { return CharCliAgentGetVitals(Own().agent).status & CHAR_STATUS_DEAD; }));
    ASSERT_TRUE(WaitFor([&] { return !Own().isDead; }, FIGHT_RISE_AFTER_MS + 1000));
    stage.Advance(3000);
    ExpectSameVitals(Own());
    EXPECT_EQ(CharCliMoraleGet(Own().agent), 90u);
    EXPECT_EQ(BodyGetHealth(Own()), 90);
    EXPECT_EQ(AgentGetPoint(Own().agent).Xy(), PLACES[PLACE_COUNTRY].start.at);
    EXPECT_FALSE(CharCliIsHeld());
    EXPECT_LT(MathLength(giant.GetPoint().Xy() - lair.Xy()), 800);
}

TEST_F(Play, ACutLineMakesNoDeathUndone) {
    stage.Play();
    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    HarmKill(Own(), nullptr);
    stage.Advance(500);
    for (const bool isDead : {true, false}) {
        stage.sandbox->game->GetLine().Cut();
        stage.Settle();
        ASSERT_TRUE(MissionCliReconnect());
        stage.Settle();
        ExpectSameVitals(Own());
        EXPECT_EQ(Own().isDead, isDead);
        EXPECT_EQ(CharCliMoraleGet(Own().agent), 90u);
        ASSERT_TRUE(WaitFor([&] { return !Own().isDead; }, FIGHT_RISE_AFTER_MS));
    }
}

class PlayAs : public Play, public testing::WithParamInterface<uint32_t> {};
INSTANTIATE_TEST_SUITE_P(, PlayAs, testing::Range(1u, CHAR_PROFESSIONS));

// Keys are pressed at random, faster than skills can be used, and now and then all is cancelled.
TEST_P(PlayAs, EachSkillOfTheFirstBarWorksAndEveryUseIsAnswered) {
    stage.Play(u"Ada Quill", MISSION_TOWN, GetParam());
    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    const AgentId own = Own().agent;
    CActor& dummy = FolkAdd(Own().game, FOLK_CLAY_GIANT,
                            FolkGetSpot(Own().game.FindPointNear(Own().GetPoint(), 300)), TEAM_MONSTERS);
    std::set<uint32_t> used;
    CRandom random(GetParam());
    for (int i = 0; i < 500; ++i) {
        const uint32_t key = random.GetUnsigned() % CHAR_SKILL_HOTKEYS;
        CharCliSkillUseOnTarget(own, key, dummy.agent, false);
        if (i % 41 == 0) CharCliCancelAction();
        stage.Advance(250);
        if (i % 20 == 0) BodySetFractions(Own(), 1, 1);
        BodySetFractions(dummy, 1, 1);
        for (const auto& [agent, event] : views.Take()) {
            if (const auto* skill = std::get_if<Av::Skill>(&event)) used.insert(skill->skill);
            if (const auto* skill = std::get_if<Av::InstantSkill>(&event)) used.insert(skill->skill);
        }
        for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot)
            if (const CharSkillSlot held = CharCliSkillbarGetSlot(own, slot); held.recharge)
                used.insert(held.skill.skill);
    }
    CharCliCancelAction();
    stage.Advance(60'000, 250);
    ExpectSameVitals(Own());
    EXPECT_TRUE(CharCliGetEffects(own).empty());
    for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot) {
        const CharSkillSlot held = CharCliSkillbarGetSlot(own, slot);
        EXPECT_NE(held.skill.skill, SKILL_EMPTY);
        const bool needsCorpse = ConstSkillGetData(held.skill.skill).deed == SKILL_DEED_REVIVE;
        EXPECT_EQ(used.contains(held.skill.skill), !needsCorpse) << "slot " << slot;
        EXPECT_FALSE(CharCliSkillbarIsSlotPending(own, slot));
        EXPECT_EQ(held.recharge, CharSkillSlot::READY);
    }
}

TEST_F(Play, QuickChangesOfABuildEndAsTheServerHasThemOverASlowLine) {
    stage.Play();
    TalkTo(FOLK_TRAINER);
    Reply(TEXT_TRAINER_ASK_SECOND);
    const AgentId own = Own().agent;
    CharCliProfessionSetSecondary(own, CHAR_PROFESSION_WEAVER);
    stage.Advance(100);
    stage.sandbox->game->GetLine().delayMs = 100;

    CRandom random(3);
    const auto pick = [&](const auto& list) { return list[random.GetUnsigned() % list.Count()]; };
    const auto pickSlot = [&] { return random.GetUnsigned() % CHAR_SKILL_HOTKEYS; };
    for (int i = 0; i < 300; ++i) {
        const ECharAttrib attribute = pick(CharCliAttribGetListed(own)).attribute;
        (random.GetUnsigned() % 3 ? CharCliAttribIncrease : CharCliAttribDecrease)(own, attribute);
        if (i % 7 == 0) CharCliSkillbarSetSlot(own, pickSlot(), {pick(CharCliSkillGetOwned()), 0});
        if (i % 11 == 0) CharCliSkillbarSwapSlots(own, pickSlot(), pickSlot());
        stage.Advance(30, 10);
    }
    stage.Advance(1000);

    const BuildPlan plan = BuildOf(Own()).plan;
    const auto expectPlan = [&](AgentId agent) {
        for (const CharAttrib& attrib : CharCliAttribGetListed(agent))
            EXPECT_EQ(attrib.baseValue, plan.ranks[attrib.attribute]);
        EXPECT_EQ(CharCliAttribGetPointsAvail(agent),
                  CharCliAttribGetPointsTotal(agent) - plan.GetPointsSpent());
        for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot)
            EXPECT_EQ(CharCliSkillbarGetSlot(agent, slot).skill.skill, plan.bar[slot]);
    };
    expectPlan(own);
    stage.sandbox->game->GetLine().delayMs = 0;
    stage.Advance(300);
    stage.Travel({MISSION_COUNTRY, true});
    expectPlan(Own().agent);
}

TEST_F(Play, AnotherTradeFromTheSealedYardLeavesInTownWhatTheFirstOneAllows) {
    stage.Play();
    TalkTo(FOLK_TRAINER);
    Reply(TEXT_TRAINER_ASK_SECOND);
    const auto learn = [&](ECharProfession profession) {
        CharCliProfessionSetSecondary(Own().agent, profession);
        stage.Advance(100);
    };
    const auto place = [&](ECharProfession profession) {
        CharCliSkillbarSetSlot(Own().agent, 0, {ConstSkillGetPools(profession).fixed.first, 0});
        stage.Advance(100);
        return BuildOf(Own()).plan.bar[0];
    };
    learn(CHAR_PROFESSION_WEAVER);
    BuildPlan expected = BuildOf(Own()).plan;
    expected.bar[0] = SKILL_EMPTY;
    EXPECT_NE(place(CHAR_PROFESSION_WEAVER), SKILL_EMPTY);
    CharCliAttribIncrease(Own().agent, ATTRIB_KNOTS);
    stage.Advance(100);
    EXPECT_NE(BuildOf(Own()).plan.ranks, expected.ranks);

    stage.Travel({MISSION_SEALED});
    learn(CHAR_PROFESSION_FOWLER);
    const AgentId hero = CompanionAddHero(stage.GetPlayer(), COMPANION_FIRST_HERO).agent;
    stage.Advance(100);
    CharCliAttribIncrease(hero, CharCliAttribGetListed(hero)[0].attribute);
    stage.Advance(100);
    const auto herosRanks = BuildOf(*Own().game.FindActor(hero)).plan.ranks;
    stage.Travel({MISSION_TOWN});
    EXPECT_EQ(BuildOf(Own()).plan.ranks, expected.ranks);
    EXPECT_EQ(BuildOf(Own()).plan.bar, expected.bar);
    EXPECT_EQ(BuildOf(CompanionAddHero(stage.GetPlayer(), COMPANION_FIRST_HERO)).plan.ranks, herosRanks);
    EXPECT_NE(place(CHAR_PROFESSION_FOWLER), SKILL_EMPTY);
}

TEST_F(Play, AHeroAndAPetFollowHoldAFlagAndFight) {
    stage.Play();
    TalkTo(FOLK_TRAINER);
    Reply(TEXT_TRAINER_ASK_HOUND);
    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    CActor& hero = CompanionAddHero(stage.GetPlayer(), COMPANION_FIRST_HERO);
    stage.Advance(100);
    ASSERT_EQ(CharCliGetPets().size(), 1u);
    ASSERT_EQ(CharCliGetHeroes().size(), 1u);

    const AgentPoint start = Own().GetPoint(), hamlet = GameGetPoint(PLACES[PLACE_COUNTRY].GetSpot("hamlet"));
    CharCliHeroPlaceFlag(hero.agent, start);
    const auto getWayToFlag = [&] { return MathLength(hero.GetPoint().Xy() - start.Xy()); };
    EXPECT_TRUE(WaitFor([&] { return getWayToFlag() < 75; })) << "however near it is";
    stage.Advance(3000);
    EXPECT_GT(getWayToFlag(), 30) << "the player stands there";
    stage.Teleport(hamlet);
    EXPECT_TRUE(WaitFor([&] { return Own().GetDistance(Find(FOLK_HOUND)) < 300; }));
    EXPECT_LT(getWayToFlag(), 20);

    CharCliHeroPlaceFlag(hero.agent, std::nullopt);
    EXPECT_TRUE(WaitFor([&] { return Own().GetDistance(hero) < 300; }));
    CActor& boar = FoeAdd(Own().game, {FOLK_BOAR, hamlet});
    EXPECT_TRUE(WaitFor([&] { return boar.isDead; }));
    EXPECT_FALSE(Own().isDead);
    CharCliHeroPlaceFlag(hero.agent, boar.GetPoint());
    EXPECT_TRUE(WaitFor([&] { return hero.GetDistance(boar) < 20; }, FOE_CORPSE_MS / 2)) << "it's fallen";

    stage.GetPlayer().profile.MakeForMatches();
    CActor& equal = CompanionAddHero(stage.GetPlayer(), COMPANION_FIRST_HERO + 1);
    EXPECT_EQ(BodyOf(equal).level, PLAYER_LEVEL_MAX);
}

TEST_F(Play, HeroesAtAFlagStandStillAndInNobody) {
    stage.Play();
    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    TArray<CActor*> heroes;
    for (uint32_t hero = 0; hero < 7; ++hero)
        heroes.Add(&CompanionAddHero(stage.GetPlayer(), COMPANION_FIRST_HERO + hero));
    CharCliPartyPlaceFlag(Own().GetPoint());
    stage.Advance(10'000);
    TArray<Coord2f> places;
    for (const CActor* hero : heroes) {
        places.Add(hero->GetPoint().Xy());
        EXPECT_LT(hero->GetDistance(Own()), 200);
        for (const CActor* other : Own().game.GetActors())
            EXPECT_TRUE(other == hero || !other->IsCharacter() || hero->GetDistance(*other) > 30);
    }
    for (int step = 0; step < 12; ++step) {
        stage.Advance(250);
        for (size_t i = 0; i < places.Count(); ++i) EXPECT_EQ(heroes[i]->GetPoint().Xy(), places[i]);
    }
}

TEST_F(Play, WhatHasBeenExploredGrowsAndIsKeptForEachWorld) {
    stage.Play();
    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    const auto getExplored = [] { return TArray<uint32_t>(CharCliGetExploredBits()); };
    TArray<uint32_t> explored;
    for (const std::string_view spot : {"hamlet", "rotunda", "exit to the yard"}) {
        AgentPoint point = GameGetPoint(PLACES[PLACE_COUNTRY].GetSpot(spot));
        point.x -= spot.starts_with("exit") ? 500 : 0;
        stage.Teleport(point);
        stage.Advance(500);
        EXPECT_FALSE(std::ranges::equal(std::exchange(explored, getExplored()), getExplored()));
    }

    const auto getTitle = [] { return CharCliTitleGet(CHAR_TITLE_SURVEYOR).progress.value; };
    const uint32_t titleBefore = getTitle();
    stage.Travel({MISSION_HAVEN});
    stage.Advance(500);
    const uint32_t titleThere = getTitle();
    EXPECT_GT(titleThere, titleBefore);
    EXPECT_LT(titleThere, titleBefore + 200) << "one step isn't a whole world";
    const Coord2u haven = ConstMissionGetClientData(MISSION_HAVEN).location,
                  town = ConstMissionGetClientData(MISSION_TOWN).location;
    const auto isExplored = [](Coord2u at) { return CharCliIsExplored({at.x / 32, at.y / 32}); };
    EXPECT_EQ(CharCliGetExploredDims(), (Coord2u{256, 192}));
    EXPECT_TRUE(isExplored(haven));

    stage.Travel({MISSION_TOWN});
    stage.Advance(500);
    EXPECT_EQ(CharCliGetExploredDims(), (Coord2u{256, 512}));
    EXPECT_GE(getTitle(), titleThere);
    EXPECT_TRUE(isExplored(town) && !isExplored(haven));
    for (size_t word = 0; word < explored.Count(); ++word)
        ASSERT_EQ(getExplored()[word] & explored[word], explored[word]);
}

TEST_F(Play, PlacesAreFoundBeforeOneCanTravelThere) {
    stage.Play();
    const auto knows = [](uint32_t mission) {
        return CharCliGetMissions(CHAR_MISSIONS_UNLOCKED).Test(mission);
    };
    const auto travel = [&](uint32_t mission) {
        PartyCliTravelToMission(mission, TERRITORY_CURRENT, 0, NET_LANGUAGE_ANY, false);
        stage.Settle();
        return MissionCliGetMissionId() == mission;
    };
    EXPECT_TRUE(knows(MISSION_TOWN) && knows(MISSION_HAVEN));
    EXPECT_FALSE(knows(MISSION_COUNTRY) || knows(MISSION_ARENA) || knows(MISSION_RUIN));
    EXPECT_FALSE(travel(MISSION_ARENA));

    stage.Travel({MISSION_COUNTRY, true});
    ClearCountry();
    EXPECT_TRUE(knows(MISSION_COUNTRY) && !knows(MISSION_RUIN));
    stage.Teleport(GameGetPoint(PLACES[PLACE_COUNTRY].GetSpot("rotunda")));
    stage.Advance(500);
    EXPECT_TRUE(knows(MISSION_RUIN));
    stage.Travel({MISSION_ARENA});
    EXPECT_TRUE(travel(MISSION_TOWN));
    EXPECT_TRUE(travel(MISSION_ARENA));
    // A ship brings him over, and another one back.
    EXPECT_TRUE(travel(MISSION_HAVEN));
    stage.Advance(300);
    stage.Teleport(GameGetPoint(PLACES[PLACE_HARBOUR].GetSpot("exit by ship")));
    stage.Advance(300);
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_TOWN);
}

class PlayOnMaps : public Play {
protected:
    PlayOnMaps() : Play({.loadsMaps = true}) {}
};

TEST_F(PlayOnMaps, TheGateShutsThePathAndTheTourCanBeSkipped) {
    stage.Play();
    const AgentPoint outside = GameGetPoint(PLACES[PLACE_TOWN].GetSpot("before the gate"));
    const auto isOpen = [&] {
        AgentPoint way[9];
        const size_t count = MapFindPath(AgentGetPoint(Own().agent), outside, 3000, way);
        return count && way[count - 1].Xy() == outside.Xy();
    };
    ASSERT_TRUE(isOpen());
    CharCliUseGadget(FindNearest([](CActor& actor) { return actor.def == VQ_AGENTDEF_GADGET; }).agent, false);
    ASSERT_TRUE(WaitFor([&] { return !isOpen(); }));
    ASSERT_TRUE(WaitFor(isOpen, GADGET_GATE_SHUT_MS + 1000));

    const FrameSubscription camera =
        FrameSubscribe(UI_MSG_CAMERA_GET_VIEW, [](const FrameNothing&, UiCameraView& view) {
            view = {{0, 500, -400}, {0, 0, -100}, 1};
        });
    TalkTo(FOLK_ELDER);
    Reply(TEXT_ELDER_ASK_TOUR);
    ASSERT_TRUE(CinematicCliIsRunning());
    // Until it comes back to the elder, who has no view here.
    constexpr float STEP = 0.25f, SIGHTS_SECONDS = 19, CLOSE = 0.9f;
    for (float seconds = STEP; seconds < SIGHTS_SECONDS; seconds += STEP) {
        SCOPED_TRACE(seconds);
        const auto& [eye, lookAt, fov] = CinematicCliGetCamera(STEP).view;
        EXPECT_LT(eye.z, MapGetTerrainAltitude({eye.x, eye.y}) - 60);
        EXPECT_FALSE(MapQuerySight(eye + MODEL_UP * 2000, eye, ST_FLAG_CAMERA)) << "in a house";
        EXPECT_GT(MapQuerySight(eye, lookAt, ST_FLAG_CAMERA).value_or(1), CLOSE);
    }
    const auto skip = [&] {
        CinematicCliSendSkip();
        stage.Advance(100);
        EXPECT_TRUE(CinematicCliGetCamera(0.1f).isLast);
    };
    skip();
    // The almanac begins it too.
    MsgConnSend(NetGameClientGetGameConn(), ItemMsgBookAction{});
    stage.Advance(100);
    EXPECT_TRUE(CinematicCliIsRunning());
    skip();

    const AgentPoint well = GameGetPoint(PLACES[PLACE_TOWN].GetSpot("well"));
    stage.sandbox->game->GetLine().delayMs = 100;
    // The first time the patrol may be in her way.
    for (int click = 0; click < 2; ++click) {
        CharCliMoveToMapPoint(well);
        stage.Advance(8000);
    }
    EXPECT_LT(MathLength(Own().GetPoint().Xy() - well.Xy()), 120);  // somebody stands there
    EXPECT_LT(MathLength(AgentGetPoint(Own().agent).Xy() - Own().GetPoint().Xy()), 2);
}

}  // namespace
