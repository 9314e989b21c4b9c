// Dolls that follow somebody in the game, drawn by the whole client.
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Doll/GmAgentDoll.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class AgentDoll : public testing::Test {
protected:
    UiTarget Open(AgentId agent, float x = 300, uint32_t styles = 0) {
        const UiTarget doll = ui.Open(GmAgentDollProc(), {x, 200, x + 150, 500}, styles | FRAME_STYLE_POPUP);
        FrameSendMsg(doll, AGENT_DOLL_MSG_SET_AGENT, agent);
        return doll;
    }
    // How bright it is round the doll that stands at 300, where nothing else is.
    uint32_t Measure() {
        constexpr Coord2u FROM = {255, 205}, TO = {475, 555};
        stage.client.Watch(true);
        const CImage picture = ui.Picture();
        stage.client.Watch(false);
        uint32_t brightness = 0;
        for (uint32_t y = FROM.y; y < TO.y; ++y)
            for (uint32_t x = FROM.x; x < TO.x; ++x)
                brightness += std::to_integer<uint32_t>(picture.GetBits()[(y * size.x + x) * 4 + 1]);
        return brightness;
    }

    const Coord2u size = {1280, 720};
    CPlayStage stage{{.draws = true, .size = size}};
    UiTest& ui = stage.ui;
    const AgentId own = CharCliAgentGetControlled();
    const AgentId hero = CompanionAddHero(stage.client.GetPlayer(), COMPANION_FIRST_HERO).agent;
};

TEST_F(AgentDoll, StandsThereOnceHeIsKnown) {
    ui.Open(UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK), {270, 170, 550, 595});
    const uint32_t empty = Measure();
    const UiTarget doll = Open(own);
    ui.Wait(3);
    const uint32_t whole = Measure() - empty;
    EXPECT_GT(whole, 500'000u);
    FrameSendMsg(ui.Find("GmAgentDoll/GmDoll"), DOLL_MSG_FADE_IN);
    EXPECT_LT(Measure() - empty, whole / 4);
    ui.Wait(3);

    constexpr AgentId NOT_YET = 4000;
    FrameSendMsg(doll, AGENT_DOLL_MSG_SET_AGENT, NOT_YET);
    EXPECT_EQ(Measure(), empty);
    FrameSendMsg(doll, AGENT_DOLL_MSG_SET_AGENT, hero);
    ui.Wait(3);
    EXPECT_GT(Measure() - empty, 500'000u);
}

TEST_F(AgentDoll, TakesWhatHeCanPutOn) {
    const auto& used = ui.Spy(UI_MSG_ITEM_USE_ON_AGENT);
    const auto getWorn = [](EItemEquipSlot slot) {
        return ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), slot).item;
    };
    const ItemId weapon = getWorn(ITEM_EQUIP_PRIMARY_HAND), coat = getWorn(ITEM_EQUIP_CHEST);
    const UiTarget dolls[] = {Open(own, 300), Open(hero, 600)};
    for (const ItemId item : {weapon, coat, ItemId{999'999}})
        for (const UiTarget& doll : dolls) {
            FrameBeginDrag(stage.GetView(), MOUSE_LEFT, FRAME_DRAG_UNTIL_PRESS, MOUSE_OP_DRAG_ITEM, item);
            ui.MouseMove(doll.GetPoint());
            ui.ClickAt(doll.GetPoint());
        }
    std::vector<std::pair<ItemId, AgentId>> taken;
    for (const UiItemUseOnAgent& use : used) taken.emplace_back(use.item, use.agent);
    EXPECT_EQ(taken, (std::vector<std::pair<ItemId, AgentId>>{{weapon, own}, {weapon, hero}, {coat, own}}));
}

}  // namespace
