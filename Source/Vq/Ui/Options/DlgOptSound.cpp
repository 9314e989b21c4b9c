// The sound page.
#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Sound/Snd.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Options/OptPage.h"

namespace {

// The state of the music plug-in. Empty without one.
class CPluginStatus final : public CFrameClass {
    enum { IMAGE };
    static constexpr struct {
        uint32_t image;
        TextId tip;
    } STATES[] = {
        {1, TEXT_OPT_PLUGIN_FAILED.id}, {3, TEXT_OPT_PLUGIN_READY.id}, {0, TEXT_OPT_PLUGIN_PLAYING.id}};

public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate() {
        const auto state = static_cast<size_t>(SndGetMusicPluginState() - 1);
        if (state >= std::size(STATES)) return;
        const FrameId image =
            Create(IMAGE, CtlImageListProc({UiArtCreateImageList(PICTURE_MUSIC_PLUGIN), STATES[state].image}),
                   FRAME_STYLE_FILL_PARENT | FRAME_STYLE_PARENT_SIZE);
        FrameSetMouseFlags(image, FRAME_MOUSE_FLAG_HOVER, 0);
        FrameSetTip(image, 0, UiTipTextProc(TextEncodeId(STATES[state].tip)));
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        if (Child(IMAGE)) desired = FrameMeasure(Child(IMAGE), available);
    }
};
constinit const TFrameProc<> SongStreamStatusProc = FrameProcOf<CPluginStatus>("SongStreamStatus");

// Room acoustics. Other devices come from the command line, and have none.
bool CanHaveRooms() {
    return SndGetDeviceChoice() == SND_DEVICE_DEFAULT || SndGetDeviceChoice() == SND_DEVICE_OPENAL;
}

// The sound module switches the reverb together with the device, so both preferences must agree at a restart.
void SetRooms(int32_t isOn) {
    UiSettingSet(PREF_FLAG_SOUND_SOFTWARE_3D, isOn);
    UiSettingSet(PREF_FLAG_SOUND_EAX, isOn);
}

CodedView DescribeDevice() {
    const auto name = []() -> TextId {
        switch (SndGetDeviceChoice()) {
            case SND_DEVICE_FMOD: return TEXT_OPT_DEVICE_CHANNELS.id;
            case SND_DEVICE_DIRECT_SOUND: return TEXT_OPT_DEVICE_BUFFERS.id;
            case SND_DEVICE_MUTE: return TEXT_OPT_DEVICE_MUTE.id;
            case SND_DEVICE_NONE: return TEXT_OPT_DEVICE_NONE.id;
            default: return SndIsOn() ? TEXT_OPT_DEVICE_USUAL.id : TEXT_OPT_DEVICE_FAILED.id;
        }
    }();
    return TextEncodeId(TEXT_OPT_DEVICE, TextEncodeId(name));
}

void RestoreDefaults() {
    SndResetSettings();
    // All values are read before the first is stored, since storing one applies the old values of related
    // settings.
    std::vector<std::pair<UiSetting, int32_t>> defaults = {
        {PREF_FLAG_SOUND_OPTIMIZE_STEREO, SndGetForceStereo()},
        {PREF_FLAG_SOUND_HARDWARE_3D, SndGetHardwareEnabled()},
        {PREF_FLAG_SOUND_EAX, SndGetReverbEnabled()},
        {PREF_FLAG_SOUND_SOFTWARE_3D, CanHaveRooms()},
        {PREF_FLAG_SOUND_GLOBAL_FOCUS, SndGetBackgroundPlay()},
        {PREF_VALUE_SOUND_QUALITY, SndGetQuality()},
        {PREF_VALUE_VOL_MASTER, 100},
    };
    for (const auto& [type, pref] : UiSettingsGetVolumes())
        defaults.emplace_back(pref, MathRoundToUnsigned(SndGetTypeVolume(type) * 100));
    for (const auto& [setting, value] : defaults) UiSettingSet(setting, value);
}

OptRow Volume(std::u16string_view name, OptText text, EPrefValue pref) {
    return OptSlider(name, std::move(text), pref, {0, 100}).Stacked();
}

class CSoundPage final : public COptPage {
public:
    void OnFrameCreate() {
        const float gap = FrameGetFontHeight(m_frame) / 2;
        m_look = {.headingGap = gap, .gap = gap};
        Build({
            OptHeading(TEXT_OPT_SOUND_HEADING),
            Volume(u"SliderMaster", TEXT_OPT_VOLUME_MASTER, PREF_VALUE_VOL_MASTER),
            Volume(u"SliderMusic", TEXT_OPT_VOLUME_MUSIC, PREF_VALUE_VOL_MUSIC),
            Volume(u"SliderBackground", TEXT_OPT_VOLUME_BACKGROUND, PREF_VALUE_VOL_BACKGROUND),
            Volume(u"SliderEffects", TEXT_OPT_VOLUME_EFFECTS, PREF_VALUE_VOL_EFFECT),
            Volume(u"SliderDialogue", TEXT_OPT_VOLUME_DIALOGUE, PREF_VALUE_VOL_DIALOG),
            Volume(u"SliderInterface", TEXT_OPT_VOLUME_INTERFACE, PREF_VALUE_VOL_UI),
            OptInvertedSwitch(u"ChkMuteInBackground", TEXT_OPT_MUTE_BEHIND, PREF_FLAG_SOUND_GLOBAL_FOCUS),
            OptSlider(u"SliderSoundQuality", TEXT_OPT_SOUND_QUALITY, PREF_VALUE_SOUND_QUALITY, {0, 4})
                .Stacked()
                .Ends(TEXT_OPT_SOUND_LOW, TEXT_OPT_SOUND_HIGH),
            OptSwitch(u"ChkRooms", TEXT_OPT_ROOMS, {SndGetOpenAlEnabled, SetRooms})
                .EnabledWhile(CanHaveRooms),
            // Every device here is mixed in stereo, so the switch is always ticked and disabled.
            OptSwitch(u"ChkStereo", TEXT_OPT_STEREO, {[] { return true; }, nullptr}).EnabledWhile([] {
                return false;
            }),
            OptNote(u"TxtDevice", DescribeDevice),
            OptButton(u"BtnSoundDefaults", TEXT_OPT_SOUND_DEFAULTS, RestoreDefaults).Centered(),
            OptFrame(u"SongStreamStatus", SongStreamStatusProc()).Centered(),
        });
    }
};

}  // namespace

constinit const TFrameProc<> DlgOptSoundProc = FrameProcOf<CSoundPage>("DlgOptSound");
