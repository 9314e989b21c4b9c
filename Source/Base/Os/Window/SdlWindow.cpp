#include "Base/Os/Window/SdlWindow.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>

#include "Base/Os/Window/Desktop.h"
#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"
#include "Base/Os/Window/Monitor.h"
#include "Base/Os/Window/WindowFit.h"
#include "Base/Os/Window/X11.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr uint32_t NORMAL_DPI = 96;
constexpr Coord2u START_SIZE = {1024, 768};
constexpr uint32_t FRAME_WAIT_MS = 100;
constexpr uint32_t MANAGER_WAIT_MS = 1000;  // after that it has answered

// Who draws in a window may not care what happens to it.
class CNoOwner final : public IWindowOwner {};
CNoOwner s_noOwner;

std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> MakeSurface(
    std::span<const uint32_t> pixels, Coord2u size, uint32_t format = SDL_PIXELFORMAT_ARGB8888) {
    ASSERT(pixels.size() == size_t{size.x} * size.y);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<uint32_t*>(pixels.data()), static_cast<int>(size.x), static_cast<int>(size.y), 32,
        static_cast<int>(size.x * 4), format);
    return {surface, SDL_FreeSurface};
}

Coord2u GetRectSize(const RectI& rect) {
    return {static_cast<uint32_t>(rect.Width()), static_cast<uint32_t>(rect.Height())};
}

// Never empty, so that it lies on some monitor.
RectI GetWantedRect(const WindowPlacement& placement) {
    const auto [x, y] = placement.position;
    const auto [width, height] = placement.size;
    return {x, y, x + static_cast<int32_t>(std::max(width, 1u)),
            y + static_cast<int32_t>(std::max(height, 1u))};
}

}  // namespace

void CSdlWindow::Close::operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
void CSdlWindow::Close::operator()(SDL_Cursor* cursor) const { SDL_FreeCursor(cursor); }

Result<std::unique_ptr<IWindow>> CSdlWindow::Create(CDesktop& desktop, const WindowDesc& desc) {
    ASSERT(!desktop.GetWindow());
    // Hidden until its place is known.
    constexpr uint32_t FLAGS = SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    SDL_Window* window = SDL_CreateWindow(desc.title.c_str(), SDL_WINDOWPOS_UNDEFINED,
                                          SDL_WINDOWPOS_UNDEFINED, START_SIZE.x, START_SIZE.y, FLAGS);
    if (!window) return Fail("The window can't be made: %s", SDL_GetError());
    return std::unique_ptr<IWindow>(new CSdlWindow(desktop, desc, window));
}

CSdlWindow::CSdlWindow(CDesktop& desktop, const WindowDesc& desc, SDL_Window* window)
    : m_desktop(desktop),
      m_owner(desc.owner ? desc.owner : &s_noOwner),
      m_window(window),
      m_rect(GetRect()),
      m_surface(WaylandCreateSurface(window, GetRectSize(m_rect))) {
    m_desktop.SetWindow(this);
}

CSdlWindow::~CSdlWindow() {
    m_desktop.GetMouse().OnFocusLost();
    m_desktop.SetWindow(nullptr);
}

void CSdlWindow::SetTitle(const std::string& title) { SDL_SetWindowTitle(GetSdl(), title.c_str()); }

void CSdlWindow::SetIcon(const TArray<uint32_t>& pixels, Coord2u size) {
    if (const auto surface = MakeSurface(pixels, size)) SDL_SetWindowIcon(GetSdl(), surface.get());
}

Result<void> CSdlWindow::SetPlacement(const WindowPlacement& placement) {
    if (placement.mode == WINDOW_HIDDEN) {
        SDL_HideWindow(GetSdl());
        m_shown = false;
    } else if (placement.mode == WINDOW_MONITOR || placement.mode == WINDOW_FULL_SCREEN) {
        TRY(FillMonitor(placement));
    } else {
        PlaceOnDesktop(placement);
    }
    m_placement = placement;
    m_modeMs = TimeGetRealMs();
    m_looksLeft = 0;
    SDL_SetWindowMouseGrab(GetSdl(), placement.mode == WINDOW_FULL_SCREEN ? SDL_TRUE : SDL_FALSE);
    SetRect(GetRect());
    return {};
}

void CSdlWindow::SetRect(const RectI& rect) {
    m_rect = rect;
    WaylandResizeSurface(m_surface, GetRectSize(rect));
}

TArray<WindowMonitor> CSdlWindow::GetDesktop() const {
    TArray<WindowMonitor> monitors = WindowGetMonitors();
    return m_modeGuard && monitors.Count() == m_desktopMonitors.Count() ? m_desktopMonitors : monitors;
}

void CSdlWindow::PlaceOnDesktop(const WindowPlacement& placement) {
    const TArray<WindowMonitor> monitors = GetDesktop();
    if (monitors.IsEmpty()) return;
    const bool framed = placement.mode == WINDOW_FRAMED;
    SDL_SetWindowFullscreen(GetSdl(), 0);
    m_modeGuard.reset();
    SDL_RestoreWindow(GetSdl());
    SDL_SetWindowBordered(GetSdl(), framed ? SDL_TRUE : SDL_FALSE);
    WaitForFrame(framed);

    const RectI wanted = GetWantedRect(placement);
    const RectI& primary = monitors[0].workArea;
    RectI rect = monitors[MonitorFind(monitors, wanted)].workArea;
    if (framed)
        rect = WindowFitRect(wanted, {rect, primary.Width(), GetCaptionHeight(), placement.resetPosition});
    SDL_SetWindowSize(GetSdl(), rect.Width(), rect.Height());
    m_sizeAsked = true;
    SDL_SetWindowPosition(GetSdl(), rect.x0, rect.y0);
    if (framed) m_restored = rect;
}

Result<void> CSdlWindow::FillMonitor(const WindowPlacement& placement) {
    const TArray<WindowMonitor>& monitors = m_desktopMonitors = GetDesktop();
    const uint32_t monitor = monitors.IsEmpty() ? 0 : MonitorFind(monitors, GetWantedRect(placement));
    const bool ownMode = placement.mode == WINDOW_FULL_SCREEN;
    SDL_DisplayMode mode = {};
    if (ownMode) {
        SDL_DisplayMode wanted = {};
        wanted.w = static_cast<int>(placement.size.x);
        wanted.h = static_cast<int>(placement.size.y);
        wanted.refresh_rate = static_cast<int>(placement.refreshRate);
        if (!SDL_GetClosestDisplayMode(static_cast<int>(monitor), &wanted, &mode) || mode.w != wanted.w ||
            mode.h != wanted.h)
            return Fail("The monitor has no mode of %u x %u", placement.size.x, placement.size.y);
    }
    // A window that is full-screen already takes another monitor or mode only when it enters anew.
    if (ownMode || monitor != GetMonitor()) SDL_SetWindowFullscreen(GetSdl(), 0);
    if (monitor != GetMonitor())
        SDL_SetWindowPosition(GetSdl(), monitors[monitor].area.x0, monitors[monitor].area.y0);
    const auto restoreModes = X11KeepModes(GetSdl());
    m_modeGuard = ownMode ? std::make_unique<X11ModeGuard>(GetSdl()) : nullptr;
    // In the desktop's own mode too, only full-screen windows are sure to cover panels.
    if ((!ownMode || !SDL_SetWindowDisplayMode(GetSdl(), &mode)) &&
        !SDL_SetWindowFullscreen(GetSdl(), ownMode ? SDL_WINDOW_FULLSCREEN : SDL_WINDOW_FULLSCREEN_DESKTOP))
        return {};
    restoreModes();
    return Fail("The window can't fill the screen: %s", SDL_GetError());
}

WindowPlacement CSdlWindow::GetPlacement() const {
    WindowPlacement placement = m_placement;
    placement.resetPosition = false;
    if (placement.mode != WINDOW_HIDDEN) {
        const RectI& rect = placement.mode == WINDOW_FRAMED && IsMaximized() ? m_restored : m_rect;
        placement.position = {rect.x0, rect.y0};
        placement.size = GetRectSize(rect);
    }
    return placement;
}

void CSdlWindow::Show() {
    if (m_placement.mode == WINDOW_HIDDEN) return;
    SDL_ShowWindow(GetSdl());
    SDL_RaiseWindow(GetSdl());
    // A window gets its frame only now, and that moved it. Left so, it would start a little lower each time.
    if (!std::exchange(m_shown, true) && m_placement.mode == WINDOW_FRAMED) (void)SetPlacement(m_placement);
}

int32_t CSdlWindow::GetCaptionHeight() const {
    int height = 0;
    SDL_GetWindowBordersSize(GetSdl(), &height, nullptr, nullptr, nullptr);
    return height;
}

void CSdlWindow::WaitForFrame(bool framed) {
    for (const uint32_t start = TimeGetRealMs(); m_shown && TimeGetRealMs() - start < FRAME_WAIT_MS;
         SDL_Delay(5)) {
        SDL_PumpEvents();
        if (framed == (GetCaptionHeight() > 0) && !IsMaximized()) break;
    }
}

void CSdlWindow::Minimize() { SDL_MinimizeWindow(GetSdl()); }
void CSdlWindow::Restore() { SDL_RestoreWindow(GetSdl()); }
bool CSdlWindow::IsMinimized() const { return SDL_GetWindowFlags(GetSdl()) & SDL_WINDOW_MINIMIZED; }
bool CSdlWindow::IsMaximized() const { return SDL_GetWindowFlags(GetSdl()) & SDL_WINDOW_MAXIMIZED; }

bool CSdlWindow::FillsDesktop(const RectI& rect) const {
    const TArray<WindowMonitor> monitors = WindowGetMonitors();
    if (monitors.IsEmpty()) return false;
    const RectI& area = monitors[MonitorFind(monitors, rect)].workArea;
    return rect.Width() >= area.Width() && rect.Height() + GetCaptionHeight() >= area.Height();
}

RectI CSdlWindow::GetRect() const {
    int x, y, width, height;
    SDL_GetWindowPosition(GetSdl(), &x, &y);
    SDL_GetWindowSizeInPixels(GetSdl(), &width, &height);
    return {x, y, x + width, y + height};
}

Coord2u CSdlWindow::GetSize() const { return GetRectSize(GetRect()); }

uint32_t CSdlWindow::GetMonitor() const {
    return static_cast<uint32_t>(std::max(0, SDL_GetWindowDisplayIndex(GetSdl())));
}

uint32_t CSdlWindow::GetDpi() const {
    if (m_dpi) return m_dpi;
    if (const uint32_t dpi = X11GetDpi(GetSdl())) return dpi;
    // Elsewhere a desktop scales by giving a window more pixels than units.
    int units, pixels;
    SDL_GetWindowSize(GetSdl(), &units, nullptr);
    SDL_GetWindowSizeInPixels(GetSdl(), &pixels, nullptr);
    return units ? static_cast<uint32_t>(pixels) * NORMAL_DPI / static_cast<uint32_t>(units) : NORMAL_DPI;
}

void CSdlWindow::SetCursor(const WindowCursor& cursor) {
    if (const auto surface = MakeSurface(cursor.pixels, cursor.size))
        UseCursor(SDL_CreateColorCursor(surface.get(), static_cast<int>(cursor.hotSpot.x),
                                        static_cast<int>(cursor.hotSpot.y)));
}

void CSdlWindow::SetDesktopCursor() { UseCursor(SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW)); }

void CSdlWindow::UseCursor(SDL_Cursor* cursor) {
    if (!cursor) return LogPrintfThrottled(LOG_ERROR, "No cursor: %s", SDL_GetError());
    SDL_SetCursor(cursor);
    SDL_ShowCursor(SDL_ENABLE);
    m_cursor.reset(cursor);
}

void CSdlWindow::HideCursor() { SDL_ShowCursor(SDL_DISABLE); }

WindowNative CSdlWindow::GetNative() const {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(GetSdl(), &info)) return {};
    if (info.subsystem == SDL_SYSWM_X11)
        return {WINDOW_SYSTEM_X11, info.info.x11.display, reinterpret_cast<void*>(info.info.x11.window),
                X11GetVisual(GetSdl())};
    if (info.subsystem == SDL_SYSWM_WAYLAND)
        return {WINDOW_SYSTEM_WAYLAND, info.info.wl.display, m_surface.get()};
    return {};
}

Result<void> CSdlWindow::ShowPixels(std::span<const uint32_t> pixels, Coord2u size) {
    // X11 takes pixels from shared memory. Left to itself, SDL would start OpenGL to show them.
    if (SDL_GetCurrentVideoDriver() == std::string_view("x11"))
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    const auto picture = MakeSurface(pixels, size, SDL_PIXELFORMAT_XRGB8888);
    SDL_Surface* screen = SDL_GetWindowSurface(GetSdl());
    if (!picture || !screen || SDL_BlitScaled(picture.get(), nullptr, screen, nullptr) ||
        SDL_UpdateWindowSurface(GetSdl()))
        return Fail("The window can't show the frame: %s", SDL_GetError());
    return {};
}

void CSdlWindow::OnEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_CLOSE: InputPost(INPUT_WINDOW_CLOSE); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            // The player may come from the desktop's settings.
            m_dpi = 0;
            InputPost(INPUT_WINDOW_FOCUS, {1});
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            m_desktop.GetMouse().OnFocusLost();
            InputPost(INPUT_WINDOW_FOCUS, {0});
            break;
        case SDL_WINDOWEVENT_MAXIMIZED: m_maximizedTold = true; break;
        case SDL_WINDOWEVENT_ENTER: m_desktop.GetMouse().OnEnter(); break;
        case SDL_WINDOWEVENT_LEAVE: m_desktop.GetMouse().OnLeave(); break;
        default: break;
    }
}

void CSdlWindow::Update() {
    if (std::exchange(m_displayChanged, false)) m_owner->OnWindowDisplayChanged();
    if (m_shown) UpdateRect();
    if (TimeGetRealMs() - m_modeMs >= MANAGER_WAIT_MS) UpdateMode();
    if (std::exchange(m_fullScreenAsked, false))
        m_owner->OnWindowWantsFullScreen(m_placement.mode != WINDOW_FULL_SCREEN);
}

// The player may use the window manager's own means. What that tells soon after a placement is of before.
void CSdlWindow::UpdateMode() {
    if (std::exchange(m_sizeAsked, false)) X11TellSize(GetSdl());
    // There is nothing larger than the whole screen.
    if (std::exchange(m_maximizedTold, false) && m_placement.mode == WINDOW_FRAMED && IsMaximized())
        AskForFullScreen();
    if (m_placement.mode != WINDOW_FULL_SCREEN) return;
    m_modeMs = TimeGetRealMs();
    // A window that is being minimized leaves full screen, too, and only then says that it is minimized.
    constexpr uint32_t LOOKS = 2;
    if (X11IsFullScreen(GetSdl()))
        m_looksLeft = LOOKS;
    else if (IsMinimized())
        m_looksLeft = 0;
    else if (m_looksLeft && !--m_looksLeft)
        AskForFullScreen();
}

void CSdlWindow::UpdateRect() {
    const bool minimized = IsMinimized();
    const RectI rect = minimized ? m_rect : GetRect();
    const RectI before = m_rect;
    SetRect(rect);
    // That a window is maximised, and its new size, are told one after the other, in either order.
    const bool isMaximized = m_placement.mode == WINDOW_FRAMED && IsMaximized();
    if (!isMaximized && !FillsDesktop(rect)) m_restored = rect;
    if (!isMaximized && (rect.x0 != before.x0 || rect.y0 != before.y0))
        m_owner->OnWindowMoved({rect.x0, rect.y0});
    if (GetRectSize(rect) != GetRectSize(before)) m_owner->OnWindowResized(GetRectSize(rect));

    // The scale first: whoever hears of a size wants to know it.
    m_dpi = GetDpi();
    if (std::exchange(m_toldDpi, m_dpi) != m_dpi) InputPost(INPUT_WINDOW_DPI, {m_dpi, m_dpi});
    const Coord2u size = minimized ? Coord2u{} : GetRectSize(m_rect);
    if (std::exchange(m_toldSize, size) != size) InputPost(INPUT_WINDOW_SIZE, size);
}
