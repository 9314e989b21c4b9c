// A device in a real window that its player pushes about.
#include <SDL2/SDL.h>
#include <malloc.h>

#include <algorithm>
#include <random>

#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/Window.h"
#include "Base/Rtl/Time.h"
#include "Tests/Engine/Gr/Driver/DriversTest.h"
#include "Tests/VirtualScreen.h"
// Last, because their macros have ordinary names.
#include <X11/Xutil.h>

#include "Tests/VirtualMonitor.h"

namespace {

constexpr uint32_t TIMEOUT_MS = 60'000;
constexpr Coord2u SCREEN = {1280, 800}, SMALL = {800, 600};

class DriversWindow : public DeviceTest, public testing::WithParamInterface<EGrInterface> {
protected:
    DriversWindow() {
        static const RRMode s_smallMode = VirtualMonitor().AddMode(SMALL);
        EXPECT_TRUE(s_smallMode);
        Create(GetParam(), GetDriver(GetParam()), {640, 480});
        SetSize(SCREEN, GR_MODE_FULLSCREEN);
        m_window = GrDeviceGetWindow();

        // Covers the upper half of the window.
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0, 0, 1, 1}, 1);
        CImage green(GR_FORMAT_ARGB8888, {4, 4}, 1);
        std::ranges::fill(std::span(reinterpret_cast<uint32_t*>(green.GetBits().data()), 16), GREEN);
        constexpr Coord3f corners[] = {{0, 0.5f, 0.5f}, {0, 1, 0.5f}, {1, 1, 0.5f}, {1, 0.5f, 0.5f}};
        m_model = GrModelCreate(
            {{.geometry = GrGeosetCreate(GR_FVF_POSITION, corners, std::array<uint16_t, 6>{0, 1, 2, 0, 2, 3}),
              .material = GrMaterialCreate({{.texture = GrTextureCreate(green)}})}});
        GrModelSetCamera(m_model);
    }
    void Draw() {
        while (InputPoll()) {
        }
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
        GrDeviceRenderModels({&m_model, 1});
        GrDeviceEndFrame();
    }
    template <class Condition>
    void DrawUntil(Condition&& isThere) {
        const uint32_t start = TimeGetRealMs();
        bool isIt = false;
        while (!isIt && TimeGetRealMs() - start < TIMEOUT_MS) {
            Draw();
            isIt = isThere();
        }
        EXPECT_TRUE(isIt);
    }

    Display* GetDisplay() const { return static_cast<Display*>(m_window->GetNative().display); }
    Window GetId() const { return reinterpret_cast<Window>(m_window->GetNative().window); }

    bool IsShown() const {
        XWindowAttributes attributes;
        XGetWindowAttributes(GetDisplay(), GetId(), &attributes);
        return attributes.map_state == IsViewable;
    }
    // What the player sees at a place of the window, counted from its top left corner.
    uint32_t SeePixel(float x, float y) const {
        const Coord2u size = m_window->GetSize();
        const Window screen = DefaultRootWindow(GetDisplay());
        Coord2i place;
        Window child;
        XTranslateCoordinates(GetDisplay(), GetId(), screen, static_cast<int>(x * static_cast<float>(size.x)),
                              static_cast<int>(y * static_cast<float>(size.y)), &place.x, &place.y, &child);
        XWindowAttributes desktop;
        XGetWindowAttributes(GetDisplay(), screen, &desktop);
        XImage* image = XGetImage(GetDisplay(), screen, std::clamp(place.x, 0, desktop.width - 1),
                                  std::clamp(place.y, 0, desktop.height - 1), 1, 1, AllPlanes, ZPixmap);
        const auto pixel = static_cast<uint32_t>(XGetPixel(image, 0, 0));
        XDestroyImage(image);
        return pixel | 0xFF000000;
    }
    bool IsPictureRight() const {
        return SeePixel(0.1f, 0.1f) == GREEN && SeePixel(0.99f, 0.49f) == GREEN &&
               SeePixel(0.01f, 0.51f) == BLUE && SeePixel(0.99f, 0.99f) == BLUE;
    }
    // As the player or his desktop does it.
    void Tell(const char* command, const std::string& arguments = {}) const {
        VirtualScreen::Run(StrPrintf("xdotool %s %u %s", command, GetId(), arguments));
    }

    enum EStateChange : long { REMOVE, ADD };
    // As the window's frame or a key of the window manager does.
    void ChangeState(EStateChange change, const char* first, const char* second = nullptr) const {
        const auto getAtom = [&](const char* name) {
            return static_cast<long>(XInternAtom(GetDisplay(), name, False));
        };
        XEvent event = {};
        event.xclient.type = ClientMessage;
        event.xclient.window = GetId();
        event.xclient.message_type = static_cast<Atom>(getAtom("_NET_WM_STATE"));
        event.xclient.format = 32;
        event.xclient.data.l[0] = change;
        event.xclient.data.l[1] = getAtom(first);
        event.xclient.data.l[2] = second ? getAtom(second) : 0;
        XSendEvent(GetDisplay(), DefaultRootWindow(GetDisplay()), False,
                   SubstructureRedirectMask | SubstructureNotifyMask, &event);
        XFlush(GetDisplay());
    }
    void Maximize() const {
        ChangeState(ADD, "_NET_WM_STATE_MAXIMIZED_VERT", "_NET_WM_STATE_MAXIMIZED_HORZ");
    }

    IWindow* m_window;
    HGrModel m_model;
};

class Dx9Window : public DriversWindow {};

size_t GetUsedMemory() {
    const struct mallinfo2 info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

}  // namespace

TEST_P(DriversWindow, KeepsDrawingWhateverHappensToIt) {
    std::mt19937 random(1);
    const auto pick = [&](uint32_t count) { return static_cast<uint32_t>(random() % count); };
    bool isFull = false, isMinimized = false;
    const auto isAsToldTo = [&] {
        if (m_window->IsMinimized() != isMinimized || IsShown() == isMinimized) return false;
        return isMinimized || ((m_window->GetSize() == SCREEN) == isFull && IsPictureRight());
    };
    size_t usedMemory[2];
    for (size_t& used : usedMemory) {
        std::string story;
        for (int step = 0; step < 50; ++step) {
            // Nobody pushes a window that he doesn't see.
            switch (isMinimized ? pick(2) : pick(4)) {
                case 0:
                    isMinimized = !isMinimized;
                    isMinimized ? m_window->Minimize() : m_window->Restore();
                    story += isMinimized ? "minimize, " : "restore, ";
                    break;
                case 1:
                    isFull = !isFull;
                    GrDeviceSetMode(isFull ? GR_MODE_FULLSCREEN : GR_MODE_WINDOWED);
                    story += isFull ? "full screen, " : "window, ";
                    break;
                case 2:
                    Tell("windowsize", StrPrintf("%u %u", 300 + pick(400), 200 + pick(300)));
                    story += "size, ";
                    break;
                case 3:
                    Tell("windowmove", StrPrintf("%u %u", pick(500), pick(300)));
                    story += "move, ";
                    break;
            }
            DrawUntil(isAsToldTo);
            ASSERT_FALSE(HasFailure()) << story;
        }
        m_window->Restore();
        GrDeviceSetMode(GR_MODE_WINDOWED);
        isMinimized = isFull = false;
        DrawUntil(isAsToldTo);
        Tell("windowsize", "640 480");
        DrawUntil([&] { return m_window->GetSize() == Coord2u{640, 480}; });
        used = GetUsedMemory();
    }
    // The interface may still hold some large buffers, but not one for each change.
    EXPECT_LT(usedMemory[1], usedMemory[0] + 20'000'000);
}

TEST_P(DriversWindow, TakesAnyModeAfterAnyOther) {
    struct Look {
        const char* name;
        EGrMode mode;
        uint32_t style;
        Coord2u told, size;
    };
    constexpr Coord2u LARGE = {1200, 720};
    constexpr Look LOOKS[] = {{"framed", GR_MODE_WINDOWED, GR_WINDOW_FRAMED, LARGE, LARGE},
                              {"beside panels", GR_MODE_WINDOWED, GR_WINDOW_WORK_AREA, LARGE, SCREEN},
                              {"borderless", GR_MODE_WINDOWED, GR_WINDOW_MONITOR, LARGE, SCREEN},
                              {"full", GR_MODE_FULLSCREEN, 0, SCREEN, SCREEN},
                              {"full in a mode of its own", GR_MODE_FULLSCREEN, 0, SMALL, SMALL}};
    for (const EGrMode mode : {GR_MODE_WINDOWED, GR_MODE_FULLSCREEN})
        GrDeviceSetMetric(mode, GR_METRIC_ANTIALIAS, 1);
    const HGrTexture scene = GrTextureCreateRenderTarget({8, 8}, GR_FORMAT_XRGB8888);
    // Whatever draws or saves the picture goes by what the metrics tell.
    const auto isPictureWhole = [&] {
        const Coord2u dims = {GrDeviceGetMetric(GR_METRIC_WIDTH), GrDeviceGetMetric(GR_METRIC_HEIGHT)};
        GrTextureResizeRenderTarget(scene, dims, GR_FORMAT_XRGB8888);
        GrDeviceClear(GR_CLEAR_COLOR, BLUE);
        CImage image(GR_FORMAT_ARGB8888, dims, 1);
        if (!GrDeviceEndSubFrame() || !GrDeviceCopyRenderTarget(scene) || !GrDeviceReadBack(image))
            return false;
        const auto* pixels = reinterpret_cast<const uint32_t*>(image.GetBits().data());
        return std::ranges::all_of(std::span(pixels, size_t{dims.x} * dims.y),
                                   [](uint32_t pixel) { return (pixel | BLACK) == BLUE; });
    };
    const auto take = [&](const Look& look) {
        SetSize(look.told, look.mode);
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WINDOW_STYLE, look.style);
        GrDeviceSetMode(look.mode);
        Draw();
        EXPECT_TRUE(isPictureWhole());
        DrawUntil([&] { return m_window->GetSize() == look.size && IsPictureRight(); });
        EXPECT_TRUE(isPictureWhole());
    };
    std::string story;
    for (const Look* one = LOOKS; one != std::end(LOOKS); ++one) {
        take(*one);
        for (const Look* other = one + 1; other != std::end(LOOKS); ++other)
            for (const Look* look : {other, one}) {
                take(*look);
                story += std::string(look->name) + ", ";
                ASSERT_FALSE(HasFailure()) << story;
            }
    }
    // The desktop's own settings, while the game fills it.
    take(LOOKS[3]);
    for (const char* mode : {"800x600", "1280x800"}) {
        VirtualScreen::Run(StrPrintf("xrandr --output screen --mode %s", mode));
        DrawUntil([&] { return IsPictureRight(); });
        EXPECT_TRUE(isPictureWhole());
    }
}

TEST_P(DriversWindow, FollowsTheWindowManagerIntoFullScreenAndBack) {
    const auto becomes = [&](EGrMode mode, Coord2u size) {
        DrawUntil([&] {
            return GrDeviceGetMode() == mode && m_window->GetSize() == size && SDL_GetKeyboardFocus() &&
                   IsPictureRight();
        });
    };
    const auto drawOn = [&] {
        for (const uint32_t start = TimeGetRealMs(); TimeGetRealMs() - start < 1500;) Draw();
    };
    becomes(GR_MODE_WINDOWED, {640, 480});
    Maximize();
    becomes(GR_MODE_FULLSCREEN, SCREEN);
    // A busy window manager still takes the window for maximised.
    VirtualScreen::HoldManager(500);
    VirtualScreen::Run("xdotool key alt+Return");
    drawOn();
    becomes(GR_MODE_WINDOWED, {640, 480});

    // It may have a key of its own that ends the full screen.
    SetSize(SMALL, GR_MODE_FULLSCREEN);
    GrDeviceSetMode(GR_MODE_FULLSCREEN);
    becomes(GR_MODE_FULLSCREEN, SMALL);
    drawOn();
    ChangeState(REMOVE, "_NET_WM_STATE_FULLSCREEN");
    becomes(GR_MODE_WINDOWED, {640, 480});
}

TEST_P(DriversWindow, StaysWhereItIsMovedHoweverLargeItIs) {
    SetSize(SCREEN, GR_MODE_WINDOWED);
    Draw();
    Tell("windowmove", "100 60");
    const auto isThere = [&] {
        const Coord2i place = m_window->GetPlacement().position;
        return place.x > 90 && place.y > 50 && GrDeviceGetMetric(GR_METRIC_WINDOW_X) == uint32_t(place.x) &&
               GrDeviceGetMetric(GR_METRIC_WINDOW_Y) == uint32_t(place.y);
    };
    DrawUntil(isThere);
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_VSYNC, 1);
    for (int i = 0; i < 20; ++i) Draw();
    EXPECT_TRUE(isThere());
}

TEST_P(DriversWindow, TellsTheSizeThatItComesBackWith) {
    const auto becomes = [&](Coord2u size) {
        DrawUntil([&] {
            const Coord2u told = {GrDeviceGetMetric(GR_METRIC_WIDTH), GrDeviceGetMetric(GR_METRIC_HEIGHT)};
            return m_window->GetSize() == size && told == size && IsPictureRight();
        });
    };
    becomes({640, 480});
    m_window->Minimize();
    DrawUntil([&] { return m_window->IsMinimized(); });
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_TEXTURE_DETAIL, 1);
    Draw();
    Tell("windowsize", "500 400");
    m_window->Restore();
    SDL_Delay(500);  // so that both are seen at once
    becomes({500, 400});
}

TEST_P(DriversWindow, ShowsTheCursorUnlessThereIsNone) {
    const auto isShown = [&] {
        Draw();
        return SDL_ShowCursor(SDL_QUERY) == SDL_ENABLE;
    };
    EXPECT_TRUE(isShown());
    GrDeviceSetCursor({});
    EXPECT_FALSE(isShown());
    GrDeviceSetMode(GR_MODE_FULLSCREEN);
    EXPECT_FALSE(isShown());
    GrDeviceSetCursor(GrTextureCreate(CImage(GR_FORMAT_ARGB8888, {32, 32}, 1), GR_TEXTURE_CURSOR));
    EXPECT_TRUE(isShown());

    // A cursor that is of no use leaves the player the desktop's.
    GrDeviceSetCursor({});
    GrDeviceSetCursor(GrTextureCreate(CImage(GR_FORMAT_ARGB8888, {64, 64}, 1), GR_TEXTURE_CURSOR));
    EXPECT_TRUE(isShown());
    EXPECT_EQ(std::exchange(m_log, {}), "Cursor dimensions must be 32x32\n");
}

INSTANTIATE_FOR_DRIVERS(DriversWindow);

TEST_P(Dx9Window, ComesBackFromAFullScreenThatTheDeviceRefuses) {
    uint32_t refusals = 0;
    s_d3dMachine.onCall = [&](const D3dCall& call) {
        if (call.call != D3D_CALL_RESET || call.arguments[0] != SCREEN.x) return D3D_OK;
        ++refusals;
        return D3D_OUT_OF_VIDEO_MEMORY;
    };
    DrawUntil(SDL_GetKeyboardFocus);
    VirtualScreen::Run("xdotool key alt+Return");
    DrawUntil([&] { return refusals && m_window->GetSize() == Coord2u{640, 480} && IsPictureRight(); });
    EXPECT_EQ(GrDeviceGetMode(), GR_MODE_WINDOWED);
    s_d3dMachine.onCall = {};
}

INSTANTIATE_TEST_SUITE_P(, Dx9Window, testing::Values(GR_INTERFACE_DX9));
