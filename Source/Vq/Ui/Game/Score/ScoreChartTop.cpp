#include "Vq/Ui/Game/Score/ScoreChartTop.h"

#include "Engine/Controls/Scroll/CtlScroll.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Score/Assets.h"

namespace {

struct ScoreType {
    uint32_t type;
    TextId name;
};
constexpr ScoreType TYPES[] = {
    {2, TEXT_SCORE_TOTAL.id}, {0, TEXT_SCORE_DAMAGE.id}, {1, TEXT_SCORE_HEALING.id}};
static_assert(std::size(TYPES) == CHAR_SCORES_TEAM);

size_t s_chosenType = 0;  // kept for the next time the window opens

class CScoreChart final : public CUiPanel {
    enum { HISTORY, TYPE, SCROLL };
    static constexpr int32_t LINE = 32, PAGE = 128;

public:
    void OnFrameCreate() {
        Create(TYPE, UiCtlDropListProc(), FRAME_STYLE_MEASURED);
        for (const ScoreType& type : TYPES) CtlDropListAddItem(Child(TYPE), TextEncodeId(type.name));
        CtlDropListSelect(Child(TYPE), s_chosenType);
        Create(HISTORY, ScoreHistoryProc(TYPES[s_chosenType].type), FRAME_STYLE_PARENT_LAYOUT);
        Create(SCROLL, UiCtlScrollProc(), FRAME_STYLE_MEASURED | CTL_SCROLL_STYLE_HORIZONTAL);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(SCORE_HISTORY_MSG_SHOW_TEAM, [&](const ScoreHistoryTeam& team) {
            FrameSendMsg(Child(HISTORY), SCORE_HISTORY_MSG_SHOW_TEAM, team);
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TYPE, CTL_DROPLIST_NOTIFY_SELECTED, [&](size_t index) {
            s_chosenType = index;
            FrameSendMsg(Child(HISTORY), SCORE_HISTORY_MSG_SET_TYPE, TYPES[index].type);
        });
        notify.On(SCROLL, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { ScrollTo(GetPosition() + LINE); });
        notify.On(SCROLL, CTL_SCROLL_NOTIFY_LINE_BACK, [&] { ScrollTo(GetPosition() - LINE); });
        notify.On(SCROLL, CTL_SCROLL_NOTIFY_PAGE_FORWARD, [&] { ScrollTo(GetPosition() + PAGE); });
        notify.On(SCROLL, CTL_SCROLL_NOTIFY_PAGE_BACK, [&] { ScrollTo(GetPosition() - PAGE); });
        notify.On(SCROLL, CTL_SCROLL_NOTIFY_POSITION, [&](int32_t position) { ScrollTo(position); });
        notify.On(HISTORY, SCORE_HISTORY_NOTIFY_OVERFLOW, [&](uint32_t overflow) {
            const int32_t end = static_cast<int32_t>(overflow) + LINE;
            const int32_t before = CtlScrollGetRange(Child(SCROLL)).max;
            if (end == before) return;
            // If the newest scores are in view, the chart scrolls along with them.
            const bool follows = GetPosition() + LINE >= before;
            CtlScrollSetRange(Child(SCROLL), {0, end});
            ScrollTo(!overflow ? 0 : follows ? end : GetPosition());
        });
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 6;
        margins.PlaceRow(Child(TYPE));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.PlaceBottomRow(Child(SCROLL));
        margins.Shrink(gap, FRAME_MARGINS_BOTTOM);
        margins.Place(Child(HISTORY), FRAME_MARGINS_FILL);
    }

private:
    int32_t GetPosition() const { return CtlScrollGetPos(Child(SCROLL)); }
    void ScrollTo(int32_t position) const {
        CtlScrollSetPos(Child(SCROLL), position);
        FrameSendMsg(Child(HISTORY), SCORE_HISTORY_MSG_SET_SCROLL, static_cast<uint32_t>(GetPosition()));
    }
};

}  // namespace

constinit const TFrameProc<> ScoreChartTopProc = FrameProcOf<CScoreChart>("ScoreChartTop");
