#include "Vq/Ui/Game/Panels/GmCtlEdit.h"

#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"

namespace {

class CEdit final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlEditProc(); }

    void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
        notify.On(CTL_EDIT_NOTIFY_ENTER, [&] { LeaveUnless(GM_CTL_EDIT_KEEP_ON_ENTER); });
        notify.On(CTL_EDIT_NOTIFY_ESCAPE, [&] { LeaveUnless(GM_CTL_EDIT_KEEP_ON_ESCAPE); });
        notify.On(CTL_EDIT_NOTIFY_TAB, [&] { LeaveUnless(GM_CTL_EDIT_KEEP_ON_TAB); });
    }

private:
    void LeaveUnless(uint32_t flag) const {
        if (!(GetClassFlags() & flag)) FrameSetFocus({});
    }
};

}  // namespace

constinit const TFrameProc<> GmCtlEditProc = FrameProcOf<CEdit>("GmCtlEdit");
