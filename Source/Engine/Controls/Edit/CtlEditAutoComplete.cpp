#include "Engine/Controls/Edit/CtlEditAutoComplete.h"

#include <map>

#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr uint32_t ITEM_STYLES = FRAME_STYLE_HIDDEN | CTL_TEXTSEL_STYLE_SELECT_ON_HOVER |
                                 CTL_TEXTSEL_STYLE_SINGLE_LINE | CTL_TEXTSEL_STYLE_ACTIVATE_ON_RELEASE;

class CCtlEditAutoComplete final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        ASSERT(!(styles & (CTL_EDIT_STYLE_MULTILINE | CTL_EDIT_STYLE_PASSWORD)));
        return CtlEditProc();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_EDIT_AUTOCOMPLETE_MSG_SET_CANDIDATES,
               [&](std::span<const CodedString> texts) { SetCandidates(texts); });
        msg.On(CTL_EDIT_MSG_SET_TEXT, [&] {
            PassOn();
            m_typed = CtlEditGetText(m_frame);
        });
        msg.On(FRAME_MSG_IME_COMPOSITION, [&] {
            // Completing would end the composition.
            m_isImeEditing = true;
            PassOn();
            m_isImeEditing = false;
        });
    }

    void OnFrameNotifySelf(FrameNotifyMsg& notify) override {
        notify.On(CTL_EDIT_NOTIFY_CHANGED, [&] { OnTyped(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_EDIT_AUTOCOMPLETE_LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& item) {
            item.On(CTL_TEXTSEL_NOTIFY_ACTIVATED, [&] {
                CtlEditSetText(m_frame, CtlTextSelectableGetText(item.frame));
                FrameDestroy(GetList());
            });
            item.On(CTL_TEXTSEL_NOTIFY_DECODED, [&] {
                if (item.childCode != m_addedCode) Place(item.childCode);
            });
        });
    }

    void OnFrameFocus(bool hasFocus) override {
        if (!hasFocus) return FrameDestroy(GetList());
        m_typed = CtlEditGetText(m_frame);
        if (HasStyle(CTL_EDIT_AUTOCOMPLETE_STYLE_SHOW_ALWAYS)) OpenList();
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key != KEY_DOWN && key.key != KEY_UP) return;
        Stop();
        if (GetList()) Walk(key.key == KEY_DOWN);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const CtlEditAutoCompleteMetrics metrics = CtlEditAutoCompleteGetMetrics(m_frame);
        CtlPopupPlace(GetList(), layout.frameRect, metrics.offsets, metrics.maxHeight);
    }

private:
    struct Candidate {
        CodedString text;
        uint32_t code;  // of its item
    };
    using Candidates = std::map<std::u16string, Candidate>;  // by their texts in lower case

    FrameId GetList() const { return Child(CTL_EDIT_AUTOCOMPLETE_LIST); }
    // Which the player hasn't typed.
    void Propose(std::u16string_view text) { SendToBase(CTL_EDIT_MSG_SET_TEXT, text); }

    void SetCandidates(std::span<const CodedString> texts) {
        Candidates old = std::exchange(m_candidates, {});
        TArray<Candidate> added;
        for (const CodedString& text : texts) {
            std::u16string key = StrLower(std::u16string(text.GetWords()));
            if (text.IsEmpty() || m_candidates.contains(key)) continue;
            if (Candidates::node_type kept = old.extract(key))
                m_candidates.insert(std::move(kept));
            else
                added.Add(m_candidates[std::move(key)] = {text, m_nextCode++});
        }
        for (const auto& [key, gone] : old)
            if (GetList()) CtlFrameListDeleteItem(GetList(), gone.code);
        for (const Candidate& candidate : added) AddItem(candidate);
        HideIfEmpty();
    }

    void OpenList() {
        if (GetList()) return;
        const FrameId list =
            Create(CTL_EDIT_AUTOCOMPLETE_LIST,
                   (*CtlEditAutoCompleteGetMetrics(m_frame).list)({0, CtlFrameListSelectProc()}),
                   CTL_POPUP_STYLES | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameSetLayer(list, -1);
        CtlFrameListSetSortHandler(list, CtlTextSelectableSortAfter);
        for (const auto& [key, candidate] : Candidates(m_candidates)) AddItem(candidate);
        HideIfEmpty();
    }

    FrameId GetFirstShown() const {
        return GetList() ? CtlFrameListGetRelativeShownItem(GetList(), CTL_FRAMELIST_FIRST) : FrameId();
    }
    void HideIfEmpty() const {
        if (GetList()) FrameShow(GetList(), bool(GetFirstShown()));
    }

    void AddItem(const Candidate& candidate) {
        if (!GetList()) return;
        m_addedCode = candidate.code;
        CtlFrameListAddItem(GetList(), ITEM_STYLES, candidate.code,
                            (*CtlEditAutoCompleteGetMetrics(m_frame).item)(candidate.text));
        m_addedCode.reset();
        Filter(candidate.code);
    }

    void Place(uint32_t code) const {
        CtlFrameListSortItem(GetList(), code);
        Filter(code);
        HideIfEmpty();
    }

    void Filter(uint32_t code) const {
        const FrameId item = GetList() ? CtlFrameListGetItemFrameId(GetList(), code) : FrameId();
        if (!item) return;
        const std::u16string text = CtlTextSelectableGetText(item);
        CtlFrameListShowItem(GetList(), code,
                             !text.empty() && !StrCmpI(text.substr(0, m_typed.size()), m_typed));
    }

    void OnTyped() {
        const std::u16string before = std::exchange(m_typed, CtlEditGetText(m_frame));
        if (m_typed.empty() && !HasStyle(CTL_EDIT_AUTOCOMPLETE_STYLE_SHOW_ALWAYS))
            return FrameDestroy(GetList());
        if (!FrameHasFocus(m_frame)) return;
        OpenList();
        for (const auto& [key, candidate] : m_candidates) Filter(candidate.code);
        HideIfEmpty();
        if (!GetList()) return;
        if (m_typed.size() <= before.size() || m_isImeEditing) return CtlFrameListClearSelection(GetList());
        if (const FrameId first = GetFirstShown()) {
            const std::u16string text = CtlTextSelectableGetText(first);
            Propose(text);
            CtlEditSetSelection(m_frame, text.size(), m_typed.size());
        }
    }

    void Walk(bool isDown) {
        const FrameId list = GetList();
        const std::optional<uint32_t> selected = CtlFrameListGetSelection(list);
        const FrameId item =
            selected
                ? CtlFrameListGetRelativeShownItem(list, isDown ? CTL_FRAMELIST_AFTER : CTL_FRAMELIST_BEFORE,
                                                   *selected)
                : CtlFrameListGetRelativeShownItem(list, isDown ? CTL_FRAMELIST_FIRST : CTL_FRAMELIST_LAST);
        if (!item) {
            CtlFrameListClearSelection(list);
            if (selected) Propose(m_typed);
            return;
        }
        const uint32_t code = FrameGetChildCode(item);
        CtlFrameListSelect(list, code);
        Propose(CtlTextSelectableGetText(item));

        const RectF rect = CtlFrameListGetItemRect(list, code);
        const Coord2f corner = FrameConvertPoint({}, {rect.x0, rect.y0}, CtlViewGetPage(list));
        CtlViewScrollToRect(list, {corner.x, corner.y, corner.x + rect.Width(), corner.y + rect.Height()});
    }

    Candidates m_candidates;
    uint32_t m_nextCode = 0;
    std::optional<uint32_t> m_addedCode;  // its text may come before the list knows the item
    std::u16string m_typed;
    bool m_isImeEditing = false;
};

}  // namespace

constinit const TFrameProc<> CtlEditAutoCompleteProc =
    FrameProcOf<CCtlEditAutoComplete>("CtlEditAutoComplete");
