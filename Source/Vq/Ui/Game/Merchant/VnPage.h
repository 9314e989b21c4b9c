// The base of a merchant's pages: a main button that sends a command, an exit button, and a list beside its
// detail, a large view of the selected entry. A page says what it offers, when its button works and what that
// sends. The base waits for the answers, shows refusals and plays the sound. On the interactive thread.
//
//     class CUnlockHero final : public CVnPage {
//         void Build(const VnServiceParam&) override {
//             AddHelp(TEXT_HERO_HELP);
//             AddList(HeroRowProc);                                    rows that stand on GmCtlRow.h
//             AddDetail(HeroDetailProc());                             follows VN_DETAIL_MSG_SHOW
//             AddButtons({TEXT_HERO_UNLOCK, u"BtnUnlock", SOUND_HERO_UNLOCKED});
//             FrameSetForm(m_frame, u"VnUnlockHero");
//         }
//         void List(TArray<GmCtlGroup>& groups) override { groups.Add({.ids = m_heroes}); }
//         bool CanAct() const override { return GetChosen() && GetCost(GetChosen()) <= GetPoints(); }
//         bool Act() override { return CharCliDialogReply(GetChosen() | UNLOCK_HERO); }
//     };
//     constinit const TFrameProc<VnServiceParam> VnUnlockHeroProc = FrameProcOf<CUnlockHero>("VnUnlockHero");
//
// A row in VnFrame.cpp adds the page to the window.
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Merchant/VnPlayerInventory.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

// Sent to all pages when the player has turned to another one.
inline constexpr TFrameMsg<> VN_PAGE_MSG_TAB_CHANGED;
// Closes the window.
inline constexpr TFrameNotify<> VN_PAGE_NOTIFY_CLOSE;

// Tells a detail from a row, so that one class can make both.
constexpr uint32_t VN_DETAIL_STYLE = 0x1000;
// Sends the detail the id of the selected entry. With 0, for none, the page also hides the detail.
inline constexpr TFrameMsg<uint32_t> VN_DETAIL_MSG_SHOW;
// Has the page ask again whether the main button works.
inline constexpr TFrameNotify<> VN_DETAIL_NOTIFY_CHANGED;

struct VnAction {
    TextId caption;
    std::u16string_view name;  // of the main button, for the form
    FilePath doneSound;
    bool isRepeatable = false;  // can be pressed again before the last answer
    bool ignoresRows = false;   // a double click on a row doesn't press it
};

class CVnPage : public CUiPanel {
public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const VnServiceParam& offer);
    void OnFrameNotify(FrameNotifyMsg& notify) final;
    void OnMessage(FrameMsg& msg) final;

protected:
    enum : uint32_t { ACT, EXIT, LIST, DETAIL, HELP, QUESTION, REFUSAL, FIRST_OWN };  // child codes

    // The offer's lists and texts last only for this call.
    virtual void Build(const VnServiceParam& offer) = 0;
    // Fills the list that AddList makes, again at each refresh.
    virtual void List(TArray<GmCtlGroup>& /*groups*/) {}
    // Whether the main button works. Asked again after each broadcast that the page hears.
    virtual bool CanAct() const = 0;
    // What the player must confirm first; empty for nothing. Only asked when CanAct. The question closes when
    // it would be another one, so that the answer is for what it has named.
    virtual CodedView GetQuestion() const { return {}; }
    // Creates the child QUESTION. A page whose own dialog isn't answered by yes or no calls Confirm.
    virtual void Ask(CodedView question) const;
    void Confirm();
    // Sends the command. Returns whether it was sent.
    virtual bool Act() = 0;
    virtual CodedView GetRefusal(uint32_t error) const;
    // Updates what changes together with the main button.
    virtual void ShowState() {}
    virtual void OnChosen() {}
    virtual void OnDone() {}
    virtual void OnRefused(uint32_t /*error*/) {}
    virtual void OnUnanswered() {}
    virtual void OnPageNotify(FrameNotifyMsg&) {}
    virtual void OnPageMessage(FrameMsg&) {}

    void AddHelp(TextId text) const;
    void AddPurse() const;  // the player's gold, behind its label
    // The styles choose by themselves: the first entry, and the next when the chosen one goes.
    void AddList(CGmListMaker makeRow, uint32_t styles = CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR |
                                                         CTL_FRAMELIST_STYLE_SELECT_FIRST) const;
    void AddInventory(const VnPlayerInventory& inventory) const;  // takes the place of AddList
    void AddDetail(const FrameRecipe& recipe, std::u16string_view name = u"Detail") const;
    void AddButtons(const VnAction& action);  // the main button and the exit
    void AddExit() const;                     // the exit alone

    // Layout for pages without a form: the list over the detail. In a low window the list hides the detail.
    static constexpr float DETAIL_GAP = 8;  // between them
    void PlaceList(CFrameMargins& margins, float detailHeight, float leastListHeight) const;

    uint32_t GetChosen() const { return m_chosen; }
    bool IsWaiting() const { return m_sentCount != 0; }
    // Whether the main button's command awaits its answer. A page that sends other requests too overrides
    // this: the answer to a deal may come after the player has given it up.
    virtual bool IsDealing() const { return IsWaiting(); }
    // Sends another request than the main button's. Its answer calls Settle or, with sound and OnDone,
    // Succeed.
    void Send(const std::function<bool()>& send);
    void Settle();
    // Stops waiting for a request. Answers come in order, so a later one asks TakeForgotten first whether it
    // answers that request.
    void Forget();
    bool TakeForgotten() { return m_forgottenCount && m_forgottenCount--; }
    void Succeed();
    void ShowRefusal(CodedView why) const;
    void Refresh();

private:
    bool CanPress() const { return (m_action.isRepeatable || !IsWaiting()) && CanAct(); }
    void Press();
    void OnRequest();
    void Choose();

    bool m_isBuilt = false;
    ECharTransaction m_service = {};
    VnAction m_action = {};
    uint32_t m_chosen = 0;
    CodedString m_question;
    uint32_t m_sentCount = 0;  // answers that are still to come
    uint32_t m_forgottenCount = 0;
    CGmRequest m_request{[this] { OnRequest(); }};
};

TextId VnGetTransactionErrorText(ECharTransaction service, uint32_t error);
