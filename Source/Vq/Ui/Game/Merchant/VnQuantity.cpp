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
    void OnFrameCreate() {
        constexpr size_t digits = 9;
        AddText(LABEL, TEXT_VN_COUNT.id,
                {.styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_RIGHT, .name = u"TxtLabel"});
        CtlEditSetMaxLength(Create(EDIT, UiCtlEditProc(), CTL_EDIT_STYLE_NUMERIC, u"Edit"), digits + 1);
        CtlScrollSetRange(Create(SPINNER, UiCtlScrollProc(), CTL_SCROLL_STYLE_BUTTONS_ONLY, u"Spinner"),
                          {0, 1});
        FrameSetForm(m_frame, u"VnQuantity");
        Set(1);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(VN_QUANTITY_MSG_GET_VALUE, [&](uint32_t& value) { value = m_value; });
        msg.On(VN_QUANTITY_MSG_SET_MAX, [&](uint32_t max) {
            m_max = max;
            if (m_value > max) Set(max);
        });
        msg.On(VN_QUANTITY_MSG_SET_VALUE, [&](uint32_t value) { Set(value); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t before = m_value;
        // What is typed stays until the player leaves the box, since he may not be done.
        notify.On(EDIT, CTL_EDIT_NOTIFY_CHANGED, [&] {
            const std::u16string text = CtlEditGetText(Child(EDIT));
            std::u16string_view digits = text;
            m_value = Clamp(StrToUnsigned(digits).value_or(0));
        });
        notify.On(EDIT, CTL_EDIT_NOTIFY_BLUR, [&] { Set(m_value); });
        for (const auto* done : {&CTL_EDIT_NOTIFY_ENTER, &CTL_EDIT_NOTIFY_ESCAPE, &CTL_EDIT_NOTIFY_TAB})
            notify.On(EDIT, *done, [] { FrameSetFocus({}); });
        // A scroll bar's lower button scrolls forward. Here it lowers the quantity.
        notify.On(SPINNER, CTL_SCROLL_NOTIFY_LINE_FORWARD, [&] { Set(m_value - 1); });
        notify.On(SPINNER, CTL_SCROLL_NOTIFY_LINE_BACK, [&] { Set(m_value + 1); });
        if (m_value != before) FrameNotify(m_frame, VN_QUANTITY_NOTIFY_CHANGED, m_value);
    }

private:
    uint32_t Clamp(uint32_t value) const { return std::min(std::max(value, 1u), m_max); }
    void Set(uint32_t value) {
        m_value = Clamp(value);
        // What says the right thing already keeps its cursor.
        const std::u16string text = StrPrintf(u"%u", m_value);
        if (CtlEditGetText(Child(EDIT)) != text) CtlEditSetText(Child(EDIT), text);
    }

    uint32_t m_value = 1, m_max = 1;
};

}  // namespace

constinit const TFrameProc<> VnQuantityProc = FrameProcOf<CQuantity>("VnQuantity");
