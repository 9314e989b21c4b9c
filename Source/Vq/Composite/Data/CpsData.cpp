#include "Vq/Composite/Data/CpsData.h"

#include "Base/File/Archive.h"
#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Vq/Const/ConstChar.h"

namespace {

CpsData s_data;

bool IsTextureSlot(uint32_t slot) { return slot % CPS_FILES != CPS_FILE_GEOMETRY; }

void AppendFiles(const CpsRecord& record, bool halfSize, TArray<FileId>& files) {
    if (record.flags & CPS_RECORD_DEVELOPMENT) return;
    for (uint32_t slot = 0; slot < CPS_SLOTS; ++slot)
        if (record.files[slot]) files.Add(record.files[slot] + (halfSize && IsTextureSlot(slot)));
}

}  // namespace

ECompositeComponent CpsRecord::GetComponent() const {
    return type < COMPOSITE_TYPES ? ConstCompositeGetComponent(type) : COMPOSITE_COMPONENTS;
}

Result<void> CpsDataLoad(FileId fileId) {
    s_data = {};
    const HFile file = FileOpen(fileId);
    if (!file) return Fail("Failed to open composite data file");
    Result<CpsData> data = CpsDataParse(FileLockData(file));
    if (!data) {
        if (FileDelete(fileId)) (void)ArchiveCommit({});
        return Fail("Failed to parse composite data file (corrupt)");
    }
    CpsDataSet(std::move(*data));
    return {};
}

void CpsDataSet(CpsData data) {
    s_data = std::move(data);
    size_t dropped = 0;
    for (CpsData::Lists& race : s_data.races)
        for (auto& lists : race)
            for (TArray<uint16_t>& ids : lists) {
                dropped += ids.Count();
                ids.RemoveIf([](uint16_t id) { return !CpsDataGetItem(id); });
                dropped -= ids.Count();
            }
    if (dropped) LogPrintf(LOG_ERROR, "Composite: %u listed ids have no record", dropped);
}

std::span<const uint16_t> CpsDataGetIds(ECpsType type, uint32_t race, uint32_t profession) {
    ASSERT(type < COMPOSITE_TYPES);
    if (race >= s_data.races.Count() || profession >= CHAR_PROFESSIONS) return {};
    if (s_data.races[race][profession][type].IsEmpty()) {
        const uint32_t chapter = ConstCharGetProfessionChapter(profession);
        race = chapter && chapter <= s_data.races.Count() ? chapter - 1 : 0;
    }
    return s_data.races[race][profession][type];
}

const CpsRecord* CpsDataGetItem(uint32_t compositeId) {
    return compositeId && compositeId < s_data.records.Count() ? &s_data.records[compositeId] : nullptr;
}

uint32_t CpsGetCompositeType(uint32_t compositeId) {
    const CpsRecord* record = CpsDataGetItem(compositeId);
    return record ? record->type : CPS_TYPE_NONE;
}

bool CpsIsItemComposite(uint32_t compositeId) {
    const CpsRecord* record = CpsDataGetItem(compositeId);
    return record && record->IsItem();
}

bool CpsMatchComposite(uint32_t compositeId, uint32_t profession, ECpsType type) {
    const CpsRecord* record = CpsDataGetItem(compositeId);
    return record && record->type == type && record->profession == profession;
}

void CpsGetManifest(std::span<const uint32_t> compositeIds, TArray<FileId>& files) {
    for (const uint32_t id : compositeIds) {
        if (!CpsIsItemComposite(id)) LogPrintf(LOG_PERF, "Non-item composite %u requested for manifest", id);
        if (const CpsRecord* record = CpsDataGetItem(id)) AppendFiles(*record, false, files);
    }
}

void CpsGetAllFiles(TArray<FileId>& files) {
    for (size_t id = 1; id < s_data.records.Count(); ++id) AppendFiles(s_data.records[id], true, files);
}
