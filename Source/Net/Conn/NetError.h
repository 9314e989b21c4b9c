// The results of connections and requests. Servers send these numbers, and players see them next to the
// error's text.
#pragma once

#include <cstdint>

enum ENetError : uint32_t {
    NET_SUCCESS = 0,
    NET_ERR_CANCELED = 1,  // also if the owner itself closed a connection
    NET_ERR_INTERNAL = 3,
    NET_ERR_BAD_REQUEST = 4,

    NET_ERR_CONNECT_FAILED = 5,
    NET_ERR_TIMEOUT = 6,
    NET_ERR_CONNECTION_LOST = 7,  // the request may have been carried out
    NET_ERR_WRONG_TERRITORY = 8,
    NET_ERR_SERVER_NOT_TRUSTED = 9,  // wrong key or certificate, or it doesn't know the password
    NET_ERR_BAD_LOGIN = 11,
    NET_ERR_PROTOCOL = 12,
    NET_ERR_LOGIN_REQUIRED = 14,
    NET_ERR_SERVER_BUSY = 17,
    NET_ERR_ALREADY_LOGGED_IN = 18,

    NET_ERR_GAME_FULL = 19,
    NET_ERR_NO_SUCH_GAME = 20,
    NET_ERR_NO_SUCH_ACCOUNT = 21,
    NET_ERR_ACCOUNT_EXISTS = 22,
    NET_ERR_CHARACTER_NAME_INVALID = 25,
    NET_ERR_NO_SUCH_CHARACTER = 26,
    NET_ERR_CHARACTER_NAME_TAKEN = 29,
    NET_ERR_CHARACTER_NAME_RESERVED = 31,
    NET_ERR_TRANSACTION_IN_PROGRESS = 34,
    NET_ERR_CHARACTER_SLOTS_FULL = 35,
    NET_ERR_NO_SUCH_PLAYER = 41,
    NET_ERR_LIST_FULL = 43,
    NET_ERR_ACCOUNT_SUSPENDED = 45,
    NET_ERR_NOT_SUPPORTED = 47,
    NET_ERR_OLD_BUILD = 58,
    NET_ERR_WRONG_PASSWORD = 70,
    NET_ERR_OWN_CHARACTER = 91,
    NET_ERR_PLAYS_ELSEWHERE = 93,
    NET_ERR_RENAME_REQUIRED = 107,
    NET_ERR_BAD_ORDER = 174,
    NET_ERR_BAD_TICKET = 187,
    NET_ERR_NO_RENAME_BOUGHT = 232,

    NET_ERR_WRONG_SECOND_FACTOR = 244,
    NET_ERR_PORTAL_REQUIRED = 246,  // the account has a second factor, which works only through the portal
    NET_ERR_PORTAL_REFUSED = 247,
    NET_ERR_NO_AUTH_SERVER = 248,
    NET_ERR_NO_PLATFORM = 250,
    NET_ERR_NO_KEYRING = 251,
    NET_ERR_NO_CREDENTIAL = 254,
    NET_ERR_PORTAL_TOO_MANY_TRIES = 3039,
    NET_ERR_DISPLAY_NAME_REQUIRED = 3061,
};
