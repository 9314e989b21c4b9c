#include "Vq/Main/Update.h"

#include "Base/Os/FrameLimiter.h"
#include "Base/Os/Window/InputQueue.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Time.h"
#include "Vq/Download/DownloadUpdate.h"
#include "Vq/Download/Splash.h"
#include "Vq/Main/Expanders.h"
#include "Vq/Net/Servers/Servers.h"
#include "Vq/Param/Param.h"
#include "Vq/Ui/Display/UiDisplay.h"

namespace {

// With nothing to fetch, an update takes less than this, and shows no splash.
constexpr uint32_t SPLASH_DELAY_MS = 400;
constexpr uint32_t LOOKS_PER_SECOND = 200, FRAMES_PER_SECOND = 30;

class SplashWindow {
public:
    // Returns false if the player has closed the window.
    bool Show(const DownloadStats& stats, bool isDiskFull) {
        if (m_isWanted && TimeGetRealMs() - m_startMs >= SPLASH_DELAY_MS) Open();
        m_limiter.Wait(m_splash ? FRAMES_PER_SECOND : LOOKS_PER_SECOND);
        if (m_splash) {
            while (const std::optional<InputEvent> event = InputPoll())
                if (event->Get(INPUT_WINDOW_CLOSE)) EventQuit();
            m_splash->Draw(stats, isDiskFull);
            GrDeviceEndFrame();
        }
        return !EventIsQuitting();
    }

    // Discards the splash's remaining input events, so that the game's window doesn't get them.
    ~SplashWindow() {
        if (!m_device) return;
        m_splash.reset();
        m_device.Close();
        while (InputPoll()) {
        }
    }

private:
    void Open() {
        m_isWanted = false;
        auto device = DisplayCreateSmall(SPLASH_SIZE);
        if (!device) return LogPrintf(LOG_ERROR, "The update goes on unseen: %s", device.Error());
        m_device = std::move(*device);
        m_splash.emplace();
    }

    const uint32_t m_startMs = TimeGetRealMs();
    bool m_isWanted = !ParamGetFlag(PARAM_FLAG_NOPATCHUI);
    FrameLimiter m_limiter;
    // Graphics need an interactive context, and the game's is made later.
    PropContext m_context{true};
    const CPropScope m_scope{&m_context};
    HGrDevice m_device;
    std::optional<CSplash> m_splash;
};

}  // namespace

Result<Update> UpdateRun() {
    if (!ParamGetString(PARAM_STRING_PLAYBACK).empty()) return Update{};
    const bool endsAfter = ParamGetFlag(PARAM_FLAG_UPDATE) || ParamGetFlag(PARAM_FLAG_EXIT);
    const bool wantsAll = ParamGetFlag(PARAM_FLAG_IMAGE);
    const NetServers servers = TRY(NetReadServers());
    if (!servers.key && (endsAfter || wantsAll)) return Fail("There is no server to get the game data from");
    if (!servers.key) return Update{};

    auto downloader = std::make_unique<CDownloader>(
        NetGetLoop(), FileClientDesc{servers.file, *servers.key, ArchiveGetDefault(), ExpandersGet()});
    SplashWindow window;
    const auto wait = [&](const DownloadStats& stats, bool isDiskFull) {
        return window.Show(stats, isDiskFull);
    };
    const EDownloadUpdate outcome = TRY(DownloadUpdate(*downloader, {wantsAll, wait}));

    // If files of an earlier update exist, the game can start, and its log-in reports the same.
    if (outcome == DOWNLOAD_UPDATE_OLD_BUILD && (endsAfter || !FileExists(FILE_ID_INDEX)))
        return Fail("The server wants a newer version of this program. Please install it.");
    if (outcome == DOWNLOAD_UPDATE_ENDED && endsAfter) return Fail("The update was cut short");
    return Update{std::move(downloader), outcome != DOWNLOAD_UPDATE_ENDED && !endsAfter};
}
