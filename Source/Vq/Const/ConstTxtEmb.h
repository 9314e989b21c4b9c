// The embedded texts: the only ones that exist before the data archive holds any, for the downloader's
// splash, alerts and the network diagnostics. They are UTF-8. The numbers between belong to an installer and
// a crash reporter, which this system doesn't have.
//
//     StrPrintf(ConstTxtEmbGet(TEXTEMB_FILES_REMAINING), count);
#pragma once

#include <cstdint>

#include "Base/Rtl/Assert.h"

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

// A constant, so that the compiler checks formats against their arguments.
constexpr const char* ConstTxtEmbGet(ETextEmb text) {
    switch (text) {
        case TEXTEMB_UNABLE_TO_CONNECT:
            return "Unable To Connect\n\nTessarine is unable to connect to the Halvorn network. Please "
                   "verify that your Internet connection is working, or try again in a few minutes.";
        case TEXTEMB_CONNECTING: return "Connecting to Halvorn...";
        case TEXTEMB_DOWNLOADING: return "Downloading...";
        case TEXTEMB_DOWNLOADING_MB: return "Downloading %u.%uMB (%uKB/sec)";
        case TEXTEMB_DOWNLOADING_KB: return "Downloading %uKB (%uKB/sec)";
        case TEXTEMB_DECOMPRESSING: return "Decompressing";
        case TEXTEMB_LOADING: return "Loading";
        case TEXTEMB_DOWNLOAD_FAILED: return "Download failed!";
        case TEXTEMB_FILE_REMAINING: return "%u file remaining";
        case TEXTEMB_FILES_REMAINING: return "%u files remaining";
        case TEXTEMB_DISK_FULL: return "The disk is full. The download goes on when you free some space.";
        case TEXTEMB_ALERT_CAPTION: return "Tessarine";
        case TEXTEMB_ALERT_YES: return "Yes";
        case TEXTEMB_ALERT_NO: return "No";
        case TEXTEMB_ALERT_OK: return "OK";
        case TEXTEMB_ALERT_CONTINUE: return "Do you want to continue?";
        case TEXTEMB_VIDEO_UNSUPPORTED:
            return "Tessarine has detected that your video card is an unsupported hardware device. Please be "
                   "certain that it meets the minimum system requirements to play Tessarine as intended.";
        case TEXTEMB_VIDEO_DRIVER_ERROR:
            return "Tessarine has encountered an unrecoverable graphics driver error and must terminate.";
        case TEXTEMB_VIDEO_START_FAILED:
            return "Unable to initialize 3D output. Please verify that you have installed an updated video "
                   "driver with OpenGL ES 3.";
        case TEXTEMB_VIDEO_REVERT_FAILED:
            return "Unable to revert to previous video settings. Please verify that you have installed an "
                   "updated video driver with OpenGL ES 3.";
        case TEXTEMB_CHECKING_SERVERS: return "Checking server connectivity";
        default: ASSERT_NO_CASE(text);
    }
}
