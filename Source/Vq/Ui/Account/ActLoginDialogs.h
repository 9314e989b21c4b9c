// The dialogs of the log-in screen (ActFrLogin.cpp), and their notifications. The screen adds the window's
// frame to each dialog, and destroys it.
#pragma once

#include "Vq/Net/Cli/NetEvents.h"
#include "Vq/Ui/Account/ActCtlLogin.h"

// The log-in itself: by name and password, or through the platform

extern const TFrameProc<> ActDlgLoginProc;
extern const TFrameProc<> ActDlgLoginPlatformNativeProc;

struct ActLogin {
    NetLoginResult result = {};
    ENetMailValidation mail = NET_MAIL_VALIDATION_DONE;
    bool isPlatformLinked = false;
};
inline constexpr TFrameNotify<ActLogin> ACT_LOGIN_NOTIFY_DONE{7};
inline constexpr TFrameNotify<> ACT_LOGIN_NOTIFY_CREATE_ACCOUNT{8};
// The log-in waits until the player has answered these two, or cancelled.
inline constexpr TFrameNotify<> ACT_LOGIN_NOTIFY_CHOOSE_ACCOUNT{10};
inline constexpr TFrameNotify<ENetSecondFactor> ACT_LOGIN_NOTIFY_SECOND_FACTOR{11};

inline constexpr TFrameMsg<std::u16string_view> ACT_LOGIN_MSG_LOG_IN{84};  // with that password
inline constexpr TFrameMsg<> ACT_LOGIN_MSG_CLEAR{85};
inline constexpr TFrameMsg<FrameNothing, ActCredentials> ACT_LOGIN_MSG_GET_CREDENTIALS{87};
inline constexpr TFrameMsg<> ACT_LOGIN_MSG_RESUME{88};  // it is the player's turn again

// Whichever of the following the player leaves without going on
inline constexpr TFrameNotify<> ACT_DIALOG_NOTIFY_CANCELED{8};

// What the portal may ask for

extern const TFrameProc<> ActDlgChooseAccountProc;
inline constexpr TFrameNotify<std::u16string> ACT_CHOOSE_NOTIFY_CHOSEN{7};

// The dialog sends the code itself. It also notifies ACT_DIALOG_NOTIFY_CANCELED when the log-in ends.
extern const TFrameProc<ENetSecondFactor> ActDlgSecondFactorProc;

// Asks for three cells of a printed card. Cells are numbered row by row.
constexpr uint32_t ACT_MATRIX_SIDE = 9;
using ActMatrixCells = std::array<uint32_t, 3>;
extern const TFrameProc<ActMatrixCells> ActDlgMatrixCardProc;
inline constexpr TFrameNotify<> ACT_MATRIX_NOTIFY_CANCELED{7};
inline constexpr TFrameNotify<CSecret> ACT_MATRIX_NOTIFY_ANSWERED{8};

// What may follow a log-in

extern const TFrameProc<ENetTerritory> ActDlgEulaProc;
inline constexpr TFrameNotify<uint32_t> ACT_EULA_NOTIFY_ACCEPTED{7};  // the accepted version

// Mail to the account's address doesn't arrive.
extern const TFrameProc<> ActDlgValidationErrorProc;
inline constexpr TFrameNotify<> ACT_VALIDATION_NOTIFY_CHANGE_ADDRESS{7};
inline constexpr TFrameNotify<> ACT_VALIDATION_NOTIFY_CONTINUE{9};
inline constexpr TFrameNotify<> ACT_VALIDATION_NOTIFY_RESENT{10};

extern const TFrameProc<> ActCtlChangeEmailProc;
inline constexpr TFrameNotify<NetChangeNameResult> ACT_CHANGE_EMAIL_NOTIFY_CHANGED{7};

extern const TFrameProc<> ActDlgPlatformAccountLinkProc;
inline constexpr TFrameNotify<> ACT_LINK_NOTIFY_DONE{7};  // linked or not
