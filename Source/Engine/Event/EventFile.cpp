#include "Engine/Event/EventFile.h"

#include <cerrno>
#include <cstring>

#include "Base/File/File.h"
#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"

namespace {

constexpr char MAGIC[4] = {'e', 'v', 't', 'r'};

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
    recorder->m_file.reset(std::fopen(path.c_str(), "wb"));
    if (!recorder->m_file) return Fail("Can't record to '%s': %s", path, std::strerror(errno));
    // Each step goes out at once and whole, wherever the program is killed.
    std::setvbuf(recorder->m_file.get(), nullptr, _IONBF, 0);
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
    const bool isWritten =
        std::fwrite(m_buffer.data(), 1, m_buffer.Count(), m_file.get()) == m_buffer.Count();
    m_buffer.Clear();
    if (isWritten) return;
    LogPrintf(LOG_PLAYER, "The recording ends here, since '%s' can't be written: %s", m_path,
              std::strerror(errno));
    m_file.reset();
}

EventPlayer::EventPlayer(ByteArray file) : m_file(std::move(file)), m_cursor(m_file) {}

Result<std::unique_ptr<EventPlayer>> EventPlayer::Open(const std::string& path) {
    auto file = TRY(FileRead(FilePath::FromDisk(path)));
    std::unique_ptr<EventPlayer> player(new EventPlayer(std::move(file)));

    const auto header = player->m_cursor.Read<FileHeader>();
    if (!header || std::memcmp(header->magic, MAGIC, sizeof(MAGIC)))
        return Fail("'%s' is no event file", path);
    if (header->build != ProgramGetBuild())
        return Fail("'%s' was recorded by build %u, and this is %u", path, header->build, ProgramGetBuild());
    const auto settings = player->m_cursor.ReadBytes(header->settingsBytes);
    const auto start = player->m_cursor.Read<StartHeader>();
    if (!settings || !start || !player->IsPartSound()) return Fail("'%s' is damaged or cut short", path);
    player->m_settings = *settings;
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
    m_hasNext = !m_cursor.IsAtEnd() && ReadStep(m_next);
    m_isDamaged = !m_hasNext && !m_cursor.IsAtEnd();
    if (!m_hasNext) m_next.answers.Clear();
}

bool EventPlayer::ReadStep(EventStepData& step) {
    const auto header = m_cursor.Read<StepHeader>();
    if (!header) return false;
    const auto answers = m_cursor.ReadBytes(header->answerBytes);
    const auto input = m_cursor.ReadBytes(header->inputBytes);
    const auto messages = m_cursor.ReadBytes(header->messageBytes);
    if (!answers || !input || !messages || !IsPartSound()) return false;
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

bool EventPlayer::IsPartSound() {
    const auto part = std::span(m_file).subspan(m_partStart, m_cursor.Position() - m_partStart);
    m_checksum = CrcCompute(m_checksum, part);
    const bool isSound = m_cursor.Read<uint32_t>() == m_checksum;
    m_partStart = m_cursor.Position();
    return isSound;
}
