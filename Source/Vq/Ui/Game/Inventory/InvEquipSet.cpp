// The window in which the player chooses which of the four weapon sets the weapon bar shows.
#include "Engine/Frame/FrameForm.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"

namespace {

class CEquipSet final : public CUiPanel {
    enum : uint32_t { TEXT, CHECK_FIRST };
    static constexpr std::u16string_view CHECKS[ITEM_PLAYER_EQUIP_SETS] = {u"CheckF1", u"CheckF2", u"CheckF3",
                                                                           u"CheckF4"};

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate() {
        AddText(TEXT, TEXT_WEAPON_SETS_SHOWN, {.name = u"Text"});
        for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
            CtlBtnSetChecked(
                Create(CHECK_FIRST + set, UiCtlBtnProc(CodedString(TextEncodeId(TEXT_WEAPON_SET, set + 1))),
                       CTL_BTN_STYLE_CHECK, CHECKS[set]),
                PrefGetFlag(GetPref(set)));
        FrameSetForm(m_frame, u"Inventory-EquipSet");
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
            notify.On(CHECK_FIRST + set, CTL_BTN_NOTIFY_CLICKED,
                      [&] { PrefSetFlag(GetPref(set), CtlBtnIsChecked(notify.frame)); });
    }

private:
    static EPrefFlag GetPref(uint32_t set) { return EPrefFlag{PREF_FLAG_WEAPON_SET_1 + set}; }
};

}  // namespace

constinit const TFrameProc<> InvEquipSetProc = FrameProcOf<CEquipSet>("InvEquipSet");
