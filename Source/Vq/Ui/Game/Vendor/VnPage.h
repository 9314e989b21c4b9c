// The base of a merchant's pages: a main button with what it sends, the way out, and a list beside whatever
// it has selected, shown large. A page says what it offers, when its button works and what that sends. The
// base waits for the answers, shows refusals and plays the sound. On the interactive thread.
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
// It joins the window by its row in VnFrame.cpp.
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Vendor/VnPlayerInventory.h"
#include "Vq/Ui/Msg/UiMsgVendor.h"

// To all pages, when the player has turned to another.
inline constexpr TFrameMsg<> VN_PAGE_MSG_TAB_CHANGED{84};
// Closes the window.
inline constexpr TFrameNotify<> VN_PAGE_NOTIFY_CLOSE{7};

// A detail has this style, so that the class of the list's rows can serve as one.
constexpr uint32_t VN_DETAIL_STYLE = 0x1000;
// What the list has selected, by its id; 0 for nothing. The page hides the detail then.
inline constexpr TFrameMsg<uint32_t> VN_DETAIL_MSG_SHOW{89};
// Something that the main button goes by has changed.
inline constexpr TFrameNotify<> VN_DETAIL_NOTIFY_CHANGED{10};

struct VnAction {
    TextId caption;
    std::u16string_view name;  // of the main button, for the form
    FilePath doneSound;
    bool isRepeatable = false;  // also before the last one has been answered
};

class CVnPage : public CUiPanel {
public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const VnServiceParam& offer);
    void OnFrameNotify(FrameNotifyMsg& notify) final;
    void OnMessage(FrameMsg& msg) final;

protected:
    enum : uint32_t { ACT, EXIT, LIST, DETAIL, HELP, QUESTION, REFUSAL, FIRST_OWN };  // child codes

    // The offer's lists and texts are only lent.
    virtual void Build(const VnServiceParam& offer) = 0;
    // What AddList lists, as often as it is told to refresh.
    virtual void List(TArray<GmCtlGroup>& /*groups*/) {}
    // Is asked anew after all news, so it may go by anything.
    virtual bool CanAct() const = 0;
    // An empty question: nothing has to be confirmed first.
    virtual CodedView GetQuestion() const { return {}; }
    // Makes the child QUESTION. A page whose own dialog isn't answered by yes or no calls Confirm.
    virtual void Ask(CodedView question) const;
    void Confirm();
    // Sends the command. Returns whether it was sent.
    virtual bool Act() = 0;
    virtual CodedView GetRefusal(uint32_t error) const;
    // Whatever else goes by the same as the main button.
    virtual void ShowState() {}
    virtual void OnChosen() {}
    virtual void OnDone() {}
    virtual void OnRefused(uint32_t /*error*/) {}
    virtual void OnUnanswered() {}
    virtual void OnPageNotify(FrameNotifyMsg&) {}
    virtual void OnPageMessage(FrameMsg&) {}

    void AddHelp(TextId text) const;
    void AddPurse() const;  // what the player carries, behind its label
    void AddList(CGmListMaker makeRow) const;
    void AddInventory(const VnPlayerInventory& inventory) const;  // in the list's place
    void AddDetail(const FrameRecipe& recipe, std::u16string_view name = u"Detail") const;
    void AddButtons(const VnAction& action);  // the main one, and the way out
    void AddExit() const;                     // alone

    // For pages without a form: the bottom row, and then the list over the detail in what is left. In a low
    // window the list gets all of that.
    void PlaceButtons(CFrameMargins& margins) const;
    void PlaceList(CFrameMargins& margins, float detailHeight, float leastListHeight) const;

    uint32_t GetChosen() const { return m_chosen; }
    bool IsWaiting() const { return m_sentCount != 0; }
    // Whether it is the main button's command that hasn't been answered. A page that also asks for other
    // things tells them apart, since the end of a deal may come after it has been given up.
    virtual bool IsDealing() const { return IsWaiting(); }
    // For what else it sends: the answer ends the waiting by one of the next three.
    void Send(const std::function<bool()>& send);
    void Settle();
    // Its answer may still come, and is told apart from later ones by this: they come in their order.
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
    uint32_t m_sentCount = 0;  // how many answers are still to come
    uint32_t m_forgottenCount = 0;
    CGmRequest m_request{[this] { OnRequest(); }};
};

TextId VnGetTransactionErrorText(ECharTransaction service, uint32_t error);
