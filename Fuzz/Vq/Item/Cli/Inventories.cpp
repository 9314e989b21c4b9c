// A server's item messages in any order, about so few items and bags that most of them fit. After each the
// client must be sound, and answer all questions.
#include "Fuzz/Fuzz.h"
#include "Tests/Vq/Item/Cli/ItemStage.h"

namespace {

constexpr ItemId ITEMS = 6;

class CChoices {
public:
    explicit CChoices(std::span<const std::byte> bytes) : input(bytes) {}

    uint8_t Below(uint32_t count) {
        const uint32_t byte =
            input.empty() ? 0 : std::to_integer<uint32_t>(std::exchange(input, input.subspan(1))[0]);
        return static_cast<uint8_t>(byte % count);
    }
    uint32_t Id(uint32_t count) { return 1u + Below(count); }
    ItemMsgPlacing Placing() { return {Id(2), Id(ITEMS), Id(4), Below(4)}; }
    ItemMsgUpdate Item() {
        ItemMsgUpdate update = CItemStage::Describe(Id(ITEMS), static_cast<EItemType>(Below(ITEM_TYPES)));
        update.general.flags = 1u << Below(32);
        for (uint32_t count = Below(6); count; --count) {
            const auto mod = static_cast<EItemMod>(Below(2) ? 513 + Below(140) : Below(21));
            update.detail.codes.Add(ItemCode(mod, Below(256) << Below(3), Below(256)).word |
                                    uint32_t{Below(4)} << 18);
        }
        return update;
    }

    std::span<const std::byte> input;
};

void Step(CChoices& choose) {
    static const auto defs = MsgListDefs<MSG_CHANNEL_GAME, MSG_DIRECTION_TO_CLIENT, 0x135, 0x16d>();
    const auto tell = [](const auto& message) { MsgChannelGet().Deliver(message); };
    switch (choose.Below(16)) {
        case 0: return tell(choose.Item());
        case 1: return tell(ItemMsgInventoryCreate{choose.Id(2), choose.Below(2)});
        case 2:
            return tell(ItemMsgBagAdd{choose.Id(2), static_cast<EItemBagType>(choose.Id(5)), choose.Below(9),
                                      choose.Id(4), choose.Below(6), choose.Below(ITEMS)});
        case 3: return tell(ItemMsgPlaced{choose.Placing()});
        case 4: return tell(ItemMsgMoved{choose.Placing()});
        case 5: return tell(ItemMsgBagUnequipped{choose.Placing()});
        case 6:
            return tell(ItemMsgBagEquipped{choose.Id(2), choose.Below(5), choose.Id(4), choose.Below(6),
                                           choose.Id(ITEMS)});
        case 7: return tell(ItemMsgSwapped{choose.Id(2), choose.Id(ITEMS), choose.Id(ITEMS)});
        case 8:
            return tell(
                ItemMsgWeaponSet{choose.Id(2), choose.Below(4), choose.Below(ITEMS), choose.Below(ITEMS)});
        case 9: return tell(ItemMsgReplace{0, choose.Id(ITEMS)});
        case 10: return tell(ItemMsgBagResize{choose.Id(2), choose.Id(4), choose.Below(6)});
        case 11:
            return choose.Below(16) ? tell(ItemMsgSetBundle{choose.Id(2), choose.Below(ITEMS)})
                                    : ItemCliReset();
        default:
            ByteArray message;
            MsgGenerate(*defs[choose.Below(static_cast<uint32_t>(defs.size()))], choose.input, message);
            MsgChannelGet().Dispatch(message);
    }
}

}  // namespace

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds(32);
    CRandom random(1);
    for (ByteArray& seed : seeds)
        while (seed.Count() < 2000) seed.Add(static_cast<std::byte>(random.GetUnsigned()));
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    const CItemStage stage;
    for (CChoices choose(input); !choose.input.empty(); TextBuffersTrim()) {
        Step(choose);
        ASSERT(ItemStageIsSound(ITEMS));
        const ItemId item = choose.Id(ITEMS);
        if (!ItemCliValidate(item)) continue;
        const ItemTexts texts = ItemCliGetTexts(item, uint32_t{choose.Below(256)} << 3, 0, choose.Below(30));
        ASSERT(TextValidateCoded(texts.name.GetWords()));
        ItemCliGetBookPageMask(item);
        ItemCliGetPvpItemIndex(item);
    }
}
