#include "Base/Os/Window/MessageBox.h"

#include <SDL2/SDL_messagebox.h>

#include "Base/Os/Window/Desktop.h"

// The desktop breaks no lines.
static void BreakLines(std::string& text) {
    constexpr size_t LINE_BYTES = 80;
    size_t lineStart = 0, lastSpace = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\n') lineStart = i + 1;
        if (text[i] == ' ') lastSpace = i;
        if (i >= lineStart + LINE_BYTES && lastSpace > lineStart) {
            text[lastSpace] = '\n';
            lineStart = lastSpace + 1;
        }
    }
}

std::optional<size_t> WindowShowMessageBox(const std::string& caption, std::string text, EMessageBoxIcon icon,
                                           std::span<const char* const> buttons) {
    BreakLines(text);
    TArray<SDL_MessageBoxButtonData> described;
    for (const char* button : buttons) described.Add({0, static_cast<int>(described.Count()), button});
    described[0].flags |= SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT;
    described.Top().flags |= SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;

    constexpr Uint32 ICONS[] = {SDL_MESSAGEBOX_ERROR, SDL_MESSAGEBOX_WARNING, SDL_MESSAGEBOX_INFORMATION};
    const SDL_MessageBoxData box = {.flags = ICONS[icon] | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
                                    .window = CDesktop::Get() ? CDesktop::Get()->GetSdlWindow() : nullptr,
                                    .title = caption.c_str(),
                                    .message = text.c_str(),
                                    .numbuttons = static_cast<int>(described.Count()),
                                    .buttons = described.data(),
                                    .colorScheme = nullptr};
    int pressed = -1;
    if (SDL_ShowMessageBox(&box, &pressed) != 0) return {};
    return pressed < 0 ? buttons.size() - 1 : static_cast<size_t>(pressed);
}
