// The root's windows. With TESSARINE_PICTURES=1 they are written to Build/Gallery/Root*.png.
#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Loading/LdFrame.h"
#include "Vq/Ui/Widgets/UiCtlDistrict.h"
#include "Vq/Ui/Widgets/UiMissionImage.h"
#include "Vq/Ui/Widgets/UiNameCreator.h"
#include "Vq/Ui/Widgets/UiStatus.h"

TEST(RootPictures, AreCleanOnASmallAndALargeScreen) {
    for (const uint32_t variant : {0, 1, 2, 3, 4, 5}) {
        // The small screen is kept to the smallest scale, whatever the preference says.
        const Coord2u size = variant % 3 ? Coord2u{1920, 1080} : Coord2u{800, 600};
        const bool isSmallest = variant % 3 == 1, isLong = variant >= 3;
        CClientStage stage({.size = size,
                            .draws = std::getenv("TESSARINE_PICTURES") != nullptr,
                            .preferences = isSmallest ? u"[Prefs]\nUiScale=-1" : u"[Prefs]\nUiScale=4",
                            .screens = {}});
        UiTest& ui = stage.ui;
        if (isLong) ui.LongTexts();
        const auto show = [&](const char* name) {
            EXPECT_EQ(ui.Audit(), "") << name << variant;
            stage.Photograph(StrPrintf("Root%s%u", name, variant));
        };
        stage.Choose(stage.MakeCharacter(u"Ada Quill"));
        const FrameId screen =
            ui.Open(LdFrameProc({size.x > 800 ? MISSION_TOWN : MISSION_RUIN}), FRAME_STYLE_FILL_PARENT);
        FrameSetLayer(screen, 1);  // overlapping frames of one layer are drawn in any order
        ui.Step(200);
        show("Loading");

        const auto open = [&](const FrameRecipe& recipe, const RectF& rect) {
            const FrameId frame = ui.Open(recipe, rect);
            FrameAddClass(frame, UiCtlDlgProc());
            return frame;
        };
        const FrameId name = open(UiNameCreatorProc(NAME_CREATOR_CHARACTER), {20, 200, 380, 560});
        FrameSetFocus(name);
        ui.Type(u"ada qu1ll");
        const FrameId picture = ui.Open(UiMissionImageProc(MISSION_ARENA), {420, 360, 620, 560});
        const FrameId picker = ui.Open(UiCtlDistrictProc(), {400, 290, 800, 340});
        UiCtlDistrictSet(picker, {MISSION_TOWN, TERRITORY_AMERICA, 0, 2});
        CtlDropListOpen(FrameGetChild(picker, 0));
        ui.Open(DnStatProc(), {640, 540, 656, 556});
        show("Widgets");
        for (const FrameId frame : {name, picture, picker}) FrameDestroy(frame);

        UiErrorShow(screen, 99,
                    {NET_EVENT_LOGIN.id, NET_ERR_BAD_LOGIN, {}, *NetAddressParse({"127.0.0.1", 7480})});
        ui.Step(500);
        show("Error");
        ui.Key(KEY_RETURN);
        FrameBroadcastMsg(UI_MSG_SHOW_GAME_MENU);
        show("Menu");
        ui.Key(KEY_ESCAPE);
        UiOpenUrl(UrlGetPage(URL_ID_WIKI, "Kilnford"));
        show("Link");
    }
}
