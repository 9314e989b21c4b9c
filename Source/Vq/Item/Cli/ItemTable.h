// The item client's items, by id, with their cached names.
#pragma once

#include <unordered_map>

#include "Base/Rtl/Log.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/ItemMsg.h"

using ItemBagId = uint32_t;

struct Item {
    // Missing after a message that has only general data.
    struct Detail {
        uint32_t defId = 0;
        CodedString baseName;
        TArray<ItemCode> codes;
        CodedString name, singular, tooltip;  // in the full style
    };

    ItemId id = 0;
    ItemData data;
    uint32_t quantity = 1, quote = 0;
    uint32_t formula = ITEM_FORMULAS, formulaArg = 0;
    ECharProfession profession = CHAR_PROFESSION_ANY;
    Detail detail;
    std::optional<std::u16string> customText;

    // An item lies in a bag (`bagParent`), or is one (`bag`), or neither.
    ItemBagId bagParent = 0, bag = 0;
    uint32_t slot = 0;
    AgentId agent = 0;

    bool IsDetailed() const { return !detail.baseName.IsEmpty(); }
    bool IsInInventory() const { return bagParent || bag; }

    void SetGeneral(const ItemMsgGeneral& general);
    void SetDetail(const ItemMsgDetail& from);
    ItemNames Compose(uint32_t style, uint32_t count, uint32_t level) const;
    void CacheNames();
};

// Logs a message that contradicts what the client knows, and is therefore ignored.
template <class... Args>
void ItemRefuse(FormatText<Args...> format, const Args&... args) {
    LogPrintfThrottled(LOG_ERROR, format, args...);
}

// An item keeps its address until it is removed.
class CItemTable {
public:
    Item* Find(ItemId id) {
        const auto found = m_items.find(id);
        return found == m_items.end() ? nullptr : &found->second;
    }
    Item& Get(ItemId id) {
        Item* item = Find(id);
        ASSERT(item);
        return *item;
    }
    // Find an item that a server's message names, and log if it is missing.
    Item* Expect(ItemId id);
    Item* ExpectDetailed(ItemId id);

    Item* FindOrAdd(ItemId id);  // null when there are too many
    void Remove(ItemId id) { m_items.erase(id); }
    void Clear() { m_items.clear(); }

private:
    std::unordered_map<ItemId, Item> m_items;
};
