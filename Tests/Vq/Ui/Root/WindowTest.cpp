// What the root does on few machines, or in few countries; and the pictures that it keeps for panels.
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiGamepad.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Screen/UiScreens.h"

namespace {

const bool s_takesPictures = std::getenv("TESSARINE_PICTURES");

class CKeyLog final : public CFrameClass {
public:
    void OnFrameCreate(std::vector<uint32_t>* keys) {
        m_keys = keys;
        for (uint32_t key = CONST_KEY_FIRST; key <= UI_KEY_CURSOR_TOGGLE; ++key)
            FrameRegisterHotKey(m_frame, key, FRAME_KEY_PRIORITY | FRAME_KEY_ANY_MODIFIERS);
    }
    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key != UI_KEY_MODIFIER_1 && key.key != UI_KEY_MODIFIER_2) m_keys->push_back(key.key);
    }

private:
    std::vector<uint32_t>* m_keys = nullptr;
};
constinit const TFrameProc<std::vector<uint32_t>*> KeyLogProc = FrameProcOf<CKeyLog>("KeyLog");

}  // namespace

TEST(RootWindow, CaptionButtonsStandInForAWindowsFrame) {
    CClientStage stage({.draws = s_takesPictures, .screens = {}});
    UiTest& ui = stage.ui;
    EXPECT_FALSE(ui.Shows("BtnExit"));
    const auto removeFrame = [&] {
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WINDOW_STYLE, GR_WINDOW_MONITOR);
        GrDeviceSetMode(GR_MODE_WINDOWED);
    };
    removeFrame();
    ui.Resize({1920, 1080});
    ui.Find("BtnMin").Click();
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("RootCaptionButtons");

    ui.Find("BtnRestore").Click();
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_WINDOW_STYLE), uint32_t{GR_WINDOW_FRAMED});
    EXPECT_FALSE(ui.Shows("BtnExit"));

    ui.Resize({1024, 768});
    removeFrame();
    ui.Resize({1920, 1080});
    ui.Find("BtnExit").Click();
    EXPECT_TRUE(EventIsQuitting());
}

TEST(RootWindow, TheAgeSignShowsBrieflyInKoreaAlone) {
    for (const ENetTerritory territory : {TERRITORY_AMERICA, TERRITORY_KOREA}) {
        CClientStage stage({.draws = s_takesPictures, .screens = {}});
        UiTest& ui = stage.ui;
        PrefSetFlag(PREF_FLAG_KOREAN_RATINGS, true);
        const Character ada = stage.MakeCharacter(u"Ada Quill");
        ASSERT_TRUE(stage.sandbox->accounts->Change(
            ada.account, [&](Account& account) { account.territory = territory; }));
        stage.Choose(ada);
        FrameBroadcastMsg(UI_MSG_SELECTION_ENTERED);
        ui.Wait(2);
        EXPECT_EQ(ui.Shows("RatingKorea"), territory == TERRITORY_KOREA);
        EXPECT_EQ(ui.Audit(), "");
        stage.Photograph("RootAgeSign");
        ui.Wait(4);
        EXPECT_FALSE(ui.Shows("RatingKorea"));
    }
}

TEST(RootWindow, TheTriggersTurnTheGamepadsButtonsIntoSkills) {
    CClientStage stage({.screens = {}});
    UiTest& ui = stage.ui;
    PrefSetFlag(PREF_FLAG_ENABLE_GAMEPAD, false);
    UiGamepadApplyPreferences();
    std::vector<uint32_t> keys;
    const FrameId log = ui.Open(KeyLogProc(&keys), {0, 0, 10, 10});
    ui.Pad(GAMEPAD_TOP);
    keys.clear();

    ui.Pad(GAMEPAD_BOTTOM);
    for (const uint32_t trigger : {GAMEPAD_LEFT_TRIGGER, GAMEPAD_RIGHT_TRIGGER}) {
        ui.PadDown(trigger);
        ui.Pad(GAMEPAD_TOP);
        ui.PadUp(trigger);
    }
    ui.Pad(GAMEPAD_BACK);
    ui.PadDown(GAMEPAD_BACK);
    ui.Wait(1.5f);
    ui.PadUp(GAMEPAD_BACK);
    EXPECT_EQ(keys, (std::vector<uint32_t>{CONST_KEY_INTERACT, CONST_KEY_SKILL1 + 3, CONST_KEY_SKILL1 + 7,
                                           UI_KEY_INVENTORY, CONST_KEY_PANEL_WORLD_MAP}));
    FrameDestroy(log);
}

TEST(RootWindow, ItemsTemplatesAndUnlocksHaveIcons) {
    constexpr uint32_t COLUMNS = 30, ITEM_IDS = 400;
    CClientStage stage({.size = {1280, 720}, .draws = s_takesPictures, .screens = {}});
    stage.Play();
    uint32_t count = 0;
    const auto show = [&](GmCtlItem item, const HGrTexture& icon) {
        EXPECT_TRUE(icon) << item.type << " " << item.id;
        const Coord2f corner = {36.0f * float(count % COLUMNS), 44.0f * float(count / COLUMNS)};
        stage.ui.Open(GmCtlItemImageProc({0, item}), {corner.x, corner.y, corner.x + 35, corner.y + 43});
        ++count;
    };
    for (ItemId item = 1; item < ITEM_IDS; ++item)
        if (ItemCliValidate(item)) show({item}, UiIconGetItemImage(item));
    EXPECT_GT(count, 3u);
    for (uint32_t index = 1; index < ITEM_PVP_ITEM_COUNT; ++index) {
        const auto dye = uint16_t(index / 5 % 14);
        if (ConstItemPvpGetItem(index).fileId)
            show({index, GM_CTL_ITEM_TYPE_PVP, dye}, UiIconGetPvpItemImage(index, dye));
    }
    for (uint32_t index = 1; index < ITEM_PVP_UNLOCK_COUNT; ++index)
        if (ConstItemPvpGetUnlock(index).fileId)
            show({index, GM_CTL_ITEM_TYPE_UNLOCK}, UiIconGetUnlockImage(index));
    stage.ui.Wait(1);
    EXPECT_EQ(stage.ui.Audit(), "");
    stage.Photograph("RootItemIcons");
}
