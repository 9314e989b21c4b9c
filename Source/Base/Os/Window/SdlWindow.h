// The window on the desktop.
#pragma once

#include <memory>

#include "Base/Os/Window/Wayland.h"
#include "Base/Os/Window/Window.h"
#include "Base/Os/Window/X11.h"

class CDesktop;
struct SDL_Cursor;
struct SDL_Window;
struct SDL_WindowEvent;

class CSdlWindow final : public IWindow {
public:
    static Result<std::unique_ptr<IWindow>> Create(CDesktop& desktop, const WindowDesc& desc);
    ~CSdlWindow() override;

    void SetTitle(const std::string& title) override;
    void SetIcon(const TArray<uint32_t>& pixels, Coord2u size) override;
    Result<void> SetPlacement(const WindowPlacement& placement) override;
    WindowPlacement GetPlacement() const override;
    void Show() override;
    void Minimize() override;
    void Restore() override;
    bool IsMinimized() const override;
    Coord2u GetSize() const override;
    uint32_t GetMonitor() const override;
    void SetCursor(const WindowCursor& cursor) override;
    void SetDesktopCursor() override;
    void HideCursor() override;
    WindowNative GetNative() const override;
    Result<void> ShowPixels(std::span<const uint32_t> pixels, Coord2u size) override;

    SDL_Window* GetSdl() const { return m_window.get(); }
    void AskForFullScreen() { m_fullScreenAsked = true; }
    void OnEvent(const SDL_WindowEvent& event);
    void OnDisplayChanged() { m_displayChanged = true, m_dpi = 0; }
    // After each pump: tells what is different now. In between, the window system reports old sizes too.
    void Update();

private:
    struct Close {
        void operator()(SDL_Window* window) const;
        void operator()(SDL_Cursor* cursor) const;
    };

    CSdlWindow(CDesktop& desktop, const WindowDesc& desc, SDL_Window* window);
    void PlaceOnDesktop(const WindowPlacement& placement);
    Result<void> FillMonitor(const WindowPlacement& placement);
    // The monitors without a mode of the full screen's own. Panels follow that in their own time, so their
    // room isn't asked for while it lasts.
    TArray<WindowMonitor> GetDesktop() const;
    RectI GetRect() const;
    void SetRect(const RectI& rect);
    bool IsMaximized() const;
    bool FillsDesktop(const RectI& rect) const;
    uint32_t GetDpi() const;
    int32_t GetCaptionHeight() const;  // 0 without a frame
    // The window manager puts on and takes off the frame in its own time, and ends a maximised state; one
    // that gives no frame doesn't say so.
    void WaitForFrame(bool framed);
    void UpdateRect();
    void UpdateMode();
    void UseCursor(SDL_Cursor* cursor);

    CDesktop& m_desktop;
    IWindowOwner* m_owner;
    std::unique_ptr<X11ModeGuard> m_modeGuard;  // while the full screen has a mode of its own
    TArray<WindowMonitor> m_desktopMonitors;    // before it had one
    std::unique_ptr<SDL_Window, Close> m_window;
    std::unique_ptr<SDL_Cursor, Close> m_cursor;
    WindowPlacement m_placement;

    RectI m_rect;      // as the owner knows it
    RectI m_restored;  // where a maximised window comes back to
    WaylandSurface m_surface;
    bool m_shown = false;
    bool m_displayChanged = false;
    bool m_sizeAsked = false;  // of the window manager, which may have refused it
    bool m_fullScreenAsked = false;
    bool m_maximizedTold = false;
    uint32_t m_modeMs = 0;     // when the mode was set, or last compared with the window manager's
    uint32_t m_looksLeft = 0;  // until a window that was in full screen counts as taken out of it
    Coord2u m_toldSize = {};
    uint32_t m_dpi = 0;  // 0 to ask again
    uint32_t m_toldDpi = 0;
};
