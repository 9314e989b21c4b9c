// The program's window. The graphics driver that draws in it creates and owns it; the player's input goes to
// the queue of Input.h. Sizes and positions are pixels. First thread only.
//
//     auto window = TRY(WindowCreate({.title = "Tessarine", .owner = this}));
//     window->SetPlacement({WINDOW_FRAMED, {100, 100}, {1280, 720}});
//     window->Show();
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Result.h"

enum EWindowMode : uint32_t {
    WINDOW_FRAMED,
    WINDOW_WORK_AREA,    // without a frame, over all that panels leave free
    WINDOW_MONITOR,      // without a frame, over the whole monitor
    WINDOW_FULL_SCREEN,  // above everything, in a display mode of its own
    WINDOW_HIDDEN,
};

// The drawable area of a framed window. For the other modes the position only says which monitor, and the
// size is that of the display mode for WINDOW_FULL_SCREEN.
struct WindowPlacement {
    EWindowMode mode = WINDOW_FRAMED;
    Coord2i position = {};
    Coord2u size = {};
    uint32_t refreshRate = 0;    // of the display mode; 0 takes the usual one
    bool resetPosition = false;  // puts a framed window into its monitor's top left corner
};

struct WindowMonitor {
    std::string name;
    RectI area;
    RectI workArea;
    uint32_t refreshRate;
};

struct WindowDisplayMode {
    Coord2u size;
    uint32_t colorBits;
    uint32_t refreshRate;
};

struct WindowCursor {
    TArray<uint32_t> pixels;  // ARGB, from the top left
    Coord2u size;
    Coord2u hotSpot;
};

// For EGL. The window is an X11 window's id or a Wayland EGL window. The visual is the EGL_NATIVE_VISUAL_ID
// that a configuration must have to draw in it; 0 when any may.
enum EWindowSystem : uint32_t { WINDOW_SYSTEM_NONE, WINDOW_SYSTEM_X11, WINDOW_SYSTEM_WAYLAND };
struct WindowNative {
    EWindowSystem system = WINDOW_SYSTEM_NONE;
    void* display = nullptr;
    void* window = nullptr;
    uint32_t visual = 0;
};

// What the window tells whoever draws in it, from within InputPoll. Moves and sizes that the owner asked for
// aren't told.
class IWindowOwner {
public:
    virtual void OnWindowMoved(Coord2i /*position*/) {}
    virtual void OnWindowResized(Coord2u /*size*/) {}
    // Monitors came, went or changed their modes.
    virtual void OnWindowDisplayChanged() {}
    // The player has pressed Alt+Enter, or maximised the window. GetPlacement tells where it comes back to.
    virtual void OnWindowWantsFullScreen(bool /*fullScreen*/) {}

protected:
    ~IWindowOwner() = default;
};

struct WindowDesc {
    std::string title;
    IWindowOwner* owner = nullptr;  // outlives the window
};

class IWindow {
public:
    virtual ~IWindow() = default;

    virtual void SetTitle(const std::string& title) = 0;
    virtual void SetIcon(const TArray<uint32_t>& pixels, Coord2u size) = 0;  // ARGB

    // Fits a framed window to its monitor; GetPlacement tells what became of it, also after the player's
    // moves. When the monitor lacks the display mode, everything stays as it was.
    virtual Result<void> SetPlacement(const WindowPlacement& placement) = 0;
    virtual WindowPlacement GetPlacement() const = 0;
    virtual void Show() = 0;  // unless the mode is WINDOW_HIDDEN
    virtual void Minimize() = 0;
    virtual void Restore() = 0;
    virtual bool IsMinimized() const = 0;

    virtual Coord2u GetSize() const = 0;  // drawable
    virtual uint32_t GetMonitor() const = 0;

    // The window starts with the desktop's arrow.
    virtual void SetCursor(const WindowCursor& cursor) = 0;
    virtual void SetDesktopCursor() = 0;
    virtual void HideCursor() = 0;

    // A window is drawn in either through EGL or from memory. The pixels are XRGB, from the top left, and
    // fill it whatever their size.
    virtual WindowNative GetNative() const = 0;
    virtual Result<void> ShowPixels(std::span<const uint32_t> pixels, Coord2u size) = 0;
};

// One window at a time.
Result<std::unique_ptr<IWindow>> WindowCreate(const WindowDesc& desc);
// What to do when the desktop ends while the window is open. The process ends behind it, without destroying
// anything, since nothing can talk to the desktop any more.
void WindowSetLostHandler(std::function<void()> handler);
// A window that only remembers what it was told, on a monitor of 1920 × 1080. It needs no screen.
std::unique_ptr<IWindow> WindowCreateNull();

TArray<WindowMonitor> WindowGetMonitors();
TArray<WindowDisplayMode> WindowGetDisplayModes(uint32_t monitor);
