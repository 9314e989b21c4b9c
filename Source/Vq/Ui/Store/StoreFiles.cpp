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
    // Nothing for one that has come. A map, since those who hear of one may ask for others.
    std::map<FileId, std::optional<CPendingFile>> byId;
};

bool HasCome(CPendingFile& file) {
    const EFileArrival arrival = file.Poll();
    // It is in the archive once it is being read, and the texture's loader opens it for itself.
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
