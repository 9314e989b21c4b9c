#include "Tests/Vq/Main/Player/Wild.h"

#include <numeric>

#include "Base/Rtl/Random.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Main/Player/Order.h"
#include "Tests/Vq/Main/Player/Session.h"
#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Game/Panels/GmDialogTable.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Settings/UiSettings.h"

namespace {

// With any device

void UseHands(CSession& session, const Choose& choose) {
    TrialTell("input at random");
    for (uint32_t left = 1 + choose(8); left; --left) session.ui.PlayAtRandom(choose);
}

void ClickInDialog(CSession& session, const Choose& choose) {
    const FrameId frame = ChooseInDialog(session.stage, choose);
    if (!frame) return;
    const uint32_t button = choose(4) ? MOUSE_LEFT : MOUSE_RIGHT;
    TrialTell("clicks on %s with button %u", FrameGetPath(frame), button);
    const UiTarget target(session.ui, frame);
    session.ui.ClickAt(target.GetPoint(), button);
    if (choose(4) == 0) session.ui.ClickAt(target.GetPoint(), button);
}

void PressCommand(CSession& session, const Choose& choose) {
    const uint32_t command = CONST_KEY_FIRST + choose(CONST_KEY_TERM - CONST_KEY_FIRST);
    if (command == CONST_KEY_SCREENSHOT) return;
    TrialTell("presses the key of \"%s\"", session.ui.Decode(ConstKeyGetName(command)));
    session.stage.Command(command);
}

void OpenWindow(CSession& session, const Choose& choose) {
    const GmDialogInfo& info = GmDialogGetInfo(EGmDialog{choose(DLGS)});
    if (info.hotKey == CONST_KEY_TERM) return;
    TrialTell("presses the key of the window %s", info.name);
    session.stage.Command(info.hotKey);
}

void Write(CSession& session, const Choose& choose) {
    constexpr std::u16string_view lines[] = {u"!Good morning",
                                             u"@Hello",
                                             u"#Hello",
                                             u"$WTS <c=@ItemRare>bow</c> [x]",
                                             u"/dance",
                                             u"/age",
                                             u"/resign",
                                             u"/roll 100",
                                             u"/invite Ben Marl",
                                             u"\"Ben Marl,Are you there?",
                                             u"/sit",
                                             u"/stuck",
                                             u"/kick Ben Marl",
                                             u"<a=1>link</a>",
                                             u"[Kiln;OwAAAAAAAAAAAAAA]",
                                             u"/ignore Ben Marl",
                                             u"/friend Ben Marl"};
    const std::u16string_view line = lines[choose(std::size(lines))];
    TrialTell("writes \"%s\"", line);
    session.stage.Command(CONST_KEY_CHAT_OPEN);
    session.ui.Type(line);
    session.ui.Key(KEY_RETURN);
}

void Rest(CSession& session, const Choose& choose) {
    const uint32_t seconds = 1 + choose(10);
    TrialTell("waits for %u s", seconds);
    session.stage.Wait(static_cast<float>(seconds));
}

// In the world

void Talk(CSession& session, const Choose& choose) {
    if (!session.IsPlaying()) return;
    TArray<AgentId> speakers = ListSpeakers(session.stage.client.GetPlayer().game);
    if (speakers.IsEmpty()) return;
    const AgentId speaker = speakers[choose(speakers.Count())];
    TrialTell("talks to agent %u", speaker);
    GoTo(session.stage.client.GetPlayer(), speaker);
    session.stage.Wait(0.3f);
    CharCliTalk(speaker, false);
    session.stage.Wait(1);
}

void Travel(CSession& session, const Choose& choose) {
    if (!session.IsPlaying()) return;
    constexpr std::pair<uint32_t, bool> goals[] = {
        {MISSION_TOWN, false}, {MISSION_COUNTRY, true}, {MISSION_RUIN, true}, {MISSION_SEALED, false}};
    const auto [mission, isGameMap] = goals[choose(std::size(goals))];
    TrialTell("is sent to mission %u", mission);
    if (TravelSend(session.stage.client.GetPlayer(), {mission, isGameMap})) session.stage.Wait(2);
}

// Before the game

void Leave(CSession& session, const Choose& choose) {
    if (!session.IsPlaying()) return;
    const bool logsOut = choose(2);
    TrialTell("leaves for the %s", logsOut ? "log-in" : "selection");
    FrameBroadcastMsg(UI_MSG_GAME_LEAVE, logsOut ? UI_LEAVE_TO_LOGIN : UI_LEAVE_TO_SELECTION);
    session.stage.Wait(3);
}

void LogInWrongly(CSession& session, const Choose& choose) {
    if (UiGetState() != UI_STATE_PREGAME_LOGIN || !session.ui.Shows("EditPassword")) return;
    constexpr std::u16string_view names[] = {u"nobody@example.com", u"player1@example.com", u"<b>", u""};
    const std::u16string_view name = names[choose(std::size(names))];
    TrialTell("logs in as \"%s\" with a wrong password", name);
    if (session.ui.Shows("UiMsgBox")) session.ui.Key(KEY_RETURN);  // of the last time
    for (const auto& [edit, text] : {std::pair("EditAccount", name), {"EditPassword", u"wrong"}}) {
        session.ui.ClickAt(session.ui.Find(edit).GetPoint());
        session.ui.Key('A', KEY_MODIFIER_CTRL);
        session.ui.Type(text);
    }
    session.ui.Key(KEY_RETURN);
    session.stage.Wait(1);
    OrderCheckScreen(session);  // before the next click closes what it says
}

// Settings

void SetPreference(CSession&, const Choose& choose) {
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

void SetWindow(CSession& session, const Choose& choose) {
    constexpr Coord2u sizes[] = {{800, 600},   {1024, 768},  {1280, 720},
                                 {1920, 1080}, {3840, 2160}, {1080, 1920}};
    const Coord2u size = sizes[choose(std::size(sizes))];
    TrialTell("resizes the window to %u x %u", size.x, size.y);
    session.ui.Resize(size);
}

void SetLanguage(CSession&, const Choose& choose) {
    const uint32_t language = choose(2) ? TEXT_LANGUAGE_GERMAN : TEXT_LANGUAGE_ENGLISH;
    TrialTell("sets the language to %u", language);
    UiLanguageSet(language, LANGUAGE_USE_TEXT);
}

void SetKeys(CSession&, const Choose& choose) {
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

// The line

void SetLine(CSession& session, const Choose& choose) {
    CBadLine& line = session.stage.client.sandbox->game->GetLine();
    line.delayMs = 100 * choose(4);
    line.jitterMs = 100 * choose(4);
    TrialTell("has a line of %u + %u ms", line.delayMs, line.jitterMs);
    if (choose(4)) return;
    TrialTell("has a line that stalls");
    line.Stall(1000 + choose(4000));
}

void CutLine(CSession& session, const Choose& choose) {
    const TArray<CBadLine*> lines = session.stage.client.sandbox->GetLines();
    const uint32_t which = choose(lines.Count());
    TrialTell("loses line %u", which);
    lines[which]->Cut();
    session.stage.Wait(1);
}

void HearCleo(CSession& session, const Choose& choose) { session.HearCleo(choose); }

struct Deed {
    void (*act)(CSession& session, const Choose& choose);
    uint32_t weight;
};
constexpr Deed DEEDS[] = {
    {UseHands, 40},   {ClickInDialog, 50}, {PressCommand, 15}, {OpenWindow, 15},   {Write, 5},
    {Rest, 5},        {Talk, 10},          {Travel, 1},        {SetPreference, 5}, {SetWindow, 2},
    {SetLanguage, 1}, {SetKeys, 2},        {SetLine, 2},       {CutLine, 1},       {HearCleo, 10},
    {Leave, 4},       {LogInWrongly, 40},  {OrderCheck, 4},
};
constexpr uint32_t CHECK = std::size(DEEDS) - 1;

}  // namespace

TrialSteps WildChoose(uint32_t seed, uint32_t steps) {
    TArray<uint32_t> deeds;
    for (uint32_t deed = 0; deed < std::size(DEEDS); ++deed)
        for (uint32_t i = 0; i < DEEDS[deed].weight; ++i) deeds.Add(deed);
    CContextRandom random(seed);
    TrialSteps chosen;
    while (chosen.size() < steps)
        chosen.push_back({deeds[random.GetUnsigned() % deeds.Count()], random.GetUnsigned()});
    chosen.push_back({CHECK, 0});
    return chosen;
}

void WildPlay(std::span<const TrialStep> steps) {
    CSession session;
    GiveTools(session.stage.client.GetPlayer());
    session.CheckLog();
    for (const TrialStep& step : steps) {
        TrialReach(step);
        CContextRandom random(step.seed);
        DEEDS[step.deed].act(session, [&](uint32_t count) { return random.GetUnsigned() % count; });
        session.stage.Wait(0.2f);
        session.CheckLog();
    }
}
