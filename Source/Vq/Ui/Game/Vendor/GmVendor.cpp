#include "Vq/Ui/Game/Vendor/GmVendor.h"

#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"

namespace {

// Services of one merchant share a window, but for the large ones. Its user data says which it is.
FrameId OpenVendor(IGmView& view, const VnServiceParam& param) {
    const bool isLarge =
        param.service == CHAR_TRANSACTION_GUILD_REGISTER || param.service == CHAR_TRANSACTION_GUILD_TABARD;
    if (const FrameId open = view.children.Get(DLG_VENDOR); open && !isLarge && !FrameGetUserData<bool>(open))
        return open;
    view.CloseDialog(DLG_VENDOR);
    const FrameId frame = view.OpenDialog(DLG_VENDOR);
    if (!frame) return {};
    FrameSetUserData(frame, isLarge);
    FrameSetForm(view.frame, isLarge ? u"GmView-Vendor-Big" : u"GmView-Vendor");
    if (isLarge)
        FrameSetClassFlags(frame, UiCtlDlgProc, UI_CTL_DLG_NO_PLACE_BROADCAST, 0);
    else
        GmViewApplyWindowPref(frame, true, true, PREF_WINDOW_VENDOR);
    return frame;
}

void AddService(IGmView& view, const VnServiceParam& param) {
    const EGmDialog dialog =
        param.service == CHAR_TRANSACTION_GUILD_ADJUST_FACTION ? DLG_VENDOR_TALK : DLG_VENDOR;
    if (!view.HasDialog(dialog)) return;
    if (param.isNewMerchant) {
        view.CloseDialog(dialog);
        view.BeginTalk(param.merchant);
    }
    const FrameId frame = dialog == DLG_VENDOR ? OpenVendor(view, param) : view.OpenDialog(dialog);
    if (!frame) return;
    FrameSetTitle(frame, CharCliAgentGetName(param.merchant));
    FrameSendMsg(frame, VENDOR_MSG_ADD_SERVICE, param);
}

}  // namespace

void GmVendorJoin(IGmView& view) {
    view.On(UI_MSG_VENDOR_SERVICE, [&](const VnServiceParam& param) { AddService(view, param); });
}
