// The road that a player takes, with the whole client and the real driver: into a crowded town, into a fight,
// and back and forth. The servers run on the same thread, and their time is left out of the frames'.
#include <malloc.h>

#include <cmath>
#include <ctime>

#include "Base/Rtl/Random.h"
#include "Base/Rtl/Time.h"
#include "Benchmarks/Bench.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Game/Attributes/AttribFrame.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"
#include "Vq/Ui/Settings/UiSettings.h"

namespace {

constexpr uint32_t FRAME_MS = 16, FRAMES = 1000;
constexpr double MEGABYTE = 1e6;
// The windows that many players leave open while they play.
constexpr const GmDialogBase* USUAL_WINDOWS[] = {&DLG_INV_AGGREGATE, &DLG_ATTRIBUTES, &DLG_DECK_BUILDER,
                                                 &DLG_QUEST, &DLG_MAP_WINDOW};

// Returns the client's own seconds, up to the driver.
double Frame(CClientStage& client) {
    client.loop.Advance(FRAME_MS);
    client.loop.Settle();
    const auto now = [&] { return ClientStageGetThreadSeconds() - client.GetDriverSeconds(); };
    const double before = now();
    client.context.Step();
    return now() - before;
}

double GetProcessSeconds() {
    timespec time;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Without a GPU the processor draws too, and its time for a frame tells more than a rate that depends on what
// else runs here.
void MeasureDrawing(CClientStage& client, std::string_view what) {
    constexpr int frames = 100;
    client.Watch(true);
    const auto measure = [&] { return BenchSecondsOnce([&] { Frame(client); }); };
    // In which shaders are compiled, and textures read in the detail that the quality asks for.
    for (int frame = 0; frame < 60; ++frame) measure();
    const double before = GetProcessSeconds();
    double seconds = 0, worst = 0;
    for (int frame = 0; frame < frames; ++frame) {
        const double taken = measure();
        seconds += taken;
        worst = std::max(worst, taken);
    }
    const double processSeconds = GetProcessSeconds() - before;
    client.Watch(false);
    BenchReport(StrPrintf("Drawn %s", what), frames / seconds, "frames/s");
    BenchReport("  the longest", worst * 1e3, "ms");
    BenchReport("  time of all processors for one", processSeconds / frames * 1e3, "ms");
}

void OpenUsualWindows(CPlayStage& stage) {
    for (const GmDialogBase* window : USUAL_WINDOWS) GmViewGet().OpenDialog(*window);
    stage.Wait(1);
}
void CloseUsualWindows(CPlayStage& stage) {
    for (const GmDialogBase* window : USUAL_WINDOWS) GmViewGet().CloseDialog(*window);
    stage.Wait(1);
}

// First with none of the windows, then with the usual ones.
void MeasureFrames(CPlayStage& stage, std::string_view where, const std::function<void(uint32_t)>& act) {
    FrameEnableRender3d(stage.GetView(), true);
    for (const std::string_view windows : {"", ", with windows open"}) {
        if (!windows.empty()) OpenUsualWindows(stage);
        TArray<double> seconds;
        for (uint32_t frame = 0; frame < FRAMES; ++frame) {
            act(frame);
            seconds.Add(Frame(stage.client));
        }
        std::ranges::sort(seconds);
        BenchReport(StrPrintf("A frame %s%s: the median", where, windows), seconds[FRAMES / 2] * 1e3, "ms");
        BenchReport("  the worst in a hundred", seconds[FRAMES - FRAMES / 100] * 1e3, "ms");
        BenchReport("  the worst of a thousand", seconds.Top() * 1e3, "ms");
    }
    CloseUsualWindows(stage);
}

// Each that the game's menu offers in the town, by its key. The first time brings the files that it needs.
void MeasureWindows(CPlayStage& stage) {
    FrameEnableRender3d(stage.GetView(), true);
    const auto getLongestFrame = [&](uint32_t key) {
        double longest = 0;
        InputPost(INPUT_KEY_DOWN, {key, 0, 0});
        for (uint32_t frame = 0; frame < 60; ++frame) longest = std::max(longest, Frame(stage.client));
        InputPost(INPUT_KEY_UP, {key, 0, 0});
        return longest;
    };
    for (const GmMenuItem* item : GmStartMenuGetItems()) {
        const TArray<uint32_t> keys = FrameEnumKeyRemap(item->key);
        if (item == &START_MENU_GAME_MENU || keys.IsEmpty() || !GmStartMenuIsItemAvailable(*item)) continue;
        for (int keyPress = 0; keyPress < 2; ++keyPress) getLongestFrame(keys[0]);
        const double longest = getLongestFrame(keys[0]);
        getLongestFrame(keys[0]);
        const std::string name = StrToUtf8(stage.ui.Decode(GmStartMenuGetItemName(*item)));
        BenchReport(StrPrintf("The longest frame as a window opens: %s", name), longest * 1e3, "ms");
    }
}

// Shaders are compiled, and textures read, when something is drawn for the first time.
void MeasureFirstTime(CClientStage& client, std::string_view what, const std::function<void(uint32_t)>& act) {
    client.Watch(true);
    constexpr uint32_t framesBefore = 100;
    for (uint32_t frame = 0; frame < framesBefore; ++frame) Frame(client);
    double worst = 0;
    for (uint32_t frame = 0; frame < FRAMES / 2; ++frame) {
        act(frame);
        worst = std::max(worst, BenchSecondsOnce([&] { Frame(client); }));
    }
    client.Watch(false);
    BenchReport(StrPrintf("The longest frame of the first %s", what), worst * 1e3, "ms");
}

// It stays there while the player is elsewhere.
void MakeCrowd(CPlayStage& stage) {
    constexpr uint32_t crowd = 100;
    CGame& game = stage.GetOwn().game;
    if (game.GetActors().Count() > crowd) return;
    const Coord2f square = stage.GetAhead(500);
    for (uint32_t i = 0; i < crowd; ++i)
        FolkAdd(game, EFolk{FOLK_GUARD + i % FOLK_HERO},
                FolkGetSpot(game.FindPointNear({square.x, square.y, 0}, 600)), CHAR_TEAM_TOWNSFOLK);
    stage.Wait(5);
}

void MeasureTown(CPlayStage& stage) {
    MakeCrowd(stage);
    FrameEnableRender3d(stage.GetView(), true);
    MeasureFirstTime(stage.client, "look round the town", [&](uint32_t frame) {
        if (frame == 0) stage.ui.KeyDown('A');
    });
    stage.ui.KeyUp('A');
    MeasureFrames(stage, "in the crowded town", [&](uint32_t frame) {
        if (frame == FRAMES / 2) stage.ui.KeyDown('A');
    });
    stage.ui.KeyUp('A');
    MeasureDrawing(stage.client, "in the crowded town");

    InputPost(INPUT_WINDOW_SIZE, {1920, 1080});
    MeasureDrawing(stage.client, "at 1920 x 1080");
    InputPost(INPUT_WINDOW_SIZE, {1280, 720});

    CompanionAddHero(stage.client.GetPlayer(), COMPANION_FIRST_HERO);
    CompanionAddHero(stage.client.GetPlayer(), COMPANION_FIRST_HERO + 1);
    stage.Wait(1);
    constexpr uint32_t windows[] = {CONST_KEY_PANEL_ALL_BAGS, CONST_KEY_PANEL_INVENTORY,
                                    CONST_KEY_PANEL_SKILLS,   CONST_KEY_PANEL_QUESTS,
                                    CONST_KEY_PANEL_HERO1,    CONST_KEY_PANEL_HERO1 + 1};
    for (const uint32_t window : windows) stage.Command(window);
    MeasureDrawing(stage.client, "with windows open");
    for (const uint32_t window : windows) stage.Command(window);
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    MeasureDrawing(stage.client, "with the world map open");
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
}

void MeasureFight(CPlayStage& stage) {
    stage.client.Watch(true);
    stage.Travel(MISSION_COUNTRY);
    for (int i = 0; i < 8; ++i)
        stage.AddAhead(i % 2 ? FOLK_WOLF : FOLK_BANDIT, 400 + 40.0f * float(i), TEAM_MONSTERS);
    const auto fight = [&](uint32_t frame) {
        constexpr uint32_t framesForEachSkill = 60;
        if (frame % framesForEachSkill) return;
        stage.Command(CONST_KEY_TARGET_NEAREST);
        stage.ui.Key('1' + frame / framesForEachSkill % 8);
    };
    FrameEnableRender3d(stage.GetView(), true);
    MeasureFirstTime(stage.client, "fight", fight);
    MeasureFrames(stage, "in a fight", fight);
    MeasureDrawing(stage.client, "in a fight");
}

void MeasureMatch(CPlayStage& stage) {
    stage.Travel(MISSION_ARENA);
    FrameEnableRender3d(stage.GetView(), true);
    MeasureDrawing(stage.client, "in the arena");
}

double GetHeap() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); }

void MeasureJourneys(CPlayStage& stage) {
    const auto journey = [&] {
        stage.Travel(MISSION_COUNTRY);
        const double seconds = BenchSecondsOnce([&] { stage.Travel(MISSION_TOWN); });
        stage.Wait(2);
        return seconds;
    };
    journey();
    // What caches hold goes up and down, and the least of several journeys is what stays.
    constexpr size_t journeys = 5;
    double best = INFINITY, heaps[2] = {INFINITY, INFINITY};
    for (double& heap : heaps)
        for (size_t i = 0; i < journeys; ++i) {
            best = std::min(best, journey());
            heap = std::min(heap, GetHeap());
        }
    BenchReport("Into the town with its files there, servers included", best, "s");
    BenchReport("The heap of client, driver and servers", heaps[0] / MEGABYTE, "MB");
    BenchReport("  more after five journeys", (heaps[1] - heaps[0]) / MEGABYTE, "MB");
}

// An hour of the game's clock, in which the player does anything. Of each ten minutes he spends two in the
// country.
void MeasurePlay(CPlayStage& stage) {
    constexpr uint64_t minuteMs = 60'000;
    constexpr uint32_t minutes = 60;
    CRandom random(1);
    const auto choose = [&](uint32_t count) { return random.GetUnsigned() % count; };
    double most = 0;
    for (uint32_t minute = 0; minute < minutes; ++minute) {
        if (minute % 10 == 0) stage.Travel(MISSION_COUNTRY);
        if (minute % 10 == 2) {
            stage.Travel(MISSION_TOWN);
            MakeCrowd(stage);
        }
        FrameEnableRender3d(stage.GetView(), true);
        OpenUsualWindows(stage);
        const uint64_t endMs = TimeGetMs() + minuteMs;
        while (TimeGetMs() < endMs) PlayAtRandom(stage, choose);
        stage.ui.ReleaseAll();
        most = std::max(most, GetHeap());
        if (minute % 20 == 19)
            BenchReport(StrPrintf("The heap after %u minutes of random play", minute + 1),
                        GetHeap() / MEGABYTE, "MB");
    }
    BenchReport("  the most at the end of one", most / MEGABYTE, "MB");
}

void MeasureCreation(CClientStage& client) {
    UiTest& ui = client.ui;
    constexpr uint32_t selectionCode = 1;
    FrameNotify(FrameGetChild(ui.Find("UiPregame"), selectionCode), UI_CHAR_SELECT_NOTIFY_CREATE, 1);
    for (const char* choice :
         {"CharCreate-PvpPvm/UiCardSelect", "Chapter/Cards", "Profession/Cards", "Sex/Cards"}) {
        ui.Wait(1.5f);
        const UiTarget cards = ui.Find(choice);
        cards.At(FrameSendMsg(cards, UI_CARD_MSG_GET_POINT, 0)).DoubleClick();
    }
    MeasureDrawing(client, "at the creation of a character");
}

// The second one finds the sandbox's files made.
void MeasureStart() {
    double seconds = 0;
    for (int i = 0; i < 2; ++i) seconds = BenchSecondsOnce([] { CClientStage({.draws = true}); });
    BenchReport("From the start to the log-in screen and out again, servers included", seconds, "s");
}

// At 1280 x 720, and in the quality that the client chooses for this device.
void MeasureRoad(EGrInterface interface, std::string_view only) {
    constexpr std::pair<std::string_view, void (*)(CPlayStage&)> parts[] = {
        {"windows", MeasureWindows}, {"town", MeasureTown},         {"fight", MeasureFight},
        {"match", MeasureMatch},     {"journeys", MeasureJourneys}, {"play", MeasurePlay}};
    if (only.empty() || only == "start") {
        CClientStage client({.draws = true, .interface = interface});
        UiSettingsChooseForDevice();
        MeasureDrawing(client, "at the log-in");
        client.Choose(client.MakeCharacter(u"Ada Quill"));
        MeasureDrawing(client, "at the choice of a character");
        MeasureCreation(client);
    }
    // What is drawn behind the loading screen needn't be compiled afterwards.
    const auto makeCharacter = [](CClientStage& client) {
        UiSettingsChooseForDevice();
        client.Watch(true);
        return client.MakeCharacter(u"Ada Quill");
    };
    CPlayStage stage({.draws = true, .interface = interface, .makeCharacter = makeCharacter});
    stage.client.Watch(false);
    for (const auto& [name, measure] : parts)
        if (only.empty() || only == name) measure(stage);
}

}  // namespace

// Measures all, or through the driver that is named, or there a part of the road.
int main(int argc, char** argv) {
    setenv("MESA_SHADER_CACHE_DISABLE", "true", 1);
    if (argc < 2) MeasureStart();
    constexpr std::pair<std::string_view, EGrInterface> drivers[] = {{"gles3", GR_INTERFACE_GLES3},
                                                                     {"dx9", GR_INTERFACE_DX9}};
    for (const auto& [name, interface] : drivers) {
        if (argc > 1 && argv[1] != name) continue;
        std::printf("Through the driver %s:\n", name.data());
        MeasureRoad(interface, argc > 2 ? argv[2] : "");
    }
}
