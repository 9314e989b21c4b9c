// What comes up by itself, and goes again.
//
//     view.panels.unlockBlurb(UiHeroUnlocked{hero});
//     FrameNotify(m_frame, GM_NOTIFY_TEXT_NOTIFY_QUIT);
#pragma once

#include <variant>

#include "Engine/Frame/FrameNotify.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

// What has been unlocked: a hero, an upgrade, a place or a skill.
struct GmUnlock : std::variant<UiHeroUnlocked, UiUpgradeUnlocked, UiMissionUnlock, uint32_t> {
    using variant::variant;
};
constexpr uint32_t SPOKEN_LINE_STYLE_PORTRAIT_RIGHT = 0x1000;
// From the queue of notices: asks the game view to quit the program.
inline constexpr TFrameNotify<> GM_NOTIFY_TEXT_NOTIFY_QUIT;
