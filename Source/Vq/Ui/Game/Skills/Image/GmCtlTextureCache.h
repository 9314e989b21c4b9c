// Textures by their files, shared among all that show them. Unused ones stay until they are purged. On the
// interactive thread.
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
    // A texture that is only preloaded is purged first.
    void Preload(FileId file) { Load(file); }
    // Drops textures that nobody holds, the longest unused first, until at most `limit` are left.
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

// The cache of the skills' icons, which exists as long as somebody holds it. Without it, the two functions
// below do nothing.
std::shared_ptr<GmCtlTextureCache> GmCtlSkImageAcquireCache();
void GmCtlSkImagePreloadIcons(std::span<const FileId> files);
void GmApiPurgeSkillIcons();
