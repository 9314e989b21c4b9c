#include "Vq/Ui/Sound/UiControlSound.h"

#include <optional>

#include "Base/File/FilePath.h"
#include "Engine/Sound/Snd.h"

static std::optional<FileId> s_sound;
static bool s_isReplaced = false;

void UiControlSoundAsk(FileId sound) {
    if (!s_sound) s_sound = sound;
}

void UiControlSoundReplace() { s_isReplaced = true; }

void UiControlSoundPlay() {
    const std::optional<FileId> sound = std::exchange(s_sound, {});
    // Not started again while it plays, since a dragged slider requests it faster than it ends.
    if (!std::exchange(s_isReplaced, false) && sound)
        SndPlay(*sound, SND_TYPE_INTERFACE | SND_FLAG_NO_HANDLE | SND_FLAG_PRIORITY | SND_FLAG_UNIQUE);
}
