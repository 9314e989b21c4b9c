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
inline constexpr TFrameNotify<ActLogin> ACT_LOGIN_NOTIFY_DONE;
inline constexpr TFrameNotify<> ACT_LOGIN_NOTIFY_CREATE_ACCOUNT;
// The log-in waits until the player has answered these two, or cancelled.
inline constexpr TFrameNotify<> ACT_LOGIN_NOTIFY_CHOOSE_ACCOUNT;
inline constexpr TFrameNotify<ENetSecondFactor> ACT_LOGIN_NOTIFY_SECOND_FACTOR;

inline constexpr TFrameMsg<std::u16string_view> ACT_LOGIN_MSG_LOG_IN;  // with that password
inline constexpr TFrameMsg<> ACT_LOGIN_MSG_CLEAR;
inline constexpr TFrameMsg<FrameNothing, ActCredentials> ACT_LOGIN_MSG_GET_CREDENTIALS;
inline constexpr TFrameMsg<> ACT_LOGIN_MSG_RESUME;  // it is the player's turn again

// Whichever of the following the player leaves without going on
inline constexpr TFrameNotify<> ACT_DIALOG_NOTIFY_CANCELED;

// What the portal may ask for

extern const TFrameProc<> ActDlgChooseAccountProc;
inline constexpr TFrameNotify<std::u16string> ACT_CHOOSE_NOTIFY_CHOSEN;

// The dialog sends the code itself. It also notifies ACT_DIALOG_NOTIFY_CANCELED when the log-in ends.
extern const TFrameProc<ENetSecondFactor> ActDlgSecondFactorProc;

// Asks for three cells of a printed card. Cells are numbered row by row.
constexpr uint32_t ACT_MATRIX_SIDE = 9;
using ActMatrixCells = std::array<uint32_t, 3>;
extern const TFrameProc<ActMatrixCells> ActDlgMatrixCardProc;
inline constexpr TFrameNotify<> ACT_MATRIX_NOTIFY_CANCELED;
inline constexpr TFrameNotify<CSecret> ACT_MATRIX_NOTIFY_ANSWERED;

// What may follow a log-in

extern const TFrameProc<ENetTerritory> ActDlgEulaProc;
inline constexpr TFrameNotify<uint32_t> ACT_EULA_NOTIFY_ACCEPTED;  // the accepted version

// Mail to the account's address doesn't arrive.
extern const TFrameProc<> ActDlgValidationErrorProc;
inline constexpr TFrameNotify<> ACT_VALIDATION_NOTIFY_CHANGE_ADDRESS;
inline constexpr TFrameNotify<> ACT_VALIDATION_NOTIFY_CONTINUE;
inline constexpr TFrameNotify<> ACT_VALIDATION_NOTIFY_RESENT;

extern const TFrameProc<> ActCtlChangeEmailProc;
inline constexpr TFrameNotify<NetChangeNameResult> ACT_CHANGE_EMAIL_NOTIFY_CHANGED;

extern const TFrameProc<> ActDlgPlatformAccountLinkProc;
inline constexpr TFrameNotify<> ACT_LINK_NOTIFY_DONE;  // linked or not
