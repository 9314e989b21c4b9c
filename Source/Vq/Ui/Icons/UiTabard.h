// A guild's tabard as a flat picture, twice as high as wide. Controls that show the same tabard share its
// texture. The frame lets the mouse through.
//
//     Create(CAPE, UiTabardProc(), UI_TABARD_STYLE_OWN_GUILD | UI_TABARD_STYLE_FOLDS);
#pragma once

#include "Engine/Controls/Ctl.h"
#include "Vq/Guild/Cli/GuildCli.h"

struct UiTabard {
    uint32_t teamColorId = 0;
    std::optional<GuildTabard> tabard = {};

    bool operator==(const UiTabard&) const = default;
};
// With neither a team nor a tabard the frame is empty.
extern const TFrameProc<UiTabard> UiTabardProc;

constexpr uint32_t UI_TABARD_STYLE_OWN_GUILD = 0x1000;  // follows the tabard of the player's guild
constexpr uint32_t UI_TABARD_STYLE_SMALL = 0x2000;      // half the resolution
constexpr uint32_t UI_TABARD_STYLE_FOLDS = 0x4000;

inline constexpr TFrameMsg<UiTabard> UI_TABARD_MSG_SET;
