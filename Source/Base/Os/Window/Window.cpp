#include "Base/Os/Window/Window.h"

#include "Base/Os/Window/Desktop.h"
#include "Base/Os/Window/SdlWindow.h"

Result<std::unique_ptr<IWindow>> WindowCreate(const WindowDesc& desc) {
    const auto desktop = CDesktop::Open();
    if (!desktop) return desktop.GetFailure();
    return CSdlWindow::Create(**desktop, desc);
}
