#include "Vq/Ui/Root/Ui.h"

#include <climits>

#include "Base/File/PendingFile.h"
#include "Base/Os/Hardware.h"
#include "Base/Os/Window/HardwareFault.h"
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/Form/FrameFormTable.h"
#include "Engine/Frame/FrameEngine.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Texture/GrTexturePace.h"
#include "Engine/Map/Map.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Engine/Sound/Snd.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Download/Download.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Param/Param.h"
#include "Vq/Ui/Common/UiContext.h"
#include "Vq/Ui/Common/UiGamepad.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/ControlArt/UiControlArt.h"
#include "Vq/Ui/Cursors/UiCursors.h"
#include "Vq/Ui/Display/UiDisplay.h"
#include "Vq/Ui/Fonts/UiFonts.h"
#include "Vq/Ui/Pref/UiPref.h"
#include "Vq/Ui/Root/Assets.h"
#include "Vq/Ui/Root/IUiRoot.h"
#include "Vq/Ui/Root/UiSound.h"
#include "Vq/Ui/Settings/UiSettings.h"

namespace {

class CModels {
    static constexpr FileId EFFECTS_FILE = 0x325AF;

public:
    CModels() {
        ModelSetKeepUnusedData(true);
        ModelImpostorsInit();
        Update(0);
    }
    ~CModels() {
        CpsShutdown();
        MapDestroy();  // its props are the last models
        PostProcReset();
        ModelImpostorsRelease();
        ModelShutdown();
    }

    void Update(float seconds) {
        // A client that has never reached its server has no such files, and must still start to say so.
        if (HasArrived(m_composites)) CpsInitialize();
        if (HasArrived(m_effects)) ModelEffectsLoad(EFFECTS_FILE);
        ModelUpdate(seconds);
    }

private:
    // True only once for each file.
    static bool HasArrived(std::optional<CPendingFile>& file) {
        if (!file || file->Wait() != FILE_READY) return false;
        file.reset();
        return true;
    }

    std::optional<CPendingFile> m_composites{CPS_DATA_FILE}, m_effects{EFFECTS_FILE};
};

class CFrames {
public:
    explicit CFrames(const HGrDevice& device) {
        ConstTextRegisterFiles();
        FrameInit(device);
        UiFontsDefine();
        UiCursorsDefine();
        UiControlArtDefine();
        FrameLoadForms(FORM_ROOT);
        for (const FileId forms : UiScreensGet().formFiles) FrameLoadForms(forms);

        const UiPlatformProfile* profile = UiGetPlatformProfile();
        FrameSetTextSize(profile ? profile->textSize : NetGameClientPlatformIsSteamDeck());
        UiLanguageStart();

        FrameSetKeyRemap(PrefGetKeys());
        UiGamepadStart();
        UiSettingsApply(UI_SETTINGS_FRAMES);
        CtlEditEnableOnScreenKeyboard(FeatureEnabled(FEATURE_ON_SCREEN_KEYBOARD));
        if (m_isHidden) IUiShow(false);
    }
    ~CFrames() {
        if (m_isHidden) IUiShow(true);
        FrameShutdown();
    }

private:
    const bool m_isHidden = ParamGetFlag(PARAM_FLAG_NOUI);
};

void CheckHardware() {
    const uint32_t intervalMs = ParamGetValue(PARAM_VALUE_STRESS);
    if (!intervalMs || OsCheckHardware(intervalMs)) return;
    // The desktop's message box wouldn't be visible over a full screen.
    GrDeviceSetMode(GR_MODE_WINDOWED);
    GrDeviceValidate();
    OsReportHardwareFault();
}

class CUi {
    static constexpr uint32_t BACKGROUND_FRAME_RATE = 60, QUEUE_FLUSH_MS = 16;

public:
    explicit CUi(HGrDevice device) : m_device(std::move(device)) { UiSettingsApply(UI_SETTINGS_WORLD); }

private:
    // Advances everything that must advance once in each frame, whichever screen is shown.
    void Tick(const EventStep& step) {
        DisplaySavePreferences();
        UiSetFrameRateLimit(EventHasWindowFocus() ? 0 : BACKGROUND_FRAME_RATE);
        DownloadPoll();
        TextCacheAdvance(step.elapsedMs);
        GrTextureSetFrameTime(step.elapsedMs);
        if (const uint32_t ms = MissionCliGetConfigValue("MsgQueueFlushMs", QUEUE_FLUSH_MS);
            std::exchange(m_flushMs, ms) != ms)
            NetGameClientSetQueueFlushMs(static_cast<int32_t>(ms));
        SndUpdate();
        CheckHardware();
    }

    const HGrDevice m_device;
    const CUiSound m_sound;
    CModels m_models;
    const CUiPrefBroadcasts m_broadcasts;
    UiContext m_context;
    // Subscribed before any screen, so that screens see the models at this frame's time.
    const FrameSubscription m_onPrepare =
        FrameSubscribe(FRAME_MSG_PREPARE, [this](float seconds) { m_models.Update(seconds); });
    const CFrames m_frames{m_device};

    std::optional<uint32_t> m_flushMs;
    const EventHandler m_onSize = EventRegister(INPUT_WINDOW_SIZE, DisplayFollowSession, INT_MAX);
    const EventHandler m_onTick = EventRegister(EVENT_TICK, [this](const EventStep& step) { Tick(step); });
    // The last handler of a frame, since others may still use a CodedView of this frame.
    const EventHandler m_onFrameEnd = EventRegister(EVENT_RENDER, TextBuffersTrim, INT_MIN);
};

}  // namespace

Result<std::shared_ptr<void>> UiInitialize(HGrDevice device) {
    const bool isOwnDevice = !device;
    if (!isOwnDevice) {
        UiSettingsApply(UI_SETTINGS_DEVICE);
    } else {
        device = TRY(DisplayCreate());
        // A playback can run without a desktop.
        if (!GrDeviceGetWindow() && !EventIsPlayback())
            return Fail("There is no desktop to open a window on");
    }
    OsSetAppCaption(StrFromUtf8(CLIENT_TITLE));
    auto interface = std::make_shared<CUi>(std::move(device));
    if (isOwnDevice) UiSettingsChooseAtStart();
    return interface;
}

void UiCreateRoot() { FrameCreate({}, FRAME_STYLE_FILL_PARENT, 0, UiRootProc(), u"Root"); }

void IUiShow(bool show) {
    FrameShowUi(show);
    show ? AvShowAll() : AvHideAll();
}
