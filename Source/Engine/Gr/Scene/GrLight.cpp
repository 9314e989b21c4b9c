#include "Engine/Gr/Scene/GrLight.h"

#include <algorithm>
#include <limits>

#include "Base/Rtl/Prop.h"
#include "Base/Spatial/Partition.h"
#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Scene/IGrRender.h"

namespace {

constexpr float ENDLESS = std::numeric_limits<float>::infinity();

Coord3f MakeColor(uint32_t color, float intensity) {
    const auto channel = [&](int shift) {
        return static_cast<float>(color >> shift & 0xFF) * intensity / 255;
    };
    return {channel(16), channel(8), channel(0)};
}

}  // namespace

class CGrLight final : public CHandleObject {
public:
    CGrLight(const HGrLightZone& lightZone, EGrLightType type, const Coord3f& color) : zone(lightZone) {
        data.type = type;
        data.color = color;
    }
    ~CGrLight() override { ReleaseSlot(); }

    bool IsOmni() const { return data.type == GR_LIGHT_OMNI; }
    // After a change: the driver gets the light anew when it is next needed.
    void ReleaseSlot();
    bool Reaches(const GrBound& bound) const;

    const HGrLightZone zone;
    DdiLight data{.type = GR_LIGHT_DIRECTIONAL,
                  .color = {},
                  .ambientColor = {},
                  .vector = {},
                  .nearDistance = ENDLESS,
                  .farDistance = ENDLESS};
    bool isEnabled = true;
    uint32_t slot = 0;  // that it had last
    TLink<CGrLight> zoneLink;
    PartitionEntry partitionEntry;
};

class CGrLightZone final : public CHandleObject {
public:
    explicit CGrLightZone(bool exclusive) : isExclusive(exclusive) {}
    ~CGrLightZone() override;

    // Puts the light where a gather finds it.
    void Place(CGrLight& light);

    const bool isExclusive;  // the global zone's lights don't reach its models
    // Directional lights first, and then those omni lights that the partition doesn't hold
    TList<CGrLight, &CGrLight::zoneLink> lights;
    TPartition<CGrLight, &CGrLight::partitionEntry> partition;
};

namespace {

// Which light is in which of the driver's slots. From the front stand free slots and then those that were
// loaded longest ago, so the slots with a light make up the list's end.
struct Slot {
    uint32_t index;
    const CGrLight* owner = nullptr;  // only compared
    TLink<Slot> link;
};
struct SlotTable {
    SlotTable() {
        for (uint32_t i = 0; i < GR_LIGHT_SLOTS; ++i) {
            slots[i].index = i;
            order.LinkTail(slots[i]);
        }
    }
    std::array<Slot, GR_LIGHT_SLOTS> slots;
    TList<Slot, &Slot::link> order;
};
SlotTable& GetSlots() {
    static auto& table = *new SlotTable;
    return table;
}

CGrLightZone* s_globalZone;   // lives as long as a light in it
CGrLightZone* s_defaultZone;  // as long as somebody holds it
uint32_t s_mostLights;        // that one zone gave to a submodel in this frame

CGrLight& GetLight(const HGrLight& light) {
    ASSERT(light);
    return *HandleGetObject(light);
}

void ChangeLight(CGrLight& light) {
    light.ReleaseSlot();
    HandleGetObject(light.zone)->Place(light);
}

void EndSubFrameOfLights(uint32_t) {
    SlotTable& table = GetSlots();
    for (Slot* slot = table.order.Tail(); slot && slot->owner; slot = table.order.Prev(*slot))
        slot->owner = nullptr;
}
void EndFrame(uint32_t) { GrPerfCounterAdd(GR_COUNTER_LIGHTS, std::exchange(s_mostLights, 0)); }

// Null when the batch needs all slots already.
Slot* FindSlot(const CGrLight& light, uint32_t usedMask) {
    SlotTable& table = GetSlots();
    Slot& last = table.slots[light.slot];
    if (!last.owner || last.owner == &light) return &last;
    for (Slot& slot : table.order)
        if (!(usedMask >> slot.index & 1)) return &slot;
    return nullptr;
}

class Gatherer {
public:
    Gatherer(CDdiQueue& queue, const GrBound& bound, uint32_t& lightMask, uint32_t& usedMask)
        : m_queue(queue), m_bound(bound), m_lightMask(lightMask), m_usedMask(usedMask) {}

    bool Gather(CGrLightZone& zone) {
        m_count = 0;
        for (CGrLight& light : zone.lights) Add(light);
        if (zone.partition.IsCreated()) {
            const auto [center, radius, extent] = m_bound;
            zone.partition.Visit({center.x - radius, center.y - radius, center.x + radius, center.y + radius},
                                 [this](CGrLight& light) { Add(light); });
        }
        s_mostLights = std::max(s_mostLights, m_count);
        return m_hasRoom;
    }

private:
    void Add(CGrLight& light) {
        if (!m_hasRoom || !light.Reaches(m_bound)) return;
        Slot* slot = FindSlot(light, m_usedMask);
        m_hasRoom = slot != nullptr;
        if (!slot) return;
        GetSlots().order.LinkTail(*slot);
        if (std::exchange(slot->owner, &light) != &light) {
            light.slot = slot->index;
            m_queue.Add(DdiCmdSetLight{slot->index, light.data});
        }
        m_lightMask |= 1u << slot->index;
        m_usedMask |= 1u << slot->index;
        ++m_count;
    }

    CDdiQueue& m_queue;
    const GrBound& m_bound;
    uint32_t& m_lightMask;
    uint32_t& m_usedMask;
    uint32_t m_count = 0;
    bool m_hasRoom = true;
};

}  // namespace

void CGrLight::ReleaseSlot() {
    Slot& owned = GetSlots().slots[slot];
    if (owned.owner != this) return;
    owned.owner = nullptr;
    GetSlots().order.LinkHead(owned);
}

bool CGrLight::Reaches(const GrBound& bound) const {
    if (data.nearDistance == ENDLESS) return true;
    const Coord3f reach = {data.farDistance, data.farDistance, data.farDistance};
    return GrBoundIntersectsBox(bound, data.vector - reach, data.vector + reach);
}

CGrLightZone::~CGrLightZone() {
    if (s_globalZone == this) s_globalZone = nullptr;
    if (s_defaultZone == this) s_defaultZone = s_globalZone;
}

void CGrLightZone::Place(CGrLight& light) {
    if (light.isEnabled && light.IsOmni() && partition.IsCreated() && light.data.farDistance != ENDLESS)
        partition.UpdateCircle(light, {light.data.vector.x, light.data.vector.y}, light.data.farDistance);
    else if (light.partitionEntry.IsFiled())
        partition.Remove(light);

    // Also those that lie outside the partition stay in the list.
    if (!light.isEnabled || light.partitionEntry.IsFiled())
        light.zoneLink.Unlink();
    else if (light.IsOmni())
        lights.LinkTail(light);
    else
        lights.LinkHead(light);
}

// Lights

HGrLight GrLightCreate(EGrLightType type, uint32_t color, float intensity, const HGrLightZone& zone) {
    ASSERT(PropIsInteractive());
    ASSERT(type < GR_LIGHTTYPES);
    HGrLightZone home = zone;
    if (!home) {
        home = s_globalZone ? HGrLightZone(s_globalZone) : GrLightZoneCreate();
        s_globalZone = HandleGetObject(home);
        if (!s_defaultZone) s_defaultZone = s_globalZone;
    }
    HGrLight light = HandleCreate<CGrLight>(home, type, MakeColor(color, intensity));
    HandleGetObject(home)->Place(GetLight(light));
    return light;
}

static void SetEnabled(CGrLight& light, bool isEnabled) {
    if (std::exchange(light.isEnabled, isEnabled) != isEnabled) ChangeLight(light);
}
void GrLightEnable(const HGrLight& light) { SetEnabled(GetLight(light), true); }
void GrLightDisable(const HGrLight& light) { SetEnabled(GetLight(light), false); }

void GrLightSetColor(const HGrLight& light, uint32_t color, float intensity) {
    GetLight(light).data.color = MakeColor(color, intensity);
    GetLight(light).ReleaseSlot();
}
void GrLightSetAmbientColor(const HGrLight& light, uint32_t color, float intensity) {
    GetLight(light).data.ambientColor = MakeColor(color, intensity);
    GetLight(light).ReleaseSlot();
}

void GrLightSetRange(const HGrLight& light, float nearDistance, float farDistance) {
    CGrLight& object = GetLight(light);
    ASSERT(object.IsOmni());
    if (nearDistance == object.data.nearDistance && farDistance == object.data.farDistance) return;
    object.data.nearDistance = nearDistance;
    object.data.farDistance = farDistance;
    ChangeLight(object);
}
void GrLightSetPosition(const HGrLight& light, const Coord3f& position, bool useWorld) {
    CGrLight& object = GetLight(light);
    ASSERT(object.IsOmni());
    const Coord3f place = useWorld ? GrTransformGet(GR_TRANSFORM_WORLD).Point(position) : position;
    if (place == object.data.vector) return;
    object.data.vector = place;
    ChangeLight(object);
}
void GrLightSetDirection(const HGrLight& light, const Coord3f& direction, bool useWorld) {
    CGrLight& object = GetLight(light);
    ASSERT(!object.IsOmni());
    object.data.vector =
        MathNormalize(useWorld ? GrTransformGet(GR_TRANSFORM_WORLD).Direction(direction) : direction);
    object.ReleaseSlot();
}

// Zones

HGrLightZone GrLightZoneCreate(bool exclusive) { return HandleCreate<CGrLightZone>(exclusive); }

void GrLightZoneSetExtent(const HGrLightZone& zone, const RectF& rect, uint32_t chunkTiles) {
    CGrLightZone* object = zone ? HandleGetObject(zone) : s_globalZone;
    ASSERT(object);
    // Lights of the old partition come along.
    TList<CGrLight, &CGrLight::zoneLink> lights;
    for (CGrLight& light : object->lights)
        if (light.IsOmni()) lights.LinkTail(light);
    if (object->partition.IsCreated())
        object->partition.VisitAll([&](CGrLight& light) { lights.LinkTail(light); });
    object->partition.Create(rect, chunkTiles);
    while (CGrLight* light = lights.Head()) object->Place(*light);
}

void GrLightZoneSetDefault(const HGrLightZone& zone) {
    s_defaultZone = zone ? HandleGetObject(zone) : s_globalZone;
}
HGrLightZone GrLightZoneGetDefault() { return HGrLightZone(s_defaultZone); }

bool IGrLightGather(CDdiQueue& queue, const HGrLightZone& zone, const GrBound& bound, uint32_t& lightMask,
                    uint32_t& usedMask) {
    IGrDeviceRegisterStep(GR_STEP_SUB_FRAME_LIGHTS, EndSubFrameOfLights);
    IGrDeviceRegisterStep(GR_STEP_FRAME_LIGHTS, EndFrame);
    lightMask = 0;
    CGrLightZone* own = zone ? HandleGetObject(zone) : s_defaultZone;
    if (!own) return true;
    Gatherer gatherer(queue, bound, lightMask, usedMask);
    if (!gatherer.Gather(*own)) return false;
    return own == s_globalZone || own->isExclusive || !s_globalZone || gatherer.Gather(*s_globalZone);
}
