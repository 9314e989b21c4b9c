#include "Net/Auth/Announcements.h"

#include <zstd.h>

#include "Base/Rtl/Hash.h"

Result<AuthMsgAnnouncements> AuthPackAnnouncements(std::span<const std::byte> file, ByteArray& packed) {
    if (file.empty()) return AuthMsgAnnouncements();
    packed.SetCountRaw(AUTH_ANNOUNCEMENTS_MAX_PACKED_BYTES);
    const size_t size =
        ZSTD_compress(packed.data(), packed.Count(), file.data(), file.size(), ZSTD_CLEVEL_DEFAULT);
    if (file.size() > AUTH_ANNOUNCEMENTS_MAX_BYTES || ZSTD_isError(size))
        return Fail("The announcements are too long");
    packed.SetCountRaw(size);
    return AuthMsgAnnouncements{static_cast<uint32_t>(file.size()), CrcCompute(0, file), {packed}};
}

Result<ByteArray> AuthUnpackAnnouncements(const AuthMsgAnnouncements& message) {
    ByteArray file;
    if (!message.size) return file;
    file.SetCountRaw(message.size);
    const size_t size =
        ZSTD_decompress(file.data(), file.Count(), message.packed.data(), message.packed.size());
    if (size != file.Count() || CrcCompute(0, file) != message.crc)
        return Fail("The announcements are damaged");
    return file;
}
