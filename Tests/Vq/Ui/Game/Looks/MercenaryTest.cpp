// The mercenaries' window, with the sandbox that keeps them behind it.
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Dialog/GmNameEdit.h"
#include "Vq/Ui/Game/Looks/GmMercenaryRoster.h"

namespace {

struct Mercenaries : testing::Test {
    void Open() {
        MsgConnSend(stage.client.GetPlayer(), CharMsgOpenWindow{0, CHAR_WINDOW_MERCENARIES, 0});
        ASSERT_TRUE(stage.WaitFor([&] { return bool(stage.GetDialog(DLG_MERCENARY_ROSTER)); }));
        ui.Wait(1);
    }
    const CharHeroData& Get(uint32_t place) {
        return *CharCliHeroFindByHero(ConstCharGetMercenaryHero(place));
    }
    void Choose(uint32_t place) {
        UiTarget(ui, CtlFrameListGetItemFrameId(ui.Find("RosterPicker/Icons"), place)).Click();
    }
    bool CanHire() { return FrameIsEnabled(ui.Find("GmMercenaryRoster/Random")) && ui.Shows("CostText"); }
    bool CanDismiss() { return FrameIsEnabled(ui.Find("GmMercenaryRoster/Apply")); }

    // Another of the account's characters fills the first place.
    static Character Prepare(CClientStage& client) {
        const Character own = client.MakeCharacter(u"Ada Quill");
        EXPECT_TRUE(client.sandbox->accounts->GetDatabase().Run(
            "INSERT INTO Mercenaries VALUES (?, 0, ?, 1, ?)", {own.account, u"Ben Marl", BEN}));
        return own;
    }
    static inline const CharHeroLook BEN = {
        .appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, CHAR_PROFESSION_CUTLER),
        .models = {},
        .colors = {}};

    CPlayStage stage{{.size = {800, 600}, .makeCharacter = Prepare}};
    UiTest& ui = stage.ui;
};

TEST_F(Mercenaries, TakeTheCharactersLooksUntilTheirNameIsTyped) {
    ui.LateTexts();
    Open();
    ui.Wait(2);
    stage.Photograph("MercenariesNone");
    EXPECT_EQ(ui.Audit(), "");
    Choose(2);
    EXPECT_TRUE(CanHire() && !CanDismiss());
    ui.Find("GmMercenaryRoster/Random").Click();
    EXPECT_EQ(Get(2).look.appearance, CpsGetSummary()->appearance);
    EXPECT_TRUE(!CanHire() && CanDismiss());
    Choose(3);
    EXPECT_TRUE(!CanHire() && !CanDismiss());
    Choose(2);
    ui.Wait(3);
    stage.Photograph("MercenariesOne");
    EXPECT_EQ(ui.Audit(), "");

    // The server keeps him just as the client has copied him.
    const CharHeroLook before = Get(2).look;
    stage.Travel(MISSION_COUNTRY);
    EXPECT_EQ(Get(2).name.View(), u"Ada Quill");
    EXPECT_EQ(Get(2).look.appearance, before.appearance);
    EXPECT_EQ(Get(2).look.models, before.models);
    EXPECT_EQ(Get(2).look.colors, before.colors);
    Open();
    Choose(2);
    ui.Find("GmMercenaryRoster/Apply").Click();
    const auto canConfirm = [&] {
        return FrameIsEnabled(ui.Find(StrPrintf("GmNameEdit/%u", NAME_EDIT_CONFIRM)));
    };
    ui.Type(u"ada quil");
    EXPECT_FALSE(canConfirm());
    ui.Type(u"l ");
    EXPECT_TRUE(canConfirm());
    stage.Photograph("MercenariesDismiss");
    ui.Key(KEY_RETURN);
    EXPECT_EQ(Get(2).look.appearance, 0u);
    EXPECT_TRUE(CanHire());
    ui.SetLanguage(TEXT_LANGUAGE_GERMAN);
    EXPECT_EQ(ui.Audit(), "");
    ui.Monkey(5, 150);
}

TEST_F(Mercenaries, GoAlongWithTheOthersOfTheirAccount) {
    CharCliHeroAdd(Get(0).hero);
    ASSERT_TRUE(stage.WaitFor([&] { return Get(0).agent; }));
    EXPECT_EQ(ui.Decode(CharCliAgentGetName(Get(0).agent)), u"Ben Marl");
    EXPECT_EQ(CharCliAgentGetLook(Get(0).agent).appearance, BEN.appearance);
    EXPECT_EQ(CharCliAgentGetPrimaryProfession(Get(0).agent), CHAR_PROFESSION_CUTLER);
    ui.Wait(2);
    stage.Photograph("MercenaryComesAlong");

    // Outside nobody can be sent away, so that he stays until they return.
    stage.Travel(MISSION_COUNTRY);
    CharCliHeroClearMercenary(Get(0).hero);
    stage.Wait(1);
    EXPECT_FALSE(CharCliGetHeroes().empty());
    stage.Travel(MISSION_TOWN);
    EXPECT_TRUE(CharCliGetHeroes().empty());
}

}  // namespace
