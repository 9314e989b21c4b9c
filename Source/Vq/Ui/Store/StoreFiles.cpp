#include "Vq/Ui/Store/StoreFiles.h"

#include "Base/File/PendingFile.h"
#include "Engine/Frame/FrameClass.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Store/StoreMsg.h"

namespace {

struct Files {
    // Nothing for a file that has come. A map, since receivers of a broadcast may request more files.
    std::map<FileId, std::optional<CPendingFile>> byId;
};

bool HasCome(CPendingFile& file) {
    const EFileArrival arrival = file.Poll();
    // A file that is being read is already in the archive, where the texture's loader finds it.
    return arrival != FILE_FETCHING && arrival != FILE_ABSENT;
}

}  // namespace

bool StoreFileRequest(FileId file) {
    if (!file) return false;
    const auto [record, isNew] = FrameGetShared<Files>().byId.try_emplace(file);
    std::optional<CPendingFile>& pending = record->second;
    if (isNew && !FileExists(file) && HasCome(pending.emplace(file))) pending.reset();
    return !pending;
}

void StoreFileRequestCategory(uint32_t category) {
    const uint32_t region = StoreGetRegion();
    for (const uint32_t item : ConstStoreGetCategory(category))
        if (const StoreEntry& entry = ConstStoreGet(item); entry.IsOffered(region))
            for (const FileId picture : entry.pictures) StoreFileRequest(picture);
}

void StoreFilePoll() {
    for (auto& [file, pending] : FrameGetShared<Files>().byId) {
        if (!pending || !HasCome(*pending)) continue;
        pending.reset();
        FrameBroadcastMsg(STORE_MSG_FILE_READY, file);
    }
}

void StoreFileCacheEmpty() { FrameGetShared<Files>().byId.clear(); }

HGrMaterial StoreMaterialFromFile(FileId file) {
    return UiArtCreateMaterial(UiArtLoadTexture(file), GR_TEXFLAG_FADED);
}

uint32_t StoreGetRegion() {
    return ConstStoreGetVariant(static_cast<uint32_t>(NetGameClientGetTerritory()),
                                UiLanguageGetEffective(LANGUAGE_USE_TEXT));
}
