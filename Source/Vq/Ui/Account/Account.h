// The screens and dialogs about the player's account. Vq/Main/Screens.cpp gives all but the first to the
// "Game" frame, and UiScreens.h tells what they notify. On the interactive thread.
//
//     Create(LOGIN, ActFrLoginProc(), FRAME_STYLE_FILL_PARENT);
//     notify.On(LOGIN, ACT_FR_LOGIN_NOTIFY_LOGGED_IN, [&](const NetLoginResult& login) { Enter(login); });
#pragma once

#include "Vq/Ui/Screen/UiScreens.h"

// The log-in, with all that an account must go through before it may play.
extern const TFrameProc<> ActFrLoginProc;
// Logs in with this password, as if the player had typed it.
inline constexpr TFrameMsg<std::u16string_view> ACT_FR_LOGIN_MSG_LOG_IN;
inline constexpr TFrameNotify<NetLoginResult> ACT_FR_LOGIN_NOTIFY_LOGGED_IN;
inline constexpr TFrameNotify<> ACT_FR_LOGIN_NOTIFY_CREATE_ACCOUNT;

// What PREF_VALUE_LAST_LOGIN_METHOD holds.
enum EActLoginMethod : uint32_t {
    ACT_LOGIN_METHOD_NONE,
    ACT_LOGIN_METHOD_PASSWORD,
    ACT_LOGIN_METHOD_PLATFORM
};

extern const TFrameProc<> ActCreateProc;
extern const TFrameProc<> ActEditProc;
// Asks for the password of the account that is logged in.
extern const TFrameProc<> ActDlgAuthProc;
