#include "Engine/Sound/SndPlugin.h"

#include <algorithm>
#include <atomic>
#include <mutex>

#include "Base/Os/Library.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Base/Services/Settings.h"

namespace {

constexpr const char* LIBRARY_NAME = "libds_Tessarine.so";

// The format that the library fills in, as files have it.
#pragma pack(push, 1)
struct WaveFormat {
    uint16_t tag;
    uint16_t channels;
    uint32_t rate;
    uint32_t bytesPerSecond;
    uint16_t blockAlign;
    uint16_t bitsPerSample;
    uint16_t extraSize;
};
#pragma pack(pop)
static_assert(sizeof(WaveFormat) == 18);

struct Functions {
    int32_t (*initialize)();
    void (*destroy)();
    void (*setLogging)(int32_t on);
    int32_t (*start)(const SndPluginStart* start);
    void (*stop)();
    int32_t (*getFormat)(WaveFormat* format);
    uint32_t (*getData)(void* data, uint32_t bytes);
    int32_t (*getVolume)(uint32_t instance);
};

std::mutex s_pluginMutex;  // the library is called by one thread at a time
std::unique_ptr<OsLibrary> s_library;
Functions s_functions;
ESndPlugin s_status = SND_PLUGIN_NONE;
uint32_t s_instance;

class PluginSource final : public ISndSource {
public:
    explicit PluginSource(uint32_t instance) : m_instance(instance) {}

    SndFormat GetFormat() override {
        const std::lock_guard lock(s_pluginMutex);
        WaveFormat format{};
        if (!IsCurrent() || !s_functions.getFormat(&format)) return {};
        const bool isPlayable =
            (format.channels == 1 || format.channels == 2) && format.bitsPerSample == 16 && format.rate;
        if (!isPlayable) LogPrintf(LOG_ERROR, "The music plug-in's format can't be played");
        return isPlayable ? SndFormat{format.rate, format.channels} : SndFormat{};
    }
    size_t Read(std::span<int16_t> samples) override {
        const std::lock_guard lock(s_pluginMutex);
        size_t done = 0;
        while (IsCurrent() && done < samples.size()) {
            const auto rest = static_cast<uint32_t>(samples.subspan(done).size_bytes());
            const uint32_t got = std::min(s_functions.getData(samples.data() + done, rest), rest);
            if (!got) break;
            done += got / sizeof(int16_t);
        }
        return done;
    }

private:
    bool IsCurrent() const { return s_status == SND_PLUGIN_PLAYING && m_instance == s_instance; }

    const uint32_t m_instance;
};

}  // namespace

void SndPluginLoad() {
    const std::u16string folder = OsRegReadProgramString(u"SongStream", u"MusicPath");
    if (folder.empty()) return;
    s_status = SND_PLUGIN_FAILED;
    auto library = OsLibrary::Load(PathCombine(StrToUtf8(folder), LIBRARY_NAME));
    if (!library) {
        LogPrintf(LOG_ERROR, "The music plug-in doesn't load: %s", library.Error());
        return;
    }
    const bool isComplete = (*library)->Bind("ArtistryInitialize", s_functions.initialize) &&
                            (*library)->Bind("ArtistryDestroy", s_functions.destroy) &&
                            (*library)->Bind("ArtistrySetLogging", s_functions.setLogging) &&
                            (*library)->Bind("ArtistryStart", s_functions.start) &&
                            (*library)->Bind("ArtistryStop", s_functions.stop) &&
                            (*library)->Bind("ArtistryGetFormat", s_functions.getFormat) &&
                            (*library)->Bind("ArtistryGetData", s_functions.getData) &&
                            (*library)->Bind("ArtistryGetVolume", s_functions.getVolume);
    if (isComplete && s_functions.initialize()) {
        s_library = std::move(*library);
        s_status = SND_PLUGIN_LOADED;
        return;
    }
    if (s_functions.destroy) s_functions.destroy();
    s_functions = {};
}

void SndPluginUnload() {
    const std::lock_guard lock(s_pluginMutex);
    if (s_library) s_functions.destroy();
    s_functions = {};
    s_library.reset();
    s_status = SND_PLUGIN_NONE;
}

ESndPlugin SndPluginGetStatus() {
    const std::lock_guard lock(s_pluginMutex);
    return s_status;
}

std::unique_ptr<ISndSource> SndPluginPlay(const SndPluginStart& start) {
    const std::lock_guard lock(s_pluginMutex);
    if (s_status != SND_PLUGIN_LOADED || !s_functions.start(&start)) return nullptr;
    s_status = SND_PLUGIN_PLAYING;
    return std::make_unique<PluginSource>(++s_instance);
}

void SndPluginStop() {
    const std::lock_guard lock(s_pluginMutex);
    if (s_status != SND_PLUGIN_PLAYING) return;
    s_functions.stop();
    s_status = SND_PLUGIN_LOADED;
}

int32_t SndPluginGetVolume() {
    const std::lock_guard lock(s_pluginMutex);
    return s_status == SND_PLUGIN_PLAYING ? std::clamp(s_functions.getVolume(s_instance), SND_SILENT, 0) : 0;
}
