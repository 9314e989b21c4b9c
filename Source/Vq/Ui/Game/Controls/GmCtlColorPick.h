// A grid of swatches from which the player picks a dye or a guild's colour. The swatches are square, and
// begin at the frame's top left; their child codes are their indices. On the interactive thread.
//
//     Create(COLORS, GmCtlColorPickProc({.colors = {2, 3, 4, 5}, .rows = 2}));
//     notify.On(COLORS, GM_CTL_COLOR_PICK_NOTIFY_PICKED, [&](uint32_t index) { Dye(index); });
#pragma once

#include "Engine/Frame/FrameClass.h"

struct GmCtlColorPickParams {
    TArray<uint32_t> colors;
    bool isGuildPalette = false;  // packed guild colours; otherwise items' dyes
    bool isFirstNone = false;     // the first swatch is empty, and stands for no colour
    uint32_t rows = 1;
    std::optional<uint32_t> selection = {};
};
extern const TFrameProc<GmCtlColorPickParams> GmCtlColorPickProc;

struct GmCtlColors {
    std::span<const uint32_t> colors;  // as many as there are swatches
    std::optional<uint32_t> selection = {};
};
inline constexpr TFrameMsg<FrameNothing, std::optional<uint32_t>> GM_CTL_COLOR_PICK_MSG_GET_SELECTION;
inline constexpr TFrameMsg<uint32_t> GM_CTL_COLOR_PICK_MSG_SELECT;  // sends no notification
inline constexpr TFrameMsg<GmCtlColors> GM_CTL_COLOR_PICK_MSG_SET_COLORS;

inline constexpr TFrameNotify<uint32_t> GM_CTL_COLOR_PICK_NOTIFY_PICKED;
