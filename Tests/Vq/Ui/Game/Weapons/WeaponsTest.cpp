// The weapon bar and the bundle, with the sandbox behind them.
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class Weapons : public testing::Test {
protected:
    ItemId Give(const Ware& ware) { return GiveItem(stage, ware); }
    void ShowSets(std::initializer_list<uint32_t> sets) {
        for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set) {
            const EPrefFlag pref{PREF_FLAG_WEAPON_SET_1 + set};
            PrefSetFlag(pref, std::ranges::find(sets, set) != sets.end());
            FrameBroadcastMsg(UI_MSG_PREF_CHANGED, {pref, PrefGetFlag(pref)});
        }
        ui.Step();
    }
    void Drop(ItemId item, const UiTarget& slot) {
        ui.MouseMove(slot.GetPoint());
        FrameBeginDrag(stage.GetView(), MOUSE_LEFT, FRAME_DRAG_UNTIL_PRESS, MOUSE_OP_DRAG_ITEM, item);
        ui.MouseMove(slot.GetPoint() + Coord2f{1, 0});
        ui.ClickAt(slot.GetPoint());
    }

    CPlayStage stage{{.mission = MISSION_COUNTRY}};
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
};

}  // namespace

TEST_F(Weapons, ChangeByKeyByPressAndByDroppingOneIntoASet) {
    ShowSets({0, 2});
    const ItemWeaponSet first = ItemCliGetWeaponSet(0);
    const ItemId bow = Give(WareOfArms(ITEM_TYPE_BOW, 50));
    Drop(bow, ui.Find("WeaponBar/Slot3"));
    stage.Wait(0.5f);
    EXPECT_EQ(ItemCliGetActiveWeaponSet(), 2u);
    EXPECT_EQ(ItemCliGetWeaponSet(2).mainHand, bow);
    EXPECT_EQ(ItemCliGetWeaponSet(0).mainHand, first.mainHand) << "The old set stays as it is";
    stage.Photograph("WeaponBar");

    stage.Command(CONST_KEY_WEAPON_SET_NEXT);
    stage.Wait(0.5f);
    EXPECT_EQ(ItemCliGetActiveWeaponSet(), 0u) << "Sets that aren't shown are passed over";
    ui.Find("WeaponBar/Slot3").Click();
    stage.Wait(0.5f);
    EXPECT_EQ(ItemCliGetActiveWeaponSet(), 2u);
    stage.Command(CONST_KEY_WEAPON_SET1 + 1);
    stage.Wait(0.5f);
    EXPECT_EQ(ItemCliGetActiveWeaponSet(), 2u);
}

TEST_F(Weapons, OneChangeIsAskedForAtATimeAndARefusalKeepsTheWeapon) {
    ShowSets({0, 1, 2, 3});
    EXPECT_EQ(ui.Audit(), "");
    const ItemId bow = Give(WareOfArms(ITEM_TYPE_BOW, 50));
    CMsgRecorder sent;
    CharCliSetConnection(&sent);
    Drop(bow, ui.Find("WeaponBar/Slot2"));
    ui.Find("WeaponBar/Slot3").Click();
    EXPECT_EQ(sent.Find<CharMsgWeaponSetSwitch>().Count(), 1u);
    FrameBroadcastMsg(UI_MSG_WEAPON_SET_REFUSED, {0, 1});
    FrameBroadcastMsg(UI_MSG_WEAPON_SET_ACTIVE, {ItemCliGetPlayerInventoryId(), 0});
    EXPECT_EQ(sent.Find<CharMsgItemEquip>().Count(), 0u);
    ui.Find("WeaponBar/Slot3").Click();
    EXPECT_EQ(sent.Find<CharMsgWeaponSetSwitch>().Count(), 2u);
    // No answer comes.
    stage.Wait(16);
    ui.Find("WeaponBar/Slot2").Click();
    EXPECT_EQ(sent.Find<CharMsgWeaponSetSwitch>().Count(), 3u);
    CharCliSetConnection(nullptr);
}

TEST_F(Weapons, AreCalledOutToTheParty) {
    const auto& said = ui.Spy(UI_MSG_CHAT_PLAYER_TEXT);
    ui.Find("WeaponBar/Slot1").Click();
    stage.Wait(0.3f);
    EXPECT_EQ(said.size(), 0u);
    ui.KeyDown(FrameEnumKeyRemap(CONST_KEY_CALL_TARGET)[0]);
    ui.Find("WeaponBar/Slot1").Click();
    stage.Wait(0.3f);
    ASSERT_EQ(said.size(), 1u);
    EXPECT_EQ(said[0].commType, COMM_TYPE_PARTY);
}

TEST_F(Weapons, AreLaidAsideForWhatIsCarriedUntilThatIsDropped) {
    const Coord2f near = stage.GetAhead(60);
    const CActor& jug =
        ItemsDrop(stage.GetOwn().game, stage.GetOwn().game.FindPointNear({near.x, near.y, 0}, 20),
                  WareOfSundry(SUNDRY_JUG));
    stage.Wait(0.5f);
    CharCliPickUp(jug.agent, false);
    EXPECT_TRUE(stage.WaitFor([] { return CharCliAgentGetBundle(CharCliAgentGetControlled()) != 0; }));
    ui.Wait(0.3f);
    stage.Photograph("Bundle");
    ui.Find("Bundle/0").Click();
    EXPECT_TRUE(stage.WaitFor([] { return !CharCliAgentGetBundle(CharCliAgentGetControlled()); }));
    ui.Wait(0.3f);
    EXPECT_FALSE(FrameIsVisible(FrameGetChild(stage.GetChild(CONTROL_BUNDLE), 0)));
    // A press on the set in use drops it, too.
}
