#include "Sandbox/Server/Char/Progress.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharAccountMsg.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

template <class Message>
void Deliver(const Message& message) {
    MsgChannelGet().Deliver(message);
}

struct CharacterWindow : testing::Test {
    void Open(TextId page) {
        if (!stage.GetDialog(DLG_ATTRIBUTES)) stage.Command(CONST_KEY_PANEL_ATTRIBUTES);
        ui.FindText(page).Click();
        ui.Wait(0.3f);
    }
    void Check(const char* picture) {
        stage.Photograph(picture);
        EXPECT_EQ(ui.Audit(), "") << picture;
    }

    CPlayStage stage{{.draws = getenv("TESSARINE_PICTURES") != nullptr}};
    UiTest& ui = stage.ui;
};

constexpr uint32_t FIRST_TIER = 500;

void TellTiers() {
    for (uint32_t i = 0; const std::u16string_view name : {u"Pebble Counter", u"Road Warden", u"Lord of Mud"})
        Deliver(CharMsgTitleTier{FIRST_TIER + i, 0, 10 * ++i,
                                 TextEncodeId(TEXT_ID_LITERAL, std::u16string_view(name)).GetWords()});
}

// Of the tiers above, which can be shown from the second on.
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
    Deliver(CharMsgTitleSet{title, progress, TextEncodeId(TEXT_ID_LITERAL, u"Done").GetWords(),
                            TextEncodeId(TEXT_ID_LITERAL, u"Go on.").GetWords()});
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
    EXPECT_TRUE(ui.ShowsText(ui.Decode(TextEncodeId(TEXT_FACTION_POINTS, 400u, 300u))));
    EXPECT_GT(ui.FindText(matches).GetPoint().y, ui.FindText(setters).GetPoint().y);
    Check("CharacterFactionsAll");
    ui.FindText(setters).Hover();
    ui.Wait(1);
    EXPECT_TRUE(ui.ShowsText(ui.Decode(TextEncodeId(TEXT_FACTION_TOTAL_0, 400u))));

    Open(TEXT_PAGE_ACCOUNT);
    Deliver(CharMsgAcctData{u"Quill and Company", {0, 0, 0, 0, 0, 7}});
    EXPECT_TRUE(ui.ShowsText(ui.Decode(TextEncodeId(TEXT_ATTRIB_ACCOUNT_NAME, u"Quill and Company"))));
    Check("CharacterAccount");
    Deliver(CharMsgAcctName{u""});
    EXPECT_FALSE(ui.ShowsText(ui.Decode(TextEncodeId(TEXT_ATTRIB_ACCOUNT_NAME, u"Quill and Company"))));
}

TEST_F(CharacterWindow, RanksTitlesAndShowsOthersTheOneThatIsTicked) {
    Open(TEXT_PAGE_TITLES);
    // Its tip must do without the names of tiers, which come later.
    TellTitle(20, 14);
    ui.FindText(TextEncodeId(TEXT_TITLE_NO_TIER, TextEncodeId(ConstTitleGetClientData(20).name))).Hover();
    ui.Wait(1);
    EXPECT_TRUE(ui.ShowsText(u"Go on."));
    TellTiers();
    TellTitle(20, 14);
    TellTitle(21, 25, 2, 3);
    TellTitle(22, 3);
    TellTitle(23, 30);
    ui.Wait(0.5f);
    Check("CharacterTitles");
    const auto getHeight = [&](std::u16string_view name) { return ui.FindText(name).GetPoint().y; };
    EXPECT_GT(getHeight(u"Lord of Mud (30)"), getHeight(u"Road Warden (20)"));
    EXPECT_GT(getHeight(u"Road Warden (20)"), getHeight(u"Pebble Counter (10)"));

    // Those below the tier from which they can be shown have no box, and nothing happens to them.
    ui.FindText(u"Pebble Counter (10)").Click();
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

}  // namespace
