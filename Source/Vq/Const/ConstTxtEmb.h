// Embedded texts, for use before the data archive exists: for the downloader's splash, alerts and the network
// diagnostics. In UTF-8.
//
//     ConstTxtEmbFormat(TEXTEMB_FILES_REMAINING, count);
#pragma once

#include <cstdint>

#include "Base/Rtl/Format.h"

enum ETextEmb : uint8_t {
    TEXTEMB_UNABLE_TO_CONNECT = 8,
    TEXTEMB_CONNECTING = 15,
    TEXTEMB_DOWNLOADING,
    TEXTEMB_DOWNLOADING_MB,
    TEXTEMB_DOWNLOADING_KB,
    TEXTEMB_DECOMPRESSING,
    TEXTEMB_LOADING,
    TEXTEMB_DOWNLOAD_FAILED,
    TEXTEMB_FILE_REMAINING,
    TEXTEMB_FILES_REMAINING,
    TEXTEMB_DISK_FULL = 40,
    TEXTEMB_ALERT_CAPTION = 52,
    TEXTEMB_ALERT_YES,
    TEXTEMB_ALERT_NO,
    TEXTEMB_ALERT_OK,
    TEXTEMB_ALERT_CONTINUE,
    TEXTEMB_VIDEO_UNSUPPORTED,
    TEXTEMB_VIDEO_DRIVER_ERROR,
    TEXTEMB_VIDEO_START_FAILED,
    TEXTEMB_VIDEO_REVERT_FAILED,
    TEXTEMB_CHECKING_SERVERS = 64,
    TEXTEMBS = 72,
};

// In the language of the user's locale if there is a translation, otherwise in English.
const char* ConstTxtEmbGet(ETextEmb text);
const char* ConstTxtEmbGet(ETextEmb text, uint32_t language);

// For texts with numbers in them.
template <class... Args>
std::string ConstTxtEmbFormat(ETextEmb text, const Args&... args) {
    return FormatMake(ConstTxtEmbGet(text), {FormatArg(args)...});
}
