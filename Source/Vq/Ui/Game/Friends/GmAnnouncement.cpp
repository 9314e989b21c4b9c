#include "Vq/Ui/Game/Friends/GmAnnouncement.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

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

void GmAnnouncementJoin(IGmView& view) {
    view.On(UI_MSG_CHAR_ANNOUNCEMENT,
            [&](CodedView text) { view.OpenDialog(DLG_ANNOUNCEMENT, CodedString(text)); });
}
