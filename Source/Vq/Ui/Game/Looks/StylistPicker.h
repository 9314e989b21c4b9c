// A row of small pictures of characters, of which one is chosen. Pictures are taken one by one when they
// become visible, and kept until their character changes. On a device that can't render to textures the
// places stay empty. On the interactive thread.
//
//     Create(HAIR, GmStylistPickerProc({DOLL_PRESET_BUST}));
//     FrameSendMsg(Child(HAIR), STYLIST_PICKER_MSG_SHOW, looks);
//     notify.On(HAIR, STYLIST_NOTIFY_CHOSEN, [&](uint32_t hair) { SetHair(hair); });
#pragma once

#include "Vq/Ui/Game/Doll/GmDoll.h"

struct StylistPickerParams {
    EDollPreset framing;
    float optionSize = 84;
};
extern const TFrameProc<StylistPickerParams> GmStylistPickerProc;

// A look without an appearance leaves its place empty.
inline constexpr TFrameMsg<std::span<const CpsSummary>> STYLIST_PICKER_MSG_SHOW;
// Marks a picture. Sends no notification. The row begins with the one that is selected at first.
inline constexpr TFrameMsg<uint32_t> STYLIST_PICKER_MSG_SELECT;

inline constexpr TFrameNotify<uint32_t> STYLIST_NOTIFY_CHOSEN;
