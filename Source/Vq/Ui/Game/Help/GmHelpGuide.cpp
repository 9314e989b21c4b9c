#include "Vq/Ui/Game/Help/GmHelpGuide.h"

#include <array>
#include <bitset>

#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmSortNames.h"
#include "Vq/Ui/Game/Help/Assets.h"
#include "Vq/Ui/Game/Help/GmHelpEntries.h"
#include "Vq/Ui/Game/Panels/GmCtlEdit.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

// A link's id is the first id of its group plus its index.
constexpr uint32_t IDS_PER_GROUP = 0x10000;
using HelpLinks = std::array<TArray<HelpEntry>, HELP_GROUPS>;

class CHelpLink final : public CGmListRow {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= UI_CTL_WEB_LINK_STYLE_ROOMY;
        return UiCtlWebLinkProc();
    }

private:
    void Refresh() override {
        const HelpEntry& entry =
            FrameGetShared<HelpLinks>()[GetId() / IDS_PER_GROUP][GetId() % IDS_PER_GROUP];
        entry.setSubject(m_frame);
        FrameSendMsg(m_frame, UI_CTL_WEB_LINK_MSG_SET_TEXT, entry.text);
    }
};
constinit const TFrameProc<uint32_t> LinkProc = FrameProcOf<CHelpLink>("GmHelpLink");

struct HelpTitle {
    TextId text;
    float gapAbove = 0;
};
class CHelpTitle final : public CUiPanel {
    enum { TEXT };

public:
    void OnFrameCreate(const HelpTitle& title) {
        m_gap = title.gapAbove;
        AddText(TEXT, title.text, {.textStyle = TEXT_STYLE_HEADER2});
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets.top = m_gap; }
    void Arrange(CFrameMargins& margins) override { margins.PlaceRow(Child(TEXT)); }

private:
    float m_gap = 0;
};
constinit const TFrameProc<HelpTitle> TitleProc = FrameProcOf<CHelpTitle>("GmHelpTitle");

// The groups with a heading.
struct HelpGroup {
    EHelpGroup code;
    TextId name;
    bool isSorted = false;
};
constexpr HelpGroup GROUPS[] = {{HELP_GROUP_QUESTS, TEXT_HELP_QUESTS, true},
                                {HELP_GROUP_CHARACTER, TEXT_HELP_CHARACTER},
                                {HELP_GROUP_SKILLS, TEXT_HELP_SKILLS},
                                {HELP_GROUP_MISSIONS, TEXT_HELP_MISSIONS},
                                {HELP_GROUP_GUILDS, TEXT_HELP_GUILDS, true}};

class CHelpGuide final : public CUiPanel {
    enum { SEARCH, WORDS, RULE, LINKS, CREDITS };
    enum { PAGES_TITLE, ABOUT_TITLE };  // codes of the list's parts
    enum { GROUP_ABOUT = HELP_GROUPS };
    // As long as a page's address allows, with all characters encoded.
    static constexpr size_t WORDS_LENGTH_MAX = 80;

public:
    struct Shared {
        std::bitset<HELP_GROUPS> closed;
    };

    void OnFrameCreate() {
        AddButton(SEARCH, TEXT_HELP_SEARCH, {.classFlags = UI_CTL_BTN_MIN_WIDTH_100});
        CtlEditSetMaxLength(
            Create(WORDS, GmCtlEditProc().WithFlags(GM_CTL_EDIT_KEEP_ON_ENTER), CTL_EDIT_STYLE_ENABLE_IME),
            WORDS_LENGTH_MAX);
        Create(RULE, UiCtlSeparatorProc());
        const FrameId links = Create(LINKS, UiCtlViewProc({0, GmCtlGroupListProc({LinkProc, 18.0f})}),
                                     CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        for (const HelpGroup& group : GROUPS)
            for (const FrameMsgId id : HelpEntriesGetTriggers(group.code))
                FrameSendMsg(links, GM_CTL_GROUP_LIST_MSG_REFRESH_ON, id);
        AddButton(CREDITS, TEXT_HELP_CREDITS, {.classFlags = UI_CTL_BTN_SMALL});
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size), line = margins;
        const RectF button =
            line.Place(Child(SEARCH), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X);
        line.Shrink(layout.size.y - button.Height(), FRAME_MARGINS_TOP);
        line.Shrink(3, FRAME_MARGINS_RIGHT);
        line.Place(Child(WORDS), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
        margins.Shrink(button.Height(), FRAME_MARGINS_BOTTOM);
        margins.PlaceBottomRow(Child(RULE));
        margins.Place(Child(CREDITS), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y);
        margins.Place(Child(LINKS), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SEARCH, CTL_BTN_NOTIFY_CLICKED, [&] {
            const std::u16string words = CtlEditGetText(Child(WORDS));
            words.empty() ? UiOpenUrlById(URL_ID_WIKI) : UiOpenUrl(UrlGetSearch(words));
        });
        notify.On(CREDITS, CTL_BTN_NOTIFY_CLICKED, [] { FrameBroadcastMsg(UI_MSG_CREDITS_DIALOG); });
        notify.On(WORDS, CTL_EDIT_NOTIFY_ENTER, [&] { CtlBtnClick(Child(SEARCH)); });
        notify.On(LINKS, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(LINKS, GM_CTL_GROUP_LIST_NOTIFY_OPEN, [](const GmCtlGroupOpen& group) {
            FrameGetShared<Shared>().closed[group.code] = !group.isOpen;
        });
    }

private:
    // The fixed groups have no heading.
    void Fill(TArray<GmCtlGroup>& groups) {
        groups.Add({.code = HELP_GROUP_PAGES,
                    .parts = {{PAGES_TITLE, TitleProc({TEXT_HELP_PAGES})}},
                    .ids = List(HELP_GROUP_PAGES, false)});
        groups.Add({.code = GROUP_ABOUT, .parts = {{ABOUT_TITLE, TitleProc({TEXT_HELP_ABOUT, 12})}}});
        for (const HelpGroup& group : GROUPS)
            groups.Add({.code = group.code,
                        .title = CodedString(TextEncodeId(group.name)),
                        .isOpen = !FrameGetShared<Shared>().closed[group.code],
                        .ids = List(group.code, group.isSorted)});
    }

    TArray<uint32_t> List(EHelpGroup group, bool isSorted) {
        TArray<HelpEntry>& entries = FrameGetShared<HelpLinks>()[group];
        entries = HelpEntriesMake(group);
        if (isSorted)
            std::ranges::stable_sort(entries, [&](const HelpEntry& a, const HelpEntry& b) {
                return CtlTextSelectableCompare(m_names.Get(a.text), m_names.Get(b.text)) < 0;
            });
        TArray<uint32_t> ids;
        for (uint32_t i = 0; i < entries.Count(); ++i) ids.Add(group * IDS_PER_GROUP + i);
        return ids;
    }

    CGmSortNames m_names{m_frame, [this] { GmCtlGroupListRefresh(Child(LINKS)); }};
};

}  // namespace

constinit const TFrameProc<> GmHelpGuideProc = FrameProcOf<CHelpGuide>("GmHelpGuide");
