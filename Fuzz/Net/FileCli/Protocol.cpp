// A whole download, in which the input changes what the server says and what the game asks for. No wrong byte
// may reach the archive, and once the server tells the truth everything must arrive.
#include "Base/Rtl/ByteCursor.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Net/FileCli/FileWorld.h"

namespace {

enum ELie { LIE_CHANGE_BYTE, LIE_DROP, LIE_REPEAT, LIE_INVENT, LIES = 8 };  // the others tell the truth
enum EOrder { ORDER_WANT, ORDER_CANCEL, ORDER_PROMOTE, ORDER_HOLD, ORDER_CUT, ORDER_NEW_VERSION, ORDERS = 8 };

std::span<const std::byte> s_input;

uint8_t Choose() {
    if (s_input.empty()) return UINT8_MAX;
    return static_cast<uint8_t>(std::exchange(s_input, s_input.subspan(1))[0]);
}

void Lie(const MsgDef&, ByteArray& bytes) {
    constexpr const MsgDef* DEFS[] = {&MSG_DEF<FileMsgWelcome>, &MSG_DEF<FileMsgBegin>, &MSG_DEF<FileMsgData>,
                                      &MSG_DEF<FileMsgRefused>};
    switch (Choose() % LIES) {
        case LIE_CHANGE_BYTE: {
            std::byte& changed = bytes[Choose() % bytes.Count()];
            changed = std::byte(Choose());
            break;
        }
        case LIE_DROP: return bytes.Clear();
        case LIE_REPEAT: return bytes.Append(bytes);
        case LIE_INVENT: return MsgGenerate(*DEFS[Choose() % std::size(DEFS)], s_input, bytes);
    }
}

void Serve(FileWorld& world) {
    CBadLine& line = world.Serve();
    line.lie = Lie;
    line.delayMs = 10;
}

void GiveOrder(FileWorld& world) {
    const FileId fileId = 100 + Choose() % 6;
    const uint8_t choice = Choose();
    const auto priority = static_cast<EFilePriority>(FILE_PRIORITY_LOW + choice % 3);
    switch (Choose() % ORDERS) {
        case ORDER_CANCEL: return world.client->CancelAll();
        case ORDER_PROMOTE: return world.client->Promote(priority);
        case ORDER_HOLD: return world.client->SetLowestPriority(priority);
        case ORDER_CUT: return world.server->GetLine().Cut();
        case ORDER_NEW_VERSION: ++world.files[fileId].version; return Serve(world);
        default: return world.client->Want({&fileId, 1}, priority, choice & 4);
    }
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    s_input = input.first(std::min<size_t>(input.size(), 400));
    FileWorld world;
    world.files = {{100, {70'000, {101, 102}}}, {101, {0, {102}}},      {102, {30}},
                   {103, {9, {104}}},           {104, {9, {103, 100}}}, {105, {}}};
    Serve(world);
    world.client.emplace(world.loop, world.Describe());
    while (!s_input.empty()) {
        GiveOrder(world);
        world.loop.Advance(Choose() % 16 * 7);
    }
    world.Serve();
    world.client->SetLowestPriority(FILE_PRIORITY_LOW);
    // What is left of a lie may use up a file's tries.
    for (int round = 0; round < 2; ++round) {
        world.client->Want(world.GetFileIds(), FILE_PRIORITY_LOW);
        world.loop.Advance(40'000);
    }
    ASSERT(world.GetArrived() == world.GetFileIds() && !world.client->GetStatus().wantedFiles);
}

std::vector<ByteArray> FuzzSeeds() { return {MakeFileBytes(1, 40), MakeFileBytes(2, 200)}; }
