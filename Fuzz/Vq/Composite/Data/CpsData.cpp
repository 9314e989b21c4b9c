// The composite data file, and all that is asked of it afterwards.
#include "Vq/Composite/Data/CpsData.h"

#include "Fuzz/Fuzz.h"

void FuzzInput(std::span<const std::byte> input) {
    const Result<CpsData> data = CpsDataParse(input);
    if (!data) return;
    ASSERT(CpsDataParse(CpsDataWrite(*data))->records == data->records);

    CpsDataSet(*data);
    TArray<uint32_t> listed;
    for (uint32_t race = 0; race <= CHAR_APPEARANCE_CHAPTERS; ++race)
        for (uint32_t profession = 0; profession <= CHAR_PROFESSIONS; ++profession)
            for (uint32_t type = 0; type < COMPOSITE_TYPES; ++type)
                for (const uint16_t id : CpsDataGetIds(ECpsType{type}, race, profession)) {
                    ASSERT(CpsDataGetItem(id)->GetComponent() <= COMPOSITE_COMPONENTS);
                    listed.Add(id);
                }
    TArray<FileId> files;
    CpsGetManifest(listed, files);
    CpsGetAllFiles(files);
    for (const FileId file : files) ASSERT(static_cast<int32_t>(file) > 0);
}

std::vector<ByteArray> FuzzSeeds() {
    CpsData data = {
        {},
        {{}, {CPS_TYPE_SKELETON, 0, 0, {7}}, {CPS_TYPE_CHEST, 3, CPS_RECORD_OVERLAY, {1, 2, 4, 0, 0, 6, 8}}}};
    const ByteArray withoutRaces = CpsDataWrite(data);
    data.races.SetCount(2);
    data.races[1][7][CPS_TYPE_SKELETON] = {1, 2};
    return {withoutRaces, CpsDataWrite(data)};
}
