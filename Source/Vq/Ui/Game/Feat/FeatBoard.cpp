#include "Vq/Ui/Game/Feat/FeatBoard.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Feat/FeatParts.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"

namespace {

class CFeatBoard final : public CUiPanel {
    enum { DESCRIPTION, PAGES };

public:
    void OnFrameCreate() {
        AddMarkup(DESCRIPTION, TEXT_ID_EMPTY);
        const FrameId pages = Create(PAGES, UiCtlTabPageProc(), FRAME_STYLE_MEASURED);
        for (uint32_t category = 0; category < FEAT_CATEGORIES; ++category)
            CtlPageAddPage(pages, TextEncodeId(FEAT_CATEGORY_TEXTS[category].name),
                           CTL_VIEW_STYLE_SCROLL_ON_RIGHT, category,
                           UiCtlViewProc({0, FeatCategoryProc(category)}));
        FrameRegisterMsg(m_frame, UI_MSG_OPEN_FEAT_BOARD);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_OPEN_FEAT_BOARD, [&](const UiAgentValue& board) {
            if (board.value < FEAT_BOARDS) Show(board.agent, board.value);
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(PAGES, CTL_PAGE_NOTIFY_SHOWN, [&] { Request(); });
    }
    void OnFrameTimer(const FrameMsgTimer&) override { Request(); }

    void Arrange(CFrameMargins& margins) override {
        if (FrameIsShown(Child(DESCRIPTION))) {
            margins.PlaceRow(Child(DESCRIPTION));
            margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        }
        margins.Place(Child(PAGES), FRAME_MARGINS_FILL);
    }

private:
    void Show(AgentId teller, uint32_t board) {
        m_board = board;
        if (AvValidate(teller)) FrameSetTitle(m_frame, CharCliAgentGetName(teller));
        const TextId description = ConstFeatGet(board).description;
        FrameShow(Child(DESCRIPTION), description != TEXT_ID_NONE);
        CtlTextMlSetCodedText(Child(DESCRIPTION), TextEncodeId(description));
        for (uint32_t category = 0; category < FEAT_CATEGORIES; ++category)
            FrameSendMsg(CtlPageGetPage(Child(PAGES), category), FEAT_CATEGORY_MSG_SET_BOARD, board);
        Request();
    }

    // Asks for the shown page now, and again at intervals.
    void Request() const {
        constexpr float seconds = 30;
        if (!m_board) return;
        const uint32_t category = CtlPageGetCurrent(Child(PAGES)).value_or(0);
        MissionCliRequestFeat(static_cast<uint16_t>(*m_board), static_cast<uint8_t>(category));
        FrameRestartTimer(m_frame, 0, seconds);
    }

    std::optional<uint32_t> m_board;
};

}  // namespace

constinit const TFrameProc<> FeatBoardProc = FrameProcOf<CFeatBoard>("FeatBoard");

void FeatBoardJoin(IGmView& view) {
    view.On(UI_MSG_OPEN_FEAT_BOARD, [&](const UiAgentValue& board) {
        if (!view.children.Has(DLG_FEAT_BOARD))
            GmSend(view.OpenDialog(DLG_FEAT_BOARD), UI_MSG_OPEN_FEAT_BOARD, board);
    });
}
