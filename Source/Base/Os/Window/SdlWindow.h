// The window on the desktop.
#pragma once

#include <memory>

#include "Base/Os/Window/Window.h"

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
    bool HasFocus() const override;
    Coord2u GetSize() const override;
    uint32_t GetMonitor() const override;
    uint32_t GetDpi() const override;
    void SetCursor(const WindowCursor& cursor) override;
    void SetCursorShape(EWindowCursorShape shape) override;
    void HideCursor() override;
    void SetCursorClip(bool clip) override;
    WindowNative GetNative() const override;

    SDL_Window* GetSdl() const { return m_window.get(); }
    IWindowOwner& GetOwner() const { return *m_owner; }
    void AskForFullScreen();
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
    Result<void> SetFullScreen(const WindowPlacement& placement);
    RectI GetRect() const;
    void UseCursor(SDL_Cursor* cursor);
    void UpdateMouseGrab();

    CDesktop& m_desktop;
    IWindowOwner* m_owner;
    std::unique_ptr<SDL_Window, Close> m_window;
    std::unique_ptr<SDL_Cursor, Close> m_cursor;
    WindowPlacement m_placement;
    bool m_clipCursor = false;

    RectI m_rect = {};  // as the owner knows it
    bool m_displayChanged = false;
    Coord2u m_toldSize = {};
    uint32_t m_dpi = 0;  // 0 to ask again
    uint32_t m_toldDpi = 0;
};
