#include "Vq/Ui/Game/Help/GmHelpGuide.h"

#include <bitset>

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlGroupHeader.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"
#include "Vq/Ui/Game/Help/Assets.h"
#include "Vq/Ui/Game/Help/GmHelpEntries.h"
#include "Vq/Ui/Link/UiLink.h"

namespace {

constexpr uint32_t IN_PAGE = FRAME_STYLE_PARENT_LAYOUT | FRAME_STYLE_PARENT_SIZE;
constexpr uint32_t BELOW = FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X | FRAME_MARGINS_CONSUME_Y;

constexpr TextId GROUP_NAMES[HELP_GROUPS] = {TEXT_HELP_QUESTS, TEXT_HELP_GUILDS,    TEXT_HELP_MISSIONS,
                                             TEXT_HELP_SKILLS, TEXT_HELP_CHARACTER, TEXT_ID_NONE};

std::u16string GetText(FrameId link) { return FrameSendMsg(link, UI_CTL_WEB_LINK_MSG_GET_TEXT); }

// Hidden while it has no links. The fixed pages have no heading, and are always open.
class CHelpGroup final : public CFrameClass {
    enum { HEADER, LIST };
    static constexpr uint32_t TIMER_REFRESH = 0;
    static constexpr float INDENT = 18;

public:
    struct Shared {
        std::bitset<HELP_GROUPS> closed;
    };

    void OnFrameCreate(EHelpGroup group) {
        m_group = group;
        const bool isOpen = !FrameGetShared<Shared>().closed[group];
        if (group != HELP_GROUP_PAGES)
            UiCtlGroupHeaderSetOpen(
                Create(HEADER, UiCtlGroupHeaderProc(TextEncodeId(GROUP_NAMES[group])), IN_PAGE), isOpen);
        const FrameId list = Create(LIST, CtlFrameListProc(), IN_PAGE | (isOpen ? 0 : FRAME_STYLE_HIDDEN));
        if (IsSorted())
            CtlFrameListSetSortHandler(list, [](FrameId a, FrameId b) {
                return CtlTextSelectableCompare(GetText(a), GetText(b)) > 0;
            });
        for (const uint32_t id : HelpEntriesGetTriggers(group)) FrameRegisterMsg(m_frame, id);
        Refresh();
    }

    void Arrange(CFrameMargins& margins) override {
        if (Child(HEADER)) {
            margins.Place(Child(HEADER), BELOW);
            margins.Shrink(INDENT, FRAME_MARGINS_LEFT);
        }
        if (FrameIsShown(Child(LIST))) margins.Place(Child(LIST), BELOW);
    }

    void OnFrameTimer(const FrameMsgTimer&) override { Refresh(); }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(HEADER, UI_CTL_GROUP_HEADER_NOTIFY_OPEN, [&](bool isOpen) {
            FrameGetShared<Shared>().closed[m_group] = !isOpen;
            FrameShow(Child(LIST), isOpen);
            FrameInvalidateSize(m_frame);
            FrameInvalidateLayout(m_frame);
        });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& item) {
            item.On(item.childCode, UI_CTL_WEB_LINK_NOTIFY_DECODED, [&] {
                if (IsSorted()) CtlFrameListSortItem(Child(LIST), item.childCode);
            });
        });
    }
    // Broadcasts often come in bursts, and before what they tell of can be asked for.
    void OnMessage(FrameMsg& msg) override {
        if (std::ranges::count(HelpEntriesGetTriggers(m_group), msg.GetId()))
            FrameRestartTimer(m_frame, TIMER_REFRESH, 0);
    }

private:
    bool IsSorted() const { return m_group == HELP_GROUP_QUESTS || m_group == HELP_GROUP_GUILDS; }

    void Refresh() {
        CtlFrameListClear(Child(LIST));
        uint32_t code = 0;
        for (const HelpEntry& entry : HelpEntriesMake(m_group)) {
            const FrameId link =
                CtlFrameListAddItem(Child(LIST), UI_CTL_WEB_LINK_STYLE_ROOMY, code, UiCtlWebLinkProc());
            entry.setSubject(link);
            if (!FrameSendMsg(link, UI_CTL_WEB_LINK_MSG_HAS_PAGE)) {
                CtlFrameListDeleteItem(Child(LIST), code);
                continue;
            }
            ++code;
            FrameSendMsg(link, UI_CTL_WEB_LINK_MSG_SET_TEXT, entry.text);
        }
        FrameShow(m_frame, code != 0);
    }

    EHelpGroup m_group = HELP_GROUPS;
};
constinit const TFrameProc<EHelpGroup> GroupProc = FrameProcOf<CHelpGroup>("GmHelpGroup");

class CHelpContent final : public CFrameClass {
    enum { PAGES_TITLE, PAGES, ABOUT_TITLE, ABOUT };

public:
    void OnFrameCreate() {
        CreateList(PAGES_TITLE, TEXT_HELP_PAGES, PAGES, {HELP_GROUP_PAGES});
        CreateList(ABOUT_TITLE, TEXT_HELP_ABOUT, ABOUT,
                   {HELP_GROUP_QUESTS, HELP_GROUP_CHARACTER, HELP_GROUP_SKILLS, HELP_GROUP_MISSIONS,
                    HELP_GROUP_GUILDS});
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(PAGES_TITLE), BELOW);
        margins.Place(Child(PAGES), BELOW);
        margins.Shrink(12, FRAME_MARGINS_TOP);
        margins.Place(Child(ABOUT_TITLE), BELOW);
        margins.Place(Child(ABOUT), BELOW);
    }

private:
    void CreateList(uint32_t titleCode, TextId title, uint32_t listCode,
                    std::initializer_list<EHelpGroup> groups) const {
        FrameSetTextStyle(Create(titleCode, CtlTextProc(TextEncodeId(title)), IN_PAGE), TEXT_STYLE_HEADER2);
        const FrameId list = Create(listCode, CtlFrameListProc(), IN_PAGE);
        for (const EHelpGroup group : groups) CtlFrameListAddItem(list, 0, group, GroupProc(group));
    }
};
constinit const TFrameProc<> ContentProc = FrameProcOf<CHelpContent>("GmHelpContent");

class CHelpGuide final : public CFrameClass {
    enum { SEARCH, WORDS, RULE, VIEW };
    // Of a page's address, with what the encoding makes of them.
    static constexpr size_t WORDS_LENGTH_MAX = 80;

public:
    void OnFrameCreate() {
        Create(SEARCH, UiCtlBtnProc(TextEncodeId(TEXT_HELP_SEARCH)).WithFlags(UI_CTL_BTN_MIN_WIDTH_100),
               UI_CTL_BTN_STYLE_FACE | FRAME_STYLE_PARENT_LAYOUT);
        CtlEditSetMaxLength(Create(WORDS, UiCtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME), WORDS_LENGTH_MAX);
        Create(RULE, UiCtlSeparatorProc());
        Create(VIEW, UiCtlViewProc({0, ContentProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size), line = margins;
        const RectF button =
            line.Place(Child(SEARCH), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X);
        line.Shrink(layout.size.y - button.Height(), FRAME_MARGINS_BOTTOM);
        line.Shrink(4, FRAME_MARGINS_RIGHT);
        line.Place(Child(WORDS), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
        margins.Shrink(button.Height() + 2, FRAME_MARGINS_TOP);
        margins.Place(Child(RULE), BELOW);
        margins.Place(Child(VIEW), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SEARCH, CTL_BTN_NOTIFY_CLICKED, [&] {
            const std::u16string words = CtlEditGetText(Child(WORDS));
            words.empty() ? UiOpenUrlById(URL_ID_WIKI) : UiOpenUrl(UrlGetSearch(words));
        });
        notify.On(WORDS, CTL_EDIT_NOTIFY_ENTER, [&] { CtlBtnClick(Child(SEARCH)); });
    }
};

}  // namespace

constinit const TFrameProc<> GmHelpGuideProc = FrameProcOf<CHelpGuide>("GmHelpGuide");
