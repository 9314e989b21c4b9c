#include "Engine/Sound/SndTask.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "Base/Os/Thread.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Time.h"
#include "Engine/Sound/Mp3/Mp3Decoder.h"

namespace {

constexpr uint32_t STREAM_PERIOD_MS = 166;
constexpr uint32_t FADE_PERIOD_MS = 20;  // as often as the output asks for sound; longer steps are heard
constexpr size_t STREAM_FRAMES = 152;    // about four seconds ahead

struct Waiting {
    std::shared_ptr<ISndTask> task;
    uint32_t dueMs;
};

std::mutex s_mutex;
std::condition_variable_any s_wake;
TArray<Waiting> s_tasks;
std::jthread s_decodeThread;
std::atomic<uint32_t> s_decodesRunning;

void RunTasks(std::stop_token stop) {
    std::unique_lock lock(s_mutex);
    while (!stop.stop_requested()) {
        uint32_t now = TimeGetRealMs();
        const auto due = std::find_if(s_tasks.begin(), s_tasks.end(), [&](const Waiting& waiting) {
            return static_cast<int32_t>(now - waiting.dueMs) >= 0;
        });
        if (due == s_tasks.end()) {
            int32_t wait = STREAM_PERIOD_MS;
            for (const Waiting& waiting : s_tasks)
                wait = std::min(wait, static_cast<int32_t>(waiting.dueMs - now));
            const auto isNew = [before = s_tasks.Count()] { return s_tasks.Count() > before; };
            if (s_tasks.IsEmpty())
                s_wake.wait(lock, stop, isNew);
            else
                s_wake.wait_for(lock, stop, std::chrono::milliseconds(wait), isNew);
            continue;
        }
        Waiting running = std::move(*due);
        s_tasks.RemoveAt(static_cast<size_t>(due - s_tasks.begin()));
        lock.unlock();
        const bool isWanted = running.task->IsDetached() || running.task.use_count() > 1;
        const std::optional<uint32_t> again = isWanted ? running.task->Run() : std::nullopt;
        if (!again) running.task.reset();
        lock.lock();
        // Behind the others, which so get their turn before a task that goes on at once.
        if (again) s_tasks.Add({std::move(running.task), TimeGetRealMs() + *again});
    }
}

size_t GetFrameSamples(const SndFormat& format) {
    return Mp3Format{format.rate, format.channels}.FrameSamples();
}

// The samples of a sound file, without those that are only the encoder's.
class Mp3Source final : public ISndSource {
public:
    Mp3Source(HFile file, bool isRepeated) : m_file(std::move(file)), m_isRepeated(isRepeated) {}

    SndFormat GetFormat() override {
        m_header = SndFileReadHeader(FileLockData(m_file));
        const auto format = m_decoder.Open(m_header.frames);
        if (!format) return {};
        m_format = {format->sampleRate, format->channels};
        // A damaged header may name half a frame.
        for (uint32_t* skip : {&m_header.skipStart, &m_header.skipEnd}) *skip -= *skip % format->channels;
        m_at = m_header.skipStart;
        return m_format;
    }
    size_t GetFileBytes() const { return m_header.frames.size(); }

    size_t Read(std::span<int16_t> samples) override {
        size_t done = 0;
        while (done < samples.size() && DecodeNext()) {
            const size_t count = std::min(samples.size() - done, m_decoded.Count() - m_header.skipEnd - m_at);
            std::copy_n(m_decoded.data() + m_at, count, samples.data() + done);
            m_at += count;
            done += count;
        }
        return done;
    }

private:
    // Only when there is more than what the end drops, the first of it can be given out.
    bool DecodeNext() {
        while (m_decoded.Count() <= m_at + m_header.skipEnd) {
            if (const size_t given = std::min(m_at, m_decoded.Count()); given >= m_decoded.Count() / 2) {
                m_decoded.RemoveAt(0, given);
                m_at -= given;
            }
            const size_t start = m_decoded.Count();
            m_decoded.SetCountRaw(start + MP3_MAX_FRAME_SAMPLES);
            const Mp3Decoded frame = m_decoder.DecodeFrame(std::span(m_decoded).subspan(start));
            // A frame with other channels than the first one can't join it.
            m_decoded.SetCount(start + (frame.samples == GetFrameSamples(m_format) ? frame.samples : 0));
            if (frame.result != MP3_END) continue;
            // A pass that gave no sound would repeat for ever.
            if (!m_isRepeated || !std::exchange(m_hasSound, false) || !m_decoder.Open(m_header.frames))
                return false;
            m_decoded.Clear();
            m_at = m_header.skipStart;
        }
        return m_hasSound = true;
    }

    const HFile m_file;
    const bool m_isRepeated;
    SndFileHeader m_header;
    SndFormat m_format;
    CMp3Decoder m_decoder;
    bool m_hasSound = false;
    TArray<int16_t> m_decoded;
    size_t m_at = 0;  // what comes next; past the end while the start is dropped
};

class DecodeFileTask final : public CSndDecodeTask {
public:
    DecodeFileTask(ISndDevice& device, HFile file, uint32_t flags, uint32_t framesAtOnce)
        : m_device(device),
          m_source(std::make_unique<Mp3Source>(std::move(file), false)),
          m_flags(flags),
          m_framesAtOnce(framesAtOnce) {
        ++s_decodesRunning;
    }
    ~DecodeFileTask() override { --s_decodesRunning; }

    std::optional<uint32_t> Run() override {
        if (!m_format.rate) {
            m_format = m_source->GetFormat();
            if (!m_format.rate) return Finish();
            m_samples.Reserve(m_source->GetFileBytes() * 8);
        }
        for (uint32_t i = 0; i < m_framesAtOnce; ++i) {
            const size_t start = m_samples.Count(), end = start + GetFrameSamples(m_format);
            m_samples.SetCountRaw(end);
            m_samples.SetCount(start + m_source->Read(std::span(m_samples).subspan(start)));
            if (m_samples.Count() < end) return Finish();
        }
        return 0;
    }

private:
    std::nullopt_t Finish() {
        if (!m_samples.IsEmpty()) {
            if (m_flags & SND_FLAG_LEVEL) {
                const size_t ms = m_samples.Count() * 1000 / (m_format.rate * m_format.channels) + 1;
                m_levels = std::make_shared<CSndLevelFilter>(m_format.rate, m_format.channels, ms);
                m_levels->Feed(m_samples);
            }
            m_voice = m_device.CreateSound(m_flags, m_format, m_samples);
            m_bytes = m_samples.Count() * sizeof(int16_t);
        }
        m_samples.Free();
        m_source.reset();
        SetDone();
        return std::nullopt;
    }

    ISndDevice& m_device;
    std::unique_ptr<Mp3Source> m_source;
    const uint32_t m_flags;
    const uint32_t m_framesAtOnce;
    TArray<int16_t> m_samples;
};

class StreamTask final : public CSndDecodeTask {
public:
    StreamTask(ISndDevice& device, std::unique_ptr<ISndSource> source, uint32_t flags)
        : m_device(device), m_source(std::move(source)), m_flags(flags) {}

    std::optional<uint32_t> Run() override {
        if (!m_voice && !Start()) {
            SetDone();
            return {};
        }
        const bool goesOn = Refill();
        if (!goesOn) m_voice->EndStream();
        SetDone();
        if (!goesOn) return {};
        return STREAM_PERIOD_MS;
    }

private:
    bool Start() {
        m_format = m_source->GetFormat();
        if (!m_format.rate) return false;
        m_chunk.SetCountRaw(GetFrameSamples(m_format));
        m_voice = m_device.CreateStream(m_flags, m_format, m_chunk.Count() * STREAM_FRAMES);
        m_bytes = m_chunk.Count() * STREAM_FRAMES * sizeof(int16_t);
        if (m_flags & SND_FLAG_LEVEL)
            m_levels = std::make_shared<CSndLevelFilter>(m_format.rate, m_format.channels, 8000);
        return m_voice != nullptr;
    }
    // False at the end of the source.
    bool Refill() {
        while (m_voice->GetRoom() >= m_chunk.Count()) {
            const size_t count = m_source->Read(m_chunk);
            const auto samples = std::span(m_chunk).first(count);
            if (m_levels) m_levels->Feed(samples);
            if (count) m_voice->Write(samples);
            if (count < m_chunk.Count()) return false;
        }
        return true;
    }

    ISndDevice& m_device;
    const std::unique_ptr<ISndSource> m_source;
    const uint32_t m_flags;
    TArray<int16_t> m_chunk;
};

class FadeTask final : public ISndTask {
public:
    FadeTask(SndVoice voice, uint32_t ms, int32_t volume)
        : m_voice(std::move(voice)), m_ms(ms), m_volume(volume), m_start(TimeGetRealMs()) {}

    std::optional<uint32_t> Run() override {
        const uint32_t passed = TimeGetRealMs() - m_start;
        if (passed >= m_ms) return {};
        const float gain = 1 - static_cast<float>(passed) / static_cast<float>(m_ms);
        m_voice->SetVolume(std::max(SndVolumeToDb(gain) + m_volume, SND_SILENT));
        return FADE_PERIOD_MS;
    }
    bool IsDetached() const override { return true; }

private:
    const SndVoice m_voice;
    const uint32_t m_ms;
    const int32_t m_volume;
    const uint32_t m_start;
};

template <class Task>
SndDecode Started(std::shared_ptr<Task> task) {
    SndTaskStart(task);
    return task;
}

}  // namespace

void SndTaskThreadStart() {
    ASSERT(!s_decodeThread.joinable());
    s_decodeThread = ExeThreadCreate("DsDecodeThread", RunTasks);
}

void SndTaskThreadStop() {
    s_decodeThread = {};
    TArray<Waiting> dropped;
    const std::lock_guard lock(s_mutex);
    std::swap(dropped, s_tasks);
}

void SndTaskStart(std::shared_ptr<ISndTask> task) {
    const std::lock_guard lock(s_mutex);
    s_tasks.Add({std::move(task), TimeGetRealMs()});
    s_wake.notify_all();
}

SndDecode SndDecodeStart(ISndDevice& device, HFile file, uint32_t flags, uint32_t framesAtOnce) {
    return Started(std::make_shared<DecodeFileTask>(device, std::move(file), flags, framesAtOnce));
}

SndDecode SndDecodeStartStream(ISndDevice& device, HFile file, uint32_t flags) {
    const bool isRepeated = flags & (SND_FLAG_LOOPING | SND_FLAG_TIMED);
    return SndDecodeStartSource(device, std::make_unique<Mp3Source>(std::move(file), isRepeated), flags);
}

SndDecode SndDecodeStartSource(ISndDevice& device, std::unique_ptr<ISndSource> source, uint32_t flags) {
    return Started(std::make_shared<StreamTask>(device, std::move(source), flags | SND_FLAG_STREAMING));
}

uint32_t SndDecodeGetRunning() { return s_decodesRunning; }

void SndFadeStart(SndVoice voice, uint32_t ms, int32_t volume) {
    ASSERT(voice);
    SndTaskStart(std::make_shared<FadeTask>(std::move(voice), ms, volume));
}

SndFileHeader SndFileReadHeader(std::span<const std::byte> file) {
    SndFileHeader header;
    header.frames = file;
    constexpr size_t headerBytes = 11;
    if (file.size() < headerBytes || std::memcmp(file.data(), "HMP", 3) != 0) return header;
    ByteCursor cursor(file.subspan(3));
    header.skipStart = *cursor.Read<uint32_t>();
    header.skipEnd = *cursor.Read<uint32_t>();
    header.frames = file.subspan(headerBytes);
    return header;
}
