#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Random.h"
#include "Tests/Vq/Char/Cli/CharTest.h"

using CharProgress = CharTest;

TEST_F(CharProgress, AQuestGoesFromTakenToFinished) {
    const std::u16string name(TextEncodeId(TEXT_ID_NUMBER, 5).GetWords());
    const CharMsgQuestTitles titles = {{}, name, {}, MISSION_TOWN};
    const CharMsgQuestTake take = {12, {{100, 200, 0}, MISSION_COUNTRY}, 0x10, titles};
    Note(UI_MSG_CHAR_CHALLENGE_ADD,
         [](const CharQuest* quest) { return StrPrintf("added %u with %u", quest->id, quest->flags); });
    Note(UI_MSG_CHAR_CHALLENGE_DESC,
         [](const CharQuest* quest) { return StrPrintf("described %u", quest->id); });
    Note(UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER,
         [](const CharQuest* quest) { return StrPrintf("to %g", quest->marker->x); });
    CCharQuests& quests = stores.quests;

    Tell(take, CharMsgQuestAdd{3, 0, titles}, CharMsgQuestObjectives{12, name},
         CharMsgQuestDescribe{12, name, name}, take, CharMsgQuestMoveMarker{12, {{5, 5, 0}, MISSION_TOWN}},
         CharMsgQuestMoveMarker{3, {GAME_MSG_NOWHERE, MISSIONS}});
    EXPECT_EQ(TakeNotes(), "added 12 with 16; added 3 with 0; described 12; added 12 with 16; to 5; ");
    EXPECT_EQ(quests.GetActive()->flags, 0x10 | CHAR_CHALLENGE_FLAG_DESC_FILLED);

    quests.SetActive(3);
    Tell(CharMsgQuestFinish{3}, CharMsgQuestActive{3, {GAME_MSG_NOWHERE, MISSIONS}});
    quests.Abandon(3);
    EXPECT_EQ(sent.TakeDump(), "CharMsgQuestChoose{quest: 3, needsMarker: 1}\n");
    EXPECT_FALSE(quests.GetActive());
    EXPECT_EQ(channel.Deliver(CharMsgQuestDescribe{12, u"plain words", name}), MSG_REFUSED);
    stores.Reset();
    EXPECT_TRUE(quests.GetAll().empty() && quests.GetFinished().Test(3));
}

// A choice without a marker is answered, perhaps after the next.
TEST_F(CharProgress, TheQuestThatWasChosenLastIsTheActiveOne) {
    const CharMsgQuestTitles titles = {{}, TextEncodeId(TEXT_ID_NUMBER, 5).GetWords(), {}, MISSION_TOWN};
    const CharMsgQuestMarker nowhere = {GAME_MSG_NOWHERE, MISSIONS};
    CCharQuests& quests = stores.quests;
    const auto getActive = [&] { return quests.GetActive() ? quests.GetActive()->id : 0; };
    Tell(CharMsgQuestTake{12, {{100, 200, 0}, MISSION_COUNTRY}, 0, titles}, CharMsgQuestAdd{3, 0, titles},
         CharMsgQuestAdd{4, 0, titles});
    for (const uint32_t quest : {3, 4, 3, 12}) quests.SetActive(quest);
    Tell(CharMsgQuestActive{3, nowhere}, CharMsgQuestActive{4, nowhere}, CharMsgQuestActive{3, nowhere});
    EXPECT_EQ(getActive(), 12u);
    quests.SetActive(4);
    quests.SetMissionActive();
    Tell(CharMsgQuestActive{4, nowhere});
    EXPECT_EQ(getActive(), 0u);
    // The server may also choose by itself.
    Tell(CharMsgQuestActive{4, nowhere});
    EXPECT_EQ(getActive(), 4u);
}

TEST_F(CharProgress, TheExploredMapArrivesAsItWasEncoded) {
    constexpr uint32_t WIDTH = 96, HEIGHT = 48;
    CRandom random(3);
    std::vector<bool> cells;
    for (bool isExplored = true; cells.size() < WIDTH * HEIGHT; isExplored = !isExplored)
        cells.insert(cells.end(), std::array{1u, 2u, 31u, 255u, 256u, 257u, 700u}[random.GetUnsigned() % 7],
                     isExplored);

    ByteWriter writer;
    for (auto cell = cells.begin(); cell < cells.begin() + WIDTH * HEIGHT;) {
        const auto end = cell + WIDTH * CHAR_EXPLORED_BAND_ROWS;
        ByteArray runs;
        for (bool isExplored = false; cell < end; isExplored = !isExplored) {
            const auto from = std::exchange(cell, std::find(cell, end, !isExplored));
            ptrdiff_t length = cell - from - !runs.IsEmpty();
            for (; length >= 255; length -= 255) runs.Add(std::byte{255});
            runs.Add(static_cast<std::byte>(length));
        }
        writer.Write(static_cast<uint16_t>(runs.Count()));
        writer.WriteBytes(runs);
    }
    Tell(CharMsgExploredBegin{WIDTH, HEIGHT, static_cast<uint32_t>(writer.Position())});
    writer.Write(std::array<uint8_t, 3>{9, 9, 9});
    for (ByteCursor cursor(writer.Bytes()); const auto word = cursor.Read<uint32_t>();)
        Tell(CharMsgExploredPiece{{*word}});

    Tell(CharMsgExplore{{WIDTH - 1, 0}}, CharMsgExplore{{WIDTH, 5}});
    for (const uint32_t cell : {WIDTH - 2, WIDTH - 1, 2 * WIDTH - 2, 2 * WIDTH - 1}) cells[cell] = true;
    for (uint32_t i = 0; i < WIDTH * HEIGHT; ++i)
        ASSERT_EQ(stores.maps.IsExplored({i % WIDTH, i / WIDTH}), cells[i]) << i;
    EXPECT_EQ(log.Take(), "");
    EXPECT_EQ(channel.Deliver(CharMsgExploredBegin{1u << 20, 1u << 20, 0}), MSG_REFUSED);
}

TEST_F(CharProgress, GainsFloatFirstAndReachThePanelsTogether) {
    Note(UI_MSG_CHAR_STAT_CHANGED,
         [&](uint32_t stat) { return StrPrintf("%u is %u", stat, stores.stats.Get(ECharStat(stat))); });
    Tell(CharMsgStats{{100, 0, 0, 0, 0, 50, 0, 0, 0, 1}}, CharMsgStatChange{CHAR_STAT_EXPERIENCE, 20},
         CharMsgStatChange{CHAR_STAT_EXPERIENCE, 5}, CharMsgStatChange{CHAR_STAT_FACTION_3, -10},
         CharMsgStatChange{CHAR_STAT_FACTION_2, 3}, CharMsgStatChange{CHAR_STAT_LEVEL, 1});
    EXPECT_EQ(TakeNotes(), "experience 20; experience 5; faction 2: 3; ");
    ShowViews();
    EXPECT_EQ(TakeNotes(), "0 is 125; 5 is 40; 9 is 2; notice; 11 is 3; ");

    Tell(CharMsgStatChange{CHAR_STAT_LEVEL, 1});
    stores.Reset();
    Tell(CharMsgStatChange{CHAR_STAT_SKILL_POINTS, 1});
    ShowViews();
    EXPECT_EQ(TakeNotes(), "13 is 1; ");
}

TEST_F(CharProgress, ScoresThatDontAddUpLeaveTheHistory) {
    Tell(CharMsgScoreValues{{1, 2, 3, 4, 5, 6}}, CharMsgScoreHistory{1, 0b1010},
         CharMsgScoreValues{{7, 8, 9}}, CharMsgScoreSlice{1, 0b0100});
    Tell(CharMsgScoreValues{{1, 1, 1}}, CharMsgScoreSlice{3, 0b10}, CharMsgScoreValues{{1, 1}},
         CharMsgScoreHistory{1, 0b10}, CharMsgScoreHistory{UINT32_MAX, 0});
    EXPECT_EQ(stores.scores.GetHistory(3).back(), (CharScoreSlice{4, 5, 6}));
    ASSERT_EQ(stores.scores.GetHistory(2).size(), 2u);
    EXPECT_EQ(stores.scores.GetHistory(2)[1], (CharScoreSlice{7, 8, 9}));
}

TEST_F(CharProgress, AHeroMayHaveHisNextAgentBeforeTheOldOneGoes) {
    const CharMsgHeroData data = {4, 10, CHAR_PROFESSION_WEAVER, CHAR_PROFESSION_NONE, {}, false, false};
    Note(UI_MSG_HERO_REMOVED, [](const CharHero* hero) { return StrPrintf("%u left", hero->agent); });
    Tell(CharMsgHeroActivate{4, HERO, 1, 0}, CharMsgMercenaryAdd{data, {}, u"Unseen"},
         CharMsgHeroActivate{4, HERO, 1, 0}, CharMsgHeroActivate{4, 9, 1, 0});
    const CCharCompanions& companions = stores.companions;
    EXPECT_EQ(companions.GetHeroes().size(), 2u);
    EXPECT_TRUE(companions.FindHeroData(4)->name.IsEmpty());
    Tell(CharMsgForget{HERO});
    EXPECT_EQ(TakeNotes(), "8 left; ");
    EXPECT_EQ(companions.GetHeroes().size(), 1u);
    EXPECT_EQ(companions.FindHeroData(4)->agent, 9u);
}
