// Event files: a session as its interactive context lived it, step by step, to be played back on the same
// build. They hold what the player typed, so only their owner can read them.
#pragma once

#include <memory>
#include <string>

#include "Base/Os/DiskFile.h"
#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Result.h"

// Everything that one step takes from outside.
struct EventStepData {
    uint32_t elapsedMs = 0;
    uint32_t lockedKeys = 0;
    uint64_t fileTime = 0;
    uint32_t fingerprint = 0;  // of what the steps before led to
    ByteArray answers;         // that were given since the step before (see Base/Rtl/Recall.h)
    TArray<InputEvent> input;
    ByteArray messages;  // the id, the size and the bytes of each
};

struct EventFileStart {
    uint64_t randomSeed;
    uint64_t fileTime;
    uint32_t timeMs;
};

class EventRecorder {
public:
    // The settings are what the program's start-up wants to find again in a playback. An old file makes room,
    // unless somebody is writing it, as the program does its own archive.
    static Result<std::unique_ptr<EventRecorder>> Create(const std::string& path,
                                                         std::span<const std::byte> settings);

    void Start(const EventFileStart& start);
    // The step is out of the program when this returns, so that the file also holds what led to a crash.
    // After a failure, which the log tells, the file ends.
    void Write(const EventStepData& step);

private:
    void Flush();

    std::string m_path;
    std::unique_ptr<IDiskFile> m_file;
    ByteArray m_buffer;
    uint32_t m_checksum = 0;
};

class EventPlayer {
public:
    static Result<std::unique_ptr<EventPlayer>> Open(const std::string& path);

    std::span<const std::byte> GetSettings() const { return m_settings; }
    const EventFileStart& GetStart() const { return m_start; }
    // False at the end.
    bool Read(EventStepData& step);
    bool IsAtEnd() const { return !m_hasNext; }
    void End() { m_hasNext = false; }
    // A damaged file ends before the damage.
    bool IsDamaged() const { return m_isDamaged; }
    // What the step that was read last got, since the next one brings them.
    std::span<const std::byte> GetAnswers() const { return m_next.answers; }

private:
    explicit EventPlayer(std::unique_ptr<IDiskFile> file) : m_file(std::move(file)) {}

    void ReadNext();
    bool ReadStep(EventStepData& step);
    // Adds the file's next bytes to the part.
    bool Load(uint64_t byteCount);
    // Whether the checksum that comes next is that of all parts up to here.
    bool IsPartSound();

    const std::unique_ptr<IDiskFile> m_file;
    uint64_t m_position = 0;
    ByteArray m_part;  // the start or a step
    uint32_t m_checksum = 0;
    ByteArray m_settings;
    EventFileStart m_start = {};
    EventStepData m_next;
    bool m_hasNext = false, m_isDamaged = false;
};
