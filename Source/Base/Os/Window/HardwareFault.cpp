#include "Base/Os/Window/HardwareFault.h"

#include <SDL2/SDL_messagebox.h>

#include <cstdio>
#include <cstdlib>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

// The desktop breaks no lines.
constexpr const char* MESSAGE =
    "This computer makes mistakes when it computes or remembers things.\n"
    "It may be too hot, be set to run too fast, or have a faulty memory module.\n"
    "The program ends, so that nothing gets damaged.";

static std::string s_caption;

void OsSetAppCaption(std::u16string_view caption) { s_caption = StrToUtf8(caption); }

void OsReportHardwareFault() {
    LogPrintf(LOG_FATAL, "The machine is faulty");
    if (SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, s_caption.c_str(), MESSAGE, nullptr) != 0)
        std::fprintf(stderr, "%s\n", MESSAGE);
    std::_Exit(EXIT_FAILURE);
}
