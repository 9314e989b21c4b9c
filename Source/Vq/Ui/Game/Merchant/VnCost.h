// A cost that isn't gold, such as skill points: a number before an icon, in another colour while the player
// has fewer. The tip names what is needed. On the interactive thread.
//
//     Create(POINTS, VnCostProc());
//     FrameSendMsg(Child(POINTS), VN_COST_MSG_SET, {PICTURE_VN_SKILL_POINT, 0, name, needed, held});
#pragma once

#include "Base/File/Asset.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Controls/UiArt.h"

struct VnCost {
    PictureAsset sheet = {};
    uint32_t cell = 0;
    CodedView name = {};
    uint32_t needed = 0;
    uint64_t held = 0;
    uint32_t color = UI_COLOR_GOLD, colorOfLack = UI_COLOR_ERROR;
};
extern const TFrameProc<> VnCostProc;
inline constexpr TFrameMsg<VnCost> VN_COST_MSG_SET;
