#include "Engine/Event/EventFile.h"

#include <cstring>

#include "Base/Os/Exe.h"
#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"

namespace {

constexpr char MAGIC[4] = {'e', 'v', 't', 'r'};

// Far more than a step of hours has. Somebody else's file can't ask for all memory.
constexpr uint64_t PART_BYTES_MAX = 256 << 20;

// The file begins with this, the settings and the start's header, and goes on with the steps. A checksum
// stands behind the start and behind each step, and covers all before it: nobody else's bytes reach the
// handlers.
struct FileHeader {
    char magic[4];
    uint32_t build;
    uint32_t settingsBytes;
};
struct StartHeader {
    uint64_t randomSeed;
    uint64_t fileTime;
    uint32_t timeMs;
    uint32_t reserved;
};
struct StepHeader {
    uint64_t fileTime;
    uint32_t elapsedMs;
    uint32_t lockedKeys;
    uint32_t fingerprint;
    uint32_t answerBytes;
    uint32_t inputBytes;
    uint32_t messageBytes;
};

template <class T>
std::span<const std::byte> BytesOf(const T& value) {
    return std::as_bytes(std::span(&value, 1));
}

}  // namespace

Result<std::unique_ptr<EventRecorder>> EventRecorder::Create(const std::string& path,
                                                             std::span<const std::byte> settings) {
    auto recorder = std::make_unique<EventRecorder>();
    recorder->m_path = path;
    if (const auto old = DiskFileOpen(path, DISK_FILE_WRITE))
        TRY(DiskFileDelete(path));
    else if (old.ErrorCode() != DISK_FILE_MISSING)
        return Fail("Can't record to '%s': %s", path, old.Error());
    recorder->m_file = TRY(DiskFileOpen(path, DISK_FILE_CREATE));
    TRY(DiskFileMakePrivate(path));

    FileHeader header = {{}, ProgramGetBuild(), static_cast<uint32_t>(settings.size())};
    std::memcpy(header.magic, MAGIC, sizeof(MAGIC));
    recorder->m_buffer.Append(BytesOf(header));
    recorder->m_buffer.Append(settings);
    return recorder;
}

void EventRecorder::Start(const EventFileStart& start) {
    m_buffer.Append(BytesOf(StartHeader{start.randomSeed, start.fileTime, start.timeMs, 0}));
    Flush();
}

void EventRecorder::Write(const EventStepData& step) {
    if (!m_file) return;
    ByteWriter input;
    for (const InputEvent& event : step.input) InputWrite(input, event);
    const StepHeader header = {
        .fileTime = step.fileTime,
        .elapsedMs = step.elapsedMs,
        .lockedKeys = step.lockedKeys,
        .fingerprint = step.fingerprint,
        .answerBytes = static_cast<uint32_t>(step.answers.Count()),
        .inputBytes = static_cast<uint32_t>(input.Position()),
        .messageBytes = static_cast<uint32_t>(step.messages.Count()),
    };
    m_buffer.Append(BytesOf(header));
    m_buffer.Append(step.answers);
    m_buffer.Append(input.Bytes());
    m_buffer.Append(step.messages);
    Flush();
}

void EventRecorder::Flush() {
    if (!m_file) return;
    m_checksum = CrcCompute(m_checksum, m_buffer);
    m_buffer.Append(BytesOf(m_checksum));
    const auto written = m_file->Write(m_file->GetSize(), m_buffer);
    m_buffer.Clear();
    if (written) return;
    LogPrintf(LOG_PLAYER, "The recording ends here: %s", written.Error());
    m_file.reset();
}

Result<std::unique_ptr<EventPlayer>> EventPlayer::Open(const std::string& path) {
    std::unique_ptr<EventPlayer> player(new EventPlayer(TRY(DiskFileOpen(path, DISK_FILE_READ))));
    const auto header =
        player->Load(sizeof(FileHeader)) ? ByteCursor(player->m_part).Read<FileHeader>() : std::nullopt;
    if (!header || std::memcmp(header->magic, MAGIC, sizeof(MAGIC)))
        return Fail("'%s' is no event file", path);
    if (header->build != ProgramGetBuild())
        return Fail("'%s' was recorded by build %u, and this is %u", path, header->build, ProgramGetBuild());
    if (!player->Load(uint64_t(header->settingsBytes) + sizeof(StartHeader)) || !player->IsPartSound())
        return Fail("'%s' is damaged or cut short", path);
    ByteCursor cursor{std::span(player->m_part).subspan(sizeof(FileHeader))};
    player->m_settings.Assign(*cursor.ReadBytes(header->settingsBytes));
    const auto start = cursor.Read<StartHeader>();
    player->m_start = {start->randomSeed, start->fileTime, start->timeMs};
    player->ReadNext();
    return player;
}

bool EventPlayer::Read(EventStepData& step) {
    if (!m_hasNext) return false;
    std::swap(step, m_next);
    ReadNext();
    return true;
}

void EventPlayer::ReadNext() {
    const bool isAtEnd = m_position == m_file->GetSize();
    m_hasNext = !isAtEnd && ReadStep(m_next);
    m_isDamaged = !m_hasNext && !isAtEnd;
    if (!m_hasNext) m_next.answers.Clear();
}

bool EventPlayer::ReadStep(EventStepData& step) {
    m_part.Clear();
    if (!Load(sizeof(StepHeader))) return false;
    const auto header = ByteCursor(m_part).Read<StepHeader>();
    if (!Load(uint64_t(header->answerBytes) + header->inputBytes + header->messageBytes) || !IsPartSound())
        return false;
    ByteCursor part{std::span(m_part).subspan(sizeof(StepHeader))};
    const auto answers = part.ReadBytes(header->answerBytes);
    const auto input = part.ReadBytes(header->inputBytes);
    const auto messages = part.ReadBytes(header->messageBytes);
    step.input.Clear();
    for (ByteCursor cursor(*input); !cursor.IsAtEnd();) {
        std::optional<InputEvent> event = InputRead(cursor);
        if (!event) return false;
        step.input.Add(std::move(*event));
    }
    step.elapsedMs = header->elapsedMs;
    step.lockedKeys = header->lockedKeys;
    step.fileTime = header->fileTime;
    step.fingerprint = header->fingerprint;
    step.answers.Assign(*answers);
    step.messages.Assign(*messages);
    return true;
}

bool EventPlayer::Load(uint64_t byteCount) {
    const size_t start = m_part.Count();
    if (byteCount > m_file->GetSize() - m_position || byteCount > PART_BYTES_MAX) return false;
    m_part.SetCountRaw(start + byteCount);
    if (!m_file->Read(m_position, std::span(m_part).subspan(start))) return false;
    m_position += byteCount;
    return true;
}

bool EventPlayer::IsPartSound() {
    m_checksum = CrcCompute(m_checksum, m_part);
    uint32_t checksum = 0;
    if (!m_file->Read(m_position, std::as_writable_bytes(std::span(&checksum, 1)))) return false;
    m_position += sizeof(checksum);
    return checksum == m_checksum;
}
