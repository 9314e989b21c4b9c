// Event files: a session as its interactive context lived it, step by step, to be played back on the same
// build. They hold what the player typed, so only their owner can read them.
#pragma once

#include <cstdio>
#include <memory>
#include <string>

#include "Base/Os/Window/Input.h"
#include "Base/Rtl/Result.h"

// Everything that one step takes from outside.
struct EventStepData {
    uint32_t elapsedMs = 0;
    uint32_t lockedKeys = 0;
    uint64_t fileTime = 0;
    uint32_t fingerprint = 0;  // of what the steps before led to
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
    // The settings are what the program's start-up wants to find again in a playback.
    static Result<std::unique_ptr<EventRecorder>> Create(const std::string& path,
                                                         std::span<const std::byte> settings);

    void Start(const EventFileStart& start);
    // The step is out of the program when this returns, so that the file also holds what led to a crash.
    // After a failure, which the log tells, the file ends.
    void Write(const EventStepData& step);

private:
    struct Close {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };

    void Flush();

    std::string m_path;
    std::unique_ptr<std::FILE, Close> m_file;
    ByteArray m_buffer;
};

class EventPlayer {
public:
    static Result<std::unique_ptr<EventPlayer>> Open(const std::string& path);

    std::span<const std::byte> GetSettings() const { return m_settings; }
    const EventFileStart& GetStart() const { return m_start; }
    // False at the end. A damaged file ends where the damage is, which the log tells.
    bool Read(EventStepData& step);
    bool IsAtEnd() const { return m_cursor.IsAtEnd(); }
    bool IsDamaged() const { return m_isDamaged; }

private:
    explicit EventPlayer(ByteArray file) : m_file(std::move(file)), m_cursor(m_file) {}

    const ByteArray m_file;
    ByteCursor m_cursor;
    std::span<const std::byte> m_settings;
    EventFileStart m_start = {};
    bool m_isDamaged = false;
};
