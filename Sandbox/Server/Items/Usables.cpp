// What is used by itself: books, tomes and food.

#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Const/Books/Assets.h"

namespace {

constexpr float LOAF_HEALTH = 60;

// In the order of their books: the first text, and how many each page has.
constexpr struct {
    TextId first, missing;
    uint32_t textsOfPage;
} BOOK_TEXTS[ITEM_BOOKS_WRITTEN] = {{TEXT_ALMANAC_FIRST, TEXT_ALMANAC_MISSING, 2},
                                    {TEXT_TALE_FIRST, TEXT_BOOK_PAGE_LOST, 2},
                                    {TEXT_CIPHER_FIRST, TEXT_ID_NONE, 3},
                                    {TEXT_CABINET_FIRST, TEXT_ID_NONE, 1},
                                    {TEXT_LETTER_FIRST, TEXT_ID_NONE, 2}};

void OpenBook(CPlayer& player, ItemId item, uint32_t book) {
    const auto& [first, missing, count] = BOOK_TEXTS[book];
    for (uint32_t page = 0; page < ConstItemGetBook(book).pages.size(); ++page) {
        const TextId title = first + count * page;
        MsgConnSend(player, ItemMsgBookPage{book, page, Words(title),
                                            missing == TEXT_ID_NONE ? CodedWords() : Words(missing),
                                            count > 1 ? Words(title + 1) : CodedWords(),
                                            count > 2 ? Words(title + 2) : CodedWords()});
    }
    MsgConnSend(player, ItemMsgBookOpen{item, SOUND_BOOK_OPEN});
}

// Whether the ware is that page, lent or not.
bool IsPage(Ware ware, uint32_t book, uint32_t page) {
    ware.marks = 0;
    return ware == WareOfPage(book, page);
}

class CUsables final : public CWorldRules {
public:
    explicit CUsables(CGameServer& server) : CWorldRules(server) {
        Listen(&CUsables::OnUse, &CUsables::OnOpen, &CUsables::OnUseTome, &CUsables::OnAddPage,
               &CUsables::OnTakePage);
    }

private:
    static bool Consume(CPlayer& player, ItemId item) {
        return OwnerChange(player, [&](Belongings& mine) {
            HeldTake(*mine.Find(item), 1);
            return OWNER_DONE;
        });
    }

    void OnUse(CPlayer& player, const ItemMsgUse& use) { OnOpen(player, {use.item}); }

    void OnOpen(CPlayer& player, const ItemMsgOpen& open) {
        const Pocket place = OwnerReach(player, open.item);
        const Ware ware = place ? place->ware : Ware();
        if (WareGetBook(ware) != ITEM_BOOKS)
            OpenBook(player, open.item, WareGetBook(ware));
        else if (ware.Is(SUNDRY_TOME))
            MsgConnSend(player, ItemMsgTomeOpen{open.item, static_cast<ECharProfession>(ware.amount), false});
        else if (ware.Is(SUNDRY_PAGE))
            PlayerNotify(player, Words(TEXT_REFUSED_PAGE, WareGetWords(WareGetBookOfPage(ware))),
                         COMM_TYPE_ERROR);
        else if (!ware.Is(SUNDRY_LOAF) || player.GetActor()->isDead)
            OwnerRefuse(player, TEXT_REFUSED);
        else if (Consume(player, open.item))
            BodyChangeHealth(*player.GetActor(), CHAR_CHANGE_HEALTH, LOAF_HEALTH, player.GetActor()->agent);
    }

    void OnUseTome(CPlayer& player, const ItemMsgUseTome& use) {
        const Pocket place = OwnerReach(player, use.tome);
        const SkillData& skill = ConstSkillGetData(use.skill < SKILLS ? use.skill : SKILL_EMPTY);
        if (!place || !place->ware.Is(SUNDRY_TOME) || skill.profession != place->ware.amount ||
            !skill.isPlayable || skill.flags & SKILLFLAG_ELITE || BuildOwnsSkill(player, skill.id))
            return OwnerRefuse(player, TEXT_REFUSED);
        if (Consume(player, use.tome)) BuildLearnSkill(player, skill.id);
    }

    void OnAddPage(CPlayer& player, const ItemMsgBookAddPage& add) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket place = OwnerReach(player, mine, add.book),
                         page = OwnerReach(player, mine, add.pageItem);
            const uint32_t book = place ? WareGetBook(place->ware) : ITEM_BOOKS;
            if (book == ITEM_BOOKS || !page || add.page >= ConstItemGetBook(book).pages.size() ||
                !IsPage(page->ware, book, add.page) || WareGetPages(place->ware) & 1 << add.page)
                return TEXT_REFUSED;
            WareAddPage(place->ware, add.page, page->ware);
            *page = {};
            return OWNER_DONE;
        });
    }

    void OnTakePage(CPlayer& player, const ItemMsgBookTakePage& take) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket place = OwnerReach(player, mine, take.book),
                         to = {mine.FindBag(take.bag), take.slot};
            const uint32_t book = place ? WareGetBook(place->ware) : ITEM_BOOKS;
            if (book == ITEM_BOOKS || !(WareGetPages(place->ware) & 1 << take.page) ||
                !(ConstItemGetBook(book).pages[take.page].flags & ITEM_PAGE_REMOVABLE))
                return TEXT_REFUSED;
            const Ware page = WareTakePage(place->ware, take.page);
            if (!to.IsIn(ITEM_BAG_TYPE_BASIC) || to.slot >= to.bag->slots.Count() || *to ||
                !to.bag->Takes(page))
                return OwnerRefuseUnless(mine.Add(page), TEXT_REFUSED_NO_ROOM);
            to->ware = page;
            return OWNER_DONE;
        });
    }
};

// Opens the first that he carries; without any he is lent one first. False when his bags are full.
bool OpenOwn(CPlayer& player, Ware lent, const std::function<void(ItemId)>& open) {
    const auto openFirst = [&] {
        for (const Bag& bag : OwnerGet(player).bags)
            for (const Held& held : bag.slots) {
                // A book may have lost some pages.
                const bool isIt = held.ware.kind == lent.kind && held.ware.row == lent.row &&
                                  (held.ware.amount == lent.amount || WareGetBook(lent) != ITEM_BOOKS);
                if (bag.type != ITEM_BAG_TYPE_BASIC || !isIt) continue;
                open(held.id);
                return true;
            }
        return false;
    };
    lent.marks = WARE_LENT;
    return openFirst() || (OwnerGet(player).FindFree(lent) && ItemsGive(player, {lent}) && openFirst());
}

}  // namespace

void UsablesAddRules(CGameServer& server) { server.AddRules<CUsables>(); }

bool ItemsOpenTome(CPlayer& player, ECharProfession profession) {
    Ware tome = WareOfSundry(SUNDRY_TOME);
    tome.amount = profession;
    return OpenOwn(player, tome, [&](ItemId item) {
        MsgConnSend(player, ItemMsgTomeOpen{item, profession, false});
    });
}

bool ItemsOpenBook(CPlayer& player, ESundry book) {
    return OpenOwn(player, WareOfSundry(book),
                   [&](ItemId item) { OpenBook(player, item, WareGetBook(WareOfSundry(book))); });
}
