#include "Vq/Item/Cli/ItemContext.h"

#include <cmath>

#include "Net/Msg/MsgChannel.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Download/Download.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

ItemChangeFunc s_onChange;

CItemTable& Items() { return ItemContextGet().items; }

// Items

void NotifyChanged(const Item& item) {
    if (item.agent) AvItemRebuild(item.agent);
    FrameBroadcastMsg(UI_MSG_ITEM_CHANGED, item.id);
    if (s_onChange) s_onChange(item.id);
}

void Delete(Item& item) {
    ItemCliContext& context = ItemContextGet();
    context.inventories.Forget(item);
    context.ground.Forget(item);
    context.items.Remove(item.id);
}

void RequestBookFiles(const Item& item) {
    const uint32_t book = ItemCliGetBook(item.id);
    if (item.data.type != ITEM_TYPE_BOOK || book == ITEM_BOOKS) return;
    const ItemBook row = ConstItemGetBook(book);
    TArray<FileId> files;
    for (const ItemBookPage& page : row.pages)
        if (page.picture) files.Add(page.picture);
    if (row.picture) files.Add(row.picture);
    ItemContextGet().files.Request(item.id, files);
}

enum EDescribe { UPDATE, CREATE };
void Describe(EDescribe how, ItemId id, const ItemMsgGeneral& general, const ItemMsgDetail* detail) {
    ItemCliContext& context = ItemContextGet();
    const uint32_t type = general.type;
    if (!(general.file & ~ITEM_MSG_FETCH_FILE))
        return detail ? ItemRefuse("FileId=0, item name=%d. type=%d", id, type)
                      : ItemRefuse("FileId=0, type=%d", type);

    Item* old = context.items.Find(id);
    if (old && old->bag && how == UPDATE && type != ITEM_TYPE_BAG)
        return ItemRefuse("Item %u is a bag in use", id);
    AgentId agentOnGround = 0;
    if (old && how == CREATE) {
        agentOnGround = old->agent;
        Delete(*std::exchange(old, nullptr));
        context.market.Withdraw(id);
    }
    Item* item = context.items.FindOrAdd(id);
    if (!item) return;
    if (old) context.ground.Unassign(*old);
    item->SetGeneral(general);
    if (detail) item->SetDetail(*detail);
    if (general.file & ITEM_MSG_FETCH_FILE && !(general.flags & ITEM_FLAG_COMPOSITE))
        context.files.Request(id, {&item->data.fileId, 1});
    if (detail) RequestBookFiles(*item);
    if (agentOnGround) context.ground.OnAgentCreated(id, agentOnGround);
    if (old) NotifyChanged(*item);
}

void OnUpdateGeneral(const ItemMsgUpdateGeneral& message) {
    Describe(UPDATE, message.item, message.general, nullptr);
}
void OnCreateGeneral(const ItemMsgCreateGeneral& message) {
    Describe(CREATE, message.item, message.general, nullptr);
}
void OnUpdate(const ItemMsgUpdate& message) {
    Describe(UPDATE, message.item, message.general, &message.detail);
}
void OnCreate(const ItemMsgCreate& message) {
    Describe(CREATE, message.item, message.general, &message.detail);
}

void OnSetDetail(const ItemMsgSetDetail& message) {
    Item* item = Items().Expect(message.item);
    if (!item) return;
    item->SetDetail(message.detail);
    RequestBookFiles(*item);
}

template <class Value>
void Change(Item* item, Value Item::*field, std::type_identity_t<Value> value) {
    if (!item) return;
    item->*field = std::move(value);
    item->CacheNames();
    NotifyChanged(*item);
}

void OnSetQuantity(const ItemMsgSetQuantity& message) {
    Change(Items().ExpectDetailed(message.item), &Item::quantity, message.quantity);
}
void OnSetCustomText(const ItemMsgSetCustomText& message) {
    Change(Items().Expect(message.item), &Item::customText, std::u16string(message.text.View()));
}
void OnSetQuote(const ItemMsgSetQuote& message) {
    Change(Items().Expect(message.item), &Item::quote, message.gold);
}
void OnClearQuote(const ItemMsgClearQuote& message) { OnSetQuote({message.item, 0}); }

void OnSetProfession(const ItemMsgSetProfession& message) {
    if (Item* item = Items().Expect(message.item)) item->profession = message.profession;
}

void OnFetchFile(const ItemMsgFetchFile& message) {
    if (message.file && Items().Expect(message.item))
        ItemContextGet().files.Request(message.item, {&message.file, 1});
}

void OnRefresh(const ItemMsgRefresh& message) {
    if (message.item && message.item == message.same && Items().Expect(message.item))
        FrameBroadcastMsg(UI_MSG_ITEM_REFRESHED, message.item);
}

void OnReplace(const ItemMsgReplace& message) {
    const auto [newItem, oldItem] = message;
    if ((newItem && !Items().Expect(newItem)) || (oldItem && !Items().Expect(oldItem))) return;
    if (newItem && newItem == oldItem) return FrameBroadcastMsg(UI_MSG_ITEM_KEPT, newItem);
    if (oldItem) {
        Delete(Items().Get(oldItem));
        FrameBroadcastMsg(UI_MSG_ITEM_DELETED, oldItem);
    }
    if (newItem) FrameBroadcastMsg(UI_MSG_ITEM_ADDED, newItem);
}

void OnRetired(const ItemMsgRetired&) {}

constexpr auto ITEM_HANDLERS = MsgHandlers<OnUpdateGeneral, OnCreateGeneral, OnUpdate, OnCreate, OnSetDetail,
                                           OnSetQuantity, OnSetCustomText, OnSetQuote, OnClearQuote,
                                           OnSetProfession, OnFetchFile, OnRefresh, OnReplace, OnRetired>();

// The ground and the market

void OnAssign(const ItemMsgAssign& message) {
    const auto durationMs = static_cast<uint32_t>(std::lround(message.seconds * 1000.0));
    if (Item* item = Items().ExpectDetailed(message.item))
        ItemContextGet().ground.Assign(*item, message.owner, durationMs);
}
void OnPickedUp(const ItemMsgPickedUp& message) {
    if (Item* item = Items().Expect(message.item)) ItemContextGet().ground.PickUp(*item, message.picker);
}
void OnDropFrom(const ItemMsgDropFrom& message) { AvItemDropFrom(message.itemAgent, message.source); }
void OnMarketEntry(const ItemMsgMarketEntry& message) { ItemContextGet().market.Add(message); }
void OnMarketPage(const ItemMsgMarketPage& message) { ItemContextGet().market.Commit(message); }

constexpr auto GROUND_HANDLERS = MsgHandlers<OnAssign, OnPickedUp, OnDropFrom, OnMarketEntry, OnMarketPage>();

// Inventories

CItemInventories& GetInventories() { return ItemContextGet().inventories; }

template <auto HANDLE>
void ToInventories(const typename TMsgCall<HANDLE>::Message& message) {
    (GetInventories().*HANDLE)(message);
}
template <class Message>
void OnInventoryGone(const Message& message) {
    GetInventories().Destroy(message.inventory);
}
template <class Message, int64_t SIGN, bool IS_STORAGE>
void OnGold(const Message& message) {
    GetInventories().ChangeGold(message.gold.inventory, SIGN * message.gold.amount, IS_STORAGE);
}

void OnPlaced(const ItemMsgPlaced& message) {
    if (!GetInventories().Place(message.to)) return;
    const ItemData& data = ItemCliGetData(message.to.item);
    if (!(data.flags & ITEM_FLAG_COMPOSITE)) return;
    TArray<FileId> files;
    CpsGetManifest({&data.fileId, 1}, files);
    DownloadRequest(files, DOWNLOAD_FLAG_HIGH_PRIORITY);
}

template <auto... HANDLE>
constexpr auto OF_INVENTORIES = MsgHandlers<ToInventories<HANDLE>...>();
using Self = CItemInventories;
constexpr auto BAG_HANDLERS =
    OF_INVENTORIES<&Self::Create, &Self::SetBundle, &Self::SetEquipSpec, &Self::AddBag, &Self::EquipBag,
                   &Self::UnequipBag, &Self::RemoveBag, &Self::SwapBags, &Self::CompactBag, &Self::ResizeBag,
                   &Self::Move, &Self::Remove, &Self::Swap, &Self::SetWeaponSet, &Self::SetActiveSet>;
constexpr auto INVENTORY_HANDLERS =
    MsgHandlers<OnPlaced, OnInventoryGone<ItemMsgInventoryDestroy>, OnInventoryGone<ItemMsgInventoryForget>,
                OnGold<ItemMsgGoldAdd, 1, false>, OnGold<ItemMsgGoldSubtract, -1, false>,
                OnGold<ItemMsgStorageGoldAdd, 1, true>, OnGold<ItemMsgStorageGoldSubtract, -1, true>>();

// What is only passed on

void OnRefused(const ItemMsgRefused& message) {
    if (message.kind == ITEM_REFUSED_WEAPON_SET)
        FrameBroadcastMsg(UI_MSG_WEAPON_SET_REFUSED, {0, message.value});
}

void OnBookPage(const ItemMsgBookPage& message) {
    const auto keep = [](const auto& text) { return CodedString(GameMsgGetCoded(text)); };
    ItemContextGet().bookTexts[{message.book, message.page}] = {
        keep(message.title), keep(message.titleWhileMissing), keep(message.body), keep(message.cipher)};
}

void OnBookOpen(const ItemMsgBookOpen& message) {
    if (!Items().ExpectDetailed(message.item)) return;
    if (ItemCliGetBook(message.item) == ITEM_BOOKS) return ItemRefuse("Item %u is no book", *message.item);
    FrameBroadcastMsg(UI_MSG_ITEM_BOOK_OPEN, {message.item, message.sound});
}

void OnBookClose(const ItemMsgBookClose& message) {
    FrameBroadcastMsg(UI_MSG_ITEM_BOOK_CLOSE, message.sound);
}

void OnTomeOpen(const ItemMsgTomeOpen& message) {
    if (Items().ExpectDetailed(message.item))
        FrameBroadcastMsg(UI_MSG_SKILL_TOME_OPEN, {message.item, message.profession, message.isElite != 0});
}

bool IsNoneOrDetailed(ItemId item) { return !item || Items().ExpectDetailed(item); }

template <class Message, const TFrameMsg<UiItemOffer>& UI_MSG>
void OnOffer(const Message& message) {
    UiItemOffer offer = {message.offer.inventory, message.offer.item, {}};
    std::ranges::copy(message.offer.components, offer.components.begin());
    if (!GetInventories().Find(offer.inventory))
        return ItemRefuse("Inventory %u is unknown", offer.inventory);
    if (IsNoneOrDetailed(offer.item) && std::ranges::all_of(offer.components, IsNoneOrDetailed))
        FrameBroadcastMsg(UI_MSG, offer);
}

void OnUpgradeReady(const ItemMsgUpgradeReady& message) {
    if (IsNoneOrDetailed(message.preview))
        FrameBroadcastMsg(UI_MSG_UPGRADE_READY, {message.choice, message.preview});
}

template <class Message, const TFrameMsg<>& UI_MSG>
void OnStep(const Message&) {
    FrameBroadcastMsg(UI_MSG);
}
template <class Message, const TFrameMsg<uint32_t>& UI_MSG>
void OnFailed(const Message& message) {
    FrameBroadcastMsg(UI_MSG, uint32_t{message.reason});
}

constexpr auto NOTICE_HANDLERS = MsgHandlers<
    OnRefused, OnBookPage, OnBookOpen, OnBookClose, OnTomeOpen,
    OnOffer<ItemMsgSalvageOffer, UI_MSG_SALVAGE_OFFER>, OnStep<ItemMsgSalvageClose, UI_MSG_SALVAGE_CLOSE>,
    OnStep<ItemMsgSalvageCancelled, UI_MSG_SALVAGE_CANCELLED>,
    OnStep<ItemMsgSalvageDone, UI_MSG_SALVAGE_DONE>, OnFailed<ItemMsgSalvageFailed, UI_MSG_SALVAGE_FAILED>,
    OnOffer<ItemMsgUpgradeOffer, UI_MSG_UPGRADE_OFFER>, OnUpgradeReady,
    OnStep<ItemMsgUpgradeClose, UI_MSG_UPGRADE_CLOSE>, OnStep<ItemMsgUpgradeDone, UI_MSG_UPGRADE_DONE>,
    OnFailed<ItemMsgUpgradeFailed, UI_MSG_UPGRADE_FAILED>>();

static_assert(MsgHandlesAll<0x135, 0x16d>(ITEM_HANDLERS, GROUND_HANDLERS, BAG_HANDLERS, INVENTORY_HANDLERS,
                                          NOTICE_HANDLERS));

}  // namespace

void ItemCliRegister() {
    PropRegister<ItemCliContext>(PROP_SLOT_ITEM);
    MsgChannelRegister(ITEM_HANDLERS);
    MsgChannelRegister(GROUND_HANDLERS);
    MsgChannelRegister(BAG_HANDLERS);
    MsgChannelRegister(INVENTORY_HANDLERS);
    MsgChannelRegister(NOTICE_HANDLERS);
}

void ItemCliReset() {
    ItemCliContext& context = ItemContextGet();
    context.inventories.Reset();
    context.ground.Reset();
    context.items.Clear();
    context.files.Reset();
    context.market.Reset();
}

void ItemCliFileTableSetNotify() { ItemContextGet().files.SetNotify(); }
void ItemCliSetOnChange(ItemChangeFunc onChange) { s_onChange = onChange; }
