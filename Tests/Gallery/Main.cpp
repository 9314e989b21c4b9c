// Gallery [--window] [--compare | --accept | --photo=FILE | --cut-out=FILE] [--driver=NAME] [--size=1600x900]
// SCENE, or Gallery --both[=PERCENT] SCENE, or Gallery --list
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>

#include "Base/File/File.h"
#include "Base/Os/DiskFile.h"
#include "Base/Os/LogSinks.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Event/EventContext.h"
#include "Engine/Frame/FrameEngine.h"
#include "Engine/Frame/FrameEngineMsg.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Dx9/Dx9Driver.h"
#include "Engine/Gr/Gles3/Gles3Driver.h"
#include "Engine/Text/Text.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Paint/Photo.h"
#include "Sandbox/Content/Paint/Png.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Picture.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Ui/Fonts/UiFonts.h"

TArray<GalleryEntry>& GalleryGetEntries() {
    static TArray<GalleryEntry> entries;
    return entries;
}

namespace {

constexpr int EXIT_WRONG_OPTION = 2;

struct Options {
    bool window = false;
    bool compare = false;
    bool accept = false;
    std::optional<double> bothTolerance;  // percent of the pixels in which the drivers may differ
    std::string photo, cutOut;
    EGrInterface interface = GR_INTERFACE_GLES3;  // of which the stored pictures are
    std::optional<GalleryEntry> scene;
};

class FrameClock final : public IClock {
public:
    uint32_t GetMs() override { return ms; }
    uint64_t GetFileTime() override { return TimeSecondsToFileTime(0) + uint64_t{ms} * 10'000; }

    uint32_t ms = 1'000'000;
};

Result<Options> ReadOptions(std::span<char*> arguments) {
    Options options;
    Coord2u size = {0, 0};
    for (const std::string_view argument : arguments) {
        if (argument == "--window") {
            options.window = true;
        } else if (argument == "--compare") {
            options.compare = true;
        } else if (argument == "--accept") {
            options.accept = true;
        } else if (argument.starts_with("--both")) {
            std::sscanf(argument.data(), "--both=%lf", &options.bothTolerance.emplace(100));
        } else if (argument.starts_with("--photo=")) {
            options.photo = argument.substr(argument.find('=') + 1);
        } else if (argument.starts_with("--cut-out=")) {
            options.cutOut = argument.substr(argument.find('=') + 1);
        } else if (argument == "--driver=gles3") {
            options.interface = GR_INTERFACE_GLES3;
        } else if (argument == "--driver=dx9") {
            options.interface = GR_INTERFACE_DX9;
        } else if (std::sscanf(argument.data(), "--size=%ux%u", &size.x, &size.y) != 2) {
            for (const GalleryEntry& entry : GalleryGetEntries())
                if (argument == entry.name) options.scene = entry;
            if (!options.scene)
                return Fail("There is no scene or option %s. The scenes are listed by --list", argument);
        }
    }
    if (!options.scene) return Fail("Name a scene");
    if (size.x && size.y) options.scene->size = size;
    return options;
}

HGrDevice CreateDevice(const Options& options) {
    HGrDevice device = GrDeviceCreate(options.interface);
    if (!device) return {};
    const EGrMode mode = options.window ? GR_MODE_WINDOWED : GR_MODE_HIDDEN;
    GrDeviceSetMetric(mode, GR_METRIC_WIDTH, options.scene->size.x);
    GrDeviceSetMetric(mode, GR_METRIC_HEIGHT, options.scene->size.y);
    GrDeviceSetMode(mode);
    GrDeviceSetTitle(StrFromUtf8(options.scene->name));
    GrTextureLimitUpdates(false);
    return GrDeviceValidate() ? device : HGrDevice();
}

class CFrames {
public:
    CFrames(const HGrDevice& device, const GalleryEntry& entry) {
        ConstTextRegisterFiles();
        FrameInit(device);
        UiFontsDefine();
        FrameSetDpiScaling(true, entry.dpi);
        InputPost(INPUT_WINDOW_SIZE, entry.size);
    }
    ~CFrames() { FrameShutdown(); }

private:
    EventHandler m_onTick =
        EventRegister(EVENT_TICK, [](const EventStep& step) { TextCacheAdvance(step.elapsedMs); });
};

void Draw(const GalleryScene& scene) {
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH | GR_CLEAR_STENCIL, 0xFF303030);
    scene.draw();
}

// Until the window is closed or Escape pressed.
void ShowInWindow(EventContext& context, const GalleryEntry& entry, const GalleryScene& scene) {
    const EventHandler onRender = EventRegister(EVENT_RENDER, [&] {
        if (entry.dpi) return;
        Draw(scene);
        GrDeviceEndFrame();
    });
    const EventHandler onClose = EventRegister(INPUT_WINDOW_CLOSE, [] { EventQuit(); });
    const EventHandler onKey = EventRegister(INPUT_KEY_DOWN, [](const InputKey& key) {
        if (key.key == KEY_ESCAPE) EventQuit();
    });
    context.Run();
}

CImage Render(EventContext& context, FrameClock& clock, const GalleryEntry& entry,
              const GalleryScene& scene) {
    CImage image(GR_FORMAT_ARGB8888, entry.size, 1);
    uint32_t frame = 0;
    // The back buffer holds nothing once it was shown.
    const auto readLast = [&] {
        if (frame + 1 == scene.frames) GrDeviceReadBack(image);
    };
    const FrameSubscription onFramesDrawn = FrameSubscribe(FRAME_MSG_END_FRAME, readLast);
    for (; frame < scene.frames; ++frame) {
        clock.ms += GALLERY_FRAME_MS;
        if (entry.dpi && scene.draw) scene.draw();
        context.Step();
        if (entry.dpi) continue;
        Draw(scene);
        readLast();
        GrDeviceEndFrame();
    }
    return image;
}

std::string GetOutputPath(const Options& options, std::string_view suffix) {
    const char* folder = options.bothTolerance ? "Drivers/" : "";
    return StrPrintf("Build/Gallery/%s%s%s.png", folder, options.scene->name, suffix);
}

Result<void> Compare(const CImage& rendering, const std::string& stored) {
    const double difference = TRY(PictureCompare(rendering, TRY(FileRead(FilePath::FromDisk(stored)))));
    if (difference <= PICTURE_DIFFERENCE_TOLERANCE) return {};
    return Fail("%.2f %% of the picture differ from %s", difference * 100, stored);
}

Result<void> TakePicture(const Options& options, const CImage& image) {
    if (!options.photo.empty()) return PhotoWrite(options.photo, image);
    if (!options.cutOut.empty()) return PhotoWriteCutOut(options.cutOut, image);
    const std::string rendered = GetOutputPath(options, options.interface == GR_INTERFACE_DX9 ? ".dx9" : "");
    const std::string stored = StrPrintf("Tests/Gallery/Pictures/%s.jpg", options.scene->name);
    if (const auto written = PngWrite(rendered, image); !written) return written;
    std::printf("%s\n", rendered.c_str());

    if (!options.accept && !options.compare) return {};
    const Result<void> isSame = Compare(image, stored);
    if (options.compare || isSame) return isSame;
    return DiskFileReplace(stored, PictureEncode(image));
}

Result<void> Run(const Options& options) {
    const CContentArchive content;
    ClientsRegister();
    FrameClock clock;
    EventContext context({.interactive = true, .clock = options.window ? nullptr : &clock});
    const EventScope scope(context);
    PropContextGet()->GetRandom().Init(1);

    const HGrDevice device = CreateDevice(options);
    if (!device) return Fail("No graphics device");
    const GalleryEntry& entry = *options.scene;
    std::optional<CFrames> frames;
    std::optional<UiTest> ui;
    if (entry.dpi) {
        frames.emplace(device, entry);
        ui.emplace([&](uint32_t ms) {
            clock.ms += ms;
            context.Step();
        });
    }
    const GalleryScene scene = entry.create();
    if (options.window) {
        ShowInWindow(context, entry, scene);
        return {};
    }
    TRY(TakePicture(options, Render(context, clock, entry, scene)));
    const std::string faults = ui ? ui->Audit() : "";
    if (!faults.empty()) return Fail("%s", faults);
    return {};
}

bool Report(const Result<void>& done) {
    if (!done) std::fprintf(stderr, "%s\n", done.Error().c_str());
    return static_cast<bool>(done);
}

// A scene has a process to itself, so each driver gets one.
Result<void> RunBoth(Options options) {
    for (const EGrInterface interface : {GR_INTERFACE_GLES3, GR_INTERFACE_DX9}) {
        options.interface = interface;
        const pid_t child = fork();
        if (!child) std::exit(Report(Run(options)) ? 0 : 1);
        if (int status = 0; child < 0 || waitpid(child, &status, 0) != child || status)
            return Fail("Graphics interface %u can't draw %s", interface, options.scene->name);
    }
    const PictureDifference difference = PictureSubtract(TRY(PngLoad(GetOutputPath(options, ""))),
                                                         TRY(PngLoad(GetOutputPath(options, ".dx9"))));
    const std::string path = GetOutputPath(options, ".difference");
    TRY(PngWrite(path, difference.picture));
    std::printf("%s: %.2f %% differ, %.2f %% by more than a shift\n", path.c_str(),
                difference.different * 100, difference.unexplained * 100);
    if (difference.different * 100 > *options.bothTolerance) return Fail("The drivers differ too much");
    return {};
}

}  // namespace

int main(int argumentCount, char** arguments) {
    LogToTerminal(LOG_ERROR);
    static CGles3Driver gles3;
    static CDx9Driver dx9;
    DdiDriverRegister(GR_INTERFACE_GLES3, &gles3);
    DdiDriverRegister(GR_INTERFACE_DX9, &dx9);

    if (argumentCount == 2 && !std::strcmp(arguments[1], "--list")) {
        for (const GalleryEntry& entry : GalleryGetEntries()) std::printf("%s\n", entry.name);
        return 0;
    }
    const Result<Options> options = ReadOptions(std::span(arguments, argumentCount).subspan(1));
    if (!options) return Report(options.GetFailure()), EXIT_WRONG_OPTION;
    return !Report(options->bothTolerance ? RunBoth(*options) : Run(*options));
}
