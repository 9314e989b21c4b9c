// The stylist's window, with the sandbox that changes the character behind it.
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Protocol/CharClassMsg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Looks/Assets.h"
#include "Vq/Ui/Game/Looks/GmHairStyle.h"
#include "Vq/Ui/Game/Looks/StylistLook.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

struct HairStyle : testing::Test {
    void Open() {
        FrameBroadcastMsg(UI_MSG_OPEN_HAIR_STYLE);
        ui.Wait(1);
    }
    static uint32_t GetOwn() { return CpsGetSummary()->appearance; }
    bool CanApply() { return FrameIsEnabled(ui.Find("GmHairStyle/Apply")); }

    CPlayStage stage{{.size = {800, 600}}};
    UiTest& ui = stage.ui;
};

TEST_F(HairStyle, ChangesTheCharacterForEverybodyOnceConfirmed) {
    CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
    const uint32_t before = GetOwn();
    Open();
    ui.Find("SizeSlider").Click();
    ui.Key(KEY_ESCAPE);
    EXPECT_FALSE(stage.GetDialog(DLG_HAIR_STYLE));
    ui.LateTexts();
    Open();
    ui.Wait(2);
    stage.Photograph("Stylist");
    EXPECT_EQ(ui.Audit(), "");
    EXPECT_FALSE(CanApply());
    EXPECT_FALSE(ui.Shows("CostText"));

    ui.Find("CheckboxGender").Click();
    EXPECT_TRUE(CanApply());
    EXPECT_TRUE(ui.ShowsText(TEXT_STYLIST_COST_SEX));
    ui.Find("CheckboxGender").Click();
    ui.Find("GmHairStyle/Random").Click();
    ui.Find("CheckboxGender").Click();
    ui.Wait(3);
    stage.Photograph("StylistChanged");
    EXPECT_EQ(ui.Audit(), "");
    ui.Find("GmHairStyle/Apply").Click();
    EXPECT_EQ(GetOwn(), before);
    ben.heard = {};
    ui.FindText(u"Yes").Click();
    EXPECT_FALSE(stage.GetDialog(DLG_HAIR_STYLE));
    EXPECT_TRUE(stage.WaitFor([&] { return GetOwn() != before; }));
    EXPECT_NE(CharDataAppearanceGet(CHAR_APPEARANCE_SEX, GetOwn()),
              CharDataAppearanceGet(CHAR_APPEARANCE_SEX, before));
    EXPECT_EQ(ben.heard.Find<CharMsgPlayerSet>().Count(), 1u);
    Open();
    EXPECT_FALSE(CanApply());
    ui.Monkey(3, 100);
}

TEST(StylistLook, WrapsAtTheEndsAndFitsTheOtherSex) {
    for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
        const uint32_t own = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, profession);
        for (const ECharAppearance slot : {CHAR_APPEARANCE_FACE, CHAR_APPEARANCE_HAIR,
                                           CHAR_APPEARANCE_HAIR_COLOR, CHAR_APPEARANCE_SKIN_COLOR}) {
            const uint32_t count = StylistGetCount(own, slot), last = StylistChoose(own, slot, ~0u);
            EXPECT_EQ(CharDataAppearanceGet(slot, last), count - 1);
            EXPECT_EQ(StylistChoose(last, slot, count), own);
            const uint32_t other = StylistFit(StylistSwitchSex(last));
            EXPECT_LT(CharDataAppearanceGet(slot, other), StylistGetCount(other, slot));
        }
        EXPECT_EQ(StylistGetSize(own), STYLIST_SIZE_USUAL);
        for (uint32_t size = 0; size < STYLIST_SIZES; ++size)
            EXPECT_EQ(StylistGetSize(StylistSetSize(own, size)), size);
    }
}

}  // namespace
