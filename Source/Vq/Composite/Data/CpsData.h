// The composite data file: the files of each skeleton, face, hair style, body part and piece of armour, and
// the parts that each race and profession has. A composite id is the index of a record.
//
//     for (const uint16_t id : CpsDataGetIds(CPS_TYPE_FACE_FEMALE, race, profession))
//         Offer(CpsDataGetItem(id)->GetFile(CHAR_SEX_FEMALE, CPS_FILE_GEOMETRY));
//
// The file is read once, at the start. Before that there are no records. On the interactive thread.
#pragma once

#include <array>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Vq/Const/ConstComposite.h"

constexpr FileId CPS_DATA_FILE = 0x33EA;

enum ECpsType : uint32_t {
    CPS_TYPE_SKELETON = 1,
    CPS_TYPE_ALT_SKELETON,
    CPS_TYPE_BASE_CHEST,
    CPS_TYPE_BASE_FEET,
    CPS_TYPE_BASE_HANDS,
    CPS_TYPE_BASE_LEGS,
    CPS_TYPE_EMBLEM = 9,
    CPS_TYPE_FACE_FEMALE,
    CPS_TYPE_FACE_MALE,
    CPS_TYPE_HAIR_FEMALE,
    CPS_TYPE_HAIR_MALE,
    // The remaining types are items.
    CPS_TYPE_FEET,
    CPS_TYPE_CHEST,
    CPS_TYPE_HANDS,
    CPS_TYPE_HELM,  // replaces the hair
    CPS_TYPE_LEGS,
    CPS_TYPE_HEADGEAR,  // worn with the hair
    CPS_TYPE_NONE = COMPOSITE_TYPES,
};
constexpr ECpsType CpsGetFaceType(ECharSex sex) { return sex ? CPS_TYPE_FACE_FEMALE : CPS_TYPE_FACE_MALE; }
constexpr ECpsType CpsGetHairType(ECharSex sex) { return sex ? CPS_TYPE_HAIR_FEMALE : CPS_TYPE_HAIR_MALE; }

// A record's files for each sex. A mask marks where a texture takes colour. Each texture has a companion of
// half its size with the next file id.
enum ECpsFile : uint32_t {
    CPS_FILE_GEOMETRY,  // or the skeleton
    CPS_FILE_DRESS,
    CPS_FILE_DRESS_MASK,
    CPS_FILE_SKIN,
    CPS_FILE_SKIN_MASK,
};
constexpr uint32_t CPS_FILES = CPS_FILE_SKIN_MASK + 1;
// Follows the files for both sexes: an item's model that stands alone.
constexpr uint32_t CPS_SLOT_SHARED_GEOMETRY = CPS_FILES * CHAR_APPEARANCE_SEXES;
constexpr uint32_t CPS_SLOTS = CPS_SLOT_SHARED_GEOMETRY + 1;

enum ECpsRecordFlags : uint32_t {
    CPS_RECORD_TINTS_SKIN = 0x800,    // an item's skin texture takes its dye even without a mask
    CPS_RECORD_OVERLAY = 0x4000,      // drawn over the body part instead of replacing it
    CPS_RECORD_DEVELOPMENT = 0x20000  // never shown
};

struct CpsRecord {
    uint32_t type = 0, profession = 0, flags = 0;
    std::array<FileId, CPS_SLOTS> files = {};  // 0 for none

    FileId GetFile(ECharSex sex, ECpsFile file) const { return files[sex * CPS_FILES + file]; }
    bool IsItem() const { return type >= CPS_TYPE_FEET; }
    // COMPOSITE_COMPONENTS if the record has none.
    ECompositeComponent GetComponent() const;
    bool operator==(const CpsRecord&) const = default;
};

// The file's contents.
struct CpsData {
    using Lists = std::array<std::array<TArray<uint16_t>, COMPOSITE_TYPES>, CHAR_PROFESSIONS>;
    TArray<Lists> races;        // composite ids, by profession and type
    TArray<CpsRecord> records;  // record 0 is never used
};
Result<CpsData> CpsDataParse(std::span<const std::byte> bytes);
ByteArray CpsDataWrite(const CpsData& data);

// Deletes a damaged file, so that the next start downloads it again.
Result<void> CpsDataLoad(FileId fileId);
void CpsDataSet(CpsData data);

// If the race has none, those of the profession's own chapter. All returned records exist.
std::span<const uint16_t> CpsDataGetIds(ECpsType type, uint32_t race, uint32_t profession);
inline std::span<const uint16_t> CpsGetComponentIds(ECpsType type, uint32_t race, uint32_t profession) {
    return CpsDataGetIds(type, race, profession);
}
// Null for 0, and for ids beyond the last record.
const CpsRecord* CpsDataGetItem(uint32_t compositeId);

uint32_t CpsGetCompositeType(uint32_t compositeId);  // CPS_TYPE_NONE without a record
bool CpsIsItemComposite(uint32_t compositeId);
bool CpsMatchComposite(uint32_t compositeId, uint32_t profession, ECpsType type);

// For downloads: CpsGetManifest appends the files of some items, CpsGetAllFiles those of all records, with
// textures of half the size.
void CpsGetManifest(std::span<const uint32_t> compositeIds, TArray<FileId>& files);
void CpsGetAllFiles(TArray<FileId>& files);
