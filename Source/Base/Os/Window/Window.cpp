#include "Base/Os/Window/Window.h"

#include <cstdlib>

#include "Base/Os/Window/Desktop.h"
#include "Base/Os/Window/SdlWindow.h"
#include "Base/Os/Window/X11.h"

namespace {

std::function<void()> s_onLost;

void OnLost() {
    if (s_onLost) s_onLost();
    std::_Exit(EXIT_FAILURE);
}

}  // namespace

void WindowSetLostHandler(std::function<void()> handler) { s_onLost = std::move(handler); }

Result<std::unique_ptr<IWindow>> WindowCreate(const WindowDesc& desc) {
    const auto desktop = TRY(CDesktop::Open());
    X11SetLostHandler(OnLost);
    return CSdlWindow::Create(*desktop, desc);
}
