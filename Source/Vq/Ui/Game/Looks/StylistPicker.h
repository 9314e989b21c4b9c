// A row of small pictures of people, of whom one is chosen. They are taken when they can first be seen, one
// after another, and kept until somebody looks different. On a device that can't draw into textures only
// their places are there. On the interactive thread.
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

// Without an appearance a place stays empty.
inline constexpr TFrameMsg<std::span<const CpsSummary>> STYLIST_PICKER_MSG_SHOW{84};
// Brings the choice into view too. Nobody is told.
inline constexpr TFrameMsg<uint32_t> STYLIST_PICKER_MSG_SELECT{85};

inline constexpr TFrameNotify<uint32_t> STYLIST_NOTIFY_CHOSEN{7};
