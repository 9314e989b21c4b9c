#include "Engine/Gr/Ddi/DdiId.h"

#include <array>

#include "Base/Rtl/IdMgr.h"
#include "Base/Rtl/Log.h"
#include "Engine/Gr/Ddi/DdiQueue.h"

// Never destroyed: handles that modules keep in statics go at the program's very end.
static TIdMgr<CGrIdObject>& GetIds(EDdiId type) {
    static auto& ids = *new std::array<TIdMgr<CGrIdObject>, DDI_IDS>;
    return ids[type];
}

CGrIdObject::CGrIdObject(EDdiId type) : m_id(GetIds(type).Add(this)), m_type(type) {}

CGrIdObject::~CGrIdObject() {
    DdiIdRelease(m_type, m_id);
    // The next texture with this id isn't needed because this one was.
    if (m_type == DDI_ID_TEXTURE)
        DdiQueueForEach([&](CDdiQueue& queue) { queue.GetUsedTextures().Clear(m_id); });
    GetIds(m_type).Remove(m_id);
}

CGrIdObject* DdiIdFind(EDdiId type, uint32_t id) { return GetIds(type).Find(id); }

CGrIdObject& IDdiIdGet(EDdiId type, uint32_t id) {
    CGrIdObject* object = DdiIdFind(type, id);
    if (!object) LogPrintf(LOG_ERROR, "Dereferenced id object of type %u is null.", uint32_t(type));
    ASSERT(object);
    return *object;
}

void DdiIdSetResident(uint32_t deviceId, EDdiId type, uint32_t id) {
    ASSERT(DdiIdFind(type, id));
    DdiQueueGet(deviceId).GetResident(type).Set(id);
}

void DdiIdRelease(EDdiId type, uint32_t id) {
    DdiQueueForEach([&](CDdiQueue& queue) {
        CBitArray& resident = queue.GetResident(type);
        if (!resident.Test(id)) return;
        resident.Clear(id);
        queue.Add(DdiCmdDestroyObject{type, id});
    });
}

void DdiIdTouchTextures(uint32_t deviceId, std::span<const uint32_t> textureIds, uint32_t mask) {
    CBitArray& used = DdiQueueGet(deviceId).GetUsedTextures();
    if (textureIds.size() >= 32) mask = ~0u;
    for (size_t i = 0; i < textureIds.size(); ++i)
        if (textureIds[i] != DDI_INVALID_ID && (mask >> (i % 32) & 1)) used.Set(textureIds[i]);
}

void DdiIdNotifyTextureRect(uint32_t textureId, const TRect<uint32_t>& rect) {
    DdiQueueForEach([&](CDdiQueue& queue) {
        if (queue.GetResident(DDI_ID_TEXTURE).Test(textureId))
            queue.Add(DdiCmdUpdateTexture{textureId, rect});
    });
}
