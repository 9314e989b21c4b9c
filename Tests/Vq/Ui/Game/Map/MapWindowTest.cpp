#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"

namespace {

// Its pictures are for looking at: MapTown…, MapDowns… and MapRuin….
TEST(MapWindow, ShowsWhereThePlayerIs) {
    for (const Coord2u size : {Coord2u{800, 600}, Coord2u{1920, 1080}}) {
        CPlayStage stage({.draws = true, .size = size});
        for (const auto& [name, mission] :
             {std::pair("Town", MISSION_TOWN), {"Downs", MISSION_COUNTRY}, {"Ruin", MISSION_RUIN}}) {
            if (mission != MISSION_TOWN) stage.Travel(mission);
            const FrameId window = GmViewGet().OpenDialog(DLG_MAP_WINDOW);
            ASSERT_TRUE(window);
            stage.Wait(3);
            stage.Photograph(StrPrintf("Map%s%u", name, size.x));
            EXPECT_EQ(stage.ui.Audit(), "");
        }
    }
}

}  // namespace
