// The contents of the composite data file.
#include "Sandbox/Content/People/Body/Head.h"
#include "Sandbox/Content/People/Outfits/Outfits.h"
#include "Sandbox/Content/People/People.h"
#include "Vq/Const/ConstCostume.h"

namespace {

// Armour has ids from the client's tables. Everything else uses the ids in between.
constexpr uint32_t FIRST_FREE_ID = 300;
constexpr ECharSex SEXES[] = {CHAR_SEX_MALE, CHAR_SEX_FEMALE};

void SetFiles(CpsRecord& record, const PeoplePartId& id) {
    const FileId files[CPS_FILES] = {id.GetGeometry(), id.GetPicture(COMPOSITE_BLIT_DRESS),
                                     id.GetMask(COMPOSITE_BLIT_DRESS), id.GetPicture(COMPOSITE_BLIT_SKIN),
                                     id.GetMask(COMPOSITE_BLIT_SKIN)};
    std::ranges::copy(files, &record.files[id.sex * CPS_FILES]);
}

CpsRecord ForBoth(ECpsType type, ECompositeComponent component, uint32_t kind) {
    CpsRecord record = {type};
    for (const ECharSex sex : SEXES) SetFiles(record, {sex, component, kind});
    return record;
}

// After the first few, costumes show the professions' grand outfits, without their profession's restriction.
EPeopleOutfit GetCostume(uint32_t set, EOutfitPiece piece) {
    const bool isEffigy =
        piece == OUTFIT_HEAD ? ConstCostumeHatHidesFace(set) : ConstCostumeBodyHidesHead(set);
    if (isEffigy) return piece >= OUTFIT_CHEST ? PEOPLE_EFFIGY : PEOPLE_MOTLEY;
    if (set <= 2) return set == 1 ? PEOPLE_MOTLEY : PEOPLE_SMOCK;
    return PeopleGetOutfit(1 + set % COSTUME_PROFESSIONS,
                           set > 2 + COSTUME_PROFESSIONS ? OUTFIT_STARTER : OUTFIT_GRAND);
}

class CCompositeWriter {
public:
    CCompositeWriter() {
        m_data.races.SetCount(CHAR_APPEARANCE_CHAPTERS);
        AddBodies();
        for (const ECharSex sex : SEXES)
            for (uint32_t race = 0; race < CHAR_APPEARANCE_CHAPTERS; ++race) AddChoices(sex, race);
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) AddArmour(profession);
    }
    CpsData Take() { return std::move(m_data); }

private:
    uint16_t Put(uint32_t id, const CpsRecord& record) {
        m_data.records.SetCount(std::max<size_t>(m_data.records.Count(), id + 1));
        ASSERT(!m_data.records[id].type);
        m_data.records[id] = record;
        return static_cast<uint16_t>(id);
    }

    void AddForAll(const CpsRecord& record) {
        const uint16_t id = Put(m_nextId++, record);
        for (CpsData::Lists& race : m_data.races)
            for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
                race[profession][record.type] = {id};
    }

    void AddBodies() {
        for (const ECpsType type : {CPS_TYPE_SKELETON, CPS_TYPE_ALT_SKELETON}) {
            CpsRecord skeleton = {type};
            for (const ECharSex sex : SEXES) skeleton.files[sex * CPS_FILES] = PEOPLE_FILE_SKELETON + sex;
            AddForAll(skeleton);
        }
        for (const ECpsType type : {CPS_TYPE_BASE_CHEST, CPS_TYPE_BASE_FEET, CPS_TYPE_BASE_HANDS,
                                    CPS_TYPE_BASE_LEGS, CPS_TYPE_EMBLEM})
            AddForAll(ForBoth(type, ConstCompositeGetComponent(type), PEOPLE_BARE));
    }

    void AddChoices(ECharSex sex, uint32_t race) {
        AddChoice(sex, race, CHAR_APPEARANCE_FACE, CpsGetFaceType(sex), HeadGetFaces(sex, race));
        AddChoice(sex, race, CHAR_APPEARANCE_HAIR, CpsGetHairType(sex), HeadGetHairs(sex, race));
    }

    // The professions of a people share its faces and hair, but start with different ones.
    void AddChoice(ECharSex sex, uint32_t race, ECharAppearance slot, ECpsType type, HeadKinds kinds) {
        const uint32_t firstId = m_nextId, total = kinds.end - kinds.first;
        for (uint32_t kind = kinds.first; kind < kinds.end; ++kind) {
            CpsRecord record = {type};
            SetFiles(record, {sex, ConstCompositeGetComponent(type), kind});
            Put(m_nextId++, record);
        }
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
            const uint32_t count = ConstCharGetAppearanceCount(slot, race, profession, sex);
            ASSERT(count <= total);
            for (uint32_t i = 0; i < count; ++i)
                m_data.races[race][profession][type].Add(
                    static_cast<uint16_t>(firstId + (i + profession - 1) % total));
        }
    }

    void AddArmour(uint32_t profession) {
        for (uint32_t i = 0; i < OUTFIT_PIECES; ++i) {
            const EOutfitPiece piece{i};
            for (const EOutfitGrade grade : {OUTFIT_STARTER, OUTFIT_GRAND})
                AddPiece(ConstOutfitGetPiece(profession, grade, piece), profession,
                         PeopleGetOutfit(profession, grade), piece);
            for (uint32_t set = 1; set <= (piece == OUTFIT_HEAD ? COSTUME_HAT_COUNT : COSTUME_BODY_COUNT);
                 ++set)
                AddPiece(piece == OUTFIT_HEAD ? ConstCostumeGetHatModel(set, profession - 1)
                                              : ConstCostumeGetBodyModel(set, piece, profession - 1),
                         profession, GetCostume(set, piece), piece);
        }
    }

    void AddPiece(uint32_t id, uint32_t profession, EPeopleOutfit outfit, EOutfitPiece piece) {
        const ECpsType types[OUTFIT_PIECES] = {CPS_TYPE_FEET, CPS_TYPE_LEGS, CPS_TYPE_HANDS, CPS_TYPE_CHEST,
                                               OutfitCoversHair(outfit) ? CPS_TYPE_HELM : CPS_TYPE_HEADGEAR};
        CpsRecord record = ForBoth(types[piece], PEOPLE_OUTFIT_COMPONENTS[piece], outfit);
        record.profession = profession;
        record.files[CPS_SLOT_SHARED_GEOMETRY] =
            PeoplePartId{CHAR_SEX_MALE, PEOPLE_OUTFIT_COMPONENTS[piece], outfit}.GetLoose();
        Put(id, record);
    }

    CpsData m_data;
    uint32_t m_nextId = FIRST_FREE_ID;
};

}  // namespace

CpsData PeopleDescribeComposites() { return CCompositeWriter().Take(); }
