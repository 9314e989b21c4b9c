// Bytes that nobody changes any more. Copies share them.
//
//     geoset.vertices = bytes;             // copied, without the room that an array keeps for growing
//     const SharedBytes same = geoset.vertices;
#pragma once

#include <memory>

#include "Base/Rtl/Array.h"

class SharedBytes {
public:
    SharedBytes() = default;
    SharedBytes(std::span<const std::byte> bytes);
    SharedBytes(const ByteArray& bytes);

    const std::byte& operator[](size_t index) const {
        ASSERT(index < m_size);
        return m_bytes[static_cast<ptrdiff_t>(index)];
    }
    const std::byte* data() const { return m_bytes.get(); }
    size_t size() const { return m_size; }
    const std::byte* begin() const { return data(); }
    const std::byte* end() const { return data() + m_size; }

private:
    std::shared_ptr<std::byte[]> m_bytes;
    size_t m_size = 0;
};
