// Taking items apart, and fitting upgrades to them.
#include "Engine/Dialog/DlgMsg.h"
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
    void ListenToSalvage() {
        m_view.On(UI_MSG_ITEM_USE_TARGET, [this](const UiSalvageTarget& use) { m_salvage = use; });
        m_view.On(UI_MSG_SALVAGE_OFFER, [this](const UiItemOffer& offer) { OnSalvageOffer(offer); });
        m_view.On(UI_MSG_SALVAGE_CLOSE, [this] { m_view.CloseDialog(DLG_SALVAGE); });
        m_view.On(UI_MSG_SALVAGE_DONE, ItemCliSalvageContinue);
        m_view.On(UI_MSG_SALVAGE_FAILED, ItemCliSalvageContinue);
        m_view.On(CONTROL_CONFIRM_SALVAGE, DLG_MSG_NOTIFY_YES, ItemCliSalvageMaterials);
        m_view.On(CONTROL_CONFIRM_SALVAGE_MORE, DLG_MSG_NOTIFY_YES, ItemCliSalvageContinue);
        for (const uint32_t box : {CONTROL_CONFIRM_SALVAGE, CONTROL_CONFIRM_SALVAGE_MORE})
            m_view.On(box, DLG_MSG_NOTIFY_NO, ItemCliSalvageCancel);
    }

    void ListenToUpgrades() {
        m_view.On(UI_MSG_UPGRADE_REQUEST, [this](const UiUpgradeRequest& request) {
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
            if (!ItemCliValidate(m_upgrade.request.target) || !m_view.OpenDialog(DLG_INV_UPGRADE, m_upgrade))
                ItemCliUpgradeCancel();
        });
        m_view.On(UI_MSG_UPGRADE_CLOSE, [this] { m_view.CloseDialog(DLG_INV_UPGRADE); });
    }

    void OnSalvageOffer(const UiItemOffer& offer) const {
        if (!ItemCliValidate(offer.item) || !ItemCliValidate(m_salvage.kit)) return ItemCliSalvageCancel();
        const uint32_t flags = ItemCliGetData(offer.item).flags;
        const bool hasMaterials = GmItemHasMaterials(offer.item);
        const bool hasUpgrades = flags & ITEM_FLAGS_UPGRADED,
                   isPrecious = flags & (ITEM_FLAG_RARE | ITEM_FLAG_UNCOMMON);
        if (!hasMaterials && !hasUpgrades) {
            CommCliPostCodedText(COMM_TYPE_ERROR, TextEncodeId(TEXT_CANNOT_SALVAGE));
            return ItemCliSalvageCancel();
        }
        const CodedView name = ItemCliGetName(offer.item, 0);
        const bool takesUpgrades = ItemCliGetTool(m_salvage.kit) != ITEM_TOOL_SALVAGE;
        if (!isPrecious && !(takesUpgrades && hasUpgrades))
            ItemCliSalvageMaterials();
        else if (!takesUpgrades)
            m_view.Ask(CONTROL_CONFIRM_SALVAGE, TextEncodeId(TEXT_SALVAGE_PRECIOUS, name),
                       DLG_MSG_STYLE_ICON_WARNING);
        else if (flags & ITEM_FLAG_UNIDENTIFIED)
            m_view.Ask(CONTROL_CONFIRM_SALVAGE_MORE, TextEncodeId(TEXT_SALVAGE_UNIDENTIFIED, name),
                       DLG_MSG_STYLE_ICON_WARNING);
        else if (!m_view.OpenDialog(DLG_SALVAGE, GmSalvage{offer, m_salvage}))
            ItemCliSalvageCancel();
    }

    IGmView& m_view;
    UiSalvageTarget m_salvage;
    GmUpgrade m_upgrade = {};
};

}  // namespace

std::shared_ptr<void> GmKitsJoin(IGmView& view) { return std::make_shared<CKits>(view); }
