#include "Vq/Ui/Game/Skills/Image/GmCtlTextureCache.h"

namespace {

constinit std::weak_ptr<GmCtlTextureCache> s_iconTextureCache;

}  // namespace

GmCtlTextureCache::Record& GmCtlTextureCache::Load(FileId file) {
    Record& record = m_records[file];
    if (!record.texture)
        record.texture =
            std::make_shared<const HGrTexture>(GrTextureCreateFromFile(file, GR_TEXTURE_NO_MIPS));
    return record;
}

GmCtlTextureCache::Reference GmCtlTextureCache::Get(FileId file) {
    Record& record = Load(file);
    record.lastUse = ++m_uses;
    return record.texture;
}

void GmCtlTextureCache::Purge(size_t limit) {
    TArray<std::pair<uint64_t, FileId>> unused;
    for (const auto& [file, record] : m_records)
        if (record.texture.use_count() == 1) unused.Add({record.lastUse, file});
    std::ranges::sort(unused);
    for (const auto& [lastUse, file] : unused)
        if (m_records.size() > limit) m_records.erase(file);
}

std::shared_ptr<GmCtlTextureCache> GmCtlSkImageAcquireCache() {
    std::shared_ptr<GmCtlTextureCache> cache = s_iconTextureCache.lock();
    if (!cache) s_iconTextureCache = cache = std::make_shared<GmCtlTextureCache>();
    return cache;
}

void GmCtlSkImagePreloadIcons(std::span<const FileId> files) {
    if (const auto cache = s_iconTextureCache.lock())
        for (const FileId file : files)
            if (file) cache->Preload(file);
}

void GmApiPurgeSkillIcons() {
    constexpr size_t KEPT = 100;
    if (const auto cache = s_iconTextureCache.lock()) cache->Purge(KEPT);
}
