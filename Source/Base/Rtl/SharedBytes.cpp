#include "Base/Rtl/SharedBytes.h"

#include <cstring>

SharedBytes::SharedBytes(std::span<const std::byte> bytes)
    : m_bytes(std::make_shared_for_overwrite<std::byte[]>(bytes.size())), m_size(bytes.size()) {
    if (m_size) std::memcpy(m_bytes.get(), bytes.data(), m_size);
}

SharedBytes::SharedBytes(const ByteArray& bytes) : SharedBytes(std::span<const std::byte>(bytes)) {}
