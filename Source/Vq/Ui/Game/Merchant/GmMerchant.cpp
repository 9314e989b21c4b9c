#include "Vq/Ui/Game/Merchant/GmMerchant.h"

#include "Base/Rtl/Log.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Merchant/VnFrame.h"
#include "Vq/Ui/Game/Merchant/VnItem.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"

namespace {

// All services of one merchant share a window. It grows for the large pages, and then stays large: the
// frame's user data says whether it has grown.
FrameId OpenMerchant(IGmView& view, ECharTransaction service) {
    const bool isLarge =
        service == CHAR_TRANSACTION_GUILD_REGISTER || service == CHAR_TRANSACTION_GUILD_TABARD;
    FrameId frame = view.children.Get(DLG_MERCHANT);
    if (frame && (!isLarge || FrameGetUserData<bool>(frame))) return frame;
    if (!frame) frame = view.OpenDialog(DLG_MERCHANT);
    FrameSetUserData(frame, isLarge);
    FrameSetForm(view.frame, isLarge ? u"GmView-Vendor-Big" : u"GmView-Vendor");
    if (!isLarge) {
        GmViewApplyWindowPref(frame, true, true, PREF_WINDOW_MERCHANT);
    } else {
        FrameSetClassFlags(frame, UiCtlDlgProc, UI_CTL_DLG_NO_PLACE_BROADCAST, 0);
        FrameSetPlacement(frame, {});  // the form's placement
    }
    return frame;
}

void AddService(IGmView& view, VnServiceParam offer) {
    const bool isTalk = offer.service == CHAR_TRANSACTION_GUILD_ADJUST_FACTION;
    if (offer.isNewMerchant) {
        for (const auto* open : {&DLG_MERCHANT, &DLG_MERCHANT_TALK}) view.CloseDialog(*open);
        view.BeginTalk(offer.merchant);
    }
    if (!VnFrameHasPage(offer.service)) return;

    // The server may name an item that it hasn't described.
    if (offer.trophyItem && !ItemCliValidate(offer.trophyItem))
        return LogPrintf(LOG_ERROR, "A collector wants the unknown item %u", offer.trophyItem);
    const TArray<ItemId> items = VnItemGetKnown(offer.items);
    offer.items = items;

    const FrameId frame = isTalk ? view.OpenDialog(DLG_MERCHANT_TALK) : OpenMerchant(view, offer.service);
    FrameSetTitle(frame, CharCliAgentGetName(offer.merchant));
    FrameSendMsg(frame, MERCHANT_MSG_ADD_SERVICE, offer);
}

}  // namespace

void GmMerchantJoin(IGmView& view) {
    view.On(UI_MSG_VENDOR_SERVICE, [&](const VnServiceParam& offer) { AddService(view, offer); });
}
