#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Comm/Assets.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstFilter.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Name/GmChatText.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Friends/GmFriendsList.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

class CRename final : public CUiPanel {
    enum { ACCEPT, CANCEL, OLD_LABEL, OLD_NAME, NEW_LABEL, NEW_NAME, FAULT };
    static constexpr float WIDTH = 250;

public:
    static FrameRecipe Base() { return UiCtlDlgProc(); }

    void OnFrameCreate(uint32_t id) {
        const Friend& person = FriendGet(id);
        m_user = person.user;
        m_oldName = std::u16string(person.name);
        AddButton(ACCEPT, TEXT_RENAME_ACCEPT, {.styles = CTL_BTN_STYLE_DEFAULT | FRAME_STYLE_DISABLED});
        AddButton(CANCEL, TEXT_RENAME_CANCEL, {.styles = CTL_BTN_STYLE_CANCEL});
        AddText(OLD_LABEL, TEXT_RENAME_OLD_NAME);
        CtlEditSetText(Create(OLD_NAME, UiCtlEditProc(), FRAME_STYLE_MEASURED), m_oldName);
        CtlEditSetReadOnly(Child(OLD_NAME), true);
        AddText(NEW_LABEL, TEXT_RENAME_NEW_NAME);
        Create(NEW_NAME, UiCtlEditProc(),
               FRAME_STYLE_MEASURED | CTL_EDIT_STYLE_NO_NEWLINE | CTL_EDIT_STYLE_ENABLE_IME);
        CtlEditSetMaxLength(Child(NEW_NAME), FRIEND_NAME_ROOM);
        AddMarkup(FAULT, TEXT_ID_EMPTY, {.color = UI_COLOR_ERROR, .styles = FRAME_STYLE_HIDDEN});
        FrameRegisterMsg(m_frame, UI_MSG_FRIEND_RESULT);
        FrameSetFocus(Child(NEW_NAME));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_FRIEND_RESULT, [&](const UiFriendRenamed& answer) {
            if (!m_request.IsWaiting()) return;
            if (!answer.result) return FrameDestroy(m_frame);
            m_request.Refuse(TextEncodeId(CommCliGetChannelText(answer.result), answer.name));
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(NEW_NAME, CTL_EDIT_NOTIFY_CHANGED, [&] { Check(); });
        notify.On(NEW_NAME, CTL_EDIT_NOTIFY_ENTER, [&] { CtlBtnClick(Child(ACCEPT)); });
        notify.On(NEW_NAME, CTL_EDIT_NOTIFY_ESCAPE, [&] { CtlBtnClick(Child(CANCEL)); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] {
            // The friend may have been taken off the list meanwhile.
            const Friend* person =
                m_user == NetGuid() ? FriendFindByName(m_oldName) : FriendFindByGuid(m_user);
            if (!person) return FrameDestroy(m_frame);
            m_request.Begin();
            FriendRename(person->id, CtlEditGetText(Child(NEW_NAME)));
        });
    }

    // The width is fixed, since a long reason takes several lines.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure({WIDTH, available.y}, desired);
    }
    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 5;
        const auto place = [&](uint32_t code, float above) {
            margins.Shrink(above, FRAME_MARGINS_TOP);
            margins.PlaceRow(Child(code), {.width = FrameAtLeast(WIDTH)});
        };
        place(OLD_LABEL, 0);
        place(OLD_NAME, 1);
        place(NEW_LABEL, 2 * gap);
        place(NEW_NAME, 1);
        if (FrameIsShown(Child(FAULT))) place(FAULT, 4);
        margins.Shrink(FrameIsShown(Child(FAULT)) ? 4 : 15, FRAME_MARGINS_TOP);
        CFrameMargins buttons = margins;
        const FrameMarginsParams size = {FrameAtLeast(110)};
        buttons.Place(Child(CANCEL), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X, size);
        buttons.Shrink(gap, FRAME_MARGINS_RIGHT);
        buttons.Place(Child(ACCEPT), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP, size);
        margins.Shrink(FrameMeasureUnbounded(Child(ACCEPT)).y, FRAME_MARGINS_TOP);
    }

private:
    // Marks characters that others couldn't read, and words that the chat would censor.
    void Check() {
        const std::u16string name = CtlEditGetText(Child(NEW_NAME));
        const ChatText checked = GmChatTextFilter(name, FRIEND_NAME_ROOM, TextGetLanguage(), true);
        std::u16string filtered = checked.filtered;
        ConstFilterChatApply(filtered, 1);
        TArray<uint32_t> marks;
        for (size_t i = 0; i < name.size(); ++i) marks.Add(i >= filtered.size() || filtered[i] != name[i]);
        const bool isGood = filtered == name;
        CtlEditSetCharAttributes(Child(NEW_NAME), isGood ? std::span<const uint32_t>() : marks);
        m_fault = isGood                 ? CodedString(TextEncodeId(TEXT_ID_EMPTY))
                  : checked.failureFlags ? CodedString(TextEncodeId(TEXT_COMM_BAD_CHARACTERS))
                                         : CodedString(TextEncodeId(TEXT_ERROR_NAME_RESERVED, name));
        m_isValid = isGood && !name.empty();
        Show(m_fault);
    }
    void Show(CodedView fault) const {
        const bool isWaiting = m_request.IsWaiting();
        // After a refusal the name must change first.
        FrameEnable(Child(ACCEPT), m_isValid && !isWaiting && fault == m_fault);
        FrameEnable(Child(NEW_NAME), !isWaiting);
        FrameEnable(Child(CANCEL), !isWaiting);
        FrameShow(Child(FAULT), fault != TextEncodeId(TEXT_ID_EMPTY));
        CtlTextMlSetCodedText(Child(FAULT), fault);
        FrameInvalidateLayout(m_frame);
    }

    NetGuid m_user = {};
    std::u16string m_oldName;
    bool m_isValid = false;
    CodedString m_fault;
    CGmRequest m_request{[this] { Show(m_request.GetRefusal()); }};
};

}  // namespace

constinit const TFrameProc<uint32_t> GmFriendsListRenameProc = FrameProcOf<CRename>("GmFriendsListRename");
