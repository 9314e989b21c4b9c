// Textures by their files, shared among all who show them. Those that nobody holds stay until they are
// purged. On the interactive thread.
//
//     m_cache = GmCtlSkImageAcquireCache();
//     m_icon = m_cache->Get(file);
#pragma once

#include <map>
#include <memory>

#include "Engine/Gr/Texture/GrTexture.h"

class GmCtlTextureCache {
public:
    using Reference = std::shared_ptr<const HGrTexture>;

    Reference Get(FileId file);
    // It counts as not yet used.
    void Preload(FileId file) { Load(file); }
    // Drops those that nobody holds, the longest unused first, until no more than so many are left.
    void Purge(size_t limit);
    size_t GetCount() const { return m_records.size(); }

private:
    struct Record {
        Reference texture;
        uint64_t lastUse = 0;
    };
    Record& Load(FileId file);

    std::map<FileId, Record> m_records;
    uint64_t m_uses = 0;
};

// That of the skills' icons, which lasts while anybody holds it. The other two do nothing without it.
std::shared_ptr<GmCtlTextureCache> GmCtlSkImageAcquireCache();
void GmCtlSkImagePreloadIcons(std::span<const FileId> files);
void GmApiPurgeSkillIcons();
