// The window in which the player chooses what to salvage from an item: one of its upgrades, or materials.
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/ControlArt/Assets.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

// One of the choices: an upgrade or materials. The parameter is the upgrade; for materials it is 0, or the
// stack that they are won from.
class CSalvageOption final : public CFrameClass {
    enum { PICTURE, EFFECT, NAME };

public:
    static FrameRecipe Base() { return GmCtlRowProc(); }

    void OnFrameCreate(ItemId item) {
        if (ItemCliValidate(item)) {
            FrameSendMsg(FrameIgnoreMouse(Create(PICTURE, InvSlotProc())), INV_SLOT_MSG_SET_ITEM, item);
            FrameSetTip(m_frame, 0, GmTipItemProc({{item}}));
        } else {
            Create(PICTURE, CtlImageListProc({UiArtGetImages<PICTURE_SALVAGE>(), SALVAGE_MATERIALS}));
        }
        const bool isUpgrade = ItemCliValidate(item) && !(ItemCliGetData(item).flags & ITEM_FLAG_STACKABLE);
        if (!isUpgrade) return AddTitle(TextEncodeId(TEXT_SALVAGE_MATERIALS));
        const ItemTexts texts = ItemCliGetTexts(item, ITEM_NAME_COLORED);
        AddTitle(texts.name);
        if (!texts.tooltip.IsEmpty()) AddText(EFFECT, texts.tooltip);
    }

    void OnMessage(FrameMsg& msg) override {
        const auto mark = [&](bool isSelected) {
            if (FrameHasClass(Child(PICTURE), InvSlotProc))
                FrameSendMsg(Child(PICTURE), INV_SLOT_MSG_SET_STYLE,
                             isSelected ? INV_PLACE_CURRENT_BAG : INV_PLACE_PLAIN);
        };
        msg.On(CTL_ITEM_MSG_SELECT, [&] { mark(true); });
        msg.On(CTL_ITEM_MSG_DESELECT, [&] { mark(false); });
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame) / 2;
        margins.Shrink(gap / 2, FRAME_MARGINS_EDGES);
        margins.Place(Child(PICTURE), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(39), FrameExactly(48)});
        margins.Shrink(gap, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(NAME));
        margins.PlaceRow(Child(EFFECT));
    }

private:
    static constexpr uint32_t SALVAGE_MATERIALS = 3;

    FrameId AddText(uint32_t code, CodedView text) const {
        return FrameIgnoreMouse(Create(code, CtlTextMlProc(CodedString(text)), FRAME_STYLE_MEASURED));
    }
    void AddTitle(CodedView text) const { FrameSetTextStyle(AddText(NAME, text), TEXT_STYLE_HEADER1); }
};
constinit const TFrameProc<ItemId> InvSalvageOptionProc = FrameProcOf<CSalvageOption>("InvSalvageOption");

class CSalvage final : public CUiPanel {
    enum { WARNING, CANCEL, SALVAGE, DESCRIPTION, QUESTION, OPTIONS, PICTURE };
    static constexpr uint32_t MATERIALS = ITEM_UPGRADE_SLOTS;  // the choice after the upgrades
    static constexpr float WIDTH = 340;

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const GmSalvage& salvage) {
        m_salvage = salvage;
        const ItemId target = salvage.offer.item;
        m_isStack = ItemCliValidate(target) && ItemCliGetQuantity(target) > 1;
        AddMarkup(QUESTION, TEXT_ID_EMPTY);
        AddSelectList(OPTIONS, FRAME_STYLE_MEASURED);
        Create(PICTURE, CtlImageListProc({UiArtGetImages<PICTURE_MESSAGE_ICONS>(), 0}), FRAME_STYLE_MEASURED);
        if (ShowsDescription(target)) AddMarkup(DESCRIPTION, TEXT_ID_EMPTY, {.styles = FRAME_STYLE_MEASURED});
        AddButton(SALVAGE, TEXT_DLG_SALVAGE);
        AddButton(CANCEL, TEXT_CANCEL);
        AddOptions(target);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_DELETED, UI_MSG_SALVAGE_OFFER,
                         UI_MSG_SALVAGE_DONE, UI_MSG_SALVAGE_FAILED, UI_MSG_SALVAGE_CANCELLED);
    }

    void OnFrameDestroy() override {
        if (!m_isStack) FrameBroadcastMsg(UI_MSG_ITEM_USE_TARGET, {});
    }
    // Every way to close the window tells the server.
    void OnFrameClose(bool& refuse) override {
        refuse = true;
        Cancel();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) {
            if (gone.item == m_salvage.use.kit) FrameDestroy(m_frame);
        });
        msg.On(UI_MSG_ITEM_DELETED, [&](ItemId item) {
            if (item == m_salvage.offer.item && !m_request.IsWaiting()) Cancel();
        });
        msg.On(UI_MSG_SALVAGE_OFFER, [&] { m_request.End(); });
        msg.On(UI_MSG_SALVAGE_DONE, [&] { m_request.End(); });
        msg.On(UI_MSG_SALVAGE_FAILED, [&] { m_request.End(); });
        msg.On(UI_MSG_SALVAGE_CANCELLED, [&] { m_request.End(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(OPTIONS, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t option) { Describe(option); });
        notify.On(SALVAGE, CTL_BTN_NOTIFY_CLICKED, [&] { Salvage(); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { Cancel(); });
        notify.On(WARNING, DLG_MSG_NOTIFY_YES, [&] { SalvageMaterials(); });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure({std::min(available.x, WIDTH), available.y}, desired);
    }
    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame) / 2;
        margins.PlaceRow(Child(QUESTION));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(SALVAGE)}, gap);
        margins.PlaceRow(Child(OPTIONS));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        if (FrameIsShown(Child(PICTURE))) {
            margins.Place(Child(PICTURE), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
                          {FrameExactly(32), FrameExactly(32)});
            margins.Shrink(gap, FRAME_MARGINS_LEFT);
        }
        margins.PlaceRow(Child(DESCRIPTION));
    }

private:
    // There is no description for armour that a hero wears.
    static bool ShowsDescription(ItemId target) {
        if (!ItemCliValidate(target)) return false;
        return ItemCliGetEquipSlot(target) == ITEM_EQUIP_NONE ||
               ItemCliGetEquipSlot(target) <= ITEM_EQUIP_SECONDARY_HAND ||
               ItemCliGetInventoryOf(target) == ItemCliGetPlayerInventoryId();
    }
    bool IsKitForUpgrades() const {
        return ItemCliValidate(m_salvage.use.kit) &&
               ItemCliGetTool(m_salvage.use.kit) == ITEM_TOOL_SALVAGE_UPGRADES;
    }

    void AddOptions(ItemId target) {
        const FrameId list = Child(OPTIONS);
        std::optional<uint32_t> first;
        for (uint32_t place = 0; place < ITEM_UPGRADE_SLOTS; ++place) {
            const ItemId upgrade = m_salvage.offer.components[place];
            if (!ItemCliValidate(upgrade)) continue;
            CtlFrameListAddItem(list, 0, place, InvSalvageOptionProc(upgrade));
            if (!first) first = place;
        }
        m_hasUpgrades = first.has_value();
        if (ItemCliValidate(target)) {
            if (GmItemHasMaterials(target) && !IsKitForUpgrades()) {
                const bool isStackable = ItemCliGetData(target).flags & ITEM_FLAG_STACKABLE;
                CtlFrameListAddItem(list, 0, MATERIALS, InvSalvageOptionProc(isStackable ? target : 0));
                if (!first) first = MATERIALS;
            }
            const auto question = m_isStack       ? TEXT_SALVAGE_STACK
                                  : m_hasUpgrades ? TEXT_SALVAGE_WHAT
                                                  : TEXT_SALVAGE_ALL;
            CtlTextMlSetCodedText(Child(QUESTION),
                                  TextEncodeId(question, ItemCliGetName(target, ITEM_NAME_FULL)));
        }
        if (first) CtlFrameListSelect(list, *first);
        Describe(first.value_or(MATERIALS));
    }

    // The percentage of cases in which the item is destroyed.
    uint32_t GetRisk() const {
        if (IsKitForUpgrades()) return 0;
        constexpr uint32_t titlesOfFinders[] = {45, 46};
        float skill = 0;
        for (const uint32_t title : titlesOfFinders)
            if (const CharTitleProgress& progress = CharCliTitleGet(title).progress; progress.value)
                skill += static_cast<float>(CharCliTitleGetTier(progress.tier).value);
        return static_cast<uint32_t>(std::max((0.5 - 0.03 * skill) * 100, 0.0));
    }

    void Describe(uint32_t option) {
        m_option = option;
        const ItemId target = m_salvage.offer.item;
        FrameShow(Child(PICTURE), option == MATERIALS);
        if (Child(DESCRIPTION) && ItemCliValidate(target))
            CtlTextMlSetCodedText(
                Child(DESCRIPTION),
                option == MATERIALS
                    ? TextEncodeId(TEXT_SALVAGE_LOSES_ITEM)
                    : TextEncodeId(TEXT_SALVAGE_RISK, GetRisk(), ItemCliGetName(target, ITEM_NAME_COLORED)));
        FrameInvalidateLayout(m_frame);
        FrameInvalidateSize(m_frame);
    }

    void Salvage() {
        if (m_option != MATERIALS) {
            if (!ItemCliValidate(m_salvage.offer.components[m_option])) return;
            ItemCliSalvageComponent(m_option);
            return FrameDestroy(m_frame);
        }
        if (!m_hasUpgrades) return SalvageMaterials();
        UiQuestionShow(m_frame, WARNING, TextEncodeId(TEXT_SALVAGE_LOSES_UPGRADES));
    }
    // A stack stays in this window, with more to salvage.
    void SalvageMaterials() {
        if (m_isStack) m_request.Begin();
        ItemCliSalvageMaterials();
        if (!m_isStack) FrameDestroy(m_frame);
    }
    void Cancel() {
        ItemCliSalvageCancel();
        FrameDestroy(m_frame);
    }

    GmSalvage m_salvage = {};
    uint32_t m_option = MATERIALS;
    bool m_hasUpgrades = false, m_isStack = false;
    CGmRequest m_request{[this] { FrameEnable(m_frame, !m_request.IsWaiting()); }};
};

}  // namespace

constinit const TFrameProc<GmSalvage> InvSalvageProc = FrameProcOf<CSalvage>("InvSalvage");
