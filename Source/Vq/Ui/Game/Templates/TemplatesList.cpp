#include "Vq/Ui/Game/Templates/TemplatesList.h"

#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListReveal.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesListEntry.h"
#include "Vq/Ui/Game/Templates/TemplatesSummary.h"

namespace {

constexpr char16_t SEPARATOR = u'\\';

// An entry's child code holds its TemplatesSelection.
uint32_t ToCode(TemplatesSelection entry) { return 2 * entry.id + entry.isTemplate; }
TemplatesSelection FromCode(uint32_t code) { return {code / 2, code % 2 == 1}; }

// Covers the list while the disk is read.
class CTemplatesWait final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK); }
    void OnFrameCreate() {
        FrameSetLayer(m_frame, 1);
        FrameIgnoreMouse(m_frame);
    }
};
constinit const TFrameProc<> TemplatesWaitProc = FrameProcOf<CTemplatesWait>("TemplatesWait");

class CTemplatesList final : public CUiPanel {
    enum { ENTRIES, FOLDER, WAIT };

public:
    void OnFrameCreate(const TemplatesListCreate& list) {
        ASSERT(list.type < ACCOUNT_TEMPLATE_TYPES);
        m_type = list.type;
        m_agent = list.agent;
        // Looks like a label, in which an underscore would vanish.
        AddText(FOLDER, CodedView(), {.color = UI_COLOR_GOLD, .fontFlags = GR_FONT_FLAG_GLOW});
        FrameAddClass(AddSelectList(ENTRIES), UiCtlPanelProc());
        FrameRegisterMsg(m_frame, UI_MSG_TEMPLATE_ADDED, UI_MSG_TEMPLATE_REMOVED, UI_MSG_TEMPLATES_LOADED);
        Reload();
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame) / 2;
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(FOLDER));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.Place(Child(WAIT), FRAME_MARGINS_FILL);
        margins.Place(Child(ENTRIES), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ENTRIES, CTL_FRAMELIST_NOTIFY_DESELECTED,
                  [&] { FrameNotify(m_frame, TEMPLATES_LIST_NOTIFY_DESELECTED); });
        notify.On(ENTRIES, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t code) {
            FrameNotify(m_frame, TEMPLATES_LIST_NOTIFY_SELECTED, FromCode(code));
        });
        notify.On(ENTRIES, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& entry) {
            entry.On(TEMPLATES_ENTRY_NOTIFY_ORDER,
                     [&] { CtlFrameListSortItem(Child(ENTRIES), entry.childCode); });
            entry.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { Activate(FromCode(entry.childCode)); });
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(TEMPLATES_LIST_MSG_GET_FOLDER, [&](std::u16string& folder) { folder = m_folder; });
        msg.On(TEMPLATES_LIST_MSG_GET_SELECTION,
               [&](TemplatesSelection& selection) { selection = GetSelection(); });
        msg.On(TEMPLATES_LIST_MSG_ENTER_FOLDER, [&] {
            if (!GetSelection().isTemplate) Enter(GetSelection().id);
        });
        msg.On(TEMPLATES_LIST_MSG_RELOAD, [&] { Reload(); });
        msg.On(TEMPLATES_LIST_MSG_SELECT,
               [&](const TemplatesListName& name, bool& isFound) { isFound = Select(name); });
        msg.On(TEMPLATES_LIST_MSG_SET_AGENT, [&](AgentId agent) {
            m_agent = agent;
            for (const FrameId entry : GetEntries()) FrameSendMsg(entry, TEMPLATES_LIST_MSG_SET_AGENT, agent);
        });

        msg.On(UI_MSG_TEMPLATES_LOADED, [&](EAccountTemplateType type) {
            if (type != m_type) return;
            if (Child(WAIT)) FrameFadeOpacity(Child(WAIT), 1, 0, 0.25f, FRAME_FADE_DESTROY);
            Fill();
        });
        msg.On(UI_MSG_TEMPLATE_ADDED, [&](uint32_t id) {
            if (AccountCliTemplateGetType(id) != m_type) return;
            AddFolders();  // the template may be in a new folder
            if (AccountCliTemplateGetFolder(id) == m_folder) Add({id});
        });
        msg.On(UI_MSG_TEMPLATE_REMOVED, [&](uint32_t id) { FrameDestroy(FindEntry({id})); });
    }

private:
    TArray<FrameId> GetEntries() const { return CtlGetChildren(CtlViewGetPage(Child(ENTRIES))); }
    FrameId FindEntry(TemplatesSelection entry) const {
        return CtlFrameListGetItemFrameId(Child(ENTRIES), ToCode(entry));
    }
    TemplatesSelection GetSelection() const {
        const std::optional<uint32_t> code = CtlFrameListGetSelection(Child(ENTRIES));
        return code ? FromCode(*code) : TemplatesSelection();
    }

    bool Select(const TemplatesListName& wanted) const {
        for (const FrameId entry : GetEntries()) {
            const uint32_t code = FrameGetChildCode(entry);
            if (FromCode(code).isTemplate != wanted.isTemplate ||
                StrCmpI(TemplatesListGetEntryName(entry), wanted.name))
                continue;
            CtlFrameListSelect(Child(ENTRIES), code);
            GmListReveal(Child(ENTRIES), code);
            return true;
        }
        CtlFrameListClearSelection(Child(ENTRIES));
        return false;
    }

    // All ids change, so the selected entry is found again by its name.
    void Reload() {
        const TemplatesSelection selected = GetSelection();
        const FrameId entry = FindEntry(selected);
        const std::u16string name(entry ? TemplatesListGetEntryName(entry) : u"");
        FrameDestroy(Child(WAIT));
        Create(WAIT, TemplatesWaitProc(), FRAME_STYLE_PARENT_LAYOUT);
        CtlFrameListClear(Child(ENTRIES));
        AccountCliTemplateUnload(m_type);
        AccountCliTemplateLoad(m_type);
        if (entry) Select({name, selected.isTemplate});
    }

    void Activate(TemplatesSelection entry) {
        if (!entry.isTemplate) return Enter(entry.id);
        FrameNotify(m_frame, TEMPLATES_LIST_NOTIFY_ACTIVATED, entry.id);
    }

    void Enter(uint32_t folderId) {
        if (folderId) {
            m_folder = std::u16string(AccountCliTemplateGetDirName(folderId)) + SEPARATOR;
        } else {
            m_folder.pop_back();
            m_folder.erase(m_folder.rfind(SEPARATOR) + 1);
        }
        Fill();
        CtlViewSetScrollPosV(Child(ENTRIES), 0);
    }

    void Add(TemplatesSelection entry) const {
        CtlFrameListAddItem(Child(ENTRIES), 0, ToCode(entry), TemplatesListEntryProc({entry, m_agent}));
    }

    void AddFolders() const {
        for (uint32_t id = 0; AccountCliTemplateDirFindNext(m_type, m_folder, id);)
            if (!FindEntry({id, false})) Add({id, false});
    }

    // Sets the sort handler last, so that the entries are sorted only once.
    void Fill() const {
        std::u16string path = StrFromUtf8(AccountCliTemplateGetDirPath(m_type)) + SEPARATOR + m_folder;
        std::ranges::replace(path, SEPARATOR, u'/');
        CtlTextSetText(Child(FOLDER), path);

        const std::optional<uint32_t> selected = CtlFrameListGetSelection(Child(ENTRIES));
        CtlFrameListClear(Child(ENTRIES));
        CtlFrameListSetSortHandler(Child(ENTRIES), nullptr);
        if (!m_folder.empty()) Add({0, false});
        AddFolders();
        for (uint32_t id = 0; AccountCliTemplateFindNext(m_type, m_folder, id);) Add({id});
        CtlFrameListSetSortHandler(Child(ENTRIES), TemplatesListCompare);
        if (selected && FindEntry(FromCode(*selected))) CtlFrameListSelect(Child(ENTRIES), *selected);
    }

    EAccountTemplateType m_type = {};
    AgentId m_agent = 0;
    std::u16string m_folder;
};

}  // namespace

constinit const TFrameProc<TemplatesListCreate> TemplatesListProc =
    FrameProcOf<CTemplatesList>("TemplatesList");
