// The sandbox's catalogue: one maker for each archive file id, and the wording of each text. A file is made
// when it is first asked for, and kept on disk until the sources of its maker change.
//
// An area is a folder below Sandbox/Content that CMakeLists.txt names with content_area(). It lists what it
// has:
//
//     void LandListFiles(CCatalog& catalog) {
//         catalog.Add(LAND_FILE_VALLEY, "Land/Valley", MakeValley);
//         for (uint32_t i = 0; i < LAND_TILES; ++i)
//             catalog.Add(LAND_FILE_TILES + i, StrPrintf("Land/Tile%u", i), [i] { return MakeTile(i); });
//     }
//
// Every test and every start lists all areas, so listing makes nothing. Content.h has the filled catalogue.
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

// Gives the same bytes every time. Makers run on any thread, several at once, without a context or a graphics
// device; one may read another's file from the catalogue.
using CatalogMaker = std::function<ByteArray()>;

enum ECatalogFlags : uint32_t {
    CATALOG_AT_START = 0x1,  // the client needs it before it shows anything, and can't wait for it later
    // Fetched unasked when these screens come up.
    CATALOG_FOR_PREGAME = 0x2,
    CATALOG_FOR_CHARACTER_CREATION = 0x4,
    CATALOG_FOR_SERVERS = 0x8,  // no client gets it
};

struct CatalogFile {
    FileId fileId;
    std::string name;  // for people: "Area/Thing"
    uint32_t flags;
    uint64_t version;  // changes whenever the bytes may
};

class CCatalog;
struct CatalogArea {
    uint64_t digest;  // of all sources that its makers are built from
    void (*list)(CCatalog& catalog);
};

// Once it is filled, any thread may call.
class CCatalog {
public:
    // Files are kept in the folder, which several programs may share.
    explicit CCatalog(std::string folder) : m_folder(std::move(folder)) {}

    // Fails when an id or a name stands twice.
    Result<void> Fill(std::span<const CatalogArea> areas);
    // `recipe` stands for what the maker reads beside its area's sources.
    void Add(FileId fileId, std::string name, CatalogMaker maker, uint32_t flags = 0, uint32_t recipe = 0);
    // For what a rule composes. A text with an id of its own is a line of an Assets.txt, an item's or a
    // quest's too.
    void AddText(TextId textId, const Wording& wording);
    void AddText(TextId textId, std::u16string wording, ETextLanguage language);

    const CatalogFile* Find(FileId fileId) const;
    const CatalogFile* Find(std::string_view name) const;
    TArray<const CatalogFile*> GetFiles() const;  // by id
    std::optional<std::u16string_view> FindText(TextId textId, ETextLanguage language) const;
    // For a recipe: changes with the wording of the texts from `first` up to `end`.
    uint32_t HashTexts(TextId first, TextId end) const;

    // Makes the file unless it is kept. An id without a maker is named in the log.
    Result<ByteArray> Read(FileId fileId) const;
    // Makes those that aren't kept, on all cores. `onProgress` is called after each file, by one thread at a
    // time.
    void Prepare(std::span<const FileId> fileIds,
                 const std::function<void(size_t done)>& onProgress = {}) const;

private:
    struct Entry {
        CatalogFile file;
        CatalogMaker maker;
        mutable std::mutex making;  // so that two who ask at once don't both make it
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
