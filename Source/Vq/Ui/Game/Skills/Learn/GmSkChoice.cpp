// The two dialogs in which the player chooses one skill from a list: from fallen bosses, and for a tome.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Text/Assets.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Skills/Learn/Assets.h"
#include "Vq/Ui/Game/Skills/Learn/GmSkLearn.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"

namespace {

CodedView NameProfession(ECharProfession profession) {
    return TextEncodeId(ConstCharGetProfessionName(profession));
}

class CSkChoice : public CUiPanel {
public:
    CSkChoice(float leastButtonWidth, bool hasGapAboveButtons)
        : m_leastButtonWidth(leastButtonWidth), m_hasGapAboveButtons(hasGapAboveButtons) {}

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, GM_CTL_SKILL_LIST_NOTIFY_SELECTED, [&](const GmSkListEntry& entry) {
            FrameEnable(Child(CONFIRM), entry.skill && !(entry.flags & entry.KNOWN));
        });
        notify.On(CONFIRM, CTL_BTN_NOTIFY_CLICKED, [&] {
            Choose(GetSelected());
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float gap = std::round(FrameGetFontHeight(m_frame) / 2);
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(CONFIRM)}, gap, FrameAtLeast(m_leastButtonWidth),
                         m_hasGapAboveButtons ? gap : 0);
        margins.PlaceRow(Child(MESSAGE));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        PlaceAboveList(margins, gap);
        margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    }

protected:
    enum { CONFIRM, CANCEL, LIST, MESSAGE, FIRST_OWN };

    virtual void Choose(uint32_t skill) const = 0;
    virtual void PlaceAboveList(CFrameMargins&, float /*gap*/) const {}

    void CreateChildren(TextId confirm, TextId cancel, ESkillListPrefType prefType, CodedView caption) const {
        AddButton(CONFIRM, confirm, {.styles = FRAME_STYLE_DISABLED});
        AddButton(CANCEL, cancel);
        AddText(MESSAGE, CodedView());
        const FrameId list = Create(LIST, GmCtlSkListProc());
        FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SET_USER, CharCliAgentGetControlled());
        FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SET_PREF_TYPE, prefType);
        FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SET_CAPTION, caption);
    }

    void Fill(std::span<const uint32_t> skills) const {
        const uint32_t selected = GetSelected();
        FrameSendMsg(Child(LIST), GM_CTL_SKILL_LIST_MSG_CLEAR);
        for (const uint32_t skill : skills) {
            const uint32_t flags =
                CharCliSkillGetCopyCount(skill) ? GmSkListEntry::DIMMED | GmSkListEntry::KNOWN : 0;
            FrameSendMsg(Child(LIST), GM_CTL_SKILL_LIST_MSG_ADD, {skill, flags});
        }
        FrameSendMsg(Child(LIST), GM_CTL_SKILL_LIST_MSG_SELECT, selected);
    }

    void Say(CodedView message) const { CtlTextSetCodedText(Child(MESSAGE), message); }

private:
    uint32_t GetSelected() const {
        return FrameSendMsg(Child(LIST), GM_CTL_SKILL_LIST_MSG_GET_SELECTION).skill;
    }

    const float m_leastButtonWidth;
    const bool m_hasGapAboveButtons;
};

class CSkCapture final : public CSkChoice {
    enum { TITLE = FIRST_OWN, BOSSES };

public:
    CSkCapture() : CSkChoice(120, false) {}

    void OnFrameCreate(const UiSkillCapture& capture) {
        CreateChildren(TEXT_CAPTURE, TEXT_CAPTURE_CANCEL, SKILL_LIST_PREF_CAPTURE, GetCaption());
        AddText(TITLE, TEXT_CAPTURE_BOSSES, {.textStyle = TEXT_STYLE_HEADER2});
        const FrameId bosses = Create(BOSSES, CtlFrameListProc(), FRAME_STYLE_PARENT_LAYOUT);
        for (uint32_t code = 0; const AgentId boss : capture.bosses)
            CtlFrameListAddItem(bosses, 0, code++, CtlTextMlProc(CharCliAgentGetName(boss)));
        std::ranges::remove_copy(capture.skills, std::back_inserter(m_skills), SKILL_EMPTY);
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_SKILL_GAINED, UI_MSG_SKILL_CAPTURE_END);
    }

    void OnFrameClose(bool&) override { CharCliSkillCaptureCancel(); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_SKILL_GAINED, [&] { Refresh(); });
        msg.On(UI_MSG_SKILL_CAPTURE_END, [&] { FrameDestroy(m_frame); });
    }

private:
    static CodedView GetCaption() {
        const AgentId own = CharCliAgentGetControlled();
        const CodedView primary = NameProfession(CharCliAgentGetPrimaryProfession(own));
        const ECharProfession secondary = CharCliAgentGetSecondaryProfession(own);
        return secondary && secondary < CHAR_PROFESSIONS
                   ? TextEncodeId(TEXT_CAPTURE_FOR_BOTH, primary, NameProfession(secondary))
                   : TextEncodeId(TEXT_CAPTURE_FOR_ONE, primary);
    }

    void Choose(uint32_t skill) const override { CharCliSkillCapture(skill); }

    void PlaceAboveList(CFrameMargins& margins, float gap) const override {
        constexpr float INDENT = 20;
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(TITLE));
        CFrameMargins indented = margins;
        indented.Shrink(INDENT, FRAME_MARGINS_LEFT);
        margins.Shrink(indented.PlaceRow(Child(BOSSES)).Height() + 2 * gap, FRAME_MARGINS_TOP);
    }

    void Refresh() const {
        Fill(m_skills);
        Say(TextEncodeId(m_skills.empty()                                          ? TEXT_CAPTURE_NOTHING
                         : std::ranges::all_of(m_skills, CharCliSkillGetCopyCount) ? TEXT_CAPTURE_ALL_KNOWN
                                                                                   : TEXT_CAPTURE_CHOOSE));
    }

    std::vector<uint32_t> m_skills;
};

class CSkTome final : public CSkChoice {
public:
    CSkTome() : CSkChoice(100, true) {}

    void OnFrameCreate(const UiTomeOpen& tome) {
        m_tome = tome;
        CreateChildren(
            TEXT_TOME_LEARN, TEXT_CANCEL, SKILL_LIST_PREF_TOME,
            TextEncodeId(tome.isElite ? TEXT_TOME_ELITE : TEXT_TOME_PLAIN, NameProfession(tome.profession)));
        Say(TextEncodeId(TEXT_TOME_CHOOSE));
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_SKILL_GAINED, UI_MSG_SKILLS_RESET, UI_MSG_SKILL_COPY_REMOVED,
                         UI_MSG_UNLOCKED_SKILL_ADDED, UI_MSG_UNLOCKED_SKILLS, UI_MSG_PROFESSIONS_CHANGED,
                         UI_MSG_ITEM_OUT_OF_BAG);
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.Is(UI_MSG_SKILL_GAINED) || msg.Is(UI_MSG_SKILLS_RESET) || msg.Is(UI_MSG_SKILL_COPY_REMOVED) ||
            msg.Is(UI_MSG_UNLOCKED_SKILL_ADDED) || msg.Is(UI_MSG_UNLOCKED_SKILLS))
            Refresh();
        msg.On(UI_MSG_PROFESSIONS_CHANGED, [&](const UiProfessions& now) {
            if (now.agent == CharCliAgentGetControlled() && now.primary != m_tome.profession &&
                now.secondary != m_tome.profession)
                FrameDestroy(m_frame);
        });
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) {
            if (gone.item == m_tome.item) FrameDestroy(m_frame);
        });
    }

private:
    void Choose(uint32_t skill) const override {
        if (ItemCliValidate(m_tome.item)) ItemCliUseTome(m_tome.item, skill);
    }

    void Refresh() const {
        TArray<uint32_t> skills;
        for (uint32_t id = SKILL_EMPTY + 1; id < SKILLS; ++id) {
            const SkillData& skill = ConstSkillGetData(id);
            if (AccountCliUnlockGetSkillBits().Test(id) && skill.profession == m_tome.profession &&
                static_cast<bool>(skill.flags & SKILLFLAG_ELITE) == m_tome.isElite)
                skills.Add(id);
        }
        Fill(skills);
    }

    UiTomeOpen m_tome = {};
};

}  // namespace

constinit const TFrameProc<UiSkillCapture> GmSkCaptureProc = FrameProcOf<CSkCapture>("GmSkCapture");
constinit const TFrameProc<UiTomeOpen> GmSkTomeProc = FrameProcOf<CSkTome>("GmSkTome");
