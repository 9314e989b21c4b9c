// What the steps themselves don't use of their controls.
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Char/CharData.h"
#include "Vq/Ui/Game/Controls/GmCtlColorPick.h"
#include "Vq/Ui/Game/Doll/DollCamera.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/Create/Assets.h"

namespace {

TEST(CreationControls, DisabledCardsArePassedOverAndSwatchesStayInTheirFrame) {
    CClientStage stage;
    UiTest& ui = stage.ui;
    const auto& refused = ui.Spy(UI_CARD_NOTIFY_GREYED_CLICKED);
    const UiTarget cards =
        ui.Open(UiCardSelectProc({.cardSize = {0.4f, 0.4f}, .bulge = 1, .visibleCards = 8}),
                {0, 400, 1000, 700}, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
    FrameSetFocus(cards);
    ui.Key(KEY_RIGHT);
    EXPECT_FALSE(UiCardSelectGetSelection(cards));
    for (const bool isEnabled : {true, false, true})
        UiCardSelectAdd(cards, {UiCardCreateMaterial(PICTURE_CARD_NICHE), isEnabled});
    ui.Wait(1);
    for (const auto& [key, expected] :
         {std::pair{KEY_RIGHT, 0u}, {KEY_RIGHT, 2u}, {KEY_UP, 0u}, {KEY_LEFT, 2u}}) {
        ui.Key(key);
        EXPECT_EQ(UiCardSelectGetSelection(cards), expected);
    }
    cards.At(FrameSendMsg(cards, UI_CARD_MSG_GET_POINT, 1)).Click();
    EXPECT_EQ(refused, std::vector{1u});
    for (const uint32_t card : {2, 0}) FrameSendMsg(cards, UI_CARD_MSG_DISABLE, card);
    EXPECT_EQ(UiCardSelectGetSelection(cards), 0u);
    FrameDestroy(cards);

    const UiTarget colors =
        ui.Open(GmCtlColorPickProc({.colors = {2, 3, 4, 5, 6, 7, 8}, .rows = 2}), {0, 100, 400, 160});
    EXPECT_EQ(colors.Find("6").GetRect(), (RectF{60, 100, 90, 130}));
    FrameDestroy(colors);
}

TEST(CreationControls, ADollsFramingWaitsForItsFigureAndItsPlayerComesBack) {
    const CClientStage stage;
    CDollFigure figure;
    CDollCamera camera;
    camera.SetZoomPreset(DOLL_PRESET_FACE);
    camera.SetFraming(figure, {DOLL_PRESET_FACE, true});
    const uint32_t appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, 2);
    figure.SetAppearance(appearance);
    CpsUpdatePending();
    camera.Step(figure, 0);
    EXPECT_LT(camera.GetFovRadians(), 0.1f);
    EXPECT_LT(camera.GetTarget().z, -55);
    camera.Zoom(-5);
    camera.Step(figure, 0);
    EXPECT_FLOAT_EQ(camera.GetFovRadians(), CDollCamera::BODY_FOV_RADIANS);

    const HComposite other = CpsCreatePlayer(0, CPS_RESOLUTION_HALF, appearance, {});
    figure.SetComposite(other);
    figure.SetAppearance(CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, 3));
    EXPECT_EQ(figure.GetModel(), CpsGetModel(other));
    figure.SetComposite(nullptr);
    EXPECT_TRUE(figure.GetModel() && figure.GetModel() != CpsGetModel(other));
}

}  // namespace
