#include "Vq/Ui/Game/Credits/Credits.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Credits/Assets.h"
#include "Vq/Ui/Game/Credits/CreditsCategory.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

namespace {

void ListChapter(FrameId list, uint32_t chapter) {
    CtlFrameListClear(list);
    for (uint32_t code = 0; const CreditsData& credits : ConstCreditsGet(chapter))
        CtlFrameListAddItem(list, 0, code++, CreditsCategoryProc(credits));
}

class CCreditsWindow final : public CUiPanel {
    enum { CREDITS, CHAPTER };

public:
    void OnFrameCreate() {
        FrameSetTitle(m_frame, TextEncodeId(TEXT_CREDITS_TITLE));
        AddList(CREDITS);
        Create(CHAPTER, UiCtlDropListProc(), FRAME_STYLE_MEASURED);
        for (uint32_t chapter = 1; chapter < CHAPTERS; ++chapter)
            CtlDropListAddItem(Child(CHAPTER), TextEncodeId(ConstChapterGetText3(chapter)), chapter);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CREDITS_MSG_SET_CHAPTER, [&](uint32_t chapter) {
            CtlDropListSelect(Child(CHAPTER), chapter - 1);
            ListChapter(Child(CREDITS), chapter);
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CHAPTER, CTL_DROPLIST_NOTIFY_SELECTED, [&](size_t index) {
            ListChapter(Child(CREDITS), CtlDropListGetItemData<uint32_t>(Child(CHAPTER), index));
        });
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(CHAPTER));
        margins.Place(Child(CREDITS), FRAME_MARGINS_FILL);
    }
};

class CCreditsRoll final : public CUiPanel {
    enum { CREDITS };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameIgnoreMouse(Create(CREDITS, CtlFrameListProc(), FRAME_STYLE_PARENT_LAYOUT));
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CREDITS_MSG_SET_CHAPTER, [&](uint32_t chapter) { ListChapter(Child(CREDITS), chapter); });
    }

    // The credits begin below the lower edge.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float height = FrameMeasure(Child(CREDITS), {layout.size.x, 0}).y;
        FrameSetPosSize(Child(CREDITS), {0, -height}, {layout.size.x, height});
        m_way = layout.size.y + height;
    }
    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        constexpr float unitsPerSecond = 16;
        if (!m_way) return;  // nothing is laid out while the game is minimised
        m_passed += unitsPerSecond * update.rawSeconds;
        m_passed > *m_way ? FrameDestroy(m_frame) : FrameSetScrollOffset(m_frame, {0, m_passed});
    }

private:
    float m_passed = 0;
    std::optional<float> m_way;
};

}  // namespace

constinit const TFrameProc<> CreditsWindowProc = FrameProcOf<CCreditsWindow>("CreditsWindow");
constinit const TFrameProc<> CreditsRollProc = FrameProcOf<CCreditsRoll>("CreditsRoll");

void CreditsJoin(IGmView& view) {
    view.On(UI_MSG_CREDITS_DIALOG, [&] {
        constexpr uint32_t chapter = CHAPTERS - 1;
        constexpr uint32_t windowFlags =
            UI_CTL_DLG_CLOSE | UI_CTL_DLG_TITLE | UI_CTL_DLG_PIN | UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y;
        if (view.children.Has(CONTROL_CREDITS_DIALOG)) return;
        const FrameId credits = view.children.ReplaceWithWindow(CONTROL_CREDITS_DIALOG, CreditsWindowProc(),
                                                                FRAME_STYLE_POPUP, windowFlags);
        FrameSetDefaultSize(credits, {300, 300});
        FrameSetPosSize(credits, {362, 234}, {300, 300});
        FrameSendMsg(credits, CREDITS_MSG_SET_CHAPTER, chapter);
    });
    view.On(UI_MSG_MISSION_CREDITS, [&](uint32_t chapter) {
        if (!view.children.Has(CONTROL_CREDITS))
            FrameSendMsg(
                view.children.Create(CONTROL_CREDITS, CreditsRollProc(), {FRAME_STYLE_FILL_PARENT, -5}),
                CREDITS_MSG_SET_CHAPTER, chapter);
    });
}
