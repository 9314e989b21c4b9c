// Driver ids. Drivers keep objects of their own for what the core shows them: a texture, a geoset's buffers,
// a material's shader. They know the core's object by a small number, which is unique among the live ones of
// its type, and are told when it goes. All of this belongs to the interactive thread.
#pragma once

#include <cstdint>
#include <span>

#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Handle.h"

enum EDdiId : uint8_t {
    DDI_ID_MATERIAL,  // the textures of a material; see IDdiMaterials::GetTextures
    DDI_ID_DEVICE,
    DDI_ID_DYNAMIC,
    DDI_ID_CAMERA,
    DDI_ID_GEOSET,
    DDI_ID_MODEL,
    DDI_ID_SHADER,
    DDI_ID_PIXEL_PROGRAM,
    DDI_ID_VERTEX_PROGRAM,
    DDI_ID_TEXTURE,
    DDI_IDS,
};

constexpr uint32_t DDI_INVALID_ID = 0xFFFFFFFF;

// The base of every object that has a driver id, which it keeps from construction to destruction. Ids start
// at 1, and the last one that was freed is given first.
class CGrIdObject : public CHandleObject {
public:
    uint32_t GetId() const { return m_id; }
    EDdiId GetIdType() const { return m_type; }

protected:
    explicit CGrIdObject(EDdiId type);
    // Tells the drivers that built something for the id to destroy it. The commands stand before any that
    // names the next object with this id.
    ~CGrIdObject() override;

private:
    uint32_t m_id;
    EDdiId m_type;
};

// Null when no live object has the id.
CGrIdObject* DdiIdFind(EDdiId type, uint32_t id);
CGrIdObject& IDdiIdGet(EDdiId type, uint32_t id);
// For ids that must be live; T is the class of the type's objects.
template <class T>
T& DdiIdGet(EDdiId type, uint32_t id) {
    return static_cast<T&>(IDdiIdGet(type, id));
}

// A driver says that it has built its own object for the id. The core sends DdiCmdDestroyObject when that is
// out of date or the core's object goes. Drivers do so for geosets, performance graphs, shaders and textures.
void DdiIdSetResident(uint32_t deviceId, EDdiId type, uint32_t id);
// Makes every driver destroy what it built for the id, so that it reads the core's object anew when it next
// needs it.
void DdiIdRelease(EDdiId type, uint32_t id);

// The textures that the device's next flush must find ready. Bit i of the mask takes id i; of 32 or more, all
// are taken. DDI_INVALID_ID is skipped.
void DdiIdTouchTextures(uint32_t deviceId, std::span<const uint32_t> textureIds, uint32_t mask = ~0u);
// Part of a texture's image has changed: the drivers that hold it read that part again.
void DdiIdNotifyTextureRect(uint32_t textureId, const TRect<uint32_t>& rect);
