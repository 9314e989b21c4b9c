#include "Vq/Ui/Game/Skills/List/GmCtlSkCard.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Skills/GmCtlSkStat.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class CSkCard final : public CFrameClass {
    enum { ICON, FIRST_STAT, DESCRIPTION = FIRST_STAT + GmSkStatColumns().size(), TAG, NAME };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(Create(ICON, GmCtlSkImageProc(), 0, u"ImgIcon"));
        Create(DESCRIPTION, UiCtlViewProc({0, CtlTextMlProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT, u"TxtDesc");
        FrameSetTextStyle(Create(NAME, CtlTextProc(), CTLTEXT_STYLE_SINGLE_LINE, u"TxtName"),
                          TEXT_STYLE_HEADER2);
        FrameSetTextStyle(
            Create(TAG, CtlTextProc(), CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_RIGHT, u"TxtTag"),
            TEXT_STYLE_DEEMPHASIS);
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED, UI_MSG_ATTRIB_CHANGED, UI_MSG_TITLE_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_SKILL_CARD_MSG_SET_USER, [&](AgentId user) {
            if (std::exchange(m_user, user) != user) Describe();
        });
        msg.On(GM_CTL_SKILL_CARD_MSG_SET_ENTRY, [&](const GmSkListEntry& entry) {
            if (std::exchange(m_entry, entry) != entry) Refresh();
        });
        m_drag.OnMessage(msg);
        if (GmSkChangesDescription(msg, m_entry.skill, m_user)) Describe();
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) GmSkListEntryDrag(m_drag, m_entry, m_user);
    }

private:
    void Refresh() const {
        GmSkListEntryShow(Child(ICON), m_entry);
        ShowStats();
        Describe();
        CtlViewSetScrollPosV(Child(DESCRIPTION), 0);
        CtlTextSetCodedText(
            Child(NAME), TextEncodeId(m_entry.skill ? ConstSkillGetData(m_entry.skill).name : TEXT_ID_EMPTY));
        const std::optional<TextId> tag = GmSkListEntryGetTag(m_entry);
        CtlTextSetCodedText(Child(TAG), TextEncodeId(tag.value_or(TEXT_ID_EMPTY)));
        FrameShow(Child(TAG), tag.has_value());
        FrameSetForm(m_frame, tag ? u"GmCtlSkList-Description-Tag" : u"GmCtlSkList-Description-NoTag");
    }

    void ShowStats() const {
        constexpr std::u16string_view NAMES[] = {u"SkillStat1", u"SkillStat2", u"SkillStat3", u"SkillStat4"};
        const GmSkStatColumns stats = GmSkGetStatColumns(m_entry.skill);
        for (uint32_t column = 0; column < stats.size(); ++column) {
            FrameDestroy(Child(FIRST_STAT + column));
            if (stats[column])
                Create(FIRST_STAT + column, GmCtlSkStatProc({m_entry.skill, *stats[column]}), 0,
                       NAMES[column]);
        }
    }

    void Describe() const {
        CtlTextMlSetCodedText(Child(DESCRIPTION), m_entry.skill ? GmSkGetDescriptionFor(m_entry.skill, m_user)
                                                                : TextEncodeId(TEXT_ID_EMPTY));
    }

    GmSkListEntry m_entry;
    AgentId m_user = 0;
    CGmDrag m_drag{m_frame};
};

}  // namespace

constinit const TFrameProc<> GmCtlSkCardProc = FrameProcOf<CSkCard>("GmCtlSkCard");
