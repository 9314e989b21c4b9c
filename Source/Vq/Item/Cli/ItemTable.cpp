#include "Vq/Item/Cli/ItemTable.h"

#include "Engine/Text/Text.h"

static constexpr size_t ITEMS_MAX = 1 << 16;

void Item::SetGeneral(const ItemMsgGeneral& general) {
    data = {general.file & ~ITEM_MSG_FETCH_FILE,
            general.type,
            general.material,
            general.dye,
            general.value,
            general.flags};
    quantity = 1;
    formula = general.formulaPlusOne ? general.formulaPlusOne - 1 : ITEM_FORMULAS;
    formulaArg = general.formulaPlusOne ? general.formulaArg : 0;
    profession = CHAR_PROFESSION_ANY;
    detail = {};
    customText.reset();
}

void Item::SetDetail(const ItemMsgDetail& from) {
    quantity = from.quantity;
    detail.defId = from.defId;
    detail.baseName = GameMsgGetCoded(from.name);
    detail.codes.Clear();
    detail.codes.Reserve(from.codes.Count());
    for (const uint32_t word : from.codes) detail.codes.Add(ItemCode(word));
    CacheNames();
}

ItemNames Item::Compose(uint32_t style, uint32_t count, uint32_t level) const {
    const CodedView baseName = IsDetailed() ? detail.baseName : TextEncodeId(TEXT_ID_UNKNOWN);
    return ItemNameCompose(
        {baseName, count, data.type, level, style, data.flags, data.value, quote, detail.codes});
}

void Item::CacheNames() {
    if (!IsDetailed()) return;
    const ItemNames names = Compose(ITEM_NAME_FULL, quantity, 0);
    detail.name = names.name;
    detail.singular = names.singular;
    detail.tooltip = names.tooltip;
}

Item* CItemTable::Expect(ItemId id) {
    Item* item = Find(id);
    if (!item) ItemRefuse("Item %u is unknown", id);
    return item;
}

Item* CItemTable::ExpectDetailed(ItemId id) {
    Item* item = Expect(id);
    if (!item || item->IsDetailed()) return item;
    ItemRefuse("Item %u lacks its detail", id);
    return nullptr;
}

Item* CItemTable::FindOrAdd(ItemId id) {
    if (m_items.size() >= ITEMS_MAX) return Expect(id);
    Item& item = m_items[id];
    item.id = id;
    return &item;
}
