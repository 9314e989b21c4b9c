#include "Vq/Ui/Game/Looks/GmHairStyle.h"

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Looks/Assets.h"
#include "Vq/Ui/Game/Looks/LooksDoll.h"
#include "Vq/Ui/Game/Looks/StylistLook.h"
#include "Vq/Ui/Game/Looks/StylistPicker.h"
#include "Vq/Ui/Game/Merchant/Assets.h"

namespace {

constexpr struct {
    ECharAppearance slot;
    std::u16string_view name, labelName;
    TextId label;
} PICKERS[] = {
    {CHAR_APPEARANCE_HAIR, u"HairStylePicker", u"StyleLabel", TEXT_STYLIST_HAIR},
    {CHAR_APPEARANCE_HAIR_COLOR, u"HairColorPicker", u"ColorLabel", TEXT_STYLIST_HAIR_COLOR},
    {CHAR_APPEARANCE_FACE, u"FacePicker", u"FaceLabel", TEXT_STYLIST_FACE},
    {CHAR_APPEARANCE_SKIN_COLOR, u"SkinColorPicker", u"SkinColorLabel", TEXT_STYLIST_SKIN_COLOR},
};
constexpr uint32_t PICKER_COUNT = std::size(PICKERS);

class CHairStyle final : public CUiPanel {
    enum : uint32_t {
        APPLY,
        CANCEL,
        RANDOM,
        PREVIEW,
        SWITCH_SEX,
        SHOW_HELM,
        SIZE,
        SIZE_LABEL,
        COST,
        CONFIRM,
        FIRST_PICKER,
        FIRST_LABEL = FIRST_PICKER + PICKER_COUNT
    };

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate() {
        // An observer has no character, and the player's may not be built yet.
        const std::optional<CpsSummary> own = CpsGetSummary();
        if (!own || !CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, own->appearance))
            return FrameDestroy(m_frame);
        m_own = m_word = own->appearance;
        constexpr float height = 540;
        const bool isLow = FrameGetScreenSize().y < height;
        AddControls(isLow);
        FrameSetForm(m_frame, isLow ? u"GmView-HairLow" : u"GmView-Hair");
        FrameSendMsg(Child(PREVIEW), DOLL_MSG_SET_BACKGROUND_COLOR, {LOOKS_BACKGROUND_COLOR});
        FrameSendMsg(Child(PREVIEW), DOLL_MSG_SET_INTERACTION,
                     {.hasCursor = true, .zoomPreset = DOLL_PRESET_BUST});
        FrameSendMsg(Child(PREVIEW), DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BUST, true});
        ShowHelm(false);
        ShowChoices();
        Show(m_own);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (uint32_t i = 0; i < PICKER_COUNT; ++i)
            notify.On(FIRST_PICKER + i, STYLIST_NOTIFY_CHOSEN,
                      [&](uint32_t choice) { Show(StylistChoose(m_word, PICKERS[i].slot, choice)); });
        for (const auto* change : {&CTL_SLIDER_NOTIFY_CHANGED, &CTL_SLIDER_NOTIFY_RELEASED})
            notify.On(SIZE, *change, [&](int32_t size) {
                Show(StylistSetSize(m_word, static_cast<uint32_t>(size)), false);
            });
        notify.On(RANDOM, CTL_BTN_NOTIFY_CLICKED, [&] { Show(StylistChooseRandom(m_word)); });
        notify.On(SWITCH_SEX, CTL_BTN_NOTIFY_CLICKED, [&] {
            Show(StylistSwitchSex(m_word));
            ShowChoices();
        });
        notify.On(SHOW_HELM, CTL_BTN_NOTIFY_CLICKED, [&] { ShowHelm(CtlBtnIsChecked(Child(SHOW_HELM))); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
        notify.On(APPLY, CTL_BTN_NOTIFY_CLICKED, [&] {
            UiQuestionShow(m_frame, CONFIRM,
                           TextEncodeId(SwitchesSex() ? TEXT_STYLIST_CONFIRM_SEX : TEXT_STYLIST_CONFIRM));
        });
        notify.On(CONFIRM, DLG_MSG_NOTIFY_YES, [&] {
            CharCliSendAppearance(m_word);
            UiPlaySound(SOUND_BOUGHT);
            FrameDestroy(m_frame);
        });
    }

private:
    void AddControls(bool isLow) const {
        StylistPickerParams picker = {DOLL_PRESET_BUST};
        if (isLow) picker.optionSize = 70;
        for (uint32_t i = 0; i < PICKER_COUNT; ++i) {
            AddText(FIRST_LABEL + i, PICKERS[i].label, {.name = PICKERS[i].labelName});
            Create(FIRST_PICKER + i, GmStylistPickerProc(picker), 0, PICKERS[i].name);
        }
        Create(PREVIEW, LooksDollProc(CHAR_VISIBLE_IN_OUTPOST), DOLL_STYLE_BACKGROUND, u"Preview");
        Create(SHOW_HELM, UiCtlBtnProc(TextEncodeId(TEXT_STYLIST_SHOW_HELM)), CTL_BTN_STYLE_CHECK,
               u"CheckboxHelm");
        Create(SWITCH_SEX, UiCtlBtnProc(TextEncodeId(TEXT_STYLIST_SWITCH_SEX)), CTL_BTN_STYLE_CHECK,
               u"CheckboxGender");
        AddText(SIZE_LABEL, TEXT_STYLIST_SIZE, {.name = u"ScaleLabel"});
        Create(SIZE, UiCtlSliderProc({0, STYLIST_SIZES - 1}), 0, u"SizeSlider");
        AddText(COST, TEXT_STYLIST_COST, {.name = u"CostText"});
        AddButton(RANDOM, TEXT_VN_TABARD_RANDOM, {0, u"Random"});
        AddButton(APPLY, TEXT_STYLIST_APPLY, {0, u"Apply"});
        AddButton(CANCEL, TEXT_CANCEL, {0, u"Cancel"});
    }

    bool SwitchesSex() const { return CtlBtnIsChecked(Child(SWITCH_SEX)); }

    void Show(uint32_t chosen, bool fadesIn = true) {
        const uint32_t word = m_word = StylistFit(chosen);
        FrameSendMsg(Child(PREVIEW), DOLL_MSG_SET_APPEARANCE, word);
        if (fadesIn) FrameSendMsg(Child(PREVIEW), DOLL_MSG_FADE_IN);
        for (uint32_t i = 0; i < PICKER_COUNT; ++i)
            FrameSendMsg(Child(FIRST_PICKER + i), STYLIST_PICKER_MSG_SELECT,
                         CharDataAppearanceGet(PICKERS[i].slot, word));
        CtlSliderSetValue(Child(SIZE), static_cast<int32_t>(StylistGetSize(word)));
        FrameEnable(Child(APPLY), word != m_own);
        FrameShow(Child(COST), word != m_own);
        FrameSendMsg(Child(COST), CTLTEXT_MSG_SET_CODED_TEXT,
                     TextEncodeId(SwitchesSex() ? TEXT_STYLIST_COST_SEX : TEXT_STYLIST_COST));
    }

    // In each row of pictures the player's character differs only in that row's choice.
    void ShowChoices() const {
        const uint32_t base =
            StylistSetSize(StylistFit(SwitchesSex() ? StylistSwitchSex(m_own) : m_own), STYLIST_SIZE_USUAL);
        TArray<CpsSummary> looks;
        for (uint32_t i = 0; i < PICKER_COUNT; ++i) {
            const ECharAppearance slot = PICKERS[i].slot;
            const uint32_t word = slot == CHAR_APPEARANCE_HAIR_COLOR ? StylistShowHairColor(base) : base;
            looks.Clear();
            for (uint32_t choice = 0; choice < StylistGetCount(base, slot); ++choice)
                looks.Add({StylistChoose(word, slot, choice), {}});
            FrameSendMsg(Child(FIRST_PICKER + i), STYLIST_PICKER_MSG_SHOW, looks);
        }
    }

    void ShowHelm(bool isShown) const {
        constexpr uint32_t slots = 1u << ITEM_EQUIP_HELM | 1u << ITEM_EQUIP_COSTUME_HAT;
        FrameSendMsg(Child(PREVIEW), LOOKS_DOLL_MSG_LEAVE_SLOTS, isShown ? 0 : slots);
        FrameSendMsg(Child(PREVIEW), DOLL_MSG_FADE_IN);
    }

    uint32_t m_own = 0;
    uint32_t m_word = 0;  // the appearance that is shown and paid for
};

}  // namespace

constinit const TFrameProc<> GmHairStyleProc = FrameProcOf<CHairStyle>("GmHairStyle");
