#include "Vq/Ui/Figure/UiChModel.h"

#include "Base/Rtl/Random.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/CpsAppearance.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Const/ConstMission.h"

namespace {

const UiChModel* s_controlled;

uint16_t ChooseStarterColor(uint32_t wanted) {
    constexpr uint32_t colors = 8;
    for (uint32_t index = 0; index < colors; ++index)
        if (ConstCompositeGetTypeComponent(index) == wanted) return static_cast<uint16_t>(wanted);
    return static_cast<uint16_t>(ConstCompositeGetTypeComponent(RandomGetUnsigned() % colors));
}

}  // namespace

UiChModel::~UiChModel() {
    if (s_controlled != this) return;
    s_controlled = nullptr;
    CpsSetControlledPlayer({});
}

void UiChModel::SetComposite(uint32_t appearance) {
    m_appearance = appearance;
    if (!m_composite || !CpsSetAppearance(m_composite, appearance)) Rebuild();
}

void UiChModel::Rebuild() {
    const uint32_t playFlags = m_model ? uint32_t{MODEL_PLAY_CUT} : 0;
    m_drawList.Clear();
    m_itemIds = {};
    m_composite = CpsCreatePlayer(CPS_CREATE_ALT_SKELETON | CPS_CREATE_FULL_DETAIL, CPS_RESOLUTION_FULL,
                                  m_appearance, m_position);
    m_model = CpsGetModel(m_composite);
    if (s_controlled == this) CpsSetControlledPlayer(m_composite);
    PlayIdle(UI_CH_SEQUENCE_IDLE, playFlags);
    ModelSetPositionForward(m_model, m_position, m_forward);
}

void UiChModel::SetItem(uint32_t compositeId, uint16_t dye, uint32_t material) {
    ASSERT(m_composite);
    CpsSetItem(m_composite, compositeId, dye, material);
}

void UiChModel::ClearItems() {
    ASSERT(m_composite);
    CpsClearItems(m_composite);
}

void UiChModel::DressStarter(uint32_t chapter, uint32_t color) {
    constexpr uint32_t piecesWithoutHelm = 4;
    ClearItems();
    const uint32_t profession = CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, m_appearance);
    if (!profession || profession >= CHAR_PROFESSIONS || !chapter || chapter >= CHAPTERS) return;
    const uint16_t dye = ChooseStarterColor(color);
    for (uint32_t type = 0; type < piecesWithoutHelm; ++type)
        if (const auto [compositeId, material] = ConstItemGetStarterItems(chapter, profession, type);
            compositeId)
            SetItem(compositeId, dye, material);
}

void UiChModel::SetEquipSlot(uint32_t itemId, uint32_t slot) {
    ASSERT(m_composite && slot < ITEM_EQUIP_SLOTS);
    m_itemIds[slot] = itemId;
    UiCharModelSetEquipSlot(m_composite, m_itemIds, {}, slot);
}

void UiChModel::PlayIdle(uint32_t sequence, uint32_t playFlags) {
    ASSERT(m_model);
    const auto [count, first] = ModelGetSequenceRange(m_model, sequence);
    const uint32_t index = count ? first + RandomGetUnsigned() % count : 0;
    m_sequenceSeconds = ModelQuerySequence(m_model, index).seconds;
    ModelPlaySequenceIndex(m_model, index, playFlags);
}

void UiChModel::Place(const Coord3f& position, const Coord3f& forward) {
    m_position = position;
    m_forward = forward == Coord3f{} ? MODEL_FORWARD : forward;
    if (m_model) ModelSetPositionForward(m_model, m_position, m_forward);
}

void UiChModel::MakeControlled() {
    s_controlled = this;
    CpsSetControlledPlayer(m_composite);
}

void UiChModel::Update(float seconds, TArray<HGrModel>* drawList) {
    m_drawList.Clear();
    if (!m_model) return;
    if (std::exchange(m_restarts, false)) seconds = RandomGetRangeFloat(0, 0.5f) * m_sequenceSeconds;
    ModelAnimate(m_model, seconds, &m_drawList);
    if (drawList) AppendModels(*drawList);
}

void UiChModel::AppendModels(TArray<HGrModel>& drawList) const {
    for (const HGrModel& model : m_drawList) drawList.Add(model);
}

void UiChModel::GetLinkPoints(uint32_t key, TArray<Coord3f>& positions, TArray<Coord3f>* directions) const {
    if (m_model && ModelIsLoaded(m_model)) ModelGetLinkPoints(m_model, key, positions, directions);
}

std::optional<Coord3f> UiChModel::FindLinkPoint(uint32_t key) const {
    m_points.Clear();
    GetLinkPoints(key, m_points);
    return m_points.IsEmpty() ? std::nullopt : std::optional(m_points[0]);
}

float UiChModel::GetScale() const { return m_model ? ModelGetScale(m_model) : 1; }

UiChHeights UiChModel::GetHeights() const {
    if (m_drawList.IsEmpty() || !ModelIsLoaded(m_model)) return {};
    // The first model is the body. Weapons must not add to its height.
    const GrCylinder bound = GrBoundGetModelsCylinder(GetModels().first(1), m_position);
    const float height = bound.high - bound.low;
    const CpsBody body = CpsBody::Find(m_appearance, CPS_TYPE_ALT_SKELETON);
    const auto heightAt = [&](uint32_t setting) {
        return height / GetScale() * body.GetScale(CharDataAppearanceSet(CHAR_APPEARANCE_HEIGHT, setting));
    };
    // The height setting is a signed number of four bits.
    constexpr uint32_t smallest = 8, largest = 7;
    return {height, heightAt(smallest), heightAt(largest)};
}
