#include "Vq/Ui/Game/Merchant/VnQuantity.h"

#include "Base/Rtl/Str.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Merchant/Assets.h"

namespace {

class CQuantity final : public CUiPanel {
    enum : uint32_t { EDIT, SPINNER, LABEL };

public:
    void OnFrameCreate(const VnQuantity& quantity) {
        constexpr uint32_t digits = 10;
        m_quantity = quantity;
        AddText(LABEL, TEXT_VN_QUANTITY, {.styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtLabel"});
        CtlEditSetMaxLength(Create(EDIT, UiCtlEditProc(), CTL_EDIT_STYLE_NUMERIC, u"Edit"), digits);
        CtlScrollSetRange(Create(SPINNER, UiCtlScrollProc(), CTL_SCROLL_STYLE_BUTTONS_ONLY, u"Spinner"),
                          {0, 1});
        FrameSetForm(m_frame, u"VnQuantity");
        Write();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(VN_QUANTITY_MSG_GET_VALUE, [&](uint32_t& value) { value = m_quantity.value; });
        msg.On(VN_QUANTITY_MSG_SET_STEP, [&](uint32_t step) { m_quantity.step = std::max(step, 1u); });
        // The maximum is set after each change, so also while the player is typing: his text stays if it can.
        msg.On(VN_QUANTITY_MSG_SET_MAX, [&](uint32_t max) {
            m_quantity.max = max;
            if (Set(m_quantity.value)) Write();
        });
        msg.On(VN_QUANTITY_MSG_SET_VALUE, [&](uint32_t value) {
            Set(value);
            Write();
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t value = m_quantity.value, step = m_quantity.step;
        notify.On(EDIT, CTL_EDIT_NOTIFY_CHANGED, [&] {
            const std::u16string text = CtlEditGetText(Child(EDIT));
            std::u16string_view digits = text;
            Change(StrToUnsigned(digits).value_or(0));
        });
        notify.On(EDIT, CTL_EDIT_NOTIFY_BLUR, [&] { Write(); });
        for (const auto done : {CTL_EDIT_NOTIFY_ENTER, CTL_EDIT_NOTIFY_ESCAPE, CTL_EDIT_NOTIFY_TAB})
            notify.On(EDIT, done, [] { FrameSetFocus({}); });
        // A scroll bar's lower button scrolls forward. Here it lowers the quantity.
        notify.On(SPINNER, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] {
            Change(value > step ? value - step : step);
            Write();
        });
        notify.On(SPINNER, CTL_SCROLL_NOTIFY_LINE_BACK, [&] {
            Change(uint64_t{value} + step);
            Write();
        });
    }

private:
    uint32_t Clamp(uint64_t value) const {
        const uint32_t step = m_quantity.step, max = m_quantity.max;
        if (value > max) return max;
        return static_cast<uint32_t>(value < step ? step : value - value % step);
    }

    // Returns whether the value has changed.
    bool Set(uint64_t value) {
        const uint32_t allowed = Clamp(value);
        return std::exchange(m_quantity.value, allowed) != allowed;
    }
    void Change(uint64_t value) {
        if (Set(value)) FrameNotify(m_frame, VN_QUANTITY_NOTIFY_CHANGED, m_quantity.value);
    }
    void Write() const {
        const std::u16string text = StrPrintf(u"%u", m_quantity.value);
        if (CtlEditGetText(Child(EDIT)) != text) CtlEditSetText(Child(EDIT), text);
    }

    VnQuantity m_quantity;
};

}  // namespace

constinit const TFrameProc<VnQuantity> VnQuantityProc = FrameProcOf<CQuantity>("VnQuantity");
