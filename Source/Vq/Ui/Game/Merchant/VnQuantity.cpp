#include "Vq/Ui/Game/Merchant/VnQuantity.h"

#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/Ui/Controls/UiAmount.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Merchant/Assets.h"

namespace {

class CQuantity final : public CUiPanel {
    enum : uint32_t { EDIT, SPINNER, LABEL };

public:
    void OnFrameCreate() {
        AddText(LABEL, TEXT_VN_QUANTITY, {.styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtLabel"});
        m_quantity.AddBox({EDIT, SPINNER, u"Edit", u"Spinner"});
        FrameSetForm(m_frame, u"VnQuantity");
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(VN_QUANTITY_MSG_GET_VALUE, [&](uint32_t& value) { value = m_quantity.Get(); });
        msg.On(VN_QUANTITY_MSG_IS_VALID, [&](bool& isValid) { isValid = m_quantity.IsValid(); });
        msg.On(VN_QUANTITY_MSG_SET_MAX, [&](uint32_t max) { m_quantity.SetMax(max); });
        msg.On(VN_QUANTITY_MSG_SET_VALUE, [&](uint32_t value) { m_quantity.Set(value); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (m_quantity.Take(notify)) FrameNotify(m_frame, VN_QUANTITY_NOTIFY_CHANGED, m_quantity.Get());
        for (const auto* done : {&CTL_EDIT_NOTIFY_ENTER, &CTL_EDIT_NOTIFY_ESCAPE, &CTL_EDIT_NOTIFY_TAB})
            notify.On(EDIT, *done, [] { FrameSetFocus({}); });
    }

private:
    CUiAmount m_quantity{m_frame, 1};
};

}  // namespace

constinit const TFrameProc<> VnQuantityProc = FrameProcOf<CQuantity>("VnQuantity");
