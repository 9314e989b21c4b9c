// Broadcasts of the friend table and the chat's input. Records are borrowed.
#pragma once

#include <span>

#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/CodedString.h"

enum EFriendCategory : uint8_t;
enum EFriendStatus : uint8_t;
struct Friend;

struct UiFriendRenamed {
    std::u16string_view name;
    uint32_t result;  // an ENetError
};
struct UiFriendUpdate {
    const Friend* entry;
    EFriendCategory oldCategory;
    EFriendStatus oldStatus;
};
inline constexpr TFrameMsg<const Friend*> UI_MSG_FRIEND_ADD;
// The chat shows the reason.
inline constexpr TFrameMsg<> UI_MSG_FRIEND_ERROR;
inline constexpr TFrameMsg<uint32_t> UI_MSG_FRIEND_REMOVE;
inline constexpr TFrameMsg<UiFriendRenamed> UI_MSG_FRIEND_RESULT;
inline constexpr TFrameMsg<UiFriendUpdate> UI_MSG_FRIEND_UPDATE;

// Names that the player may want to whisper to.
inline constexpr TFrameMsg<std::span<const CodedString>> UI_MSG_CHAT_NAME_SET;
