// A window without a screen, for tests and for drivers that record instead of drawing.
#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"
#include "Base/Os/Window/Window.h"
#include "Base/Os/Window/WindowFit.h"

namespace {

constexpr RectI SCREEN = {0, 0, 1920, 1080};
constexpr uint32_t DPI = 96;

class CNullWindow final : public IWindow {
public:
    void SetTitle(const std::string&) override {}
    void SetIcon(const TArray<uint32_t>&, Coord2u) override {}

    Result<void> SetPlacement(const WindowPlacement& placement) override {
        m_placement = placement;
        m_placement.resetPosition = false;
        const auto width = static_cast<int32_t>(placement.size.x);
        const auto height = static_cast<int32_t>(placement.size.y);
        RectI rect = SCREEN;
        if (placement.mode == WINDOW_FRAMED)
            rect = WindowFitRect({placement.position.x, placement.position.y, placement.position.x + width,
                                  placement.position.y + height},
                                 {SCREEN, SCREEN.x1, 0, placement.resetPosition});
        if (placement.mode == WINDOW_FULL_SCREEN) rect = {0, 0, width, height};
        if (placement.mode != WINDOW_HIDDEN) {
            m_placement.position = {rect.x0, rect.y0};
            m_placement.size = {static_cast<uint32_t>(rect.Width()), static_cast<uint32_t>(rect.Height())};
        }
        Tell();
        return {};
    }
    WindowPlacement GetPlacement() const override { return m_placement; }

    void Show() override {
        if (m_placement.mode == WINDOW_HIDDEN || m_shown) return;
        m_shown = true;
        InputPost(INPUT_WINDOW_FOCUS, {1});
        InputPost(INPUT_WINDOW_DPI, {DPI, DPI});
        Tell();
    }
    void Minimize() override { m_minimized = true, Tell(); }
    void Restore() override { m_minimized = false, Tell(); }
    bool IsMinimized() const override { return m_minimized; }

    Coord2u GetSize() const override { return m_placement.size; }
    uint32_t GetMonitor() const override { return 0; }

    void SetCursor(const WindowCursor&) override {}
    void SetDesktopCursor() override {}
    void HideCursor() override {}
    WindowNative GetNative() const override { return {}; }
    Result<void> ShowPixels(std::span<const uint32_t>, Coord2u) override { return {}; }

private:
    void Tell() {
        const Coord2u size = m_minimized ? Coord2u{} : m_placement.size;
        if (!m_shown || std::exchange(m_toldSize, size) == size) return;
        InputPost(INPUT_WINDOW_SIZE, size);
    }

    WindowPlacement m_placement = {.size = {1024, 768}};
    bool m_shown = false;
    bool m_minimized = false;
    Coord2u m_toldSize = {};
};

}  // namespace

std::unique_ptr<IWindow> WindowCreateNull() { return std::make_unique<CNullWindow>(); }
