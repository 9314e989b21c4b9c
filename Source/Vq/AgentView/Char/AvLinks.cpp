#include "Vq/AgentView/Char/AvLinks.h"

#include "Base/File/PendingFile.h"
#include "Vq/AgentView/Core/AvUtil.h"

namespace {

constexpr uint32_t OWN_POINT = 0;  // stands for the point that the linked model names itself

TArray<uint32_t> GetPoints(EAvLinkType type) {
    switch (type) {
        case AV_LINK_ARROW:
        case AV_LINK_RIGHT_HAND: return {AV_POINT_RIGHT_HAND};
        case AV_LINK_LEFT_HAND: return {AV_POINT_LEFT_HAND};
        case AV_LINK_EMOTE_PROP:
        case AV_LINK_BOTH_HANDS: return {AV_POINT_LEFT_HAND, AV_POINT_RIGHT_HAND};
        case AV_LINK_SHIELD: return {AV_POINT_SHIELD};
        case AV_LINK_REGION_MARK: return {AV_POINT_HEAD};
        case AV_LINK_NPC_MARKER: return {AV_POINT_ORIGIN};
        default: return {OWN_POINT};
    }
}

}  // namespace

void CAvLinks::SetBearer(const HModel& model, const CAvCharAnim* set) {
    for (Link& link : m_links) link.removal = AT_ONCE;
    RemoveRetired(AT_ONCE);
    m_awaited.Clear();
    m_bearer = model;
    m_set = set;
}

void CAvLinks::Attach(EAvLinkType type, FileId file, uint32_t key, float scale) {
    const auto isSame = [&](const auto& other) { return other.type == type && other.key == key; };
    const auto isOn = [&](const Link& link) { return isSame(link) && !link.removal; };
    if (!file || std::ranges::any_of(m_links, isOn) || std::ranges::any_of(m_awaited, isSame)) return;
    if (!FileExists(file)) {
        if (FileRequest(file) != FILE_MISSING) m_awaited.Add({type, file, key, scale});
        return;
    }
    if (const float own = ModelGetSkeletonScale(m_bearer); own != 1) scale = own;

    for (uint32_t point : GetPoints(type)) {
        const HModel model = AvUtilCreateModel(file, {});
        if (!model) return;
        if (scale > 0) ModelSetScale(model, std::min(scale, AV_SCALE_MAX));
        if (point == OWN_POINT) point = ModelGetCompanionFileId(model);
        if (!m_set->HasAttachKey(point)) point = AV_POINT_ORIGIN;
        ModelLink(m_bearer, point, model, MODEL_LINK_OWN_ALPHA);
        m_links.Add({type, key, point, model});
    }
}

void CAvLinks::AttachArrived() {
    const auto hasArrived = [](const Awaited& awaited) { return FileExists(awaited.file); };
    if (std::ranges::none_of(m_awaited, hasArrived)) return;
    for (const auto& [type, file, key, scale] : std::exchange(m_awaited, {})) Attach(type, file, key, scale);
}

void CAvLinks::Retire(Link& link) {
    const float seconds = ModelStopEffects(link.model, true);
    link.removal = seconds > 0 ? ++m_lastRemoval : AT_ONCE;
    if (seconds > 0) m_triggers.Add(TRIGGER_TYPE_LINK_REMOVE, seconds).key = link.removal;
}

void CAvLinks::RemoveRetired(uint32_t removal) {
    m_links.RemoveIf([&](const Link& link) {
        if (link.removal == removal) ModelUnlink(m_bearer, link.point, link.model);
        return link.removal == removal;
    });
}
