#include "Base/File/File.h"
#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"
#include "Vq/Ui/Pregame/Stage/PreStage.h"

namespace {

CPreStage* s_stage;

class CHost final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return {};
    }
    void OnFrameCreate() { (s_stage = &m_stage)->Start(); }
    void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
        if (notify.IsOfEngine()) return;
        m_stage.OnSelectionNotify(notify);
        notify.SetHandled();
    }
    void OnMessage(FrameMsg& msg) override { m_stage.OnMessage(msg); }

private:
    CPreStage m_stage{m_frame};
};
constinit const TFrameProc<UiPregameParams> HostProc = FrameProcOf<CHost>("Host");

uint32_t MakeAppearance(uint32_t height) {
    return CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, 2) |
           CharDataAppearanceSet(CHAR_APPEARANCE_HEIGHT, height);
}

}  // namespace

TEST(PreStage, ANewcomerTakesAFreeSlotAndOutlastsTheCards) {
    CClientStage client({.screens = {.pregame = &HostProc}});
    const FrameId host = client.ui.Find("Host");
    const NetCharacterInfo ada = client.MakeCharacter(u"Ada Quill").info;
    const auto figure = std::make_shared<UiChModel>();
    FrameNotify(host, UI_CHAR_SELECT_NOTIFY_CARD_ADDED, {ada, figure});
    FrameNotify(host, UI_CHAR_SELECT_NOTIFY_CARD_ADDED);
    FrameNotify(host, UI_CHAR_SELECT_NOTIFY_SELECTED, ada.name.View());

    // The second scene has all figures made anew.
    for (const uint32_t scene : {1, 3}) {
        PrefSetValue(PREF_VALUE_PREGAME_SCENE, scene);
        s_stage->ChooseScene();
        client.ui.Wait(0.1f);
        EXPECT_GT(figure->GetHeights().current, 60);
    }

    s_stage->BeginCreation(0);
    EXPECT_EQ(s_stage->GetCreationSlot(), 1u);
    EXPECT_EQ(s_stage->GetCreationScreenRange(), Coord2f{});
    FrameNotify(host, UI_CHAR_SELECT_NOTIFY_CARDS_CLEARED);
    s_stage->SetCreationAppearance(MakeAppearance(8));
    client.ui.Wait(0.1f);
    const float smallest = s_stage->GetCreationHeight();
    s_stage->SetCreationAppearance(MakeAppearance(7));
    EXPECT_GT(s_stage->GetCreationHeight(), smallest * 1.1f);
    EXPECT_EQ(CpsGetSummary()->appearance, MakeAppearance(7));

    s_stage->SetCameraMode(PRE_CAMERA_BODY);
    const auto [low, high] = s_stage->GetCreationScreenRange();
    EXPECT_TRUE(0 < low && low < high && high < 1) << low << " " << high << " " << smallest;

    s_stage->EndCreation();
    EXPECT_FALSE(CpsGetSummary());
}

TEST(PreSlot, WaitsForMissingArmourInABeginnersClothes) {
    const CClientStage client({.screens = {}});
    const auto chest = static_cast<uint16_t>(ConstOutfitGetPiece(2, OUTFIT_GRAND, OUTFIT_CHEST));
    const FileId file = CpsDataGetItem(chest)->GetFile(CHAR_SEX_MALE, CPS_FILE_DRESS);
    const ByteArray bytes = *FileRead(file);
    ASSERT_TRUE(FileDelete(file));

    PreSlot slot = {u"Ada Quill",
                    std::make_shared<UiChModel>(),
                    {.appearance = MakeAppearance(0), .chapter = 0, .items = {{chest}}}};
    slot.Build();
    // The test fails if the composite misses a file.
    CpsUpdatePending();
    slot.Poll();
    EXPECT_TRUE(slot.awaitsFiles);
    ASSERT_TRUE(FileWrite(file, bytes));
    slot.Poll();
    EXPECT_FALSE(slot.awaitsFiles);
}

TEST(UiCharModel, ShowsOnlyWhatCanBeHeldAndIsNotHidden) {
    CClientStage client;
    client.Play();
    ASSERT_TRUE(ItemsGive(client.GetPlayer(), {WareOfArms(ITEM_TYPE_BOW, 50)}));
    client.Settle();
    const auto find = [](EItemType type) {
        ItemId item = 1;
        while (item < 10'000 && !(ItemCliValidate(item) && ItemCliGetData(item).type == type)) ++item;
        return item;
    };
    const ItemId sword = find(ITEM_TYPE_SWORD), shield = find(ITEM_TYPE_SHIELD), bow = find(ITEM_TYPE_BOW);
    const HComposite composite =
        CpsCreatePlayer(0, CPS_RESOLUTION_FULL, CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, 1), {});
    std::array<uint32_t, ITEM_EQUIP_SLOTS> items = {0, shield};
    for (const auto& [given, inHand, onArm] :
         {std::array{sword, sword, shield}, {bow, bow, 0}, {99'999, 0, shield}}) {
        items[ITEM_EQUIP_PRIMARY_HAND] = given;
        UiCharModelSetEquipSlot(composite, items, {}, ITEM_EQUIP_PRIMARY_HAND);
        EXPECT_EQ(CpsGetSlotItem(composite, ITEM_EQUIP_PRIMARY_HAND), inHand);
        EXPECT_EQ(CpsGetSlotItem(composite, ITEM_EQUIP_SECONDARY_HAND), onArm);
    }
    items[ITEM_EQUIP_HELM] = find(ITEM_TYPE_HELM);
    for (const uint32_t flags : {0u, uint32_t{UI_CHAR_MODEL_HIDE_HELM}}) {
        UiCharModelSetEquipSlot(composite, items, {}, ITEM_EQUIP_HELM, flags);
        EXPECT_EQ(CpsGetSlotItem(composite, ITEM_EQUIP_HELM), flags ? 0 : items[ITEM_EQUIP_HELM]);
    }
}
