#include "Vq/Ui/Game/Merchant/VnUnlockPage.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"

void CVnUnlockPage::AddCosts(const Heights& heights) {
    m_heights = heights;
    AddText(POINTS, TEXT_ID_EMPTY, {.color = UI_COLOR_GOLD});
    AddText(COST, TEXT_ID_EMPTY);
    FrameRegisterMsg(m_frame, UI_MSG_ACCOUNT_FEATURE_ADDED, UI_MSG_CHAR_STAT_CHANGED);
}
void CVnUnlockPage::AddCredits() const {
    FrameAddClass(AddMarkup(CREDITS, TEXT_ID_EMPTY), UiCtlPanelProc().WithFlags(UI_CTL_PANEL_GLOW));
}

void CVnUnlockPage::AddFilter(const FrameRecipe& button, bool isChosen) {
    const uint32_t filter = m_filterCount++;
    CtlBtnSetChecked(
        Create(FIRST_FILTER + filter, button, CTL_BTN_STYLE_RADIO | (filter ? 0 : CTL_BTN_STYLE_GROUP),
               StrPrintf(u"BtnFilter%u", filter)),
        isChosen);
}

void CVnUnlockPage::OnPageNotify(FrameNotifyMsg& notify) {
    const uint32_t filter = notify.childCode - FIRST_FILTER;
    if (filter < m_filterCount)
        notify.On(notify.childCode, CTL_BTN_NOTIFY_CHECKED, [&] { ChooseFilter(filter); });
}

bool CVnUnlockPage::CanAct() const {
    const auto [kind, points] = GetPrice();
    return VnRewardCanPay(kind, points);
}

void CVnUnlockPage::ShowState() {
    const auto [kind, points] = GetPrice();
    CtlTextSetCodedText(Child(POINTS), VnRewardFormatPoints());
    if (Child(CREDITS)) CtlTextMlSetCodedText(Child(CREDITS), VnRewardFormatCredits(kind));
    FrameShow(Child(COST), kind != VN_REWARD_NONE);
    if (kind != VN_REWARD_NONE) {
        CtlTextSetCodedText(Child(COST), VnRewardFormatCost(kind, points));
        CtlTextSetColor(Child(COST), VnRewardCanPay(kind, points) ? UI_COLOR_GOLD : UI_COLOR_ERROR);
    }
    FrameInvalidateLayout(m_frame);
}

void CVnUnlockPage::OnFrameLayout(const FrameMsgLayout& layout) {
    constexpr float gap = 4, filterLength = 32;
    const float line = FrameGetFontHeight(m_frame);
    CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
    margins.PlaceRow(Child(HELP));
    margins.Shrink(line, FRAME_MARGINS_TOP);
    margins.Place(Child(POINTS), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_Y);
    margins.Shrink(gap, FRAME_MARGINS_TOP);
    if (m_filterCount) {
        const auto count = static_cast<float>(m_filterCount);
        const float spare = std::max(layout.size.x / count - filterLength, 0.0f);
        CFrameMargins row = margins;
        for (uint32_t filter = 0; filter < m_filterCount; ++filter) {
            row.Place(Child(FIRST_FILTER + filter),
                      FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(filterLength), FrameExactly(filterLength)});
            row.Shrink(std::floor(std::min(gap, spare)), FRAME_MARGINS_LEFT);
        }
        margins.Shrink(filterLength + gap, FRAME_MARGINS_TOP);
    }

    UiCtlBtnPlaceRow(margins, {Child(EXIT), Child(ACT)}, 0, FrameAtLeast(100));
    // A hidden price keeps its room, so that the list doesn't jump.
    margins.Place(Child(COST), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_Y,
                  {.height = FrameAtLeast(line)});
    margins.Shrink(5, FRAME_MARGINS_BOTTOM);

    if (Child(CREDITS)) {
        const RectF& room = margins.GetRect();
        const float credits = FrameMeasure(Child(CREDITS), room.Size()).y + gap / 2;
        const float detail = m_heights.detail ? m_heights.detail + DETAIL_GAP : 0;
        const bool hasCredits =
            VnRewardHasCredits() && room.Height() >= credits + detail + m_heights.leastList;
        FrameShow(Child(CREDITS), hasCredits);
        if (hasCredits) {
            margins.PlaceBottomRow(Child(CREDITS));
            margins.Shrink(gap / 2, FRAME_MARGINS_BOTTOM);
        }
    }
    PlaceList(margins, m_heights.detail, m_heights.leastList);
}
