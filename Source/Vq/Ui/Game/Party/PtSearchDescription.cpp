#include "Vq/Ui/Game/Party/PtSearchDescription.h"

#include "Engine/Controls/Edit/CtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Panels/GmCtlEdit.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtUtil.h"

namespace {

const PartySearchEntry* GetOwn() { return PartyCliSearchGet(PartyCliSearchGetOwnId()); }

class CDescription final : public CUiPanel {
    enum { ADVERTISE, CATEGORY, WORDS };
    static constexpr size_t WORDS_SIZE = 32;

public:
    void OnFrameCreate() {
        Create(ADVERTISE, UiCtlBtnProc(TextEncodeId(TEXT_PT_SEARCH_ADVERTISE)),
               FRAME_STYLE_MEASURED | CTL_BTN_STYLE_CHECK);
        TArray<CodedString> categories;
        for (uint32_t index = 0; index < PARTY_SEARCH_CATEGORIES; ++index)
            categories.Add(
                CodedString(TextEncodeId(PtSearchCategoryGetText(PtSearchCategoryFromIndex(index)))));
        Create(CATEGORY, UiCtlDropListProc(categories), FRAME_STYLE_MEASURED);
        const FrameId words =
            Create(WORDS, GmCtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME | FRAME_STYLE_MEASURED);
        CtlEditSetMaxLength(words, WORDS_SIZE);
        CtlEditSetHint(words, TextEncodeId(TEXT_PT_SEARCH_WORDS));
        Follow();
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_SEARCH_OWN_ENTRY, UI_MSG_PARTY_SEARCH_ENTRY_ADDED,
                         UI_MSG_PARTY_SEARCH_ENTRY_CHANGED, UI_MSG_PARTY_NOTICE);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PT_SEARCH_DESCRIPTION_MSG_PUBLISH, [&](uint32_t requestTo) { Publish(requestTo); });
        msg.On(UI_MSG_PARTY_SEARCH_OWN_ENTRY, [&] { OnAnswer(); });
        // The own advert's id may have arrived before the advert.
        msg.On(UI_MSG_PARTY_SEARCH_ENTRY_ADDED, [&](const PartySearchEntry* entry) {
            if (entry == GetOwn()) OnAnswer();
        });
        msg.On(UI_MSG_PARTY_SEARCH_ENTRY_CHANGED, [&](const UiPartySearchChange& change) {
            if (change.entry == GetOwn()) OnAnswer();
        });
        // The notice may be about something else, but then no request waits.
        msg.On(UI_MSG_PARTY_NOTICE, [&] {
            if (m_request.IsWaiting()) m_published.reset();
            m_request.End();
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ADVERTISE, CTL_BTN_NOTIFY_CHECKED, [&] { Publish(0); });
        notify.On(ADVERTISE, CTL_BTN_NOTIFY_UNCHECKED, [&] {
            Begin(false);
            PartyCliSearchUnpublish();
        });
        notify.On(WORDS, CTL_EDIT_NOTIFY_ENTER, [&] { Publish(0); });
        notify.On(CATEGORY, CTL_DROPLIST_NOTIFY_SELECTED, [&] {
            if (GetOwn() || CtlEditGetTextLength(Child(WORDS))) Publish(0);
        });
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 6, widest = 400, categoryWidth = 120;
        constexpr uint32_t beside = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        margins.Place(Child(ADVERTISE), FRAME_MARGINS_LEFT | beside);
        margins.Shrink(std::max(gap, margins.GetRect().Width() - widest), FRAME_MARGINS_LEFT);
        margins.Place(Child(CATEGORY), FRAME_MARGINS_LEFT | beside, {FrameExactly(categoryWidth)});
        margins.Shrink(gap, FRAME_MARGINS_LEFT);
        margins.Place(Child(WORDS), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

private:
    void Begin(bool isWanted) {
        m_isWanted = isWanted;
        m_request.Begin();
    }
    void OnAnswer() {
        m_request.End();
        Follow();
    }

    void Publish(uint32_t requestTo) {
        const std::u16string words = CtlEditGetText(Child(WORDS));
        const EPartySearchCategory category = PtSearchCategoryFromIndex(
            static_cast<uint32_t>(CtlDropListGetSelection(Child(CATEGORY)).value_or(0)));
        const PartySearchEntry* own = GetOwn();
        const bool saysTheSame = own && own->description.View() == words;
        if (saysTheSame && *own->category == category) return;
        Begin(true);
        saysTheSame ? PartyCliSearchSetCategory(category) : PartyCliSearchPublish(category, words, requestTo);
    }

    // Shows the advert as the server knows it. The text that the player is typing stays unless the advert's
    // has changed.
    void Follow() {
        const bool isWaiting = m_request.IsWaiting();
        const PartySearchEntry* own = GetOwn();
        CtlBtnSetChecked(Child(ADVERTISE), isWaiting ? m_isWanted : own != nullptr);
        FrameEnable(Child(ADVERTISE), !isWaiting);
        if (isWaiting || !own) return;
        if (const std::u16string_view published = own->description; m_published != published) {
            m_published = published;
            CtlEditSetText(Child(WORDS), published);
        }
        if (const auto index = PtSearchCategoryToIndex(own->category))
            CtlDropListSelect(Child(CATEGORY), *index);
    }

    bool m_isWanted = false;
    std::optional<std::u16string> m_published;  // the text that the box last took over from the advert
    CGmRequest m_request{[this] { Follow(); }};
};

}  // namespace

constinit const TFrameProc<> PtSearchDescriptionProc = FrameProcOf<CDescription>("PtSearchDescription");
