#include "Engine/Sound/Snd.h"

#include <filesystem>
#include <thread>

#include "Base/File/File.h"
#include "Base/Rtl/Prop.h"
#include "Benchmarks/Bench.h"
#include "Engine/Sound/SndDevice.h"
#include "Engine/Sound/SndState.h"
#include "Platform/Audio/OpenAl.h"
#include "Tests/Engine/Sound/Mp3/Mp3Encode.h"

namespace {

constexpr size_t BLOCK_FRAMES = 1104;  // 23 ms

void MeasureMixer() {
    auto clip = std::make_shared<AudioClip>(AudioClip{44100, 1, {}});
    for (int i = 0; i < 44100; ++i) clip->samples.Add(static_cast<int16_t>(i % 200 * 100));
    for (const int count : {28, 92, 256}) {
        AudioMixer mixer;
        mixer.SetReverb({.gain = 1});
        std::vector<AudioVoice> voices;
        for (int i = 0; i < count; ++i) {
            voices.push_back(mixer.AddVoice(clip));
            mixer.Set(voices.back(), {.pitch = 1 + 0.001f * static_cast<float>(i),
                                      .isPlaying = true,
                                      .isLooping = true,
                                      .hasPlace = true,
                                      .position = {static_cast<float>(i), 5, 0},
                                      .directHigh = 0.5f,
                                      .reverbSend = 0.1f});
        }
        std::vector<int16_t> samples(BLOCK_FRAMES * 2);
        const double seconds = BenchSeconds([&] { mixer.Render(samples); });
        BenchReport("Mix " + std::to_string(count) + " voices with places, walls and a room, 23 ms of sound",
                    seconds * 1e3, "ms", 0.023 / seconds, "times real time");
    }
}

}  // namespace

int main() {
    MeasureMixer();

    PropContext context(true);
    const CPropScope scope(&context);
    const std::string categories = "[default]\nMinSounds=400\nMaxSounds=400\n";
    const std::string categoryPath = std::filesystem::temp_directory_path() / "SndBench.ini";
    if (!FileWrite(FilePath::FromDisk(categoryPath), std::as_bytes(std::span(categories)))) return 1;
    SndLoadCategories(FilePath::FromDisk(categoryPath));
    SndDeviceSetOpenAlName("silent");
    SndSetQuality(4);
    SndInit(1);
    const std::string path = std::filesystem::temp_directory_path() / "SndBench.mp3";
    // As long as a sound can be without being streamed.
    auto bytes = Mp3Encode({44100, 1, 128, MONO}, 17);
    bytes.resize(std::min<size_t>(bytes.size(), 0x40000));
    if (!FileWrite(FilePath::FromDisk(path), bytes)) return 1;
    const auto start = TimeGetRealNs();
    const HSound sound = SndPlay(FilePath::FromDisk(path), SND_TYPE_EFFECT);
    while (!SndGetPerfValue(SND_PERF_VOICES)) {
        SndUpdate();
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    BenchReport("From asking for a 256 KiB effect to its first sound",
                static_cast<double>(TimeGetRealNs() - start) / 1e6, "ms");

    std::vector<HSound> sounds;
    for (int i = 0; i < 256; ++i) sounds.push_back(SndPlay(FilePath::FromDisk(path), SND_TYPE_EFFECT));
    for (int i = 0; i < 100; ++i)
        sounds.push_back(SndPlay3d(FilePath::FromDisk(path), SND_TYPE_EFFECT | SND_FLAG_LOOPING,
                                   {static_cast<float>(i) * 10, 0, 0}));
    float x = 0;
    SndUpdate();
    const double seconds = BenchSeconds([&] {
        SndSetListener({x += 100, 0, 0}, {0, 1, 0});
        SndUpdate();
    });
    BenchReport("Update 256 sounds and 100 loops with a moving listener", seconds * 1e6, "µs");
    sounds.clear();
    SndShutdown();
    std::filesystem::remove(path);
    std::filesystem::remove(categoryPath);
}
