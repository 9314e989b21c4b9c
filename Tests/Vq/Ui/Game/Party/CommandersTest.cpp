#include "Sandbox/Server/Fight/Companions.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Tests/Vq/Ui/Game/Fixture/RecordingPanels.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Game/Panels/GmContext.h"

namespace {

TEST(Commanders, OpenByTheKeysOfAHeroAndAPet) {
    CPlayStage stage({.panels = RecordingPanelsCreate()});
    const auto isOpen = [&](EGmDialog dialog) { return static_cast<bool>(stage.GetDialog(dialog)); };
    stage.Travel(MISSION_COUNTRY);
    CompanionAddHero(stage.client.GetPlayer(), COMPANION_FIRST_HERO);
    CompanionAddPet(stage.client.GetPlayer());
    stage.Wait(0.5f);
    GmContextGet().heroCommanders = {{COMPANION_FIRST_HERO, 4}};
    stage.Command(CONST_KEY_PANEL_HERO1 + 1);
    EXPECT_FALSE(isOpen(EGmDialog{1}) || isOpen(EGmDialog{4}));
    for (const bool opens : {true, false}) {
        stage.Command(CONST_KEY_PANEL_HERO4 + 1);
        EXPECT_EQ(isOpen(EGmDialog{4}), opens);
    }
    stage.Command(CONST_KEY_PANEL_PET);
    EXPECT_TRUE(isOpen(DLG_PET_COMMANDER_PLAYER));
}

}  // namespace
