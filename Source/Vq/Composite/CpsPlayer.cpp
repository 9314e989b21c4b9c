#include "Vq/Composite/CpsPlayer.h"

#include "Base/File/PendingFile.h"
#include "Base/Rtl/Log.h"
#include "Engine/Gr/Texture/IGrTexture.h"
#include "Engine/Map/Map.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/Assets.h"
#include "Vq/Composite/CpsUi.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstCostume.h"

namespace {

constexpr uint32_t Bit(uint32_t component) { return 1u << component; }
constexpr ECompositeBlit BLITS[] = {COMPOSITE_BLIT_SKIN, COMPOSITE_BLIT_DRESS, COMPOSITE_BLIT_CAPE};
constexpr uint32_t HEAD = Bit(COMPOSITE_FACE) | Bit(COMPOSITE_HEADGEAR) | Bit(COMPOSITE_HAIR);

// With MODEL_CREATE_GIVEN_TEXTURES, the model shows only its dress textures.
HModel CreateSkeleton(FileId skeleton, ECpsResolution resolution, const Coord3f& position,
                      uint32_t modelFlags) {
    ModelBlitTextures textures;
    for (const ECompositeBlit blit : BLITS)
        if (blit == COMPOSITE_BLIT_DRESS || !(modelFlags & MODEL_CREATE_GIVEN_TEXTURES))
            textures[blit] = CpsTexCreateBlitTexture(blit, resolution);
    textures[MODEL_BLIT_CUBE] = MapGetGlobalCubeMap(MAP_CUBE_MAP_GLOBAL);
    if (!textures[MODEL_BLIT_CUBE])
        textures[MODEL_BLIT_CUBE] = GrTextureCubeCreateFromFile(FILE_DAYLIGHT_CUBE);
    return ModelCreateWithSkeleton(skeleton, position, modelFlags, textures);
}

// COMPOSITE_COMPONENTS, with a line in the log, if the id has no component.
ECompositeComponent FindComponent(const char* caller, uint32_t compositeId) {
    const CpsRecord* record = CpsDataGetItem(compositeId);
    const ECompositeComponent component = record ? record->GetComponent() : COMPOSITE_COMPONENTS;
    if (component == COMPOSITE_COMPONENTS)
        LogPrintfThrottled(LOG_ERROR, "CICompositePlayer::%s(): Undefined component for composite item %u.",
                           caller, compositeId);
    return component;
}

}  // namespace

CICompositePlayer::CICompositePlayer(const CpsBody& body, uint32_t flags, ECpsResolution resolution,
                                     uint32_t appearance, const Coord3f& position)
    : CIComposite(
          CreateSkeleton(body.GetGeometry(CpsGetSkeletonType(flags)), resolution, position,
                         MODEL_CREATE_WRAP_LIGHTING |
                             (flags & CPS_CREATE_FULL_DETAIL ? uint32_t{MODEL_CREATE_FULL_DETAIL} : 0))),
      m_body(body),
      m_flags(flags),
      m_resolution(resolution),
      m_appearance(appearance) {
    BuildBase();
}

// The body

void CICompositePlayer::BuildBase() {
    ModelSetScale(GetModel(), m_body.GetScale(m_appearance));
    SetComponent(m_componentBase, COMPOSITE_FACE, m_body.ChooseFace(m_appearance));
    SetComponent(m_componentBase, COMPOSITE_HAIR, m_body.ChooseHair(m_appearance));
    m_componentBase[COMPOSITE_FACE].dressTint = m_body.ChooseHairColor(m_appearance);
    m_componentBase[COMPOSITE_HAIR].dressTint = m_body.ChooseHairColor(m_appearance);
    m_componentBase[COMPOSITE_FACE].skinTint = m_body.ChooseSkinColor(m_appearance);
    for (const ECpsType type : CPS_BASE_TYPES) {
        const ECompositeComponent component = ConstCompositeGetComponent(type);
        SetComponent(m_componentBase, component, m_body.GetId(type));
        m_componentBase[component].skinTint = m_body.ChooseSkinColor(m_appearance);
    }
}

bool CICompositePlayer::SetAppearance(uint32_t appearance) {
    const uint32_t difference = appearance ^ m_appearance;
    const auto differs = [=](ECharAppearance slot) { return CharDataAppearanceGet(slot, difference) != 0; };
    if (differs(CHAR_APPEARANCE_PROFESSION) || differs(CHAR_APPEARANCE_RACE) || differs(CHAR_APPEARANCE_SEX))
        return false;
    m_appearance = appearance;
    BuildBase();
    if (differs(CHAR_APPEARANCE_HAIR_COLOR)) Invalidate(HEAD);
    if (differs(CHAR_APPEARANCE_SKIN_COLOR)) Invalidate(~0u);
    return true;
}

void CICompositePlayer::SetComponent(Components& components, ECompositeComponent component,
                                     uint32_t compositeId) {
    if (!components[component].SetId(compositeId)) return;
    m_mustCombine = true;
    Invalidate(Bit(component));
}

void CICompositePlayer::Invalidate(uint32_t components) {
    // The parts of the head are painted over each other, so all must be repainted.
    m_retextureMask |= components & HEAD ? components | HEAD : components;
    Queue();
}

void CICompositePlayer::SetVisibility(uint32_t showBase, uint32_t hideBase, uint32_t showItem,
                                      uint32_t hideItem) {
    const uint32_t base = (m_baseVisible & ~hideBase) | showBase,
                   item = (m_itemVisible & ~hideItem) | showItem;
    const uint32_t changed =
        (base ^ std::exchange(m_baseVisible, base)) | (item ^ std::exchange(m_itemVisible, item));
    if (!changed) return;
    m_mustCombine = true;
    Invalidate(changed);
}

void CICompositePlayer::SetEmblem(uint32_t teamColorId, const GuildTabard* tabard) {
    const uint32_t cape = m_body.GetId(CPS_TYPE_EMBLEM);
    if (!cape)
        return LogPrintf(LOG_ERROR, "Composite: no emblems found for profession %u", m_body.profession);
    const HGrTexture texture = ModelGetTexture(GetModel(), COMPOSITE_BLIT_CAPE).texture;
    if (!texture)
        return LogPrintf(LOG_ERROR, "Composite: emblem texture not found in model for profession %u",
                         m_body.profession);

    CpsBlitTeamColors(texture, m_resolution, teamColorId, tabard);
    if (teamColorId) {
        const auto channel = [rgb = ConstColorGetAgentColorA(teamColorId)](int shift) {
            return float(rgb >> shift & 0xFF) / 255;
        };
        ModelSetShaderParam(GetModel(), MODEL_PARAM_TINT, {channel(16), channel(8), channel(0), 0});
    }
    SetComponent(m_componentBase, COMPOSITE_CAPE, cape);
}

void CICompositePlayer::ClearEmblem() { SetComponent(m_componentBase, COMPOSITE_CAPE, 0); }

// Armour

void CICompositePlayer::SetItem(const ItemData& item) {
    const ECompositeComponent component = FindComponent("SetItem", item.fileId);
    if (component == COMPOSITE_COMPONENTS) return;
    const CpsRecord& record = *CpsDataGetItem(item.fileId);
    if (record.profession != m_body.profession)
        return LogPrintf(LOG_ERROR, "Composite item %u is not compatible with character profession %u",
                         item.fileId, m_body.profession);
    if (record.flags & CPS_RECORD_DEVELOPMENT)
        return LogPrintf(
            LOG_ERROR,
            "Composite::ValidateComposite(): Composite item %u marked with DEV flag used in LIVE build",
            item.fileId);

    SetComponent(m_componentItem, component, item.fileId);
    m_componentItem[component].dressTint = m_componentItem[component].skinTint = CpsGetDye(item);
    Invalidate(Bit(component));
}

void CICompositePlayer::ClearItems() {
    for (uint32_t i = 0; i < COMPOSITE_COMPONENTS; ++i)
        SetComponent(m_componentItem, ECompositeComponent{i}, 0);
}

void CICompositePlayer::ApplyItem(EItemEquipSlot slot) {
    if (GetShown(slot).flags & ITEM_FLAG_COMPOSITE)
        SetItem(GetShown(slot));
    else
        CIComposite::ApplyItem(slot);
}

void CICompositePlayer::RemoveItem(EItemEquipSlot slot) {
    if (!(GetShown(slot).flags & ITEM_FLAG_COMPOSITE)) return CIComposite::RemoveItem(slot);
    const ECompositeComponent component = FindComponent("RemoveItem", GetShown(slot).fileId);
    if (component == COMPOSITE_HAIR || component == COMPOSITE_HEADGEAR) {
        SetComponent(m_componentItem, COMPOSITE_HAIR, 0);
        SetComponent(m_componentItem, COMPOSITE_HEADGEAR, 0);
    } else if (component != COMPOSITE_COMPONENTS) {
        SetComponent(m_componentItem, component, 0);
    }
}

uint32_t CICompositePlayer::GetHiddenByCostume() const {
    const uint32_t profession = m_body.profession - 1;
    if (ConstCostumeBodyHidesHead(
            ConstCostumeFindBodySet(m_componentItem[COMPOSITE_CHEST].GetId(), profession)))
        return HEAD;
    for (const ECompositeComponent hat : {COMPOSITE_HEADGEAR, COMPOSITE_HAIR})
        if (ConstCostumeHatHidesFace(ConstCostumeFindHatSet(m_componentItem[hat].GetId(), profession)))
            return Bit(COMPOSITE_FACE);
    return 0;
}

// The deferred work

const CpsRecord* CICompositePlayer::FindShown(const Components& components, uint32_t visible,
                                              uint32_t component) const {
    return visible & ~m_hiddenByCostume & Bit(component) ? components[component].GetRecord() : nullptr;
}

CIComposite::EProgress CICompositePlayer::Update() {
    const EProgress links = CIComposite::Update();
    if (const uint32_t hidden = GetHiddenByCostume(); hidden != m_hiddenByCostume) {
        m_hiddenByCostume = hidden;
        Invalidate(HEAD);
    }
    for (const Components* components : {&m_componentBase, &m_componentItem})
        for (uint32_t i = 0; i < COMPOSITE_COMPONENTS; ++i)
            if ((*components)[i].IsWaiting() && (*components)[i].HasArrived()) Invalidate(Bit(i));

    if (m_mustCombine) Combine();
    Paint();
    if (m_mustCombine) return WAITING;
    for (uint32_t i = 0; i < COMPOSITE_COMPONENTS; ++i)
        if ((FindShown(m_componentBase, m_baseVisible, i) && m_componentBase[i].IsWaiting()) ||
            (FindShown(m_componentItem, m_itemVisible, i) && m_componentItem[i].IsWaiting()))
            return WAITING;
    return links;
}

// Parts that are still on their way are left out until they have come.
void CICompositePlayer::Combine() {
    constexpr size_t NONE = SIZE_MAX;
    TArray<FileId> files;
    std::array<size_t, COMPOSITE_COMPONENTS> itemPlaces;
    m_mustCombine = false;
    const auto findGeometry = [&](const CpsRecord* record) {
        const FileId file = record ? record->GetFile(m_body.sex, CPS_FILE_GEOMETRY) : 0;
        if (!file || !FileIsOnItsWay(file)) return file;
        m_mustCombine = true;
        return FileId{};
    };
    for (uint32_t i = 0; i < COMPOSITE_COMPONENTS; ++i) {
        const CpsRecord* const itemRecord = FindShown(m_componentItem, m_itemVisible, i);
        const FileId item = findGeometry(itemRecord);
        if (!item || itemRecord->flags & CPS_RECORD_OVERLAY)
            if (const FileId base = findGeometry(FindShown(m_componentBase, m_baseVisible, i)))
                files.Add(base);
        itemPlaces[i] = item ? files.Add(item) : NONE;
    }
    if (files == m_parts) return;

    std::array<uint32_t, 2 * COMPOSITE_COMPONENTS> classFlags;
    if (!files.IsEmpty()) ModelLoadGeometryFileIds(GetModel(), files, classFlags);
    for (uint32_t i = 0; i < COMPOSITE_COMPONENTS; ++i)
        m_itemClassFlags[i] = itemPlaces[i] == NONE ? 0 : classFlags[itemPlaces[i]];
    m_parts = std::move(files);
}

void CICompositePlayer::Paint() {
    const CpsCanvas canvas = {GetModel(), m_body.profession, m_body.sex, m_resolution};
    for (uint32_t i = 0; i < COMPOSITE_COMPONENTS; ++i) {
        if (!(m_retextureMask & Bit(i))) continue;
        if (FindShown(m_componentBase, m_baseVisible, i))
            m_componentBase[i].Blit(canvas, ECompositeComponent{i});
        if (FindShown(m_componentItem, m_itemVisible, i))
            m_componentItem[i].Blit(canvas, ECompositeComponent{i});
    }
    m_retextureMask = 0;
}

bool CICompositePlayer::AcceptLinkModel(const HModel& model) const {
    return !(m_flags & CPS_CREATE_LOADED_LINKS) || ModelIsLoaded(model);
}

// Questions

bool CICompositePlayer::IsDressed() const {
    const auto isPainted = [this](ECompositeBlit blit) {
        const HGrTexture texture = ModelGetTexture(GetModel(), blit).texture;
        return !texture || IGrTextureIsReady(texture);
    };
    return !m_retextureMask && std::ranges::all_of(BLITS, isPainted);
}

uint32_t CICompositePlayer::GetItemClassFlags(EItemEquipSlot slot) const {
    if (!(GetShown(slot).flags & ITEM_FLAG_COMPOSITE)) return CIComposite::GetItemClassFlags(slot);
    const ECompositeComponent component = FindComponent("GetItemClassFlags", GetShown(slot).fileId);
    return component == COMPOSITE_COMPONENTS ? 0 : m_itemClassFlags[component];
}

CpsSummary CICompositePlayer::GetSummary() const {
    // Material 0 would mean that the colour isn't a dye.
    constexpr uint32_t LIKE_MATERIAL_0 = 43;
    CpsSummary summary = {m_appearance, {}};
    for (const EItemEquipSlot slot :
         {ITEM_EQUIP_HELM, ITEM_EQUIP_CHEST, ITEM_EQUIP_GLOVES, ITEM_EQUIP_LEGS, ITEM_EQUIP_BOOTS}) {
        const ItemData& item = GetShown(slot);
        const uint32_t material = item.material ? item.material : LIKE_MATERIAL_0;
        if (item.fileId && item.flags & ITEM_FLAG_COMPOSITE)
            summary.pieces.Add({item.fileId, item.dye, item.flags & ITEM_FLAG_DYED ? material : 0});
    }
    return summary;
}

// Armour without a body

FileId CICompositePlayer::GetCompositeGeometry(uint32_t compositeId, ECharSex sex) {
    if (!CpsIsItemComposite(compositeId)) {
        LogPrintf(LOG_ERROR, "CICompositePlayer::GetCompositeGeometry(): Composite id %u is not an item.",
                  compositeId);
        return 0;
    }
    const CpsRecord& record = *CpsDataGetItem(compositeId);
    if (const FileId shared = record.files[CPS_SLOT_SHARED_GEOMETRY]) return shared;
    const FileId geometry = record.GetFile(sex, CPS_FILE_GEOMETRY);
    if (!geometry)
        LogPrintf(LOG_ERROR,
                  "CICompositePlayer::GetCompositeGeometry(): Composite id %u does not have a geometry file.",
                  compositeId);
    return geometry;
}

HModel CICompositePlayer::CreateItemModel(const ItemData& item, ECharSex sex, const Coord3f& position) {
    const auto fail = [&](FormatText<uint32_t> text) {
        LogPrintf(LOG_ERROR, text, item.fileId);
        return ModelCreateAt({}, position);
    };
    if (!CpsIsItemComposite(item.fileId))
        return fail("CICompositePlayer::CreateItemModel(): Composite id %u is not an item.");
    const CpsRecord& record = *CpsDataGetItem(item.fileId);
    if (const FileId shared = record.files[CPS_SLOT_SHARED_GEOMETRY]) return ModelCreateAt(shared, position);

    if (!record.GetFile(sex, CPS_FILE_GEOMETRY)) sex = ECharSex{sex ^ 1};
    const FileId geometry = record.GetFile(sex, CPS_FILE_GEOMETRY);
    if (!geometry)
        return fail("CICompositePlayer::CreateItemModel(): No geometry defined for composite id %u.");
    const uint32_t chapter =
        record.profession < CHAR_PROFESSIONS ? ConstCharGetProfessionChapter(record.profession) : 0;
    const FileId skeleton =
        CpsBody{chapter ? chapter - 1 : 0, sex, record.profession}.GetGeometry(CPS_TYPE_SKELETON);
    if (!skeleton) return fail("Composite: Failed to find skeleton for composite item %u");

    const HModel model = CreateSkeleton(skeleton, CPS_RESOLUTION_HALF, position, MODEL_CREATE_GIVEN_TEXTURES);
    ModelLoadGeometryFileIds(model, {&geometry, 1});
    if (const ECompositeComponent component = record.GetComponent(); component != COMPOSITE_COMPONENTS) {
        CCompositeComponent piece;
        piece.SetId(item.fileId);
        piece.dressTint = CpsGetDye(item);
        piece.Blit({model, record.profession, sex, CPS_RESOLUTION_HALF}, component);
    }
    return model;
}
