// The sandbox's catalogue: a maker for each archive file id, and the wording of each text. A file is made
// when it is first requested, and kept on disk until the sources of its maker change.
//
// An area is a folder in Sandbox/Content that CMakeLists.txt lists with content_area(). It registers its
// files:
//
//     void LandListFiles(CCatalog& catalog) {
//         catalog.Add(LAND_FILE_VALLEY, "Land/Valley", MakeValley);
//         for (uint32_t i = 0; i < LAND_TILES; ++i)
//             catalog.Add(LAND_FILE_TILES + i, StrPrintf("Land/Tile%u", i), [i] { return MakeTile(i); });
//     }
//
// Each test and each start lists all areas, so listing must not make any file. Content.h has the complete
// catalogue.
#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <optional>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Engine/Text/Text.h"
#include "Sandbox/Content/Catalog/Wording.h"

// Must return the same bytes each time. Makers run on any thread, several at once, and without a context or a
// graphics device. A maker may read other files from the catalogue.
using CatalogMaker = std::function<ByteArray()>;

enum ECatalogFlags : uint32_t {
    CATALOG_AT_START = 0x1,  // needed before the client shows anything
    // Downloaded without a request when these screens open.
    CATALOG_FOR_PREGAME = 0x2,
    CATALOG_FOR_CHARACTER_CREATION = 0x4,
    CATALOG_FOR_SERVERS = 0x8,  // no client gets it
};

struct CatalogFile {
    FileId fileId;
    std::string name;  // for people: "Area/Thing"
    uint32_t flags;
    uint64_t version;  // changes whenever the bytes may have changed
};

class CCatalog;
struct CatalogArea {
    uint64_t digest;  // of all sources from which its makers are built
    void (*list)(CCatalog& catalog);
};

// After filling it, any thread may call.
class CCatalog {
public:
    // Files are kept in `folder`, which several programs may share.
    explicit CCatalog(std::string folder) : m_folder(std::move(folder)) {}

    // Fails if an id or a name is used twice.
    Result<void> Fill(std::span<const CatalogArea> areas);
    // `recipe` must change with everything that the maker uses apart from its area's sources.
    void Add(FileId fileId, std::string name, CatalogMaker maker, uint32_t flags = 0, uint32_t recipe = 0);
    // For texts that code composes. All other texts are rows of an Assets.txt, including those of items and
    // quests.
    void AddText(TextId textId, const Wording& wording);
    void AddText(TextId textId, std::u16string wording, ETextLanguage language);

    const CatalogFile* Find(FileId fileId) const;
    const CatalogFile* Find(std::string_view name) const;
    TArray<const CatalogFile*> GetFiles() const;  // sorted by id
    std::optional<std::u16string_view> FindText(TextId textId, ETextLanguage language) const;
    // For use as a recipe: changes with the wording of the texts from `first` up to, but not including,
    // `end`.
    uint32_t HashTexts(TextId first, TextId end) const;

    // Makes the file unless it is kept on disk. Logs an id without a maker.
    Result<ByteArray> Read(FileId fileId) const;
    // Makes all files that aren't kept yet, on all cores. `onProgress` is called after each file, by one
    // thread at a time.
    void Prepare(std::span<const FileId> fileIds,
                 const std::function<void(size_t done)>& onProgress = {}) const;

private:
    struct Entry {
        CatalogFile file;
        CatalogMaker maker;
        mutable std::mutex making;  // prevents two threads from making the file at the same time
    };

    std::string GetKeptPath(const CatalogFile& file) const;
    std::optional<ByteArray> ReadKept(const CatalogFile& file) const;
    void Keep(const CatalogFile& file, std::span<const std::byte> bytes) const;

    const std::string m_folder;
    std::map<FileId, Entry> m_entries;
    std::map<std::string_view, const CatalogFile*> m_byName;
    std::map<std::pair<TextId, ETextLanguage>, std::u16string> m_texts;
    uint64_t m_areaDigest = 0;  // of the area that is being listed
    std::string m_doubles;
};
