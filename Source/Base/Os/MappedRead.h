// A quicker way to read again what was read before: the system still has those bytes in memory, and copying
// them from a mapping costs half of what a system call does.
#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

class CMappedRead {
public:
    // Maps the open file as long as it is now. It may be closed before this.
    CMappedRead(int file, uint64_t size);
    ~CMappedRead();
    CMappedRead(const CMappedRead&) = delete;
    CMappedRead& operator=(const CMappedRead&) = delete;

    // Any thread may call. False when the bytes must be read in the ordinary way: the first time, since a
    // mapping fetches them from the disk page by page, and when the disk fails.
    bool Read(uint64_t offset, std::span<std::byte> bytes);

private:
    const std::byte* m_bytes;
    uint64_t m_size;
    std::unique_ptr<std::atomic<uint32_t>[]> m_readPages;  // a bit for each page where a read has started
};
