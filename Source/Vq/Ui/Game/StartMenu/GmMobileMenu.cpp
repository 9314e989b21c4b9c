#include "Vq/Ui/Game/StartMenu/GmMobileMenu.h"

#include "Base/Rtl/Find.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Text/Text.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Screen/UiScreens.h"

namespace {

class CMobileMenu final : public CFrameClass {
    enum { PAGE };

public:
    static FrameRecipe Base() {
        return UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE | UI_CTL_DLG_CLOSE | UI_CTL_DLG_FILL_SCREEN);
    }

    void OnFrameCreate(const GmDialogBase* dialog) {
        m_dialog = dialog;
        const GmDialogRow* row = FindBy(GmPanelsGet().dialogs, &GmDialogRow::dialog, dialog);
        const FrameId panel = row ? GmCreate(m_frame, PAGE, row->make(nullptr), FRAME_STYLE_FILL_PARENT)
                                  : Create(PAGE, (*UiScreensGet().options)(), FRAME_STYLE_FILL_PARENT);
        const TextId title = dialog ? dialog->title : TEXT_OPTIONS;
        // Some panels set a title themselves.
        const CodedString own = FrameGetTitle(panel);
        if (!own.IsEmpty() || title != TEXT_ID_NONE)
            FrameSetTitle(m_frame, own.IsEmpty() ? TextEncodeId(title) : CodedView(own));
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        // A page may have closed itself by a button.
        notify.On(FRAME_NOTIFY_DESTROYED, [&] { FrameDestroy(m_frame); });
        if (m_dialog && notify.childCode == PAGE && !notify.IsOfEngine())
            FrameNotify(m_frame, MOBILE_MENU_NOTIFY_DIALOG, {m_dialog, &notify.GetContent()});
    }

private:
    const GmDialogBase* m_dialog = nullptr;
};

}  // namespace

constinit const TFrameProc<const GmDialogBase*> GmMobileMenuProc = FrameProcOf<CMobileMenu>("GmMobileMenu");
