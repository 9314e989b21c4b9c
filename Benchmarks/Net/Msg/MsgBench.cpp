#include "Base/Rtl/Random.h"
#include "Benchmarks/Bench.h"
#include "Net/Msg/MsgChannel.h"
#include "TenFields.pb.h"

MSG_TO_CLIENT(TEST, 1, TenFields) {
    uint32_t agent;
    uint32_t target;
    float x;
    float y;
    uint16_t plane;
    float speed;
    uint8_t facing;
    uint32_t flags;
    uint32_t timeMs;
    uint16_t skill;
};

namespace {

constexpr size_t COUNT = 1000;
constexpr size_t ROOM = 64;

void Handle(const TenFields& message) { BenchKeep(message); }

void Report(const char* name, std::pair<double, double> seconds) {
    BenchReport(name, seconds.first * 1e9 / COUNT, "ns", seconds.second / seconds.first,
                "times the speed of protobuf");
}

}  // namespace

int main() {
    CRandom random(1);
    std::vector<TenFields> ours;
    std::vector<ProtoTenFields> theirs(COUNT);
    for (ProtoTenFields& proto : theirs) {
        const auto below = [&](uint32_t end) { return 1 + random.GetUnsigned() % (end - 1); };
        const TenFields& message = ours.emplace_back(
            TenFields{below(2000), below(2000), random.GetFloat(), random.GetFloat(),
                      static_cast<uint16_t>(below(8)), 288, static_cast<uint8_t>(below(9)), below(0x10000),
                      random.GetUnsigned(), static_cast<uint16_t>(below(3000))});
        proto.set_agent(message.agent);
        proto.set_target(message.target);
        proto.set_x(message.x);
        proto.set_y(message.y);
        proto.set_plane(message.plane);
        proto.set_speed(message.speed);
        proto.set_facing(message.facing);
        proto.set_flags(message.flags);
        proto.set_time_ms(message.timeMs);
        proto.set_skill(message.skill);
    }

    std::vector<char> protoBytes(COUNT * ROOM);
    const auto encode = [&] {
        for (const TenFields& message : ours) BenchKeep(TMsgEncoded(message));
    };
    const auto encodeProto = [&] {
        for (size_t i = 0; i < COUNT; ++i) theirs[i].SerializeToArray(&protoBytes[i * ROOM], ROOM);
    };
    Report("Encode a message of ten fields", BenchSecondsOfTwo(encode, encodeProto));

    ByteArray stream;
    for (const TenFields& message : ours) stream.Append(TMsgEncoded(message));
    CMsgChannel channel;
    channel.Register(MsgHandlers<Handle>());
    ProtoTenFields parsed;
    const auto decode = [&] {
        for (std::span<const std::byte> rest = stream; !rest.empty();)
            rest = rest.subspan(channel.Dispatch(rest).bytes);
    };
    const auto decodeProto = [&] {
        for (size_t i = 0; i < COUNT; ++i)
            parsed.ParseFromArray(&protoBytes[i * ROOM], theirs[i].GetCachedSize());
    };
    Report("Cut it from a stream, decode it and call its handler", BenchSecondsOfTwo(decode, decodeProto));
}
