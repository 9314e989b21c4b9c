// A page of the board of feats, and its rows.
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Feat/FeatParts.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

namespace {

constexpr uint32_t MEDALS = 3;  // for the first ranks

class CFeatEntry final : public CUiPanel {
    enum { RANK, SCORE, NAME, MEDAL };

public:
    void OnFrameCreate(const FeatPlace& place) {
        m_place = place;
        const int32_t textStyle = place.rank == 0       ? TEXT_STYLE_HEADER2
                                  : place.rank < MEDALS ? TEXT_STYLE_HEADER1
                                                        : FRAME_TEXT_STYLE_DEFAULT;
        const UiPanelText look = {.textStyle = textStyle,
                                  .color = UI_COLOR_TEXT,
                                  .styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_SINGLE_LINE};
        if (place.rank < MEDALS)
            Create(MEDAL, CtlImageListProc({UiArtGetImages<PICTURE_FEAT_RANKS>(), place.rank}));
        else
            AddText(RANK, TextEncodeId(TEXT_FEAT_RANK, place.rank + 1), look);
        AddText(SCORE, TEXT_ID_EMPTY, look);
        AddText(NAME, TEXT_ID_EMPTY, look);
        Refresh();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_ROW_MSG_REFRESH, [&] { Refresh(); });
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {20, 4, 20, 4}; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr uint32_t faint = 0x20FFFFFF;
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND) && m_place.rank % 2 == 0)
            FrameAddColor(m_frame, update.frameRect, faint, FRAME_CONTENT_BACKGROUND);
    }
    // The tip opens towards the screen's middle.
    void OnFrameRect(const FrameMsgRectChanged&) override {
        const RectF rect = FrameGetScreenRect(m_frame);
        const bool isRight = rect.x0 + rect.x1 > FrameGetScreenSize().x;
        FrameSetTipPlacement(m_frame, isRight ? FRAME_TIP_LEFT : FRAME_TIP_RIGHT,
                             isRight ? FRAME_TIP_RIGHT : FRAME_TIP_LEFT);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure(available, desired);
        desired.y = std::max(desired.y, FrameGetTextStyleHeight(TEXT_STYLE_BANNER_SUB));
    }
    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t next = FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        constexpr float rankWidth = 40, scoreWidth = 90, gap = 4;
        if (Child(MEDAL)) {
            const float side = m_place.rank == 0 ? 32 : 24, inset = (rankWidth - side) / 2;
            margins.Shrink(inset, FRAME_MARGINS_LEFT);
            margins.Place(Child(MEDAL), next, {FrameExactly(side), FrameExactly(side)});
            margins.Shrink(inset + gap, FRAME_MARGINS_LEFT);
        } else {
            margins.Place(Child(RANK), next, {.width = FrameExactly(rankWidth)});
            margins.Shrink(gap, FRAME_MARGINS_LEFT);
        }
        margins.Place(Child(SCORE), next, {.width = FrameExactly(scoreWidth)});
        margins.Shrink(gap, FRAME_MARGINS_LEFT);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

private:
    // An open tip stays open.
    void Refresh() const {
        const MissionFeat* feat = MissionCliGetFeat(m_place.board, m_place.category, m_place.rank);
        if (!feat) return;
        CtlTextSetCodedText(Child(SCORE), TextEncodeId(TEXT_ID_NUMBER, feat->score));
        CtlTextSetCodedText(Child(NAME), feat->name);
        if (!feat->hasDetail)
            FrameClearTip(m_frame);
        else if (!FrameHasTip(m_frame))
            FrameSetTip(m_frame, 0, FeatDetailProc(m_place));
    }

    FeatPlace m_place = {};
};

class CFeatCategory final : public CUiPanel {
    enum { HEADING, FEATS };

public:
    void OnFrameCreate(uint32_t category) {
        m_category = category;
        Create(HEADING, UiCtlTextProc(TextEncodeId(FEAT_CATEGORY_TEXTS[category].heading)),
               FRAME_STYLE_MEASURED | CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER);
        Create(FEATS, CtlFrameListProc(), FRAME_STYLE_MEASURED);
        FrameRegisterMsg(m_frame, UI_MSG_MISSION_FEAT);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FEAT_CATEGORY_MSG_SET_BOARD, [&](uint32_t board) {
            if (std::exchange(m_board, board) != board) CtlFrameListClear(Child(FEATS));
            List();
        });
        msg.On(UI_MSG_MISSION_FEAT, [&](const UiFeatList& list) {
            if (list.board == m_board && list.category == m_category) List();
        });
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(HEADING));
        margins.PlaceRow(Child(FEATS));
    }

private:
    void List() const {
        TArray<uint32_t> ranks;
        while (MissionCliGetFeat(*m_board, m_category, static_cast<uint32_t>(ranks.Count())))
            ranks.Add(static_cast<uint32_t>(ranks.Count()));
        GmListFollow(Child(FEATS), ranks, [&](uint32_t rank) {
            return FeatEntryProc({*m_board, m_category, rank});
        });
    }

    uint32_t m_category = 0;
    std::optional<uint32_t> m_board;
};

}  // namespace

constinit const TFrameProc<uint32_t> FeatCategoryProc = FrameProcOf<CFeatCategory>("FeatCategory");
constinit const TFrameProc<FeatPlace> FeatEntryProc = FrameProcOf<CFeatEntry>("FeatEntry");
