// The root's windows with the real driver. Look at Build/Gallery/Root*.png after changing them.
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
    for (const Coord2u size : {Coord2u{800, 600}, Coord2u{1920, 1080}}) {
        CClientStage stage(
            {.size = size, .draws = true, .preferences = u"[Prefs]\nUiScale=4", .screens = {}});
        UiTest& ui = stage.ui;
        const auto show = [&](const char* name) {
            EXPECT_EQ(ui.Audit(), "") << name;
            stage.Photograph(StrPrintf("Root%s%u", name, size.x));
        };
        stage.Choose(stage.MakeCharacter(u"Ada Quill"));
        const FrameId screen =
            ui.Open(LdFrameProc({size.x > 800 ? MISSION_TOWN : MISSION_RUIN}), FRAME_STYLE_FILL_PARENT);
        ui.Step(200);
        show("Loading");

        const auto open = [&](const FrameRecipe& recipe, const RectF& rect) {
            const FrameId frame = ui.Open(recipe, rect);
            FrameAddClass(frame, UiCtlDlgProc());
            return frame;
        };
        const FrameId name = open(UiNameCreatorProc(NAME_CREATOR_CHARACTER), {20, 240, 380, 560});
        FrameSetFocus(name);
        ui.Type(u"ada qu1ll");
        const FrameId picture = ui.Open(UiMissionImageProc(MISSION_ARENA), {420, 360, 620, 560});
        const FrameId picker = ui.Open(UiCtlDistrictProc(), {420, 290, 760, 340});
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
