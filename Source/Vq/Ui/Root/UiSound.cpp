#include "Vq/Ui/Root/UiSound.h"

#include "Engine/Sound/Snd.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Root/Assets.h"
#include "Vq/Ui/Settings/UiSettings.h"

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

}  // namespace

CUiSound::CUiSound()
    : m_onFocus(EventRegister(INPUT_WINDOW_FOCUS, [](const auto& focus) { SndSetFocus(focus.value != 0); })) {
    SndSetDeviceChoice(ChooseDevice());
    if (ParamGetFlag(PARAM_FLAG_SNDASIO)) SndSetVariable(SndKeyFromName("asio"), 1);
    if (ParamGetFlag(PARAM_FLAG_SNDWINMM)) SndSetVariable(SndKeyFromName("winmm"), 1);
    if (ParamGetFlag(PARAM_FLAG_SNDFASTBUF)) SndSetVariable(SndKeyFromName("fastbuf"), 1);
    SndLoadCategories(FILE_SOUND_CATEGORIES);
    SndLoadEaxPresets(FILE_SOUND_ROOMS);
    UiSettingsApply(UI_SETTINGS_SOUND);
    SndInit();
}

CUiSound::~CUiSound() { SndShutdown(); }
