#include "Vq/Mission/Cli/MsReconnect.h"

#include "Base/File/File.h"
#include "Base/Os/Exe.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"
#include "Vq/Const/ConstMission.h"

namespace {

constexpr uint8_t VERSION = 1;
constexpr uint32_t VALID_MINUTES = 10;

// The file's contents between the version byte and the CRC.
struct Stored {
    uint32_t build;
    uint32_t gameType, mission, isGameMap;
    NetAddress server;
    uint32_t seat, extraValue;
    NetGuid character;
    uint32_t savedAtMinutes;
};
constexpr size_t CHECKED_BYTES = sizeof(VERSION) + sizeof(Stored);
static_assert(CHECKED_BYTES == 69);

}  // namespace

void MsReconnectWrite(const MsReconnectRecord& record) {
    const MsDestination& to = record.destination;
    ByteWriter writer;
    writer.Write(VERSION);
    writer.Write(Stored{ProgramGetBuild(), to.gameType, to.mission, to.isGameMap, to.server, to.seat,
                        to.extraValue, record.character, TimeGetMinutes()});
    writer.Write(CrcCompute(0, writer.Bytes()));
    if (const auto written = FileWrite(RECONNECT_FILE, writer.Bytes()); !written)
        LogPrintfThrottled(LOG_ERROR, "The way back into the game can't be kept: %s", written.Error());
}

std::optional<MsReconnectRecord> MsReconnectRead() {
    const HFile file = FileOpen(RECONNECT_FILE);
    const std::span<const std::byte> bytes = FileLockData(file);
    ByteCursor cursor(bytes);
    if (bytes.size() != CHECKED_BYTES + sizeof(uint32_t) || cursor.Read<uint8_t>() != VERSION) return {};
    const Stored stored = *cursor.Read<Stored>();
    if (cursor.Read<uint32_t>() != CrcCompute(0, bytes.first(CHECKED_BYTES))) return {};
    // A time in the future wraps into a great age.
    if (stored.build != ProgramGetBuild() || TimeGetMinutes() - stored.savedAtMinutes > VALID_MINUTES)
        return {};
    if (stored.mission >= MISSIONS) return {};
    return MsReconnectRecord{{stored.gameType, stored.mission, stored.isGameMap != 0, stored.server,
                              stored.seat, stored.extraValue},
                             stored.character};
}
