// A trainer's page. Each skill costs a skill point and, the more the character has learned, the more gold.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/FrameForm.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/CharMerchantCodes.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"

namespace {

CodedView NameProfession(ECharProfession profession) {
    return TextEncodeId(ConstCharGetProfessionName(profession));
}

// What the player can't pay stands in the colour of warnings.
CodedString FormatCost(uint32_t gold, uint32_t skillPoints) {
    CodedString cost;
    const auto add = [&](CodedView part, bool canPay) {
        TextAppendCoded(cost, canPay ? part : TextEncodeId(TEXT_IN_WARNING_COLOR, part));
    };
    add(TextEncodeId(TEXT_VN_SKILL_POINTS, skillPoints),
        CharCliGetStat(CHAR_STAT_SKILL_POINTS) >= skillPoints);
    TextAppendCoded(cost, TextEncodeId(TEXT_ID_SEPARATOR));
    add(ItemFormatGold(gold, true), ItemCliGetGold() >= gold);
    return cost;
}

class CLearnSkill final : public CVnPage {
    static constexpr uint32_t POINTS_NEEDED = 1;
    enum : uint32_t { SKILLS_OFFERED = FIRST_OWN, COST };

    void Build(const VnServiceParam& offer) override {
        const AgentId own = CharCliAgentGetControlled();
        const FrameId list = Create(SKILLS_OFFERED, GmCtlSkListProc(), 0, u"ListStock");
        FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SET_USER, own);
        FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SET_PREF_TYPE, SKILL_LIST_PREF_TRAINER);
        for (const VnSkillOffer& skill : offer.skills)
            FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_ADD, GetEntry(skill.skill, skill.flag));

        const CodedView primary = NameProfession(CharCliAgentGetPrimaryProfession(own));
        const ECharProfession secondary = CharCliAgentGetSecondaryProfession(own);
        FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SET_CAPTION,
                     secondary && secondary < CHAR_PROFESSIONS
                         ? TextEncodeId(TEXT_VN_LEARN_FOR_BOTH, primary, NameProfession(secondary))
                         : TextEncodeId(TEXT_VN_LEARN_FOR_ONE, primary));
        AddMarkup(COST, TEXT_ID_EMPTY, {.color = UI_COLOR_TEXT, .name = u"TxtCost"});
        AddButtons({TEXT_VN_LEARN, u"BtnAccept", SOUND_BOUGHT});
        FrameSetForm(m_frame, u"VnLearnSkill");
        FrameRegisterMsg(m_frame, UI_MSG_PROFESSIONS_CHANGED, UI_MSG_SKILL_GAINED, UI_MSG_CHAR_STAT_CHANGED);
    }

    static constexpr uint32_t LEARNED = GmSkListEntry::DIMMED | GmSkListEntry::KNOWN;

    // A skill that may stand on a bar twice can be learned again.
    static GmSkListEntry GetEntry(uint32_t skill, bool isUnlocked) {
        const bool isLearned =
            CharCliSkillGetCopyCount(skill) && !(ConstSkillGetData(skill).flags & SKILLFLAG_MAY_REPEAT);
        return {GmSkGetShown(skill), (isLearned ? LEARNED : 0) | (isUnlocked ? GmSkListEntry::UNLOCKED : 0)};
    }

    GmSkListEntry GetSelected() const {
        return FrameSendMsg(Child(SKILLS_OFFERED), GM_CTL_SKILL_LIST_MSG_GET_SELECTION);
    }
    static uint32_t GetPrice() {
        const uint32_t free = CharCliGetStat(CHAR_STAT_SKILL_POINTS),
                       earned = CharCliGetStat(CHAR_STAT_SKILL_POINTS_EARNED);
        return CharDataGetPriceStep(earned - std::min(free, earned));
    }

    bool CanAct() const override {
        const GmSkListEntry selected = GetSelected();
        return selected.skill && !(selected.flags & GmSkListEntry::KNOWN) && GetPrice() <= ItemCliGetGold() &&
               CharCliGetStat(CHAR_STAT_SKILL_POINTS) >= POINTS_NEEDED;
    }
    // A lesson ends when the skill has come.
    bool IsDealing() const override { return false; }
    bool Act() override {
        m_lesson = GmSkGetStored(GetSelected().skill);
        return CharCliDialogReply(m_lesson | CHAR_LEARN_SKILL);
    }
    void ShowState() override {
        CtlTextMlSetCodedText(Child(COST),
                              TextEncodeId(TEXT_VN_LEARN_COST, FormatCost(GetPrice(), POINTS_NEEDED)));
    }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        notify.On(SKILLS_OFFERED, GM_CTL_SKILL_LIST_NOTIFY_SELECTED, [&] { Refresh(); });
    }

    void OnPageMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_SKILL_GAINED, [&](const CharSkillCopy& gained) { OnGained(gained.skill); });
        msg.On(UI_MSG_PROFESSIONS_CHANGED, [&](const UiProfessions& now) {
            if (now.agent == CharCliAgentGetControlled()) FrameNotify(m_frame, VN_PAGE_NOTIFY_CLOSE);
        });
        // Shows also refusals that answer no request of this page.
        msg.On(UI_MSG_VENDOR_TRANSACT_FAILED, [&](const UiMerchantFailure& failure) {
            if (failure.service == CHAR_TRANSACTION_LEARN_SKILL && !IsWaiting())
                ShowRefusal(TextEncodeId(VnGetTransactionErrorText(failure.service, failure.error)));
        });
    }

    void OnGained(uint32_t skill) {
        const FrameId list = Child(SKILLS_OFFERED);
        const uint32_t shown = GmSkGetShown(skill);
        if (FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_GET_COPY_COUNT, shown)) {
            const bool wasSelected = GetSelected().skill == shown;
            FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_REMOVE, shown);
            FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_ADD, {shown, LEARNED});
            if (wasSelected) FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SELECT, shown);
        }
        if (IsWaiting() && skill == m_lesson) Succeed();
    }

    uint32_t m_lesson = 0;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnLearnSkillProc = FrameProcOf<CLearnSkill>("VnLearnSkill");
