#include "Base/Rtl/Random.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Char/Assets.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharAccountMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/MissionBoardMsg.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

constexpr uint32_t FIRST_TIER = 500;

template <class Message>
void Deliver(const Message& message) {
    MsgChannelGet().Deliver(message);
}

struct CharacterWindow : testing::Test {
    void Open(TextId page) {
        FrameSetFocus({});  // the chat would take the key
        if (!ui.Shows("AttribFrame")) stage.Command(CONST_KEY_PANEL_ATTRIBUTES);
        ui.FindText(page).Click();
        ui.Wait(0.3f);
    }
    void Check(const char* picture) {
        stage.Photograph(picture);
        EXPECT_EQ(ui.Audit(), "") << picture;
    }

    std::u16string GetTip() {
        ui.Wait(1);
        return ui.Find("UiTipFactory").GetText();
    }
    std::u16string GetTier(uint32_t place) {
        return ui.Decode(CharCliTitleGetText(FIRST_TIER + place, CHAR_SEX_MALE, true));
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

constexpr TextId TIER_NAMES[] = {TEXT_TITLE_TIER_1.id, TEXT_TITLE_TIER_2.id, TEXT_TITLE_TIER_3.id};

void TellTiers() {
    for (uint32_t i = 0; i < std::size(TIER_NAMES); ++i)
        Deliver(CharMsgTitleTier{FIRST_TIER + i, 0, i + 1, Words(TIER_NAMES[i])});
}

// A title with the tiers above, which are 10 apart and can be shown from the second on.
void TellTitle(uint32_t title, uint32_t value, uint32_t flags = 0, uint32_t badges = 0) {
    const uint32_t reached = std::min(value / 10, 3u);
    CharTitleProgress progress = {};
    progress.flags = flags;
    progress.value = value;
    progress.tier = reached ? FIRST_TIER + reached - 1 : 0;
    progress.threshold = 10 * reached;
    progress.badgeBits = badges;
    progress.nextTier = FIRST_TIER + std::min(reached, 2u);
    progress.nextThreshold = reached == 3 ? UINT32_MAX : 10 * (reached + 1);
    progress.tierCount = 3;
    progress.displayTier = FIRST_TIER + 1;
    Deliver(CharMsgTitleSet{title, progress, Words(TEXT_TITLE_PROGRESS.id), Words(TEXT_TITLE_TIP.id)});
}

TEST_F(CharacterWindow, ShowsWhatTheCharacterHasBecome) {
    Open(TEXT_PAGE_FACTIONS);
    Check("CharacterFactions");
    // Only matches concern him so far.
    const std::u16string matches = ui.Decode(TextEncodeId(ConstCharGetFactionText(2))),
                         setters = ui.Decode(TextEncodeId(ConstCharGetFactionText(0)));
    EXPECT_TRUE(ui.ShowsText(matches));
    EXPECT_FALSE(ui.ShowsText(setters));
    Deliver(CharMsgStatChange{ECharStat(CHAR_STAT_FACTION_0 + 1), 400});
    Deliver(CharMsgStatChange{CHAR_STAT_FACTION_0, 400});
    Deliver(CharMsgFactionMax0{300});
    stage.Wait(3);
    EXPECT_TRUE(ui.ShowsText(TextEncodeId(TEXT_FACTION_POINTS, 400u, 300u)));
    EXPECT_GT(ui.FindText(matches).GetPoint().y, ui.FindText(setters).GetPoint().y);
    Check("CharacterFactionsAll");
    ui.FindText(setters).Hover();
    EXPECT_NE(GetTip().find(u"400"), std::u16string::npos);

    Open(TEXT_PAGE_ACCOUNT);
    Deliver(CharMsgAcctName{u"Quill and Company"});
    EXPECT_TRUE(ui.ShowsText(TextEncodeId(TEXT_ATTRIB_ACCOUNT_NAME, u"Quill and Company")));
    Check("CharacterAccount");
    Deliver(CharMsgAcctName{u""});
    EXPECT_FALSE(ui.ShowsText(TextEncodeId(TEXT_ATTRIB_ACCOUNT_NAME, u"Quill and Company")));
}

TEST_F(CharacterWindow, RanksTitlesAndShowsOthersTheOneThatIsTicked) {
    Open(TEXT_PAGE_TITLES);
    // The title's tip must do without the names of tiers, which come later.
    TellTitle(20, 14);
    ui.FindText(TextEncodeId(TEXT_TITLE_NO_TIER, TextEncodeId(ConstTitleGetClientData(20).name))).Hover();
    EXPECT_NE(GetTip().find(u"20"), std::u16string::npos);
    TellTiers();
    TellTitle(20, 14);
    TellTitle(21, 25, 2, 3);
    TellTitle(22, 3);
    TellTitle(23, 30);
    ui.Wait(0.5f);
    Check("CharacterTitles");
    const auto getHeight = [&](std::u16string_view name) { return ui.FindText(name).GetPoint().y; };
    EXPECT_GT(getHeight(GetTier(2)), getHeight(GetTier(1)));
    EXPECT_GT(getHeight(GetTier(1)), getHeight(GetTier(0)));

    // Titles below the tier from which they can be shown have no box, and nothing happens to them.
    ui.FindText(GetTier(0)).Click();
    const uint32_t player = MissionCliGetPlayerId();
    const auto countTicks = [&] {
        int ticks = 0;
        const auto walk = [&](const auto& self, FrameId frame) -> void {
            for (const FrameId child : CtlGetChildren(frame)) {
                if (FrameHasClass(child, UiCtlBtnProc) && FrameIsShown(child) && CtlBtnIsChecked(child))
                    ++ticks;
                self(self, child);
            }
        };
        walk(walk, ui.Find("AttribPageTitles"));
        return ticks;
    };
    EXPECT_EQ(countTicks(), 0);
    Deliver(CharMsgPlayerTitle{uint16_t(player), FIRST_TIER + 1});
    EXPECT_EQ(countTicks(), 1);
    Deliver(CharMsgPlayerTitle{uint16_t(player), FIRST_TIER + 2});
    EXPECT_EQ(countTicks(), 1);
    Deliver(CharMsgPlayerTitle{uint16_t(player), 0});
    EXPECT_EQ(countTicks(), 0);
    ui.Monkey(3, 200);
}

TEST_F(CharacterWindow, TakesWhateverTheServerSays) {
    CRandom random(56);
    const auto any = [&](uint32_t end) { return random.GetUnsigned() % end; };
    const auto number = [&] { return any(2) ? any(100) : random.GetUnsigned(); };
    Deliver(CharMsgOpenWindow{CharCliAgentGetControlled(), CHAR_WINDOW_FEAT_BOARD, 1});
    for (const TextId page : {TEXT_PAGE_TITLES.id, TEXT_PAGE_FACTIONS.id}) {
        Open(page);
        for (int i = 0; i < 600; ++i) {
            CharTitleProgress progress = {number(), number(), any(20),  number(), number(),
                                          any(20),  number(), number(), any(20)};
            Deliver(CharMsgTitleSet{any(CHAR_TITLES), progress, Words(TEXT_TITLE_PROGRESS.id),
                                    Words(TEXT_TITLE_TIP.id)});
            Deliver(CharMsgTitleTier{any(20), number(), number(), Words(TIER_NAMES[any(3)])});
            Deliver(CharMsgTitleValue{any(CHAR_TITLES), number()});
            Deliver(CharMsgStatChange{ECharStat(any(CHAR_STATS)), int32_t(number())});
            Deliver(CharMsgFactionMax1{number()});
            Deliver(CharMsgPlayerTitle{uint16_t(any(4)), any(20)});
            Deliver(MissionMsgFeat{
                1, any(2) != 0, uint8_t(any(4)), uint8_t(any(30)), number(), Words(TIER_NAMES[any(3)]), {}});
            if (!any(8)) Deliver(MissionMsgFeatsEnd{1, uint8_t(any(4))});
            if (!any(20)) ui.Monkey(uint32_t(i), 5);
        }
    }
}

TEST_F(CharacterWindow, ShowsAHeroUntilHeLeaves) {
    Open(TEXT_PAGE_FACTIONS);
    CharCliHeroAdd(1);
    ASSERT_TRUE(stage.WaitFor([] { return !CharCliGetHeroes().empty(); }));
    const AgentId hero = CharCliGetHeroes()[0].agent;
    const auto getName = [&] { return ui.Find("AttribFrame/6").GetText(); };
    FrameBroadcastMsg(UI_MSG_DECK_BUILDER_AGENT, hero);
    EXPECT_EQ(getName(), ui.Decode(CharCliAgentGetName(hero)));
    stage.Wait(2);
    Check("CharacterHero");
    CharCliHeroKick(1);
    ASSERT_TRUE(stage.WaitFor([] { return CharCliGetHeroes().empty(); }));
    EXPECT_EQ(getName(), u"Ada Quill");
}

TEST_F(CharacterWindow, BuysRanksForEverybodyByTouch) {
    ProgressGainExperience(stage.client.GetPlayer(), 2000);  // for attribute points
    CharCliHeroAdd(1);
    ASSERT_TRUE(stage.WaitFor([] { return !CharCliGetHeroes().empty(); }));
    stage.SetTouchLayout(true);
    Open(TEXT_SKILLS);
    for (const AgentId agent : {CharCliGetHeroes()[0].agent, CharCliAgentGetControlled()}) {
        constexpr uint32_t firstDoll = 0x100'0000;
        ui.Find(StrPrintf("AttribFrame/GmPosseRoster/%u", firstDoll + agent)).Click();
        EXPECT_EQ(ui.Find("AttribFrame/6").GetText(), ui.Decode(CharCliAgentGetName(agent)));
        const ECharAttrib attribute = CharCliAttribGetListed(agent)[0].attribute;
        const auto find = [&](const char* button) {
            return ui.Find(
                StrPrintf("AttribFrame/AttribList/CtlFrameList/%u/%s", uint32_t(attribute), button));
        };
        const auto getRank = [&] { return CharCliAttribGet(agent, attribute).baseValue; };
        const int32_t rank = getRank();
        find("BtnInc").Click();
        EXPECT_EQ(getRank(), rank + 1);
        find("BtnDec").Click();
        stage.Wait(1);
        EXPECT_EQ(getRank(), rank);
        Check(agent == CharCliAgentGetControlled() ? "CharacterTouch" : "CharacterTouchHero");
    }
    Open(TEXT_PAGE_TITLES);
    Check("CharacterTouchTitles");
    ui.Monkey(4, 200);
}

// As it goes with the real server.
TEST(CharacterInPlay, EarnsATitleAndShowsIt) {
    CPlayStage stage({.mission = MISSION_COUNTRY});
    UiTest& ui = stage.ui;
    const auto slay = [&](uint32_t count) {
        for (uint32_t i = 0; i < count; ++i)
            HarmKill(stage.AddAhead(FOLK_WOLF, 300, TEAM_MONSTERS), &stage.GetOwn());
        stage.Wait(3);
    };
    const auto getShown = [] { return CharCliPlayerGetTitle(MissionCliGetPlayerId()); };
    stage.Command(CONST_KEY_PANEL_ATTRIBUTES);
    ui.FindText(TEXT_PAGE_TITLES).Click();
    const std::u16string name =
        ui.Decode(TextEncodeId(TEXT_TITLE_NO_TIER, TextEncodeId(ConstTitleGetClientData(12).name)));
    EXPECT_FALSE(ui.ShowsText(name));
    slay(1);
    EXPECT_TRUE(ui.ShowsText(name));
    slay(2);
    ui.FindText(CharCliTitleGetText(1, CHAR_SEX_MALE, true)).Click();
    EXPECT_TRUE(stage.WaitFor([&] { return getShown() == 1; }));
    // The title goes on being shown when it grows.
    const uint32_t level = CharCliGetStat(CHAR_STAT_LEVEL);
    slay(22);
    EXPECT_EQ(getShown(), 2u);
    EXPECT_GT(CharCliGetStat(CHAR_STAT_LEVEL), level);
    EXPECT_TRUE(stage.GetDialog(DLG_DECK_BUILDER));
    stage.Command(CONST_KEY_PANEL_SKILLS);
    ui.Wait(0.5f);
    stage.Photograph("CharacterInPlay");
    for (const uint32_t shown : {0, 2}) {
        ui.FindText(CharCliTitleGetText(2, CHAR_SEX_MALE, true)).Click();
        EXPECT_TRUE(stage.WaitFor([&] { return getShown() == shown; }));
    }
    // The next server has it from the database.
    stage.Travel(MISSION_TOWN);
    EXPECT_TRUE(stage.WaitFor([&] { return getShown() == 2; }));
    stage.Wait(1);
    stage.Photograph("CharacterTitleShown");
}

// The boards of feats too.
TEST(CharacterOnASmallScreen, HasRoomForLongAndLateTexts) {
    CPlayStage stage({.size = {800, 600}});
    UiTest& ui = stage.ui;
    ui.LateTexts();
    ui.LongTexts();
    TellTiers();
    for (uint32_t title = 0; title < 12; ++title) TellTitle(title, 1 + 3 * title, title % 3 * 2, title % 4);
    const auto check = [&](const char* picture) {
        ui.Wait(0.5f);
        stage.Photograph(picture);
        EXPECT_EQ(ui.Audit(), "") << picture;
    };
    stage.Command(CONST_KEY_PANEL_ATTRIBUTES);
    for (const auto& [page, picture] : {std::pair(TEXT_PAGE_FACTIONS.id, "CharacterSmallFactions"),
                                        {TEXT_PAGE_TITLES.id, "CharacterSmallTitles"},
                                        {TEXT_PAGE_ACCOUNT.id, "CharacterSmallAccount"}}) {
        ui.FindText(page).Click();
        check(picture);
    }
    stage.Command(CONST_KEY_PANEL_ATTRIBUTES);
    Deliver(CharMsgOpenWindow{CharCliAgentGetControlled(), CHAR_WINDOW_FEAT_BOARD, 2});
    check("FeatBoardSmall");
}

}  // namespace
