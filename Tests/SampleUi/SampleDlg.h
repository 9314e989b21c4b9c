// A dialog with every kind of control but the model view, in which a journey is booked.
#pragma once

#include "Engine/Controls/Ctl.h"

// From whether it has the game's skin. Its controls have names, for tests to find them by.
extern const TFrameProc<bool> SampleDlgProc;

struct SampleJourney {
    std::u16string name, password, guide, notes;
    bool remember = false, byBoat = false, help = false;
    std::optional<size_t> gift, goods;
    int32_t days = 0;
    std::optional<uint32_t> page;

    bool operator==(const SampleJourney&) const = default;
};
// Sent at OK. The dialog stays open.
inline constexpr TFrameNotify<SampleJourney> SAMPLE_DLG_NOTIFY_BOOKED;

// Adds the dialog's tab pages: a list of goods with a header and images, and a view of a selecting frame
// list.
void SampleDlgAddPages(FrameId pages);
