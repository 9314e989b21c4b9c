// What the view does with its panels, which are stand-ins that record.
#include "Engine/Controls/Ctl.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Tests/Vq/Ui/Game/Fixture/RecordingPanels.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Protocol/MissionEntryMsg.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Attributes/AttribFrame.h"
#include "Vq/Ui/Game/AutoTourn/AtnMain.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Feat/FeatBoard.h"
#include "Vq/Ui/Game/Friends/GmAnnouncement.h"
#include "Vq/Ui/Game/Friends/GmFriendsList.h"
#include "Vq/Ui/Game/Guild/GuildContext.h"
#include "Vq/Ui/Game/Help/GmHelpGuide.h"
#include "Vq/Ui/Game/Looks/GmDye.h"
#include "Vq/Ui/Game/Looks/GmHairStyle.h"
#include "Vq/Ui/Game/Looks/GmMercenaryRoster.h"
#include "Vq/Ui/Game/Observe/ObGameSelect.h"
#include "Vq/Ui/Game/Panels/GmActionMsg.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/Party/GmPartyContext.h"
#include "Vq/Ui/Game/Party/PtMinionRoster.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"
#include "Vq/Ui/Game/Score/ScoreChartTop.h"
#include "Vq/Ui/Game/Skills/Learn/GmSkLearn.h"
#include "Vq/Ui/Game/Templates/TemplatesDialogs.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Msg/UiMsgParty.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

CodedView Literal(std::u16string_view text) { return TextEncodeId(TEXT_ID_LITERAL, text); }

// Without the texts over agents and the label of the place.
std::set<uint32_t> ListChildren(FrameId view) {
    std::set<uint32_t> codes;
    for (const FrameId child : CtlGetChildren(view))
        if (const uint32_t code = FrameGetChildCode(child); code && code < CONTROL_FLOAT_FIRST)
            codes.insert(code);
    return codes;
}

class Panels : public testing::Test {
protected:
    void SetUp() override { RecordingPanelsTake(); }
    bool IsOpen(const GmDialogBase& dialog) const { return static_cast<bool>(stage.GetDialog(dialog)); }
    bool IsShown(uint32_t code) const { return FrameIsShown(stage.GetChild(code)); }

    CPlayStage stage{{.panels = RecordingPanelsCreate()}};
    UiTest& ui = stage.ui;
};

TEST_F(Panels, EachKindOfPlayerHasHisOwnHud) {
    const std::set<uint32_t> always = {
        CONTROL_CINEMATIC_EFFECTS, CONTROL_BUNDLE,         CONTROL_CHAT,
        CONTROL_COMPASS,           CONTROL_DAMAGE_MONITOR, CONTROL_CLOCK,
        CONTROL_EFFECTS,           CONTROL_DISTRICT,       CONTROL_DOWNLOAD_STATUS,
        CONTROL_INPUT_GUIDE,       CONTROL_LEVEL_PROGRESS, CONTROL_MISSION_PROGRESS,
        CONTROL_MISSION_STATUS,    CONTROL_PARTY_MAIN,     CONTROL_NPC_DIALOGUE_1,
        CONTROL_NPC_DIALOGUE_2,    CONTROL_BLURB,          CONTROL_HINT,
        CONTROL_NOTIFY_TEXT,       CONTROL_SKILL_MONITOR,  CONTROL_SKILL_UPKEEP,
        CONTROL_SKILL_WARMUP,      CONTROL_ENERGY,         CONTROL_HEALTH,
        CONTROL_START_MENU,        CONTROL_TARGET,         CONTROL_TASK_TRACKER,
        CONTROL_TRADE_BUTTON};
    const auto with = [&](std::initializer_list<uint32_t> more) {
        std::set<uint32_t> codes = always;
        codes.insert(more);
        return codes;
    };
    EXPECT_EQ(ListChildren(stage.GetView()), with({CONTROL_SKILL_BAR, CONTROL_WEAPON_BAR}));
    EXPECT_FALSE(IsShown(CONTROL_TRADE_BUTTON));

    stage.SetTouchLayout(true);
    EXPECT_EQ(ListChildren(stage.GetView()),
              with({CONTROL_CAMERA_SWIPE_ZONE, CONTROL_JOYSTICK, CONTROL_ACTION_CLUSTER, CONTROL_TOUCH_BUTTON,
                    CONTROL_TOUCH_PAD}));
    // What a gamepad's buttons do has room again when a window closes.
    stage.TalkTo(FOLK_MERCHANT);
    stage.Wait(1);
    ui.Pad(GAMEPAD_PAD_DOWN);
    stage.Wait(0.5f);
    ui.Pad(GAMEPAD_RIGHT);
    stage.Wait(0.5f);
    EXPECT_EQ(ui.Audit(), "");
    ui.PadUnplug();
    ui.Find("District").At({20, 10}).Hover();
    stage.Command(CONST_KEY_PANEL_FRIENDS);
    EXPECT_TRUE(stage.GetChild(CONTROL_MOBILE_MENU) && !IsOpen(DLG_FRIENDS));
    stage.Command(CONST_KEY_PANEL_QUESTS);
    EXPECT_FALSE(stage.GetChild(CONTROL_MOBILE_MENU));
    stage.SetTouchLayout(false);

    MissionCliObserveRefresh();
    stage.Wait(1);
    MissionCliObserveGame(MissionCliObserveGetGames()[0].key);
    stage.WaitForMap(MISSION_ARENA);
    for (const uint32_t code : {CONTROL_OBSERVE_AUTO, CONTROL_OBSERVED_PARTIES, CONTROL_CHAT})
        EXPECT_TRUE(stage.GetChild(code)) << code;
    for (const uint32_t code : {CONTROL_SKILL_BAR, CONTROL_HEALTH, CONTROL_COMPASS})
        EXPECT_FALSE(stage.GetChild(code)) << code;
    stage.Command(CONST_KEY_PANEL_OBSERVE);
    ui.FindText(TEXT_YES).Click();
    stage.WaitForMap(MISSION_TOWN);
    EXPECT_FALSE(MissionCliIsObserver());
}

TEST_F(Panels, KeysToggleTheirDialogsAndReachTheHud) {
    constexpr const GmDialogBase* dialogs[] = {&DLG_ATTRIBUTES,
                                               &DLG_DECK_BUILDER,
                                               &DLG_FRIENDS,
                                               &DLG_GUILD,
                                               &DLG_HELP_GUIDE,
                                               &DLG_INVENTORY,
                                               &DLG_INV_AGGREGATE,
                                               &DLG_MAP_WINDOW,
                                               &DLG_OBSERVE_SELECT,
                                               &DLG_PARTY_MINIONS,
                                               &DLG_PARTY_SEARCH,
                                               &DLG_QUEST,
                                               &DLG_TEMPLATES_LOAD_SKILL,
                                               &DLG_TEMPLATES_MANAGE,
                                               &DLG_TEMPLATES_SAVE_SKILL};
    for (const GmDialogBase* dialog : dialogs)
        for (const bool opens : {true, false}) {
            stage.Command(dialog->key);
            EXPECT_EQ(IsOpen(*dialog), opens) << StrToUtf8(dialog->name);
        }

    stage.Command(CONST_KEY_PANEL_SCORES);
    EXPECT_FALSE(IsOpen(DLG_SCORE_CHART)) << "he hasn't been in a match";

    const std::pair<uint32_t, std::string_view> cases[] = {
        {CONST_KEY_WEAPON_SET1 + 3, "WeaponBar:SELECT"},
        {UI_KEY_WEAPON_SET_PREVIOUS, "WeaponBar:STEP"},
        {CONST_KEY_CHAT_OPEN, "Chat:OPEN_LINE Chat:FOCUS"},
        {CONST_KEY_CHAT_REPLY, "Chat:OPEN_LINE Chat:WHISPER"},
        {CONST_KEY_CHAT_TOGGLE, "Chat:IS_CLOSED Chat:CLOSE"},
        {CONST_KEY_COMMAND_HERO4 + 3, "Compass:AI_COMMAND"},
        {CONST_KEY_COMMAND_PARTY_CANCEL, "Compass:AI_CLEAR"},
        {CONST_KEY_POUCH, "Inventory:SHOW_BAG"},
        {CONST_KEY_BACKPACK, ""},
        {CONST_KEY_PANEL_PVP_EQUIPMENT, ""}};
    for (const auto& [command, heard] : cases) {
        RecordingPanelsTake();
        stage.Command(command);
        EXPECT_EQ(RecordingPanelsTake(), heard) << command;
    }
}

TEST_F(Panels, EscapeStepsBackAndSparesWhatIsPinned) {
    PrefSetFlag(PREF_FLAG_DIALOG_PINNING, true);
    // As the touch buttons give it: the gamepad's own cancel would be taken by the front window.
    const auto escape = [&] {
        FrameNotify(stage.GetChild(CONTROL_ACTION_CLUSTER), ACTION_CLUSTER_NOTIFY_COMMAND, UI_KEY_CANCEL);
    };
    FrameCreate(stage.GetView(), 0, CONTROL_ACTION_CLUSTER, {});
    PrefSetWindow(PREF_WINDOW_QUEST, {PREF_WINDOW_UNPLACED | PREF_WINDOW_PINNED, {}});
    for (const uint32_t command :
         {CONST_KEY_PANEL_QUESTS, CONST_KEY_PANEL_MINIONS, CONST_KEY_PANEL_FRIENDS, CONST_KEY_TARGET_SELF})
        stage.Command(command);
    escape();
    EXPECT_TRUE(!AvGetManualTarget() && IsOpen(DLG_FRIENDS));
    escape();
    EXPECT_TRUE(!IsOpen(DLG_FRIENDS) && IsOpen(DLG_QUEST) && IsOpen(DLG_PARTY_MINIONS));
    stage.Command(CONST_KEY_CLOSE_PANELS);
    EXPECT_TRUE(IsOpen(DLG_QUEST) && !IsOpen(DLG_PARTY_MINIONS));
}

TEST_F(Panels, OpenDialogsComeBackInTheNextMapWhereThePlayerPutThem) {
    stage.Command(CONST_KEY_PANEL_GUILD);
    stage.Command(CONST_KEY_CLOSE_PANELS);
    stage.Command(CONST_KEY_PANEL_FRIENDS);
    FrameBroadcastMsg(UI_MSG_AUTO_TOURN_TOGGLE);
    ui.Find("Friends").At({100, -14}).DragBy({90, -40});
    const RectF moved = ui.Find("Friends").GetRect();
    stage.Travel(MISSION_COUNTRY);
    EXPECT_EQ(ui.Find("Friends").GetRect(), moved);
    EXPECT_FALSE(IsOpen(DLG_GUILD) || IsOpen(DLG_AUTO_TOURN));
}

TEST_F(Panels, AChildStaysHiddenUntilEveryReasonHasGone) {
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);  // while it fades out
    EXPECT_TRUE(IsShown(CONTROL_CHAT));
    stage.Wait(0.5f);
    EXPECT_TRUE(IsShown(CONTROL_WORLD_MAP) && !IsShown(CONTROL_CHAT));
    stage.Command(CONST_KEY_PANEL_FRIENDS);
    EXPECT_FALSE(IsOpen(DLG_FRIENDS));

    PrefSetWindowVisible(PREF_WINDOW_COMPASS, false);
    stage.Command(UI_KEY_CANCEL);
    EXPECT_TRUE(IsShown(CONTROL_CHAT) && !IsShown(CONTROL_COMPASS));
    stage.Wait(0.5f);
    EXPECT_FALSE(stage.GetChild(CONTROL_WORLD_MAP));

    // A second start needs no second end.
    const AgentId own = CharCliAgentGetControlled();
    for (int i = 0; i < 2; ++i) FrameBroadcastMsg(UI_MSG_CINEMATIC_START, false);
    PrefSetWindowVisible(PREF_WINDOW_COMPASS, true);
    FrameBroadcastMsg(UI_MSG_OPEN_HELP);
    FrameBroadcastMsg(UI_MSG_AGENT_MONOLOG, {own, Literal(u"Hush")});
    EXPECT_FALSE(IsShown(CONTROL_COMPASS) || FrameIsShown(stage.GetDialog(DLG_HELP_GUIDE)) ||
                 stage.GetChild(CONTROL_MONOLOG_FIRST + own));
    FrameBroadcastMsg(UI_MSG_CINEMATIC_END);
    EXPECT_TRUE(IsShown(CONTROL_COMPASS) && FrameIsShown(stage.GetDialog(DLG_HELP_GUIDE)));
    stage.Command(CONST_KEY_TARGET_ALLY);
    EXPECT_TRUE(AvGetManualTarget());
}

TEST_F(Panels, MessagesMakeTheirChildren) {
    const AgentId own = CharCliAgentGetControlled();
    const CodedString text(Literal(u"Words"));
    const auto check = [&]<class Data, class Reply>(const TFrameMsg<Data, Reply>& message,
                                                    const std::type_identity_t<Data>& data,
                                                    GmChildCode code) {
        FrameBroadcastMsg(message, data);
        EXPECT_TRUE(stage.GetChild(code)) << code;
    };
    check(UI_MSG_CHAT_PLAYER_TEXT, {COMM_TYPE_LOCAL, text, MissionCliGetPlayerId()},
          CONTROL_MONOLOG_FIRST + own);
    check(UI_MSG_AGENT_NUMBER_ADD, {own, UI_FLOAT_AMOUNT, 0, -5}, CONTROL_FLOAT_FIRST + own);
    check(UI_MSG_SCREEN_FLASH, 0xFFFF0000, CONTROL_SCREEN_FLASH);
    check(UI_MSG_ANIM_REPORT, {own, text, text, text}, CONTROL_ANIM_MONITOR);
    check(UI_MSG_MISSION_CREDITS, 1, CONTROL_CREDITS);
    check(UI_MSG_CREDITS_DIALOG, {}, CONTROL_CREDITS_DIALOG);
    check(UI_MSG_MISSION_CLEARED, {}, CONTROL_REWARD);
    check(UI_MSG_ITEM_BOOK_OPEN, {}, CONTROL_BOOK);
    check(UI_MSG_UNLOCKED_SKILL_ADDED, 1, CONTROL_UNLOCK_BLURB);
    check(UI_MSG_PROMOTION_NOTICE, {}, CONTROL_PROMOTION);
    check(UI_MSG_SCORE_SUMMARY, {}, CONTROL_SCORE_SUMMARY);
    check(UI_MSG_PARTY_REDIRECT_OFFERED, {}, CONTROL_PARTY_REDIRECT);
    check(UI_MSG_CHAR_ANNOUNCEMENT, text, DLG_ANNOUNCEMENT);
    check(UI_MSG_OPEN_ACCOUNT_INVENTORY, {}, DLG_INV_ACCOUNT);
    check(UI_MSG_OPEN_FEAT_BOARD, {}, DLG_FEAT_BOARD);
    check(UI_MSG_OPEN_HAIR_STYLE, {}, DLG_HAIR_STYLE);
    check(UI_MSG_OPEN_MERCENARY_ROSTER, {}, DLG_MERCENARY_ROSTER);
    check(UI_MSG_OPEN_REPORT, {}, DLG_VOTE);
    check(UI_MSG_SKILL_PLACE_OPEN, {}, DLG_SKILL_PLACE);
    check(UI_MSG_TOURNAMENT_WINDOW_SHOW, 1, DLG_AUTO_TOURN);
    check(UI_MSG_DYE_OPEN, {}, DLG_DYE);
    check(UI_MSG_TEMPLATES_OPEN_CODE, {}, DLG_TEMPLATES_CODE_SKILL);

    const auto& logged = ui.Spy(UI_MSG_CHAT_NAMED_TEXT);
    PrefSetWindowVisible(PREF_WINDOW_NPC_DIALOGUE_2, false);
    for (const bool isUrgent : {false, true})
        FrameBroadcastMsg(UI_MSG_CHAR_DIALOGUE, {own, text, text, isUrgent});
    EXPECT_EQ(logged.size(), 1u) << "only the line whose queue is hidden";
    ui.Step();
}

TEST_F(Panels, TheErrorTextStartsAnewAndFades) {
    for (const std::u16string_view words : {u"Too far", u"No room"}) {
        FrameBroadcastMsg(UI_MSG_CHAT_TEXT, {COMM_TYPE_ERROR, Literal(words)});
        stage.Wait(2);
        EXPECT_EQ(ui.Find("TxtError").GetText(), words);
    }
    stage.Wait(1.5f);
    EXPECT_FALSE(stage.GetChild(CONTROL_ERROR_TEXT));
}

TEST_F(Panels, WhatAServerShouldNotSayIsLogged) {
    FrameBroadcastMsg(UI_MSG_SCREEN_EFFECT, {4, 1});
    ui.ExpectError("screen effect");
    const CharHero hero = {1, 1, 0, 3};
    FrameBroadcastMsg(UI_MSG_HERO_AI_MODE, &hero);
    ui.ExpectError("no mode");
    for (int i = 0; i < 2; ++i) FrameBroadcastMsg(UI_MSG_TRADE_STARTED, {true, MissionCliGetPlayerId()});
    ui.ExpectError("another is open");
    FrameBroadcastMsg(UI_MSG_AGENT_MONOLOG, {0x100'0000, Literal(u"From beyond")});
    EXPECT_FALSE(stage.GetChild(CONTROL_NAME_FIRST));
}

TEST_F(Panels, DeveloperKeysAreAGameMastersAlone) {
    constexpr uint32_t both = KEY_MODIFIER_CTRL | KEY_MODIFIER_SHIFT;
    ui.Key('F', both);
    EXPECT_FALSE(GmCamGetMode(CAM_MODE_FLY));
    MsgConnSend(stage.client.GetPlayer(), MissionMsgPlayerFlags{MissionMsgPlayerFlags::GAME_MASTER});
    ui.Step();
    ui.Key('F', both);
    EXPECT_TRUE(GmCamGetMode(CAM_MODE_FLY));

    const bool isConcise = PrefGetFlag(PREF_FLAG_CONCISE_SKILL_TEXT);
    for (const uint32_t key : {uint32_t{KEY_CTRL}, uint32_t{KEY_SHIFT}, uint32_t{'D'}}) ui.KeyDown(key);
    EXPECT_NE(PrefGetFlag(PREF_FLAG_CONCISE_SKILL_TEXT), isConcise);
    ui.ReleaseAll();
    EXPECT_EQ(PrefGetFlag(PREF_FLAG_CONCISE_SKILL_TEXT), isConcise);

    // Twice each, which leaves them as they were.
    for (int round = 0; round < 2; ++round) {
        for (uint32_t key = KEY_F1 + 1; key < KEY_F12; ++key) ui.Key(key, both);
        for (const char key : std::string_view("KLOPV")) ui.Key(static_cast<uint32_t>(key), both);
    }

    for (const uint32_t key : {uint32_t{KEY_CTRL}, uint32_t{KEY_SHIFT}, uint32_t{'D'}}) ui.KeyDown(key);
    stage.Travel(MISSION_COUNTRY);
    ui.ReleaseAll();
    EXPECT_EQ(PrefGetFlag(PREF_FLAG_CONCISE_SKILL_TEXT), isConcise) << "held through a change of map";
}

// A window that loses the focus lets go of everything too.
TEST_F(Panels, NothingSticksThatIsLetGoWhileTheViewIsBusy) {
    const std::function<void(bool)> interruptions[] = {
        [](bool) {}, [&](bool) { stage.Command(CONST_KEY_PANEL_WORLD_MAP); },
        [](bool begins) {
            begins ? FrameBroadcastMsg(UI_MSG_CINEMATIC_START, false)
                   : FrameBroadcastMsg(UI_MSG_CINEMATIC_END);
        },
        [](bool) { FrameBroadcastMsg(UI_MSG_MISSION_PLAYER_FLAGS); }};
    for (const auto& interrupt : interruptions) {
        SCOPED_TRACE(&interrupt - interruptions);
        ui.MouseMove({640, 300});
        ui.MouseDown(MOUSE_RIGHT);
        for (const uint32_t key : {'S', 'W'}) ui.KeyDown(key);
        ASSERT_TRUE(GmCamGetMode(CAM_MODE_KEY_WALK) && GmCamGetMode(CAM_MODE_MOUSE_LOOK));
        interrupt(true);
        stage.Wait(0.5f);
        ui.ReleaseAll();
        interrupt(false);
        stage.Wait(0.5f);
        EXPECT_FALSE(GmCamGetMode(CAM_MODE_KEY_WALK) || GmCamGetMode(CAM_MODE_MOUSE_LOOK));
    }
}

}  // namespace
