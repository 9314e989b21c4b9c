#include "Base/Os/Window/Clipboard.h"

#include <SDL2/SDL_clipboard.h>
#include <SDL2/SDL_error.h>

#include <memory>

#include "Base/Os/Seal.h"
#include "Base/Os/Window/Desktop.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

namespace {

std::string s_ownText;

bool UsesDesktop() { return CDesktop::Get() && !OsIsSealed(); }

std::string GetText() {
    if (!UsesDesktop()) return s_ownText;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

}  // namespace

std::u16string OsClipboardGetText(size_t maxChars) {
    std::u16string text = StrFromUtf8(GetText());
    if (text.size() <= maxChars) return text;
    const bool cutsPair = maxChars && (text[maxChars - 1] & 0xFC00) == 0xD800;
    text.resize(maxChars - cutsPair);
    return text;
}

void OsClipboardSetText(std::u16string_view text) {
    s_ownText = StrToUtf8(text);
    if (UsesDesktop() && SDL_SetClipboardText(s_ownText.c_str()))
        LogPrintf(LOG_ERROR, "The clipboard takes no text: %s", SDL_GetError());
}
