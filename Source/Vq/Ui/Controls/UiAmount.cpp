#include "Vq/Ui/Controls/UiAmount.h"

#include "Base/Rtl/Str.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"

namespace {

// More than there ever is, so that no digit is refused which would leave a valid amount.
constexpr size_t DIGITS = 7;

}  // namespace

void UiAmountMark(FrameId edit, bool isTooMuch) {
    static constexpr std::array<uint32_t, DIGITS> wrong = {1, 1, 1, 1, 1, 1, 1};
    CtlEditSetCharAttributes(edit, isTooMuch ? wrong : std::span<const uint32_t>());
}

void CUiAmount::AddBox(const UiAmountBox& box) {
    m_boxes.Add(box);
    const FrameId edit =
        FrameCreate(m_window, CTL_EDIT_STYLE_NUMERIC, box.edit, UiCtlEditProc(), box.editName);
    CtlEditSetMaxLength(edit, DIGITS + 1);
    CtlEditSetHint(edit, TextEncodeId(TEXT_ID_NUMBER, 0));
    const FrameId spinner =
        FrameCreate(m_window, CTL_SCROLL_STYLE_BUTTONS_ONLY, box.spinner, UiCtlScrollProc(), box.spinnerName);
    CtlScrollSetRange(spinner, {0, 1});
}

bool CUiAmount::Take(const FrameNotifyMsg& notify) {
    return std::ranges::any_of(m_boxes, [&](const UiAmountBox& box) {
        // A scroll bar's lower button scrolls forward. Here it lowers the amount.
        return notify.On(box.edit, CTL_EDIT_NOTIFY_CHANGED, [&] { Mark(); }) ||
               notify.On(box.spinner, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { Step(-int64_t{box.worth}); }) ||
               notify.On(box.spinner, CTL_SCROLL_NOTIFY_LINE_BACK, [&] { Step(box.worth); });
    });
}

void CUiAmount::Step(int64_t change) {
    const int64_t amount = std::min<int64_t>(Get() + change, m_max);
    if (amount >= m_min) Set(static_cast<uint32_t>(amount));
}

// A box that already has the right text isn't written, and keeps its cursor.
void CUiAmount::Set(uint32_t amount) {
    for (const UiAmountBox& box : m_boxes) {
        const uint32_t count = amount / box.worth;
        const std::u16string text = count ? StrPrintf(u"%u", count) : u"";
        if (CtlEditGetText(GetEdit(box)) != text) CtlEditSetText(GetEdit(box), text);
        amount %= box.worth;
    }
    Mark();
}

void CUiAmount::SetMax(uint32_t max) {
    m_max = max;
    Mark();
}

uint32_t CUiAmount::Get() const {
    uint64_t amount = 0;
    for (const UiAmountBox& box : m_boxes) {
        const std::u16string text = CtlEditGetText(GetEdit(box));
        std::u16string_view digits = text;
        amount += uint64_t{StrToUnsigned(digits).value_or(0)} * box.worth;
    }
    return static_cast<uint32_t>(std::min<uint64_t>(amount, UINT32_MAX));
}

FrameId CUiAmount::GetEdit(const UiAmountBox& box) const { return FrameGetChild(m_window, box.edit); }

void CUiAmount::Mark() const {
    for (const UiAmountBox& box : m_boxes) UiAmountMark(GetEdit(box), IsTooMuch());
}
