// A window with all the pieces of Vq/Ui/Game/Controls that its lists are made of: friends and errands in
// groups, a small menu, picture buttons.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Frame/FrameRecipe.h"

struct SampleFriend {
    uint32_t id;
    std::u16string name;
    bool isOnline;
    bool isMember = false;  // has the other kind of menu
};
struct SampleErrand {
    uint32_t id;
    std::u16string name, place;
    bool isDone = false;
};
// What it shows. Whoever changes that broadcasts it.
struct SampleRoll {
    TArray<SampleFriend> friends;
    TArray<SampleErrand> errands;
};
SampleRoll& SampleRollGet();
inline constexpr TFrameMsg<> SAMPLE_MSG_ROLL_CHANGED;

extern const TFrameProc<> SampleRollProc;
// The roll's children. The list has errands' ids from SAMPLE_ROLL_ERRAND_FIRST on, and friends' below.
enum : uint32_t { SAMPLE_ROLL_SORT, SAMPLE_ROLL_FIRST_VIEW, SAMPLE_ROLL_LIST = SAMPLE_ROLL_FIRST_VIEW + 3 };
constexpr uint32_t SAMPLE_ROLL_ERRAND_FIRST = 0x10000;
