#include "Vq/Ui/Game/Skills/List/GmCtlSkMenu.h"

#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkListItem.h"
#include "Vq/Ui/Game/Skills/List/GmSkGrouping.h"

namespace {

struct Choice {
    ESkillMenu menu;
    uint32_t value;
    uint32_t sign;  // of PICTURE_SKILL_MENU_SIGNS
    TextId name, tip;
};

// The entries of all menus, in the order in which they are shown.
constexpr Choice CHOICES[] = {
    {SKILL_MENU_RARITY, 2, 2, TEXT_RARITY_ELITE, TEXT_RARITY_ELITE_TIP},
    {SKILL_MENU_RARITY, 1, 1, TEXT_RARITY_PLAIN, TEXT_RARITY_PLAIN_TIP},
    {SKILL_MENU_RARITY, 0, 0, TEXT_RARITY_ALL, TEXT_RARITY_ALL_TIP},
    {SKILL_MENU_KNOWN, false, 4, TEXT_KNOWN_HIDDEN, TEXT_KNOWN_HIDDEN_TIP},
    {SKILL_MENU_KNOWN, true, 3, TEXT_KNOWN_SHOWN, TEXT_KNOWN_SHOWN_TIP},
    {SKILL_MENU_SORT_METHOD, SKILL_LIST_SORT_BY_ATTRIBUTE, 5, TEXT_SORT_ATTRIBUTE, TEXT_SORT_ATTRIBUTE_TIP},
    {SKILL_MENU_SORT_METHOD, SKILL_LIST_SORT_BY_PROFESSION, 8, TEXT_SORT_PROFESSION,
     TEXT_SORT_PROFESSION_TIP},
    {SKILL_MENU_SORT_METHOD, SKILL_LIST_SORT_BY_TYPE, 10, TEXT_SORT_TYPE, TEXT_SORT_TYPE_TIP},
    {SKILL_MENU_SORT_METHOD, SKILL_LIST_SORT_BY_COST, 7, TEXT_SORT_COST, TEXT_SORT_COST_TIP},
    {SKILL_MENU_SORT_METHOD, SKILL_LIST_SORT_BY_ACTIVATION, 11, TEXT_SORT_ACTIVATION,
     TEXT_SORT_ACTIVATION_TIP},
    {SKILL_MENU_SORT_METHOD, SKILL_LIST_SORT_BY_RECHARGE, 9, TEXT_SORT_RECHARGE, TEXT_SORT_RECHARGE_TIP},
    {SKILL_MENU_SORT_METHOD, SKILL_LIST_SORT_BY_ELITE, 2, TEXT_SORT_ELITE, TEXT_SORT_ELITE_TIP},
    {SKILL_MENU_SORT_METHOD, SKILL_LIST_SORT_BY_CHAPTER, 6, TEXT_SORT_CHAPTER, TEXT_SORT_CHAPTER_TIP},
    {SKILL_MENU_VIEW_MODE, SKILL_LIST_VIEW_ROWS, 14, TEXT_VIEW_ROWS, TEXT_VIEW_ROWS_TIP},
    {SKILL_MENU_VIEW_MODE, SKILL_LIST_VIEW_SMALL, 13, TEXT_VIEW_SMALL, TEXT_VIEW_SMALL_TIP},
    {SKILL_MENU_VIEW_MODE, SKILL_LIST_VIEW_LARGE, 12, TEXT_VIEW_LARGE, TEXT_VIEW_LARGE_TIP},
    {SKILL_MENU_SEALED_DECK, true, 15, TEXT_SEALED_ALL, TEXT_SEALED_ALL_TIP},
    {SKILL_MENU_SEALED_DECK, false, 16, TEXT_SEALED_OWN, TEXT_SEALED_OWN_TIP},
};

constexpr GmCtlMenuLook LOOK = {
    .ground = {.sheet = PICTURE_SKILL_MENU_GROUNDS, .hovered = 1, .checked = 2, .disabled = 3},
    .signs = {.sheet = PICTURE_SKILL_MENU_SIGNS, .checked = 1, .disabled = 2},
    .signStep = 3,
    .size = {23, 23},
    .margin = 4};

class CSkMenu final : public CFrameClass {
    enum { MENU };

public:
    void OnFrameCreate(ESkillMenu menu) {
        m_menu = menu;
        Create(MENU, UiCtlDropMenuProc(GmCtlMenuFaceProc({LOOK})),
               FRAME_STYLE_FILL_PARENT | FRAME_STYLE_PARENT_SIZE);
        Show(0);
    }

    void OnFrameEnable(bool enable) override {
        FrameEnable(Child(MENU), enable);
        Show(m_value);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(MENU), available);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_SKILL_MENU_MSG_SET_VALUE, [&](uint32_t value) { Show(value); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] {
            for (const Choice& choice : CHOICES)
                if (choice.menu == m_menu)
                    UiCtlDropMenuAdd(Child(MENU), {.value = choice.value,
                                                   .icon = GmCtlMenuFaceProc({LOOK, choice.sign}),
                                                   .text = CodedString(TextEncodeId(choice.name))});
        });
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t value) {
            Show(value);
            FrameNotify(m_frame, GM_CTL_SKILL_MENU_NOTIFY_CHOSEN, value);
        });
    }

private:
    void Show(uint32_t value) {
        m_value = value;
        const Choice* shown = std::ranges::find_if(
            CHOICES, [&](const Choice& choice) { return choice.menu == m_menu && choice.value == value; });
        ASSERT(shown != std::end(CHOICES));
        UiCtlDropMenuSetValue(Child(MENU), shown->sign);
        const TextId tip = FrameIsEnabled(m_frame) ? shown->tip : TEXT_SKILL_MENU_DISABLED;
        FrameSetTip(UiCtlDropMenuGetButton(Child(MENU)), 0, UiTipTextProc(TextEncodeId(tip)));
    }

    ESkillMenu m_menu = {};
    uint32_t m_value = 0;
};

}  // namespace

constinit const TFrameProc<ESkillMenu> GmCtlSkMenuProc = FrameProcOf<CSkMenu>("GmCtlSkMenu");
