#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Char/CharData.h"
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
        if (notify.GetId() < FRAME_NOTIFY_EX) return;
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
