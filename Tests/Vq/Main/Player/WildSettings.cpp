#include <numeric>

#include "Tests/Vq/Main/Player/WildDeeds.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Settings/UiSettings.h"

void WildDeeds::SetPreference(CSession&, const Choose& choose) {
    const auto set = [](UiSetting setting, int32_t value, std::u16string_view name) {
        TrialTell("sets %s to %d", name, value);
        UiSettingSet(setting, value);
    };
    const auto between = [&](int64_t low, int64_t high) {
        // Mostly the ends, where the faults are.
        const int64_t choices[] = {
            low, high, low + choose(static_cast<uint32_t>(std::min<int64_t>(high - low, INT32_MAX)) + 1)};
        return static_cast<int32_t>(choices[choose(3)]);
    };
    if (const uint32_t kind = choose(4); kind < 2) {
        const EPrefFlag flag{choose(PREF_FLAGS)};
        if (PREF_FLAG_INFO[flag].name) set(flag, !PrefGetFlag(flag), PREF_FLAG_INFO[flag].name);
    } else if (kind == 2) {
        const EPrefValue value{choose(PREF_VALUES)};
        const PrefValueInfo& info = PREF_VALUE_INFO[value];
        if (info.name && info.mapping.empty()) set(value, between(info.lowest, info.highest), info.name);
    } else {
        const EPrefEnum value{choose(PREF_ENUMS)};
        const PrefEnumInfo& info = PREF_ENUM_INFO[value];
        set(value, between(info.lowest, info.highest), info.name);
    }
}

void WildDeeds::SetWindow(CSession& session, const Choose& choose) {
    constexpr Coord2u sizes[] = {{800, 600},   {1024, 768},  {1280, 720},
                                 {1920, 1080}, {3840, 2160}, {1080, 1920}};
    const Coord2u size = sizes[choose(std::size(sizes))];
    TrialTell("resizes the window to %u x %u", size.x, size.y);
    session.ui.Resize(size);
}

void WildDeeds::SetLanguage(CSession&, const Choose& choose) {
    const uint32_t language = choose(2) ? TEXT_LANGUAGE_GERMAN : TEXT_LANGUAGE_ENGLISH;
    TrialTell("sets the language to %u", language);
    UiLanguageSet(language, LANGUAGE_USE_TEXT);
}

void WildDeeds::SetTouchLayout(CSession& session, const Choose& choose) {
    if (!session.IsPlaying()) return;
    const bool isOn = choose(2);
    TrialTell("turns the touch layout %s", isOn ? "on" : "off");
    session.stage.SetTouchLayout(isOn);
}

void WildDeeds::SetKeys(CSession&, const Choose& choose) {
    PrefKeys keys = PrefGetKeys();
    const uint32_t key = choose(KEYS);
    switch (choose(4)) {
        case 0:
            TrialTell("takes all commands off their keys");
            std::iota(keys.begin(), keys.end(), 0);
            break;
        case 1:
            TrialTell("sets all keys back");
            keys = PREF_DEFAULT_KEYS;
            break;
        case 2:
            TrialTell("takes the command off key %u", key);
            keys[key] = key;
            break;
        default: {
            const uint32_t command = keys[choose(KEYS)];
            TrialTell("puts command %u on key %u as well", command, key);
            keys[key] = command;
        }
    }
    PrefSetKeys(keys);
}

void WildDeeds::SetLine(CSession& session, const Choose& choose) {
    CBadLine& line = session.stage.client.sandbox->game->GetLine();
    line.delayMs = 100 * choose(4);
    line.jitterMs = 100 * choose(4);
    TrialTell("has a line of %u + %u ms", line.delayMs, line.jitterMs);
    if (choose(4)) return;
    TrialTell("has a line that stalls");
    line.Stall(1000 + choose(4000));
}

void WildDeeds::CutLine(CSession& session, const Choose& choose) {
    const TArray<CBadLine*> lines = session.stage.client.sandbox->GetLines();
    const uint32_t which = choose(lines.Count());
    TrialTell("loses line %u", which);
    lines[which]->Cut();
    session.stage.Wait(1);
    for (CBarePlayer* other : {&session.ben, &session.cleo}) other->Request(MISSION_TOWN);
}

void WildDeeds::MixMessages(CSession& session, const Choose& choose) {
    const uint32_t every = 2 + choose(50);
    TrialTell("gets one message of %u after the next", every);
    session.isLiedTo = true;
    session.stage.client.sandbox->game->GetLine().swapEvery = every;
    session.stage.Wait(1);
}
