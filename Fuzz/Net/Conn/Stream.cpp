// What a server says after the handshake, in any pieces: the client hears the same as from the whole.
#include "Base/Rtl/ByteCursor.h"
#include "Fuzz/Fuzz.h"
#include "Fuzz/Net/Conn/FedStream.h"
#include "Net/Auth/AuthRequests.h"
#include "Net/Msg/MsgChannel.h"

namespace {

struct Listener {
    template <class Message>
    void On(const Message& message) {
        heard += MsgDump(message);
    }
    std::string heard;
};
constexpr auto HANDLERS = MsgHandlers<&Listener::On<NetLoginResult>, &Listener::On<AuthMsgCharacters>,
                                      &Listener::On<NetShopCatalog>, &Listener::On<AuthMsgAnnouncements>,
                                      &Listener::On<NetChatNotice>, &Listener::On<AuthMsgSessionEnded>>();

std::string Hear(std::span<const std::byte> said, std::span<const std::byte> pieceSizes) {
    static const DhNumber serverPublic = CptDhGetPublic(SERVER_KEY);
    Listener listener;
    CMsgChannel channel;
    channel.Register(HANDLERS, listener);

    CNetLoop loop(NET_LOOP_STEPPED);
    FedStream::Ends ends;
    CMsgConn conn(loop, std::make_unique<FedStream>(ends),
                  {.onMessage = [&](auto stream) { return channel.Dispatch(stream); },
                   .onClose = [&](ENetError) { listener.heard += "closed"; }});
    conn.StartClient(MSG_CHANNEL_AUTH, serverPublic);

    MsgServerHandshake server = *MsgAnswerHello(*ByteCursor(ends.written).Read<MsgHello>(), SERVER_KEY, 0);
    ByteArray bytes = BytesOf(server.welcome);
    bytes.Append(said);
    server.ciphers.out.Crypt(std::span(bytes).last(said.size()));
    ends.Feed(bytes, pieceSizes);
    loop.Settle();
    return listener.heard;
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    if (input.size() < PIECE_SIZES) return;
    const auto said = input.subspan(PIECE_SIZES);
    ASSERT(Hear(said, input.first(PIECE_SIZES)) == Hear(said, std::array{std::byte{0xff}}));
}

std::vector<ByteArray> FuzzSeeds() {
    const ByteArray noise(CptSha256({}));
    std::vector<ByteArray> seeds;
    for (const MsgHandler& handler : HANDLERS.handlers) {
        ByteArray& seed = seeds.emplace_back(std::span(noise).first(PIECE_SIZES));
        for (std::span<const std::byte> choices : {std::span<const std::byte>(noise), {}})
            MsgGenerate(*handler.def, choices, seed);
    }
    return seeds;
}
