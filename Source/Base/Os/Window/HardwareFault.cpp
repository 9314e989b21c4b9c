#include "Base/Os/Window/HardwareFault.h"

#include <cstdlib>

#include "Base/Os/Window/MessageBox.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

constexpr const char* MESSAGE =
    "This computer makes mistakes when it computes or remembers things.\n"
    "It may be too hot, be set to run too fast, or have a faulty memory module.\n"
    "The program ends, so that nothing gets damaged.";

static std::string s_caption;

void OsSetAppCaption(std::u16string_view caption) { s_caption = StrToUtf8(caption); }

void OsReportHardwareFault() {
    LogWrite(LOG_FATAL, MESSAGE);
    WindowShowMessageBox(s_caption, MESSAGE, MESSAGE_BOX_ERROR, std::array{"OK"});
    std::_Exit(EXIT_FAILURE);
}
