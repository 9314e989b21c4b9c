#include "Sandbox/Server/File/FileContent.h"

#include "Base/Services/Riff.h"
#include "Engine/Map/Base/MapChunkId.h"
#include "Engine/Map/Base/MapDependencies.h"
#include "Engine/Model/Format/ModelRead.h"
#include "Engine/Model/Format/ModelRecords.h"

namespace {

EFileStage GetStage(uint32_t flags) {
    if (flags & CATALOG_AT_START) return FILE_STAGE_START;
    if (flags & CATALOG_FOR_PREGAME) return FILE_STAGE_PREGAME;
    return flags & CATALOG_FOR_CHARACTER_CREATION ? FILE_STAGE_CHARACTER_CREATION : FILE_STAGE_ON_REQUEST;
}

void AddModelFiles(const CRiffReader& model, std::set<FileId>& fileIds) {
    for (const uint32_t id :
         {MODEL_CHUNK_COMPACT_TEXTURES, MODEL_CHUNK_COMPACT_SOUNDS, MODEL_CHUNK_COMPACT_ANIMATION_FILES,
          MODEL_CHUNK_COMPACT_MATERIAL_FILES, MODEL_CHUNK_COMPACT_SPAWNED_MODELS}) {
        const std::span<const std::byte> chunk = model.Find(id);
        if (chunk.size() < sizeof(MODEL_CHUNK_VERSION)) continue;
        for (const std::u16string& name : ModelReadNames(chunk.subspan(sizeof(MODEL_CHUNK_VERSION))))
            fileIds.insert(FilePath(name).GetFileId());
    }
}

void AddMapFiles(const CRiffReader& map, std::set<FileId>& fileIds) {
    for (const RiffChunk& chunk : map.GetChunks())
        if (MapChunkGetKind(chunk.id) == MAP_CHUNK_DEPENDENCIES)
            if (const Result<MapDependencies> paths = MapPathRead(chunk.data))
                for (const FilePath& path : *paths) fileIds.insert(path.GetFileId());
}

}  // namespace

TArray<FileId> FileServerFindDependencies(std::span<const std::byte> file) {
    const Result<CRiffReader> riff = CRiffReader::Open(file);
    if (!riff) return {};
    std::set<FileId> found;
    if (ModelIsFileType(riff->GetType())) AddModelFiles(*riff, found);
    if (MapIsFileType(riff->GetType())) AddMapFiles(*riff, found);
    TArray<FileId> fileIds;
    for (const FileId fileId : found)
        if (fileId) fileIds.Add(fileId);
    return fileIds;
}

FileServerContent FileServerGetContent(const CCatalog& catalog) {
    FileServerContent content = {
        .index = {},
        .read = [&catalog](FileId fileId) { return catalog.Read(fileId); },
        .findDependencies = [](FileId, auto bytes) { return FileServerFindDependencies(bytes); },
        .findText =
            [&catalog](TextId text) {
                TArray<std::u16string_view> wordings;
                for (const ETextLanguage language : {TEXT_LANGUAGE_ENGLISH, TEXT_LANGUAGE_GERMAN})
                    if (const auto wording = catalog.FindText(text, language)) wordings.Add(*wording);
                return wordings;
            }};
    for (const CatalogFile* file : catalog.GetFiles())
        if (!(file->flags & CATALOG_FOR_SERVERS))
            content.index.Add({file->fileId, GetStage(file->flags), file->version});
    return content;
}
