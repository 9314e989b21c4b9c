// The base of the pages on which the account unlocks things. Above the list stand the player's reward points,
// and buttons that choose what is listed; below it the price of the selected entry, and on some pages the
// unlocks that the account was granted.
//
//     class CUnlockItem final : public CVnUnlockPage {
//         void Build(const VnServiceParam&) override {
//             AddHelp(TEXT_UPGRADE_HELP);
//             AddFilter(SwordsBtnProc(), true);
//             AddList(UpgradeRowProc);
//             AddCosts({.leastList = 60});
//             AddCredits();
//             AddButtons({TEXT_UNLOCK, u"BtnUnlock", SOUND_UNLOCKED});
//         }
//         void ChooseFilter(uint32_t filter) override { CharCliDialogReply(filter | LIST_UPGRADES); }
//         VnUnlockPrice GetPrice() const override { return {VN_REWARD_WEAPON_UPGRADE, GetCost(GetChosen())}; }
//         bool Act() override { return CharCliDialogReply(GetChosen() | UNLOCK); }
//     };
//
// On the interactive thread.
#pragma once

#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnReward.h"

struct VnUnlockPrice {
    EVnReward kind = VN_REWARD_NONE;
    uint32_t points = 0;
};

class CVnUnlockPage : public CVnPage {
public:
    void OnFrameLayout(const FrameMsgLayout& layout) override;

protected:
    enum : uint32_t { POINTS = CVnPage::FIRST_OWN, COST, CREDITS, FIRST_FILTER };

    // VN_REWARD_NONE when nothing is chosen, or when it is unlocked already.
    virtual VnUnlockPrice GetPrice() const = 0;
    virtual void ChooseFilter(uint32_t /*filter*/) {}  // counted in the order of AddFilter

    bool CanAct() const override;
    void ShowState() override;
    void OnPageNotify(FrameNotifyMsg& notify) override;

    // The height of the detail, and the least that the list must keep for the detail to be shown.
    struct Heights {
        float detail = 0, leastList = 0;
    };
    void AddCosts(const Heights& heights);
    void AddCredits() const;  // what the account was granted
    void AddFilter(const FrameRecipe& button, bool isChosen);

private:
    Heights m_heights;
    uint32_t m_filterCount = 0;
};
