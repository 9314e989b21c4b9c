#include "Vq/AgentView/Things/AvMannequins.h"

#include "Vq/AgentView/Core/AvAgent.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Download/Download.h"

namespace {

constexpr float SCALE = 2.5f;

}  // namespace

void CAvMannequins::On(const Av::MannequinPlace& place) {
    m_slots[place.slot].position = place.position;
    const Coord2f facing = MathNormalize(place.facing);
    if (MathLengthSq(facing) > 0.5f) m_slots[place.slot].facing = facing;
}

void CAvMannequins::On(const Av::MannequinSet& figure) {
    Slot& slot = m_slots[figure.slot];
    slot.composite =
        CpsCreatePlayer(CPS_CREATE_FULL_DETAIL, CPS_RESOLUTION_FULL, figure.appearance, slot.position);
    slot.model = CpsGetModel(slot.composite);
    slot.modelPosition = slot.position;

    TArray<uint32_t> pieces;
    for (const Av::MannequinItem& item : std::span(figure.items).first(figure.count)) {
        if (!item.composite) continue;
        CpsSetItem(slot.composite, item.composite, item.dyeColor, item.dyeMaterial);
        pieces.Add(item.composite);
    }
    TArray<FileId> files;
    CpsGetManifest(pieces, files);
    DownloadRequest(files, DOWNLOAD_FLAG_HIGH_PRIORITY);

    ModelSetPositionForward(slot.model, slot.position, {slot.facing.x, slot.facing.y, 0});
    ModelPlaySequence(slot.model, AV_SEQUENCE_AT_EASE, MODEL_PLAY_CUT);
    ModelSetScale(slot.model, SCALE);
}

void CAvMannequins::On(const Av::MannequinClear& clear) {
    m_slots[clear.slot].model = {};
    m_slots[clear.slot].composite = {};
}

void CAvMannequins::Render(const Coord3f& eye, TArray<HGrModel>& models) const {
    for (const Slot& slot : m_slots)
        if (slot.model && MathLength(slot.modelPosition - eye) < AV_VIEW_DISTANCE)
            ModelAnimate(slot.model, 0, &models);
}
