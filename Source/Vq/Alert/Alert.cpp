#include "Vq/Alert/Alert.h"

#include <cstdio>

#include "Base/Rtl/Log.h"
#include "Vq/Const/ConstTxtEmb.h"

static bool s_isUnattended;

void AlertSetUnattended() { s_isUnattended = true; }

void AlertShow(std::string_view text, EMessageBoxIcon style) {
    if (style == MESSAGE_BOX_INFORMATION)
        std::puts(std::string(text).c_str());
    else
        LogWrite(style == MESSAGE_BOX_ERROR ? LOG_FATAL : LOG_PLAYER, text);
    if (s_isUnattended) return;
    const char* const buttons[] = {ConstTxtEmbGet(TEXTEMB_ALERT_OK)};
    WindowShowMessageBox(ConstTxtEmbGet(TEXTEMB_ALERT_CAPTION), std::string(text), style, buttons);
}

bool AlertShowWithCheck(std::string_view text, const std::string& caption, EMessageBoxIcon style) {
    LogWrite(LOG_PLAYER, text);
    if (s_isUnattended) return false;
    const char* const buttons[] = {ConstTxtEmbGet(TEXTEMB_ALERT_YES), ConstTxtEmbGet(TEXTEMB_ALERT_NO)};
    const std::string question = StrPrintf("%s\n\n%s", text, ConstTxtEmbGet(TEXTEMB_ALERT_CONTINUE));
    return WindowShowMessageBox(caption, question, style, buttons) == 0u;
}
