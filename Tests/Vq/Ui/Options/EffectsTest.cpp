// The general page's switches, as the player feels them in the game.
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Time.h"
#include "Engine/Frame/IFrame.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Gr/Scene/GrModelObject.h"
#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Tests/Vq/Ui/Options/OptionsStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

// How far the character goes while the player does something.
float GetWay(CPlayStage& stage, const std::function<void()>& act) {
    stage.Wait(1);
    const Coord2f start = stage.GetOwn().GetPoint().Xy();
    act();
    stage.Wait(1.5f);
    const float way = MathLength(stage.GetOwn().GetPoint().Xy() - start);
    stage.ui.Key('S');  // whatever has set it going
    return way;
}

bool WalksByClick(CPlayStage& stage) {
    return GetWay(stage, [&] { stage.ui.ClickAt(stage.GetScreenPoint(stage.GetAhead(60, -100))); }) > 50;
}

bool WalksOnAfterTwoTaps(CPlayStage& stage) {
    return GetWay(stage, [&] {
               stage.ui.Key('W');
               stage.ui.Key('W');
           }) > 150;
}

bool LooksUpWhenTheMouseGoesUp(CPlayStage& stage) {
    const auto getHeight = [] { return -MathNormalize(GmCamGetViewDir()).z; };
    const float before = getHeight();
    stage.ui.MouseMove({640, 500});
    stage.ui.MouseDown(MOUSE_RIGHT);
    for (const float y : {520.f, 540.f, 560.f}) stage.ui.MouseMove({640, y});
    stage.ui.MouseUp(MOUSE_RIGHT);
    stage.Wait(0.5f);
    return getHeight() > before;
}

bool TurnsFarByTheMouse(CPlayStage& stage) {
    const auto getDirection = [&] { return stage.GetAhead(1) - stage.GetAhead(0); };
    const Coord2f before = getDirection();
    stage.ui.MouseMove({600, 400});
    stage.ui.MouseDown(MOUSE_RIGHT);
    for (const float x : {620.f, 640.f, 660.f, 680.f}) stage.ui.MouseMove({x, 400});
    stage.ui.MouseUp(MOUSE_RIGHT);
    stage.Wait(0.5f);
    return MathDot(before, getDirection()) < 0.998f;
}

bool AimsAtFoes(CPlayStage& stage) {
    const AgentId foe = stage.AddAhead(FOLK_FARMER, 200, TEAM_MONSTERS).agent;
    stage.Wait(0.5f);
    return AvGetAutoTarget() == foe;
}

bool AimsAtTheNearest(CPlayStage& stage) {
    stage.Wait(0.5f);
    return AvGetAutoTarget();
}

bool TalksByOneClick(CPlayStage& stage) {
    stage.Wait(1);
    stage.ui.ClickAt(stage.GetScreenPoint(stage.Find(FOLK_CAPTAIN).agent));
    return stage.WaitFor([&] { return stage.ui.Shows("GmNpcOption"); }, 10);
}

bool ClosesByEscape(CPlayStage& stage) {
    const COptionsHands options(stage.ui);
    options.ShowPage(SOUND);
    stage.ui.Key(KEY_ESCAPE);
    return !options.IsOpen();
}

bool TellsOfSkills(CPlayStage& stage) {
    stage.ui.Find("SkillBar").At({20, 20}).Hover();
    stage.Wait(1);
    return stage.ui.Shows("UiCtlTip");
}

bool TellsTheTime(CPlayStage& stage) {
    CommCliPostCodedText(COMM_TYPE_GAME, TextEncodeId(TEXT_ID_LITERAL, u"Tick"));
    stage.Wait(0.5f);
    return stage.ui.Find("Chat/Log").GetText().find(u':') != std::u16string::npos;
}

bool NamesTownsfolk(CPlayStage& stage) {
    stage.AddAhead(FOLK_FARMER, 200, CHAR_TEAM_TOWNSFOLK);
    stage.Wait(0.5f);
    return stage.ui.ShowsText(FolkGetData(FOLK_FARMER).name);
}

bool NamesFadeWithDistance(CPlayStage& stage) {
    CActor& scout = stage.AddAhead(FOLK_SCOUT, 1300, CHAR_TEAM_TOWNSFOLK);
    stage.Wait(0.5f);
    const FrameId name = stage.ui.FindText(FolkGetData(FOLK_SCOUT).name);
    const bool isFaded = FrameGetOpacity(FrameGetParent(name)) < 1;
    scout.game.RemoveActor(scout);
    return isFaded;
}

bool TellsOfEffects(CPlayStage& stage) {
    const AgentId own = stage.GetOwn().agent;
    const CharBuffTarget buff = {CharCliSkillbarGetSlot(own, 0).skill.skill, 3, 901, own, 100, TimeGetMs()};
    FrameBroadcastMsg(UI_MSG_BUFF_TARGET_ADD, {own, &buff});
    stage.Wait(1);
    stage.ui.Find("GmEffectSkillIcon").Hover();
    stage.Wait(1);
    const bool isTold = stage.ui.Shows("UiCtlTip");
    FrameBroadcastMsg(UI_MSG_BUFF_TARGET_REMOVE, 901);
    return isTold;
}

bool TintsRareItems(CPlayStage& stage) {
    Ware rare = WareOfSundry(SUNDRY_PRY_BAR);
    rare.rarity = WARE_RARE;
    ItemsGive(stage.client.GetPlayer(), {rare});
    stage.Wait(0.5f);
    const std::span<const ItemId> items = ItemCliBagGetItems(ITEM_BAG_SLOT_BASIC_FIRST);
    const auto isRare = [](ItemId item) { return item && ItemCliGetData(item).flags & ITEM_FLAG_RARE; };
    const UiTarget slot = stage.ui.Open(GmCtlItemImageProc({.item = {*std::ranges::find_if(items, isRare)}}),
                                        {100, 100, 160, 170});
    stage.Wait(0.1f);
    const HGrModel& background = IFrameGet(slot)->content.layers[FRAME_CONTENT_DECORATION].models[0];
    const bool isTinted = HandleGetObject(background)->submodels[0].color != 0xFFFFFFFF;
    FrameDestroy(slot);
    return isTinted;
}

bool WritesDamageLarge(CPlayStage& stage) {
    FrameBroadcastMsg(UI_MSG_AGENT_NUMBER_ADD, {stage.GetOwn().agent, UI_FLOAT_AMOUNT, 0, -77});
    stage.Wait(0.5f);
    const float height = stage.ui.Find("AtModelNumber").GetRect().Height();
    stage.Wait(3);
    return height > 50;
}

constexpr struct {
    const char* control;
    bool (*happens)(CPlayStage& stage);
} SWITCHES[] = {
    {"CheckMouseDisableWalk", WalksByClick},
    {"CheckWalkDoubleTap", WalksOnAfterTwoTaps},
    {"CheckMouseInvertVertical", LooksUpWhenTheMouseGoesUp},
    {"CheckWindowDisableClose", ClosesByEscape},
    {"CheckSkillHotkeyDisableTip", TellsOfSkills},
    {"CheckSkillEffectDisableTip", TellsOfEffects},
    {"CheckChatTimestamps", TellsTheTime},
    {"CheckNameplatesShowOther", NamesTownsfolk},
    {"CheckTargetTagDistanceFadeEnable", NamesFadeWithDistance},
    {"CameraRotateSlider", TurnsFarByTheMouse},
    {"CheckTargetEnableAutoForNonCombat", AimsAtTheNearest},
    {"CheckTargetEnableAutoForCombat", AimsAtFoes},
    {"CheckMouseDisableAction", TalksByOneClick},
    {"CheckInventoryShowRarity", TintsRareItems},
    {"FloaterScaleSlider", WritesDamageLarge},
};

}  // namespace

TEST(OptionsEffects, EachSwitchChangesWhatThePlayerMeets) {
    CPlayStage stage;
    const COptionsHands options(stage.ui);
    for (const auto& [control, happens] : SWITCHES) {
        const bool before = happens(stage);
        options.ShowPage(GENERAL);
        if (std::string_view(control).ends_with("Slider"))
            options.Slide(control, 0);
        else
            options.Reach(control).Click();
        options.Toggle();
        EXPECT_NE(happens(stage), before) << control;
    }
}
