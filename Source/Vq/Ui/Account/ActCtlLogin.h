// The fields of a log-in: the account's name, the password, and whether to remember them.
//
//     Create(FIELDS, ActCtlLoginProc(ActGetRememberedName()));
//     notify.On(FIELDS, ACT_CTL_LOGIN_NOTIFY_CHANGED, [&] { Enable(LOG_IN, ActCtlLoginIsReady(Child(FIELDS))); });
#pragma once

#include "Base/Crypt/Secret.h"
#include "Engine/Frame/FrameClass.h"

struct ActCredentials {
    std::u16string account;  // with its suffix
    CSecret password;
};

// The parameter is the account's name, and may be empty.
extern const TFrameProc<std::u16string> ActCtlLoginProc;
// The name from the command line, or else from the last log-in.
std::u16string ActGetRememberedName();
// Whether the command line asks to log in with the remembered password. True only for the first caller, so
// that a player who logs out stays logged out.
bool ActTakeAutoLogin();

constexpr uint32_t ACT_CTL_LOGIN_STYLE_FIXED_NAME = 0x1000;
constexpr uint32_t ACT_CTL_LOGIN_STYLE_NO_REMEMBER = 0x4000;

// Where two networks serve one country, the player says in which of them his account is.
enum EActLoginTerritory : uint32_t {
    LOGIN_TERRITORY_WORLD,
    LOGIN_TERRITORY_CHINA,
    LOGIN_TERRITORY_CHINA_SECOND,
    LOGIN_TERRITORIES,
};

inline constexpr TFrameNotify<> ACT_CTL_LOGIN_NOTIFY_CHANGED;
inline constexpr TFrameNotify<> ACT_CTL_LOGIN_NOTIFY_SUBMIT;

inline constexpr TFrameMsg<FrameNothing, ActCredentials> ACT_CTL_LOGIN_MSG_GET_CREDENTIALS;
// Neither message deletes the password in the keyring.
inline constexpr TFrameMsg<> ACT_CTL_LOGIN_MSG_CLEAR;
inline constexpr TFrameMsg<> ACT_CTL_LOGIN_MSG_CLEAR_PASSWORD;
inline constexpr TFrameMsg<FrameNothing, bool> ACT_CTL_LOGIN_MSG_IS_READY;
inline constexpr TFrameMsg<> ACT_CTL_LOGIN_MSG_FOCUS;  // the field that is to be filled next
inline constexpr TFrameMsg<EActLoginTerritory> ACT_CTL_LOGIN_MSG_SET_TERRITORY;

inline ActCredentials ActCtlLoginGetCredentials(FrameId fields) {
    return FrameSendMsg(fields, ACT_CTL_LOGIN_MSG_GET_CREDENTIALS);
}
inline bool ActCtlLoginIsReady(FrameId fields) { return FrameSendMsg(fields, ACT_CTL_LOGIN_MSG_IS_READY); }
// After a failed log-in.
inline void ActCtlLoginAskAgain(FrameId fields) {
    FrameSendMsg(fields, ACT_CTL_LOGIN_MSG_CLEAR_PASSWORD);
    FrameSendMsg(fields, ACT_CTL_LOGIN_MSG_FOCUS);
}
