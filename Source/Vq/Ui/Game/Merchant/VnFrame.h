// A merchant's window: a tab for each of his services. Each page is a class on VnPage.h, and has a row in the
// table of VnFrame.cpp. On the interactive thread.
//
//     FrameSendMsg(window, MERCHANT_MSG_ADD_SERVICE, offer);
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Protocol/CharMerchantMsg.h"

extern const TFrameProc<> VnFrameProc;

// Whether the client has a page for the service. Other services mustn't be added.
bool VnFrameHasPage(ECharTransaction service);
