// Salvaging items, and fitting upgrades to them.
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Event/Event.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"

namespace {

class CKits {
public:
    explicit CKits(IGmView& view) : m_view(view) {
        ListenToSalvage();
        ListenToUpgrades();
    }

private:
    const std::array<GmChildCode, 3> QUESTIONS = {DLG_SALVAGE, CONTROL_CONFIRM_SALVAGE,
                                                  CONTROL_CONFIRM_SALVAGE_MORE};

    void ListenToSalvage() {
        m_view.On(UI_MSG_ITEM_USE_TARGET, [this](const UiSalvageTarget& use) { OnSalvageUse(use); });
        m_view.On(UI_MSG_SALVAGE_OFFER, [this](const UiItemOffer& offer) { OnSalvageOffer(offer); });
        m_view.On(UI_MSG_SALVAGE_CLOSE, [this] {
            m_view.CloseDialog(DLG_SALVAGE);
            EndSalvage();
        });
        m_view.On(UI_MSG_SALVAGE_CANCELLED, [this] { EndSalvage(); });
        m_view.On(UI_MSG_SALVAGE_DONE, [this] { OnSalvaged(); });
        m_view.On(UI_MSG_SALVAGE_FAILED, [this] { OnSalvaged(); });
        m_view.On(CONTROL_CONFIRM_SALVAGE, DLG_MSG_NOTIFY_YES, ItemCliSalvageMaterials);
        m_view.On(CONTROL_CONFIRM_SALVAGE_MORE, DLG_MSG_NOTIFY_YES, ItemCliSalvageContinue);
        for (const uint32_t box : {CONTROL_CONFIRM_SALVAGE, CONTROL_CONFIRM_SALVAGE_MORE})
            m_view.On(box, DLG_MSG_NOTIFY_NO, ItemCliSalvageCancel);
        for (const GmChildCode question : QUESTIONS)
            m_view.On(question, FRAME_NOTIFY_DESTROYED, [this] { AwaitSalvage(); });
    }

    void ListenToUpgrades() {
        m_view.On(UI_MSG_UPGRADE_REQUEST, [this](const UiUpgradeRequest& request) {
            if (!ItemCliGetInventoryOf(request.target)) return;
            // Closed first, since the server forgets the last request when it gets a new one.
            m_view.CloseDialog(DLG_INV_UPGRADE);
            m_upgrade = {request, 0};
            ItemCliSelectUpgradeTarget(ItemCliGetInventoryOf(request.target), request.target);
        });
        m_view.On(UI_MSG_UPGRADE_OFFER, [this](const UiItemOffer& offer) {
            const UiUpgradeRequest& request = m_upgrade.request;
            m_upgrade.preview = offer.item;
            ItemCliValidate(request.upgrade) ? ItemCliApplyUpgrade(request.outcome, request.upgrade)
                                             : ItemCliUpgradeCancel();
        });
        m_view.On(UI_MSG_UPGRADE_READY, [this] {
            if (!ItemCliValidate(m_upgrade.request.target)) return ItemCliUpgradeCancel();
            m_view.OpenDialog(DLG_INV_UPGRADE, m_upgrade);
        });
        m_view.On(UI_MSG_UPGRADE_CLOSE, [this] { m_view.CloseDialog(DLG_INV_UPGRADE); });
    }

    // The server salvages one item at a time. The next use waits until the last has ended; otherwise their
    // answers could be confused.
    void OnSalvageUse(const UiSalvageTarget& use) {
        // An empty use means that the window has closed. Its entry stays until the server has ended the
        // salvage.
        if (!use.kit && !m_uses.IsEmpty()) m_uses[0] = {};
        if (use.kit && m_uses.Add(use) == 0) BeginSalvage();
    }
    void BeginSalvage() {
        for (; !m_uses.IsEmpty(); m_uses.RemoveAt(0)) {
            const auto [target, kit] = m_uses[0];
            const InventoryId inventory =
                ItemCliValidate(kit) && ItemCliValidate(target) ? ItemCliGetInventoryOf(target) : 0;
            if (!inventory) continue;
            ItemCliSalvageItem(inventory, kit, target);
            return AwaitSalvage();
        }
        m_patience.reset();
    }
    void EndSalvage() {
        if (m_uses.IsEmpty()) return;
        m_uses.RemoveAt(0);
        BeginSalvage();
    }
    // A use also ends when the server doesn't answer, but not while the player is being asked.
    void AwaitSalvage() {
        constexpr float patienceSeconds = 15;
        m_patience = EventTimerAdd(patienceSeconds, [this] {
            const auto isOpen = [&](GmChildCode question) { return m_view.children.Has(question); };
            if (std::ranges::none_of(QUESTIONS, isOpen)) m_uses.Clear();
        });
    }

    void OnSalvaged() {
        ItemCliSalvageContinue();
        // As long as the kit lasts, the server doesn't say for a stack that the salvage has ended, since
        // there may be more to come.
        const auto [target, kit] = m_uses.IsEmpty() ? UiSalvageTarget() : m_uses[0];
        if (!m_view.children.Has(DLG_SALVAGE) && ItemCliValidate(kit) && ItemCliValidate(target) &&
            ItemCliGetData(target).flags & ITEM_FLAG_STACKABLE)
            EndSalvage();
    }

    void OnSalvageOffer(const UiItemOffer& offer) const {
        const UiSalvageTarget use = m_uses.IsEmpty() ? UiSalvageTarget() : m_uses[0];
        if (!ItemCliValidate(offer.item) || !ItemCliValidate(use.kit)) return ItemCliSalvageCancel();
        const uint32_t flags = ItemCliGetData(offer.item).flags;
        const bool hasUpgrades = flags & ITEM_FLAGS_UPGRADED,
                   isPrecious = flags & (ITEM_FLAG_RARE | ITEM_FLAG_UNCOMMON),
                   yieldsMaterialsOnly = ItemCliGetTool(use.kit) == ITEM_TOOL_SALVAGE;
        if (!hasUpgrades && !GmItemHasMaterials(offer.item)) {
            CommCliPostCodedText(COMM_TYPE_ERROR, TextEncodeId(TEXT_CANNOT_SALVAGE));
            return ItemCliSalvageCancel();
        }
        const auto ask = [&](GmChildCode box, auto question) {
            m_view.Ask(box, TextEncodeId(question, ItemCliGetName(offer.item, 0)),
                       DLG_MSG_STYLE_ICON_WARNING | FRAME_STYLE_LEAVES_KEYS);
        };
        if (!isPrecious && (!hasUpgrades || yieldsMaterialsOnly))
            ItemCliSalvageMaterials();
        else if (yieldsMaterialsOnly)
            ask(CONTROL_CONFIRM_SALVAGE, TEXT_SALVAGE_PRECIOUS);
        else if (flags & ITEM_FLAG_UNIDENTIFIED)
            ask(CONTROL_CONFIRM_SALVAGE_MORE, TEXT_SALVAGE_UNIDENTIFIED);
        else
            m_view.OpenDialog(DLG_SALVAGE, GmSalvage{offer, use});
    }

    IGmView& m_view;
    TArray<UiSalvageTarget> m_uses;  // the first is under way
    EventTimer m_patience;
    GmUpgrade m_upgrade = {};
};

}  // namespace

std::shared_ptr<void> GmKitsJoin(IGmView& view) { return std::make_shared<CKits>(view); }
