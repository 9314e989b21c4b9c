#pragma once

#include "Net/Conn/Conn.h"

// A stream whose other end is the fuzz target.
struct FedStream final : INetStream {
    struct Ends {
        std::optional<NetStreamEvents> events;  // as long as the connection has the stream
        ByteArray written;

        // The sizes repeat, and each is one less than its piece.
        void Feed(ByteArray bytes, std::span<const std::byte> pieceSizes) {
            std::span<std::byte> rest = bytes;
            for (size_t i = 0; events && !rest.empty(); ++i) {
                const size_t size =
                    std::min(rest.size(), 1 + std::to_integer<size_t>(pieceSizes[i % pieceSizes.size()]));
                const auto onData = events->onData;
                onData(rest.first(size));
                rest = rest.subspan(size);
            }
        }
    };

    explicit FedStream(Ends& shared) : ends(shared) {}
    ~FedStream() override { ends.events.reset(); }

    void Start(NetStreamEvents events) override { ends.events = std::move(events); }
    void Write(std::span<const std::byte> bytes) override { ends.written.Append(bytes); }
    size_t GetUnsentBytes() const override { return 0; }
    void SetPaused(bool) override {}
    NetAddress GetPeer() const override { return {}; }

    Ends& ends;
};

constexpr DhNumber SERVER_KEY = {std::byte{0x51}, std::byte{0xe7}, std::byte{0x3b}};
constexpr size_t PIECE_SIZES = 4;

template <class Record>
ByteArray BytesOf(const Record& record) {
    return ByteArray(std::as_bytes(std::span(&record, 1)));
}
