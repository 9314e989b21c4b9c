// The same bytes as a manifest's list, a summary, and both of the mission client's files.
#include "Base/File/File.h"
#include "Fuzz/Fuzz.h"
#include "Sandbox/Content/Content.h"
#include "Vq/Mission/Cli/MsManifestRecord.h"
#include "Vq/Mission/Cli/MsReconnect.h"
#include "Vq/Mission/MsnManifest.h"
#include "Vq/Mission/MsnSummary.h"

static void OpenArchive() { static const CContentArchive archive; }

std::vector<ByteArray> FuzzSeeds() {
    OpenArchive();
    MsReconnectWrite({});
    CManifestRecord record;
    record.Mark(MISSION_TOWN, 1);
    record.Save();
    return {MsManifestEncode(TArray<uint32_t>{1, 2, 400, 100'000}),
            MissionCliEncodeCharacterSummary({.items = {{1, 2, 3}}}), *FileRead(RECONNECT_FILE),
            *FileRead(MANIFEST_RECORD_FILE)};
}

void FuzzInput(std::span<const std::byte> input) {
    if (const auto ids = MsManifestDecode(input)) ASSERT(*MsManifestDecode(MsManifestEncode(*ids)) == *ids);
    if (auto summary = MissionCliDecodeCharacterSummary(input)) {
        summary->isStale = false;
        ASSERT(*MissionCliDecodeCharacterSummary(MissionCliEncodeCharacterSummary(*summary)) == *summary);
    }

    OpenArchive();
    ASSERT(FileWrite(RECONNECT_FILE, input) && FileWrite(MANIFEST_RECORD_FILE, input));
    if (const auto record = MsReconnectRead()) ConstMissionGetClientData(record->destination.mission);
    CManifestRecord().GetVersion(MISSIONS - 1);
}
