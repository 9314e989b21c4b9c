#include "Vq/Ui/Game/Friends/GmAnnouncement.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Vq/Ui/Controls/UiCtlList.h"

namespace {

class CAnnouncement final : public CFrameClass {
    enum { TEXT };

public:
    void OnFrameCreate(const CodedString& text) {
        Create(TEXT, UiCtlViewProc({0, CtlTextMlProc(text)}),
               FRAME_STYLE_FILL_PARENT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
    }
};

}  // namespace

constinit const TFrameProc<CodedString> GmAnnouncementProc = FrameProcOf<CAnnouncement>("GmAnnouncement");
