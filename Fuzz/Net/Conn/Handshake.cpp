// Any bytes at the start of a connection, for both ends. No client opens to them.
#include "Fuzz/Fuzz.h"
#include "Fuzz/Net/Conn/FedStream.h"

void FuzzInput(std::span<const std::byte> input) {
    if (input.size() < PIECE_SIZES) return;
    for (const bool isClient : {true, false}) {
        CNetLoop loop(NET_LOOP_STEPPED);
        FedStream::Ends ends;
        int closes = 0;
        CMsgConn conn(loop, std::make_unique<FedStream>(ends),
                      {.onOpen = [&] { ASSERT(!isClient); },
                       .onMessage = [](auto) { return MsgExtent{MSG_UNKNOWN_CODE}; },
                       .onClose = [&](ENetError) { ++closes; }});
        if (isClient)
            conn.StartClient(MSG_CHANNEL_AUTH, CptDhGetPublic(SERVER_KEY));
        else
            conn.StartServer(SERVER_KEY, 1);
        ends.Feed(ByteArray(input.subspan(PIECE_SIZES)), input.first(PIECE_SIZES));
        loop.Advance(MsgConnLimits().silenceMs);
        ASSERT(closes == 1);
    }
}

std::vector<ByteArray> FuzzSeeds() {
    ByteArray seed;
    seed.SetCount(PIECE_SIZES);
    seed.Append(BytesOf(CClientHandshake(MSG_CHANNEL_AUTH, 1, SERVER_KEY).GetHello()));
    return {seed};
}
