// The decode thread: it runs tasks that decode sounds, feed streams and fade voices out.
#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "Base/File/File.h"
#include "Engine/Sound/SndDevice.h"
#include "Engine/Sound/SndLevel.h"

// Somebody waits for the result of most tasks and holds a pointer to them. One that nobody holds any more
// ends by itself.
class ISndTask {
public:
    virtual ~ISndTask() = default;

    // Does a piece of the work. Returns after how many milliseconds there is more; nothing when it's over.
    virtual std::optional<uint32_t> Run() = 0;
    // Whether it goes on without anybody who holds it.
    virtual bool IsDetached() const { return false; }
};

void SndTaskThreadStart();
// Drops all tasks.
void SndTaskThreadStop();
void SndTaskStart(std::shared_ptr<ISndTask> task);

// Makes a voice of a sound file: of all its samples, or of a stream that the task goes on feeding.
class CSndDecodeTask : public ISndTask {
public:
    // When this is true, the rest stands and doesn't change any more.
    bool IsDone() const { return m_isDone; }
    const SndVoice& GetVoice() const { return m_voice; }  // null when there is nothing to hear
    const SndFormat& GetFormat() const { return m_format; }
    size_t GetBytes() const { return m_bytes; }  // that the voice holds
    const std::shared_ptr<CSndLevelFilter>& GetLevels() const { return m_levels; }

protected:
    void SetDone() { m_isDone = true; }

    SndVoice m_voice;
    SndFormat m_format;
    size_t m_bytes = 0;
    std::shared_ptr<CSndLevelFilter> m_levels;  // with SND_FLAG_LEVEL

private:
    std::atomic<bool> m_isDone = false;
};
using SndDecode = std::shared_ptr<CSndDecodeTask>;

// The whole file, some frames at a time.
SndDecode SndDecodeStart(ISndDevice& device, HFile file, uint32_t flags, uint32_t framesAtOnce);
SndDecode SndDecodeStartStream(ISndDevice& device, HFile file, uint32_t flags);
uint32_t SndDecodeGetRunning();  // whole files in work

// A stream of samples from somewhere else.
class ISndSource {
public:
    virtual ~ISndSource() = default;
    virtual SndFormat GetFormat() = 0;  // no rate: it doesn't work
    // Fills the samples from the front; fewer than asked for at the end.
    virtual size_t Read(std::span<int16_t> samples) = 0;
};
SndDecode SndDecodeStartSource(ISndDevice& device, std::unique_ptr<ISndSource> source, uint32_t flags);

// Lets the voice fade to silence and go. `volume` is the one it has now.
void SndFadeStart(SndVoice voice, uint32_t ms, int32_t volume);

// Sound files may say how many samples of the first and the last frames are only the encoder's. Those of both
// channels count.
struct SndFileHeader {
    uint32_t skipStart = 0;
    uint32_t skipEnd = 0;
    std::span<const std::byte> frames;
};
SndFileHeader SndFileReadHeader(std::span<const std::byte> file);
