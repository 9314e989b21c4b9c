// What the player is told when a request has failed: the words for each operation and result code.
//
//     net.On(NET_EVENT_LOGIN, [&](const NetLoginResult& login) {
//         const UiError error = UiErrorGetText(UiFailureOf(NET_EVENT_LOGIN, login));
//     });
#pragma once

#include "Engine/Text/CodedString.h"
#include "Vq/Net/Cli/NetEvents.h"

// All that a text may depend on.
struct UiFailure {
    uint32_t operation = 0;  // the number of its event; 0 for any
    uint32_t code = 0;       // an ENetError, or a number that only a server knows
    std::u16string name = {};
    NetAddress server = {};
    uint32_t detail = 0;  // detail of a game request, or the store's sub-code

    // Only for a log-in.
    ENetTerritory territory = TERRITORY_UNKNOWN;
    uint32_t suspensionMinutes = 0, suspensionReason = 0;
    NetLoginResult::Diagnostic diagnostic = {};
};

template <class Record>
UiFailure UiFailureOf(TEventMessage<Record> operation, const Record& record) {
    UiFailure failure = {operation.id, record.result};
    if constexpr (requires { record.accountName; }) failure.name = std::u16string_view(record.accountName);
    if constexpr (requires { record.newName; }) failure.name = std::u16string_view(record.newName);
    if constexpr (requires { record.server; }) failure.server = record.server;
    if constexpr (requires { record.detail; }) failure.detail = record.detail;
    if constexpr (requires { record.subCode; }) failure.detail = record.subCode;
    if constexpr (std::is_same_v<Record, NetLoginResult>) {
        failure.territory = record.territory;
        failure.suspensionMinutes = record.suspensionMinutes;
        failure.suspensionReason = record.suspensionReason;
        failure.diagnostic = record.diagnostic;
    }
    return failure;
}
// The game server's refusal of a new character.
inline UiFailure UiFailureOfCreation(uint32_t code, std::u16string_view name) {
    return {NET_EVENT_CHARACTER_RENAME.id, code, std::u16string(name)};
}

struct UiError {
    CodedString text;  // markup, whose links the box of UiMsgBox.h opens
    uint32_t code;     // for the player to quote; with the sub-code, if there is one
};
UiError UiErrorGetText(const UiFailure& failure);
