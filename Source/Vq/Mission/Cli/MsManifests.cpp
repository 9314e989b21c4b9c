// Manifests: the server lists the files that a map needs, and the client downloads them.
#include "Base/Services/IdCache.h"
#include "Engine/Map/Map.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Download/Download.h"
#include "Vq/Mission/Cli/MsContext.h"
#include "Vq/Mission/MsnManifest.h"

namespace {

// Some hundred times what a map needs.
constexpr size_t LIST_BYTES_MAX = 256 * 1024;

struct Treatment {
    uint32_t downloadFlags;
    uint32_t rank;  // a download gives way to one of a higher rank
    std::optional<EDownloadList> awaited;
};
constexpr Treatment TREATMENTS[MANIFEST_TYPES] = {
    {DOWNLOAD_FLAG_CANCELABLE | DOWNLOAD_FLAG_FOR_MAP, 3, DOWNLOAD_LIST_AWAITED},
    {DOWNLOAD_FLAG_CANCELABLE | DOWNLOAD_FLAG_HIGH_PRIORITY, 2, DOWNLOAD_LIST_AWAITED},
    {DOWNLOAD_FLAG_CANCELABLE, 3, std::nullopt},
    {DOWNLOAD_FLAG_CANCELABLE | DOWNLOAD_FLAG_LOW_PRIORITY, 1, DOWNLOAD_LIST_ALL},
};

MsManifests& GetManifests() { return MsGetGame().manifests; }

bool IsSkillFile(FileId file) {
    static const CIdCache files = [] {
        CIdCache all(SKILLS);
        for (uint32_t id = 0; id < SKILLS; ++id) {
            const auto& skill = ConstSkillGetData(id);
            for (const FileId icon : {skill.icon, skill.largeIcon, skill.regionalIcon})
                if (icon) all.Add(icon);
        }
        return all;
    }();
    return files.Contains(file);
}

void OnDownloaded() {
    MsManifests& manifests = GetManifests();
    const std::optional<MsManifests::Running> done = std::exchange(manifests.running, {});
    if (!done) return;
    const bool isEntry = done->type == MANIFEST_ENTRY;
    const bool isGameEntry = isEntry && MissionCliIsInGameMap();
    if (isGameEntry || done->type == MANIFEST_BACKGROUND) {
        manifests.record.Mark(done->mission, done->version);
        manifests.record.Save();
    }
    if (done->type == MANIFEST_BACKGROUND) MsManifestsContinue();
    if (isGameEntry && !manifests.skillFiles.IsEmpty())
        FrameBroadcastMsg(UI_MSG_MISSION_SKILL_FILES, std::exchange(manifests.skillFiles, {}));
    if (isEntry) MsSend(MissionMsgFilesReady{});
}

void AbandonDownload() {
    if (!std::exchange(GetManifests().running, {})) return;
    DownloadCancelCallback(OnDownloaded);
    DownloadCancelAll();
}

// Decodes and clears the two lists that have been gathered.
Result<TArray<FileId>> TakeFiles(EManifestType type) {
    MsManifests& manifests = GetManifests();
    const auto lists = std::exchange(manifests.lists, {});
    manifests.phase.reset();
    if (std::exchange(manifests.isBroken, false))
        return Fail("it is too long, or its pieces are out of order");
    TArray<FileId> files = TRY(MsManifestDecode(lists[MANIFEST_PHASE_FILES]));
    const TArray<uint32_t> composites = TRY(MsManifestDecode(lists[MANIFEST_PHASE_COMPOSITES]));
    // Players with any equipment may enter an outpost.
    if (type == MANIFEST_ENTRY && MissionCliIsInOutpost()) CpsGetAllFiles(files);
    CpsGetManifest(composites, files);
    files.RemoveIf([](FileId file) { return !file; });
    return files;
}

void NoteSkillFiles(std::span<const FileId> files) {
    TArray<FileId>& noted = GetManifests().skillFiles;
    for (const FileId file : files)
        if (IsSkillFile(file) && std::ranges::find(noted, file) == noted.end()) noted.Add(file);
}

void Download(const MsManifests::Running& manifest, std::span<const FileId> files) {
    std::optional<MsManifests::Running>& running = GetManifests().running;
    const Treatment& treatment = TREATMENTS[manifest.type];
    if (treatment.downloadFlags & DOWNLOAD_FLAG_LOW_PRIORITY && DownloadIsLoadingScreenActive()) return;
    if (running && treatment.rank < TREATMENTS[running->type].rank) return;
    if (running && treatment.rank > TREATMENTS[running->type].rank) AbandonDownload();

    if (manifest.type != MANIFEST_EXTRA && MissionCliIsInGameMap()) NoteSkillFiles(files);
    DownloadRequest(files, treatment.downloadFlags);
    // Nothing reports the end of such a download, so it can't become the running one.
    if (!treatment.awaited) return;
    running = manifest;
    DownloadRunWhenComplete(OnDownloaded, *treatment.awaited);
}

void OnPhase(const MissionMsgManifestPhase& message) {
    GetManifests().phase = message.phase;
    GetManifests().lists[*message.phase].Clear();
}

void OnPiece(const MissionMsgManifestPiece& message) {
    MsManifests& manifests = GetManifests();
    if (manifests.phase && manifests.lists[*manifests.phase].Count() < LIST_BYTES_MAX)
        manifests.lists[*manifests.phase].Append(message.bytes);
    else
        manifests.isBroken = true;
}

void OnEnd(const MissionMsgManifestEnd& message) {
    const auto files = TakeFiles(message.type);
    const bool isKnown = message.type < MANIFEST_TYPES && message.mission < MISSIONS;
    if (files && isKnown && MissionCliGetMap() != MISSION_MAPS)
        return Download({message.type, message.mission, message.version}, *files);
    MsRefuse("A manifest is dropped: %s", !files    ? files.Error()
                                          : isKnown ? "no map has been entered"
                                                    : "its type or mission is unknown");
    const bool mayBeAwaited = message.type == MANIFEST_ENTRY || message.type >= MANIFEST_TYPES;
    if (mayBeAwaited && !MapIsCreated()) MsGiveUp(NET_ERR_PROTOCOL);
}

void OnVersions(const MissionMsgManifestVersions& message) {
    CManifestRecord& record = GetManifests().record;
    TArray<uint32_t>& wanted = MsGetContext().wantedManifests;
    for (const auto& [mission, version] : message.versions) {
        if (record.GetVersion(mission) == version)
            record.Mark(mission, version);
        else if (std::ranges::find(wanted, *mission) == wanted.end())
            wanted.Add(mission);
    }
    record.Save();
    MsManifestsContinue();
}

template <class Message>
void SetLanguage(uint32_t language) {
    if (language >= NET_LANGUAGES) return;
    if (MissionCliIsConnected()) MsSend(Message{static_cast<uint8_t>(language)});
    GetManifests().record.ClearMask();
    GetManifests().record.Save();
}

}  // namespace

void MsManifestsListen() { MsgChannelRegister(MsgHandlers<OnPhase, OnPiece, OnEnd, OnVersions>()); }

void MsManifestsContinue() {
    TArray<uint32_t>& wanted = MsGetContext().wantedManifests;
    if (wanted.IsEmpty())
        return MsSend(MissionMsgMissionMask{std::span<const std::byte>(GetManifests().record.GetMask())});
    MsSend(MissionMsgManifestRequest{wanted[0]});
    wanted.RemoveAt(0);
}

void MsManifestsStop() {
    AbandonDownload();
    GetManifests().record.Save();
}

void MissionCliSetTextLanguage(uint32_t language) { SetLanguage<MissionMsgTextLanguage>(language); }
void MissionCliSetAudioLanguage(uint32_t language) { SetLanguage<MissionMsgAudioLanguage>(language); }
