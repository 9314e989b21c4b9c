// A skill as lists and cards hold it, and its drag out of them. On the interactive thread.
//
//     notify.On(LIST, GM_SKILL_NOTIFY_MAY_DRAG, [](bool& mayDrag) { mayDrag = true; });       in the owner
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

struct GmSkListEntry {
    static constexpr uint32_t DIMMED = 0x1, KNOWN = 0x2, UNLOCKED = 0x4;  // KNOWN and UNLOCKED add a tag

    uint32_t skill = 0;
    uint32_t flags = 0;

    bool operator==(const GmSkListEntry&) const = default;
};

std::optional<TextId> GmSkListEntryGetTag(const GmSkListEntry& entry);
// Shows the entry in a frame of GmCtlSkImageProc.
void GmSkListEntryShow(FrameId image, const GmSkListEntry& entry);

// The size of the dragged icon. The reply begins as the usual size.
inline constexpr TFrameNotify<FrameNothing, Coord2f> GM_SKILL_NOTIFY_DRAG_SIZE;
inline constexpr TFrameNotify<FrameNothing, bool> GM_SKILL_NOTIFY_MAY_DRAG;

class CGmDrag;
// Begins the drag if the source's parent allows it.
void GmSkListEntryDrag(CGmDrag& drag, const GmSkListEntry& entry, AgentId user);
