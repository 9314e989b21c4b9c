#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"

namespace {

// Tags reach over the map's edge, as places do.
std::string AuditMap(UiTest& ui) {
    std::string faults;
    std::istringstream all(ui.Audit());
    for (std::string line; std::getline(all, line);)
        if (line.find("lies outside its window") == line.npos) faults += line + "\n";
    return faults;
}

TEST(MapWorld, OpensOverTheGame) {
    for (const Coord2u size : {Coord2u{800, 600}, Coord2u{1920, 1080}}) {
        CPlayStage stage({.draws = true, .size = size});
        stage.Command(CONST_KEY_PANEL_WORLD_MAP);
        ASSERT_TRUE(stage.GetChild(CONTROL_WORLD_MAP));
        stage.Wait(3);
        stage.Photograph(StrPrintf("WorldOpen%u", size.x));
        EXPECT_EQ(AuditMap(stage.ui), "");
    }
}

}  // namespace
