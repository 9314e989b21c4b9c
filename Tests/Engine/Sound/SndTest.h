// What the sound module's tests share: a clock that they turn, sound files and scripts made on the spot, and
// speakers that play into their hands.
#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <thread>

#include "Base/File/File.h"
#include "Base/Os/Path.h"
#include "Base/Os/Worker.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"
#include "Base/Services/Riff.h"
#include "Engine/Sound/Mp3/Mp3Decoder.h"
#include "Engine/Sound/SndDevice.h"
#include "Engine/Sound/SndState.h"
#include "Engine/Sound/SndTask.h"
#include "Platform/Audio/OpenAl.h"
#include "Tests/Engine/Sound/Mp3/Mp3Encode.h"

inline std::string TestPath(const std::string& name) {
    return testing::TempDir() + "SndTest" + std::to_string(getpid()) + name;
}

inline FilePath WriteTestFile(const std::string& name, std::span<const std::byte> bytes) {
    const std::string path = TestPath(name);
    EXPECT_TRUE(FileWrite(FilePath::FromDisk(path), bytes));
    return FilePath::FromDisk(path);
}

inline FilePath MakeTone(double seconds, const std::string& name = "tone.mp3") {
    return WriteTestFile(name, Mp3Encode({44100, 1, 64, MONO}, seconds));
}

// One pure tone in whole waves, so that it can be looped; others begin and end softly. Its pitch divides
// 44100.
inline FilePath MakePureTone(const std::string& name, int hz, double seconds, float volume,
                             bool isLoop = false) {
    constexpr uint32_t margin = 4410, codecDelay = 1105;
    constexpr float encoderGain = 0.95f;
    const int wave = 44100 / hz;
    const auto count = static_cast<uint32_t>(seconds * hz) * static_cast<uint32_t>(wave);
    std::vector<float> samples(count + 2 * margin);
    for (uint32_t i = 0; i < samples.size(); ++i) {
        const float place = static_cast<float>(i) - margin, end = static_cast<float>(count) - place;
        const float edge = isLoop ? 1 : std::clamp(std::min(place, end) / 1000, 0.0f, 1.0f);
        samples[i] = volume / encoderGain * edge * edge * (3 - 2 * edge) *
                     std::sin(6.2831853f * static_cast<float>(static_cast<int>(place) % wave) /
                              static_cast<float>(wave));
    }
    const auto frames = Mp3EncodeSamples({44100, 1, 160, MONO}, samples, samples);
    CMp3Decoder decoder;
    decoder.Open(frames);
    int16_t frame[MP3_MAX_FRAME_SAMPLES];
    uint32_t decoded = 0;
    while (const size_t more = decoder.DecodeFrame(frame).samples) decoded += static_cast<uint32_t>(more);

    ByteWriter writer;
    writer.WriteBytes(std::as_bytes(std::span("HMP", 3)));
    writer.Write(margin + codecDelay);
    writer.Write(decoded - margin - codecDelay - count);
    writer.WriteBytes(frames);
    return WriteTestFile(name, writer.Bytes());
}

// Instructions of scripts.
enum EScriptOp : uint8_t {
    PUSHI = 2,
    ADD = 4,
    SUB,
    LT,
    JZ,
    JNZ,
    JMP,
    END,
    WAIT,
    RAND,
    PLAY,
    PAN,
    VOLUME,
    PITCH,
    DURATION = 19,
    VOLKEY,
    CATEGORY = 24,
    MUSIC = 26,
    WAITCHILD,
    REVERB = 29,
    CALL = 37,
    RANDX = 39,
    SETGLOBAL = 46,
    GETGLOBAL = 47
};
using ScriptBytes = std::vector<uint8_t>;
inline void AddCode(ScriptBytes& code, EScriptOp op) { code.push_back(op); }
inline void AddCode(ScriptBytes& code, int32_t value) {
    code.push_back(PUSHI);
    for (int shift = 0; shift < 32; shift += 8)
        code.push_back(uint8_t(static_cast<uint32_t>(value) >> shift));
}
inline void AddCode(ScriptBytes& code, const ScriptBytes& bytes) {
    code.insert(code.end(), bytes.begin(), bytes.end());
}
// Numbers are pushed: Code(0, PLAY, WAITCHILD) plays the first file to its end.
template <class... Parts>
ScriptBytes Code(const Parts&... parts) {
    ScriptBytes code;
    (AddCode(code, parts), ...);
    return code;
}

// The script plays one file, which lies beside it.
inline FilePath MakeScript(const std::string& name, const ScriptBytes& code, const std::string& file = {}) {
    CRiffWriter writer(RIFF_TYPE_SOUND_SCRIPT);
    ByteWriter names;
    names.WriteString(StrFromUtf8(PathGetFileName(TestPath(file))));
    writer.Set(1, names.Take());
    writer.Set(2, ByteArray(std::as_bytes(std::span(code))));
    return WriteTestFile(name, writer.Save());
}

class Snd : public testing::Test, IClock {
protected:
    void Start(ESndDevice device) {
        SndSetDeviceChoice(device);
        SndDeviceSetOpenAlName("silent");
        SndInit(1);
        ASSERT_EQ(SndGetState().IsOn(), device != SND_DEVICE_NONE);
    }
    ~Snd() override {
        SndShutdown();
        SndSetDeviceChoice(SND_DEVICE_DEFAULT);
        SndSetSightTest(nullptr);
        SndSetReverbEnabled(true);
        SndSetQuality(2);
        for (uint32_t type = 0; type < SND_NUM_TYPES; ++type) SndSetTypeVolume(type, 1);
        for (const auto& entry : std::filesystem::directory_iterator(testing::TempDir()))
            if (entry.path().string().starts_with(TestPath(""))) std::filesystem::remove(entry.path());
    }

    // Turns the clock, and lets the other threads do their work.
    void Pass(uint32_t ms) {
        for (uint32_t passed = 0; passed < ms; passed += 20) {
            m_ms += 20;
            SndUpdate();
            FinishWork();
        }
    }
    // Returns when files have been read and decoded as far as can be, however slow the machine is.
    static void FinishWork() {
        ASSERT_TRUE(WorkerStop());
        // It takes turns with the decode thread's other tasks, which do a piece of their work in each.
        struct Guard final : ISndTask {
            std::optional<uint32_t> Run() override {
                if (--turns) return 0;
                isDone = true;
                isDone.notify_all();
                return {};
            }
            uint32_t turns = 1000;
            std::atomic<bool> isDone = false;
        };
        if (!SndGetState().IsOn()) return;
        const auto guard = std::make_shared<Guard>();
        SndTaskStart(guard);
        guard->isDone.wait(false);
    }
    template <class Condition>
    bool PassUntil(Condition&& condition, uint32_t ms = 20000) {
        for (uint32_t passed = 0; passed < ms && !condition(); passed += 20) Pass(20);
        return condition();
    }
    // What comes out of the speakers in the next frame, as root mean squares.
    static std::pair<double, double> Listen(double seconds = 0.1) {
        std::vector<int16_t> samples(static_cast<size_t>(seconds * AUDIO_RATE) * 2);
        OpenAlGetOpenMixer().Render(samples);
        double left = 0, right = 0;
        for (size_t i = 0; i < samples.size(); i += 2)
            left += std::pow(samples[i], 2), right += std::pow(samples[i + 1], 2);
        const double count = static_cast<double>(samples.size()) / 2;
        return {std::sqrt(left / count), std::sqrt(right / count)};
    }

    uint32_t GetMs() override { return m_ms; }
    uint64_t GetFileTime() override { return 0; }

    uint32_t m_ms = 1000;
    PropContext m_context{true, this};
    CPropScope m_scope{&m_context};
};
