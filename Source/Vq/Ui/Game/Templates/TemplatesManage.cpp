#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesDialogs.h"
#include "Vq/Ui/Game/Templates/TemplatesWindow.h"

namespace {

class CTemplatesRename final : public CTemplatesWindow {
    enum : uint32_t { CLOSE, RENAME, NAME, NAME_LABEL };

public:
    static FrameRecipe Base() { return UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE | UI_CTL_DLG_CLOSE); }

    void OnFrameCreate(uint32_t templateId) {
        m_templateId = templateId;
        FrameSetTitle(m_frame,
                      TextEncodeId(TEXT_TEMPLATES_RENAME_TITLE, AccountCliTemplateGetName(templateId)));
        AddText(NAME_LABEL, TEXT_TEMPLATES_NEW_NAME, LABEL);
        FrameSetFocus(CreateNameBox(NAME));
        AddButton(RENAME, TEXT_TEMPLATES_RENAME, FRAME_STYLE_DISABLED);
        AddButton(CLOSE, TEXT_CANCEL);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG | FRAME_GAMEPAD_FLAG_SCOPE, 0);
        FrameGamepadRegister(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_TEMPLATE_REMOVED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float width = 380;
        CTemplatesWindow::OnFrameMeasure(available, desired);
        desired.x = std::min(width, available.x);
    }
    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame);
        UiCtlBtnPlaceRow(margins, {Child(CLOSE), Child(RENAME)}, gap, {}, GAP);
        PlaceField(margins, NAME_LABEL, NAME, gap);
        margins.Shrink(gap, FRAME_MARGINS_TOP);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(NAME, CTL_EDIT_NOTIFY_CHANGED,
                  [&] { FrameEnable(Child(RENAME), CtlEditGetTextLength(Child(NAME))); });
        notify.On(RENAME, CTL_BTN_NOTIFY_CLICKED, [&] { Rename(); });
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_TEMPLATE_REMOVED, [&](uint32_t id) {
            if (id == m_templateId) FrameDestroy(m_frame);
        });
    }

private:
    void Rename() const {
        const std::u16string typed = CtlEditGetText(Child(NAME));
        if (typed.empty()) return;
        const CodedView type = TemplatesGetTypeText(AccountCliTemplateGetType(m_templateId));
        const std::u16string oldName(AccountCliTemplateGetName(m_templateId));
        const std::u16string path = TemplatesMakePath(AccountCliTemplateGetFolder(m_templateId), typed);
        CommCliPostCodedText(COMM_TYPE_NOTICE,
                             AccountCliTemplateRename(m_templateId, path)
                                 ? TextEncodeId(TEXT_TEMPLATES_RENAMED, type, oldName, path)
                                 : TextEncodeId(TEXT_TEMPLATES_RENAME_FAILED, type, oldName));
        FrameDestroy(m_frame);
    }

    uint32_t m_templateId = 0;
};
constinit const TFrameProc<uint32_t> TemplatesRenameProc = FrameProcOf<CTemplatesRename>("TemplatesRename");

constexpr TFrameNotify<> PAGE_NOTIFY_CLOSE;

class CTemplatesManagePage final : public CTemplatesBrowser {
    enum : uint32_t { RENAME = FIRST_OWN, RENAME_DIALOG };

public:
    void OnFrameCreate(EAccountTemplateType type) {
        CreateBrowser({type}, TEXT_CLOSE, TEXT_TEMPLATES_DELETE);
        AddButton(RENAME, TEXT_TEMPLATES_RENAME, FRAME_STYLE_DISABLED);
    }

    void Arrange(CFrameMargins& margins) override {
        UiCtlBtnPlaceRow(margins, {Child(CLOSE), Child(ACTION), Child(OPEN_FOLDER), Child(RENAME)}, GAP, {},
                         2)
            .Place(Child(RELOAD), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_LEFT);
        margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CTemplatesBrowser::OnFrameNotify(notify);
        notify.On(RENAME, CTL_BTN_NOTIFY_CLICKED, [&] {
            const uint32_t id = GetSelection().GetTemplate();
            if (!id || Child(RENAME_DIALOG)) return;
            FrameSetPlacement(
                Create(RENAME_DIALOG, TemplatesRenameProc(id), FRAME_STYLE_POPUP | FRAME_STYLE_MODAL),
                {.flags = 0});
        });
    }

private:
    void OnClose() override { FrameNotify(m_frame, PAGE_NOTIFY_CLOSE); }

    void OnSelection() override {
        for (const uint32_t button : {uint32_t{ACTION}, uint32_t{RENAME}})
            FrameEnable(Child(button), GetSelection().GetTemplate());
    }

    void OnAction() override {
        const uint32_t id = GetSelection().GetTemplate();
        if (!id) return;
        const CodedView type = TemplatesGetTypeText(AccountCliTemplateGetType(id));
        const std::u16string name(AccountCliTemplateGetName(id));
        const Result<void> deleted = AccountCliTemplateDelete(id);
        const auto text = deleted ? TEXT_TEMPLATES_DELETED
                          : deleted.GetFailure().code == ACCOUNT_TEMPLATE_ERROR_FILE
                              ? TEXT_TEMPLATES_DELETE_PROTECTED
                              : TEXT_TEMPLATES_DELETE_FAILED;
        CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(text, type, name));
    }
};
constinit const TFrameProc<EAccountTemplateType> TemplatesManagePageProc =
    FrameProcOf<CTemplatesManagePage>("TemplatesManagePage");

class CTemplatesManage final : public CFrameClass {
    enum { PAGES };

public:
    void OnFrameCreate(const TemplatesManageCreateParam& param) {
        constexpr Coord2u leastSize = {550, 260};  // has room for a row of four buttons
        const FrameId pages = Create(PAGES, UiCtlTabPageProc(), FRAME_STYLE_FILL_PARENT);
        const auto add = [&](EAccountTemplateType type, TextId caption) {
            CtlPageAddPage(pages, TextEncodeId(caption), 0, type, TemplatesManagePageProc(type));
        };
        add(ACCOUNT_TEMPLATE_TYPE_SKILL, TEXT_SKILLS);
        add(ACCOUNT_TEMPLATE_TYPE_EQUIP, TEXT_TEMPLATES_PAGE_EQUIP);
        CtlPageShowPage(pages, param.page.value_or(ACCOUNT_TEMPLATE_TYPE_SKILL));
        FrameSetDefaultSize(m_frame, leastSize);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(PAGES, CTL_PAGE_NOTIFY_PAGE, [&](const FrameNotifyMsg& page) {
            page.On(PAGE_NOTIFY_CLOSE, [&] { FrameDestroy(m_frame); });
        });
    }
};

}  // namespace

constinit const TFrameProc<TemplatesManageCreateParam> TemplatesManageProc =
    FrameProcOf<CTemplatesManage>("TemplatesManage");
