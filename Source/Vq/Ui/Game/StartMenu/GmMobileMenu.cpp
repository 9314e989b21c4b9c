#include "Vq/Ui/Game/StartMenu/GmMobileMenu.h"

#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Text/Text.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Panels/GmDialogTable.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Screen/UiScreens.h"

namespace {

class CMobileMenu final : public CFrameClass {
public:
    static FrameRecipe Base() {
        return UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE | UI_CTL_DLG_CLOSE | UI_CTL_DLG_FILL_SCREEN);
    }

    void OnFrameCreate(EMobilePage page) {
        TextId title = TEXT_OPTIONS;
        FrameId panel;
        if (page == MOBILE_PAGE_OPTIONS) {
            panel = Create(page, (*UiScreensGet().options)(), FRAME_STYLE_FILL_PARENT);
        } else if (const std::optional<EGmDialog> dialog = GmDialogFind(page)) {
            title = GmDialogGetInfo(*dialog).title;
            panel = GmCreate(m_frame, page, GmPanelsGet().dialogs[*dialog]({}), FRAME_STYLE_FILL_PARENT);
        }
        // Some panels set a title themselves.
        const CodedString own = FrameGetTitle(panel);
        if (!own.IsEmpty() || title != TEXT_ID_NONE)
            FrameSetTitle(m_frame, own.IsEmpty() ? TextEncodeId(title) : CodedView(own));
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        // A page may have closed itself by a button.
        notify.On(FRAME_NOTIFY_DESTROYED, [&] { FrameDestroy(m_frame); });
        const std::optional<EGmDialog> dialog = GmDialogFind(EMobilePage{notify.childCode});
        if (dialog && notify.GetId() >= FRAME_NOTIFY_EX)
            FrameNotify(m_frame, MOBILE_MENU_NOTIFY_DIALOG, {*dialog, &notify.GetContent()});
    }
};

}  // namespace

constinit const TFrameProc<EMobilePage> GmMobileMenuProc = FrameProcOf<CMobileMenu>("GmMobileMenu");
