// An LRU cache of textures.
#pragma once

#include <list>
#include <unordered_map>

#include "Engine/Gr/Texture/GrTexture.h"

class CIconCache {
public:
    explicit CIconCache(size_t maxCount) : m_maxCount(maxCount) { ASSERT(maxCount); }

    // `create` makes the texture if the cache doesn't have it.
    template <class Create>
    HGrTexture Get(uint64_t key, Create&& create) {
        if (const auto found = m_byKey.find(key); found != m_byKey.end()) {
            m_entries.splice(m_entries.end(), m_entries, found->second);
        } else {
            if (m_entries.size() == m_maxCount) Drop(m_entries.front().key);
            m_byKey[key] = m_entries.insert(m_entries.end(), {key, create()});
        }
        return m_entries.back().texture;
    }

    void Drop(uint64_t key) {
        if (const auto node = m_byKey.extract(key)) m_entries.erase(node.mapped());
    }

private:
    struct Entry {
        uint64_t key;
        HGrTexture texture;
    };

    size_t m_maxCount;
    std::list<Entry> m_entries;  // the least recently used first
    std::unordered_map<uint64_t, std::list<Entry>::iterator> m_byKey;
};
