#include "Vq/Main/Texts.h"

#include <climits>

#include "Engine/Event/Event.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Pref/Pref.h"

namespace {

void SetLanguage() { TextSetLanguage(static_cast<ETextLanguage>(PrefGetValue(PREF_VALUE_LANGUAGE))); }

struct Texts {
    Texts() {
        ConstTextRegisterFiles();
        SetLanguage();
    }

    EventHandler onTick = EventRegister(EVENT_TICK, [](const EventStep& step) {
        SetLanguage();
        TextCacheAdvance(step.elapsedMs);
    });
    // Behind everything that may still use a CodedView of this frame.
    EventHandler onFrameEnd = EventRegister(EVENT_RENDER, TextBuffersTrim, INT_MIN);
};

}  // namespace

Result<ModuleState> TextsStart() { return std::make_shared<Texts>(); }
