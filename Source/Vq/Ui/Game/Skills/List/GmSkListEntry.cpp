#include "Vq/Ui/Game/Skills/List/GmSkListEntry.h"

#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"

std::optional<TextId> GmSkListEntryGetTag(const GmSkListEntry& entry) {
    if (entry.flags & entry.KNOWN) return TEXT_SKILL_TAG_KNOWN;
    if (entry.flags & entry.UNLOCKED) return TEXT_SKILL_TAG_UNLOCKED;
    return std::nullopt;
}

void GmSkListEntryShow(FrameId image, const GmSkListEntry& entry) {
    GmSend(image, GM_CTL_SKILL_IMAGE_MSG_SHOW_NOT_ALLOWED, !GmSkIsAllowedInMission(entry.skill));
    GmSend(image, GM_CTL_SKILL_IMAGE_MSG_SET_DESATURATED, entry.flags & entry.DIMMED);
    GmSend(image, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, entry.skill);
}

void GmSkListEntryDrag(CGmDrag& drag, const GmSkListEntry& entry, AgentId user) {
    const FrameId source = drag.GetSource();
    if (!entry.skill || !FrameNotify(source, GM_SKILL_NOTIFY_MAY_DRAG) || !FrameIsValid(source)) return;
    Coord2f size = {56, 56};
    FrameNotify(source, GM_SKILL_NOTIFY_DRAG_SIZE, {}, size);
    const GmSkillDrag skill = {entry.skill, user, GmSkillDrag::NO_HOT_KEY};
    GmSkListEntryShow(GmCtlSkImageBeginDrag(drag, skill, size), entry);
}
