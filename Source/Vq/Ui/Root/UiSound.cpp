#include "Vq/Ui/Root/UiSound.h"

#include "Engine/Sound/Snd.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Root/Assets.h"

namespace {

ESndDevice ChooseDevice() {
    if (ParamGetFlag(PARAM_FLAG_NOSOUND)) return SND_DEVICE_NONE;
    if (ParamGetFlag(PARAM_FLAG_MUTE)) return SND_DEVICE_MUTE;
    if (ParamGetFlag(PARAM_FLAG_DSOUND)) return SND_DEVICE_DIRECT_SOUND;
    const bool isFmod = ParamGetFlag(PARAM_FLAG_FMOD) || ParamGetFlag(PARAM_FLAG_SNDASIO) ||
                        ParamGetFlag(PARAM_FLAG_SNDWINMM);
    if (isFmod) return SND_DEVICE_FMOD;
    return PrefGetFlag(PREF_FLAG_SOUND_SOFTWARE_3D) ? SND_DEVICE_OPENAL : SND_DEVICE_DEFAULT;
}

void ApplyPreferences() {
    constexpr struct {
        uint32_t type;
        EPrefValue pref;
    } volumes[] = {
        {SND_TYPE_CATEGORY, PREF_VALUE_VOL_BACKGROUND}, {SND_TYPE_EFFECT, PREF_VALUE_VOL_EFFECT},
        {SND_TYPE_INTERFACE, PREF_VALUE_VOL_UI},        {SND_TYPE_MUSIC, PREF_VALUE_VOL_MUSIC},
        {SND_TYPE_DIALOG, PREF_VALUE_VOL_DIALOG},
    };
    const auto getVolume = [](EPrefValue pref) { return static_cast<float>(PrefGetValue(pref)) / 100; };
    for (const auto& [type, pref] : volumes) SndSetTypeVolume(type, getVolume(pref));
    SndSetMasterVolume(getVolume(PREF_VALUE_VOL_MASTER));
    SndSetQuality(static_cast<int>(PrefGetValue(PREF_VALUE_SOUND_QUALITY)));
    SndSetForceStereo(PrefGetFlag(PREF_FLAG_SOUND_OPTIMIZE_STEREO));
    SndSetHardwareEnabled(PrefGetFlag(PREF_FLAG_SOUND_HARDWARE_3D));
    SndSetReverbEnabled(PrefGetFlag(PREF_FLAG_SOUND_EAX));
    SndSetBackgroundPlay(PrefGetFlag(PREF_FLAG_SOUND_GLOBAL_FOCUS));
}

}  // namespace

CUiSound::CUiSound()
    : m_onFocus(EventRegister(INPUT_WINDOW_FOCUS, [](const auto& focus) { SndSetFocus(focus.value != 0); })) {
    SndSetDeviceChoice(ChooseDevice());
    if (ParamGetFlag(PARAM_FLAG_SNDASIO)) SndSetVariable(SndKeyFromName("asio"), 1);
    if (ParamGetFlag(PARAM_FLAG_SNDWINMM)) SndSetVariable(SndKeyFromName("winmm"), 1);
    if (ParamGetFlag(PARAM_FLAG_SNDFASTBUF)) SndSetVariable(SndKeyFromName("fastbuf"), 1);
    SndLoadCategories(FILE_SOUND_CATEGORIES);
    SndLoadEaxPresets(FILE_SOUND_ROOMS);
    ApplyPreferences();
    SndInit();
}

CUiSound::~CUiSound() { SndShutdown(); }
