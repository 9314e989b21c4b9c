#include "Vq/Main/Frames.h"

#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/FrameEngine.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Text/Text.h"
#include "Vq/Main/MainWindow.h"
#include "Vq/Param/Param.h"
#include "Vq/Ui/Cursors/UiCursors.h"
#include "Vq/Ui/Fonts/UiFonts.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class Frames {
public:
    Frames() {
        FrameInit(MainWindowGetDevice());
        UiFontsDefine();
        UiCursorsDefine();
        FrameSetDpiScaling(PrefGetFlag(PREF_FLAG_DPI_SCALING));
        FrameSetLanguage(m_language);
        FrameSetUiScale(PrefGetEnum(PREF_ENUM_UI_SCALE));
        if (ParamGetFlag(PARAM_FLAG_NOUI)) FrameShowUi(false);
        // The engine doesn't clear the screen, so the lowest frame covers it.
        FrameSetHideWithUi(FrameCreate({}, FRAME_STYLE_FILL_PARENT, 0, FrameElementProc()), false);
    }
    ~Frames() { FrameShutdown(); }

private:
    void FollowLanguage() {
        if (std::exchange(m_language, TextGetLanguage()) != m_language) FrameSetLanguage(m_language);
    }

    ETextLanguage m_language = TextGetLanguage();
    CUiPrefBroadcasts m_broadcasts;
    EventHandler m_onTick = EventRegister(EVENT_TICK, [this] { FollowLanguage(); });
};

}  // namespace

Result<ModuleState> FramesStart() { return std::make_shared<Frames>(); }
