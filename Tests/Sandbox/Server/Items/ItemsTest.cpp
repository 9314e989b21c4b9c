#include <gtest/gtest.h>

#include <set>

#include "Engine/Text/CodedReader.h"
#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/Story/Gadgets.h"
#include "Tests/LogCapture.h"
#include "Tests/Vq/GameStage/GameStage.h"
#include "Tests/Vq/Item/Cli/ItemStage.h"
#include "Vq/AgentView/Link/AvRecording.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

Ware Upgrade(EItemType target, uint32_t place) {
    uint32_t row = 1;
    while (ConstItemPvpGetUnlock(row).targetType != target || !(ConstItemPvpGetUnlock(row).flags & place))
        ++row;
    return WareOfRow(WARE_UPGRADE, row);
}

class Items : public testing::Test {
protected:
    CPlayer& Ada() { return stage.GetPlayer(); }
    Belongings& Hers() { return OwnerGet(Ada()); }
    Ware WareOf(ItemId item) { return Hers().Find(item) ? Hers().Find(item)->ware : Ware(); }

    ItemId Find(const Ware& like) {
        for (const Bag& bag : Hers().bags)
            for (const Held& held : bag.slots)
                if (held.ware.IsLike(like)) return held.id;
        return 0;
    }
    ItemId Give(const Ware& ware) {
        ItemsGive(Ada(), {ware});
        stage.Settle();
        return Find(ware);
    }
    // Runs the command, and waits for its answer.
    void Do(auto command, const auto&... arguments) {
        command(arguments...);
        stage.Settle();
        ExpectInStep();
    }
    void Send(const auto& message) {
        Do([&] { MsgConnSend(NetGameClientGetGameConn(), message); });
    }

    void ExpectInStep() {
        ItemId last = 0;
        for (const Bag& bag : Hers().bags) {
            const bool isWorn = bag.type == ITEM_BAG_TYPE_EQUIP;
            if (!isWorn) {
                ASSERT_EQ(ItemCliBagGetSlotCount(bag.bagSlot), bag.slots.Count());
                ASSERT_EQ(ItemCliBagGetItemId(bag.bagSlot), bag.item.id);
            }
            for (uint32_t slot = 0; slot < bag.slots.Count(); ++slot) {
                const auto& [id, ware] = bag.slots[slot];
                ASSERT_EQ(isWorn ? ItemCliInventoryGetEquipped(bag.inventory, slot).item
                                 : ItemCliBagGetItems(bag.bagSlot)[slot],
                          id);
                ASSERT_TRUE(!id || (ItemCliGetData(id) == WareGetData(ware) &&
                                    ItemCliGetQuantity(id) == ware.quantity));
                uint32_t setMask = 0;
                for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
                    setMask |= uint32_t(std::ranges::count(Hers().sets[set], id)) << set;
                ASSERT_TRUE(!id || ItemCliGetEquipSetMask(id) == setMask);
                last = std::max(last, id);
            }
        }
        for (uint32_t bagSlot = 0; bagSlot < ITEM_BAG_SLOTS; ++bagSlot)
            ASSERT_EQ(ItemCliBagGetId(bagSlot) != 0, Hers().FindBagAt(bagSlot) != nullptr);
        ASSERT_EQ(std::tuple(ItemCliGetGold(), ItemCliGetStorageGold(), ItemCliGetActiveWeaponSet()),
                  std::tuple(Hers().gold, Hers().storedGold, Hers().activeSet));
        ASSERT_TRUE(ItemStageIsSound(last));
    }

    // Without the ids, which each game gives anew.
    TArray<Ware> ListAll() {
        TArray<Ware> wares = {WareOfGold(Hers().gold), WareOfGold(Hers().storedGold),
                              WareOfGold(Hers().activeSet)};
        for (const Bag& bag : Hers().bags) {
            wares.Add(bag.item.ware);
            for (const Held& held : bag.slots) wares.Add(held.ware);
        }
        for (const auto& set : Hers().sets) wares.Append(std::array{WareOf(set[0]), WareOf(set[1])});
        return wares;
    }
    TArray<CActor*> ListLying() {
        TArray<CActor*> actors = Ada().game.GetActors();
        actors.RemoveIf([](CActor* actor) { return actor->def != VQ_AGENTDEF_ITEM; });
        return actors;
    }
    void WalkUpTo(EFolk folk) {
        for (CActor* actor : Ada().game.GetActors())
            if (FolkGetKind(*actor) == folk) {
                stage.Teleport(Ada().game.FindPointNear(actor->GetPoint(), 60));
                Send(CharMsgTalk{{actor->agent, false}});
            }
        stage.Advance(500);
    }

    CGameStage stage;
    CAvRecording views;
};

}  // namespace

TEST_F(Items, EveryProfessionBeginsArmedAndDressedForAllToSee) {
    stage.Play();
    ExpectInStep();
    const AgentId own = Ada().GetActor()->agent;
    for (const EItemEquipSlot slot :
         {ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_LEGS, ITEM_EQUIP_HELM, ITEM_EQUIP_BOOTS})
        EXPECT_EQ(CharCliAgentGetItem(own, slot), ItemCliInventoryGetEquipped(INVENTORY_OWN, slot).item);

    for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
        CBarePlayer& other = stage.AddPlayer(u"Ben Mar" + std::u16string(1, char16_t(u'a' + profession)),
                                             MISSION_TOWN, profession);
        stage.Advance(100);
        CActor& actor = *stage.GetPlayer(other).GetActor();
        EXPECT_TRUE(ItemCliGetData(CharCliAgentGetItem(actor.agent, ITEM_EQUIP_PRIMARY_HAND)).flags &
                    ITEM_FLAG_WEAPON);
        EXPECT_EQ(ItemCliGetData(CharCliAgentGetItem(actor.agent, ITEM_EQUIP_BOOTS)).fileId,
                  ConstOutfitGetPiece(profession, OUTFIT_STARTER, OUTFIT_FEET));
        const Arms arms = BodyOf(actor).arms;
        EXPECT_TRUE(arms.kind && arms.damageMin >= 5) << profession;
        OwnerChange(stage.GetPlayer(other), [](Belongings& mine) {
            mine.GetWorn().slots[ITEM_EQUIP_PRIMARY_HAND].ware.marks |= WARE_CUSTOMIZED;
            return OWNER_DONE;
        });
        EXPECT_GT(BodyOf(actor).arms.damageMax, arms.damageMax)
            << "even a beginner's is better: " << profession;

        MsgConnSend(other, CharMsgItemUnequip{{ITEM_EQUIP_PRIMARY_HAND, 0, ITEM_SLOT_ANY}});
        stage.Advance(100);
        EXPECT_EQ(CharCliAgentGetItem(actor.agent, ITEM_EQUIP_PRIMARY_HAND), 0u);
        EXPECT_EQ(BodyOf(actor).arms.kind, 0);
    }
}

TEST(ItemsForMatches, SuitTheRanksWithWhichTheirOwnersBegin) {
    for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
        PlayerProfile profile = {.appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, profession)};
        profile.MakeForMatches();
        Belongings belongings = BelongingsMakeEmpty();
        StarterGive(belongings, profile);
        const BuildPlan build = BuildMakeUsual(ECharProfession(profession), PLAYER_LEVEL_MAX);
        for (const auto& [id, ware] : belongings.GetWorn().slots) {
            if (!ware) continue;
            EXPECT_EQ(ware.kind, WARE_PVP) << "or a template can't replace it: " << profession;
            const WareFacts facts = WareGetFacts(ware);
            const ItemCode* required = ItemCodeFind(facts.codes, ITEM_MOD_REQUIREMENT);
            EXPECT_GE(required ? build.ranks[required->GetA()] : 0, required ? required->GetB() : 0)
                << profession;
        }
    }
}

TEST_F(Items, ArmsFeelAtOnceWhatRanksAndSealsDo) {
    stage.Play();
    CActor& own = *Ada().GetActor();
    CActor& hero = CompanionAddHero(Ada(), COMPANION_FIRST_HERO);
    stage.Settle();
    const auto getDamage = [](CActor& actor) { return BodyOf(actor).arms.damageMax; };
    const auto wear = [&](InventoryId inventory, EItemEquipSlot slot, const Ware& ware) {
        OwnerChange(Ada(), [&](Belongings& mine) {
            mine.FindBagAt(ITEM_BAG_SLOTS, inventory)->slots[slot] = {0, ware};
            return OWNER_DONE;
        });
        stage.Settle();
    };
    for (CActor* actor : {&own, &hero}) {
        const TArray<CharAttrib> all = CharCliAttribGetListed(actor->agent);
        const CharAttrib known =
            *std::ranges::find_if(all, [](const CharAttrib& each) { return each.baseValue; });
        Ware sword = WareOfArms(ITEM_TYPE_SWORD, 100);
        sword.attribute = known.attribute;
        sword.rank = uint8_t(known.baseValue + 1);
        wear(InventoryOfHero(BuildOf(*actor).hero), ITEM_EQUIP_PRIMARY_HAND, sword);
        EXPECT_EQ(getDamage(*actor), 12u);
        Do(CharCliAttribIncrease, actor->agent, known.attribute);
        EXPECT_EQ(getDamage(*actor), 24u);
        Do(CharCliAttribDecrease, actor->agent, known.attribute);
        EXPECT_EQ(getDamage(*actor), 12u);
    }

    const ECharAttrib required = Hers().GetWorn().slots[ITEM_EQUIP_PRIMARY_HAND].ware.attribute;
    uint32_t seal = 1;
    while (!std::ranges::count(ConstItemPvpGetUnlock(seal).codes,
                               ItemCode(ITEM_MOD_ATTRIB_BEST, required, 1).EndingGroup()))
        ++seal;
    const Ware boots = Hers().GetWorn().slots[ITEM_EQUIP_BOOTS].ware;
    wear(INVENTORY_OWN, ITEM_EQUIP_BOOTS, *WareUpgrade(boots, WareOfRow(WARE_UPGRADE, seal)));
    EXPECT_EQ(getDamage(own), 24u);
    const CharAttrib raised = CharCliAttribGet(own.agent, required);
    EXPECT_EQ(raised.value, raised.baseValue + 1);
    wear(INVENTORY_OWN, ITEM_EQUIP_BOOTS, boots);
    EXPECT_EQ(getDamage(own), 12u);
    EXPECT_EQ(CharCliAttribGet(own.agent, required).value, raised.baseValue);
}

TEST_F(Items, AMercenarysPlaceKeepsNeitherHisBowNorHisBuild) {
    stage.Play();
    const uint32_t hero = ConstCharGetMercenaryHero(0);
    const auto fillPlace = [&](std::u16string_view name, ECharProfession profession) {
        const CharHeroLook look = {
            .appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, profession),
            .models = {},
            .colors = {}};
        EXPECT_TRUE(Ada().GetDatabase().Run("INSERT OR REPLACE INTO Mercenaries VALUES (?, 0, ?, 1, ?)",
                                            {Ada().character.account, name, look}));
    };
    fillPlace(u"Ben Marl", CHAR_PROFESSION_CUTLER);
    CActor& ben = CompanionAddHero(Ada(), hero);
    const Ware bow = WareOfArms(ITEM_TYPE_BOW, 70);
    Send(CharMsgHeroItemEquip{ben.agent, Give(bow)});
    Do(CharCliAttribIncrease, ben.agent, ATTRIB_KNIFEWORK);

    fillPlace(u"Cleo Reed", CHAR_PROFESSION_WEAVER);
    stage.Travel({MISSION_COUNTRY, true});
    CActor& cleo = CompanionAddHero(Ada(), hero);
    EXPECT_EQ(BuildOf(cleo).plan.ranks, BuildMakeUsual(CHAR_PROFESSION_WEAVER, BodyOf(cleo).level).ranks);
    EXPECT_EQ(ItemsGetWorn(cleo)[ITEM_EQUIP_PRIMARY_HAND], bow);

    // Without any room it stays where it is.
    EXPECT_TRUE(Ada().GetDatabase().Run("DELETE FROM Mercenaries", {}));
    const Ware sling = WareOfSundry(SUNDRY_SLING);
    while (ItemsGive(Ada(), {sling})) continue;
    stage.Travel({MISSION_TOWN});
    EXPECT_FALSE(std::ranges::count(ItemCliCollectItemIds(INVENTORY_OWN), Find(bow)));
    ItemsTake(Ada(), sling.Times(2));
    stage.Travel({MISSION_COUNTRY, true});
    ExpectInStep();
    EXPECT_EQ(ItemsCount(Ada(), bow), 1u);
}

TEST_F(Items, AfterRandomCommandsTheClientHasWhatTheServerHasAndItLasts) {
    stage.Play();
    CLogCapture log;
    CRandom random(26);
    const auto below = [&](size_t count) { return uint32_t(random.GetRange(0, int32_t(count) - 1)); };
    const auto byte = [&](size_t count) { return uint8_t(below(count)); };
    const auto slot = [&] { return below(4) ? byte(10) : uint8_t(ITEM_SLOT_ANY); };
    const auto bagId = [&] { return uint16_t(below(4) ? Hers().bags[below(Hers().bags.Count())].id : 0); };
    const auto item = [&] {
        TArray<ItemId> ids = {9999};
        for (const Bag& bag : Hers().bags) {
            if (bag.item) ids.Add(bag.item.id);
            for (const Held& held : bag.slots)
                if (held) ids.Add(held.id);
        }
        return ids[below(ids.Count())];
    };
    const Ware gifts[] = {WareOfSundry(SUNDRY_POUCH),
                          WareOfSundry(SUNDRY_FINE_PRY_BAR),
                          WareOfSundry(SUNDRY_TUSK, 200),
                          WareOfArms(ITEM_TYPE_BOW, 80),
                          WareOfArms(ITEM_TYPE_FOCUS, 40),
                          WareOfArms(ITEM_TYPE_SWORD, 90),
                          WareOfRow(WARE_DYE, 4, 3),
                          WareOfRow(WARE_MATERIAL, 7, 130),
                          Upgrade(ITEM_TYPE_SWORD, ITEM_FLAG_PREFIX)};
    for (int step = 0; step < 600 && !HasFatalFailure(); ++step) {
        const uint32_t total = Hers().gold + Hers().storedGold, carried = below(total + 1);
        switch (below(22)) {
            case 0: Give(gifts[below(std::size(gifts))]); break;
            case 1: Send(ItemMsgMoveQuantity{item(), below(140), bagId(), slot()}); break;
            case 2: Send(ItemMsgDestroy{below(2) ? item() : 0}); break;
            case 3: Send(ItemMsgEquipBag{item(), byte(7)}); break;
            case 4: Send(ItemMsgUnequipBag{item(), bagId(), byte(6)}); break;
            case 5: Send(ItemMsgSwapBags{byte(6), byte(6)}); break;
            case 6: Send(CharMsgItemEquip{item()}); break;
            case 7: Send(CharMsgItemUnequip{{byte(3), bagId(), slot()}}); break;
            case 8: Send(CharMsgWeaponSetSwitch{byte(5)}); break;
            case 9: Send(ItemMsgSetGold{carried, total - carried + below(2)}); break;
            case 10: Send(ItemMsgDye{item(), {Find(gifts[6]), Find(gifts[6])}}); break;
            case 11: Send(ItemMsgAcceptAll{}); break;
            case 12:
                Send(ItemMsgSalvage{INVENTORY_OWN, Find(gifts[1]), item()}), Send(ItemMsgSalvageMaterials{});
                break;
            case 13: Send(ItemMsgPvpCreate{INVENTORY_OWN, below(90), {}, byte(14), below(10), 0}); break;
            case 14: Send(CharMsgDropItem{item(), byte(3)}); break;
            case 15:
                Send(ItemMsgUpgradeTarget{INVENTORY_OWN, item()});
                Send(ItemMsgUpgradeApply{0, Find(gifts[8])}), Send(ItemMsgUpgradeConfirm{});
                break;
            case 16: Send(ItemMsgBookTakePage{Find(WareOfSundry(SUNDRY_ALMANAC)), 0, bagId(), slot()}); break;
            case 17: Send(ItemMsgApplyKit{item(), item()}); break;
            default: Send(ItemMsgMove{item(), bagId(), slot()});
        }
    }
    EXPECT_EQ(log.Take(), "");

    const TArray<Ware> before = ListAll();
    stage.Travel({MISSION_COUNTRY, true});
    EXPECT_EQ(ListAll(), before);
    ExpectInStep();
}

// Staves for any caster would take a line for each in their tips.
TEST_F(Items, ACasterFindsStavesOfHisOwnCraft) {
    stage.Play(u"Ada Quill", MISSION_COUNTRY, CHAR_PROFESSION_WEAVER);
    Ada().profile.experience = 1'000'000'000;
    uint32_t found = 0;
    for (uint32_t round = 0; round < 15; ++round) {
        ItemsDropLoot(*Ada().GetActor(), Ada().GetActor(), 20);
        ItemsPickUpOwn(Ada());
    }
    for (const Ware& ware : ListAll())
        if (ware.kind == WARE_ARMS && ConstItemGetArms()[ware.row].attribute == ATTRIB_OF_CASTER &&
            ware.rank) {
            ++found;
            EXPECT_EQ(ConstAttribGetProfession(ware.attribute), CHAR_PROFESSION_WEAVER);
        }
    EXPECT_GT(found, 3u);
}

TEST_F(Items, LootIsKeptForWhomItFellToAndThenAnybodys) {
    stage.Play();
    Ada().GetState<ItemsShare>().isTaken = false;
    CBarePlayer& ben = stage.AddPlayer(u"Ben Marl");
    CGame& game = Ada().game;
    for (CActor* lying : ListLying()) game.RemoveActor(*lying);
    CActor& wolf = FolkAdd(game, FOLK_WOLF, FolkGetSpot(Ada().GetActor()->GetPoint()), TEAM_MONSTERS);
    stage.Advance(100);
    views.Take();
    HarmKill(wolf, stage.GetPlayer(ben).GetActor());
    stage.Advance(100);
    const AgentId loot = ListLying()[0]->agent;
    const AvReports reports = views.Take();
    EXPECT_EQ(std::ranges::count(reports, AvReports::value_type{loot, Av::ItemDropFrom{wolf.agent}}), 1);
    EXPECT_EQ(
        std::ranges::count(
            reports, AvReports::value_type{loot, Av::ItemSetOwner{stage.GetPlayer(ben).GetActor()->agent}}),
        1);

    const TArray<Ware> before = ListAll();
    Send(CharMsgPickUp{{loot, false}});
    stage.Advance(2000);
    EXPECT_EQ(ListAll(), before);
    ben.Leave();
    stage.Settle();
    Send(CharMsgPickUp{{loot, false}});
    stage.Advance(2000);
    EXPECT_NE(ListAll(), before);
    EXPECT_FALSE(AgentValidate(loot));
    ExpectInStep();
}

TEST_F(Items, EachPlayerHasHisTurnWhoeverStrikesLast) {
    stage.Play();
    CBarePlayer &ben = stage.AddPlayer(u"Ben Marl"), &idler = stage.AddPlayer(u"Cleo Slip");
    stage.GetPlayer(idler).GetState<ItemsShare>().isTaken = false;
    const AgentId own = Ada().GetActor()->agent, his = stage.GetPlayer(ben).GetActor()->agent;
    for (CActor* lying : ListLying()) Ada().game.RemoveActor(*lying);
    ItemsDropLoot(*Ada().GetActor(), Ada().GetActor(), 40);
    stage.Settle();
    std::map<AgentId, uint32_t> counts;
    for (const auto& [agent, event] : views.Take())
        if (const auto* owner = std::get_if<Av::ItemSetOwner>(&event)) ++counts[owner->owner];
    EXPECT_EQ(counts.size(), 2u);
    EXPECT_GE(counts[own], 20u);
    EXPECT_GE(counts[his], 20u);
}

TEST_F(Items, WhatIsLentIsWorthNothingAndStaysWithHim) {
    stage.Play();
    ASSERT_TRUE(ItemsOpenBook(Ada(), SUNDRY_TALE));
    ASSERT_TRUE(ItemsOpenTome(Ada(), CHAR_PROFESSION_WEAVER));
    stage.Settle();
    Ware tale = WareOfSundry(SUNDRY_TALE), tome = WareOfSundry(SUNDRY_TOME);
    tome.amount = CHAR_PROFESSION_WEAVER;
    tale.marks = tome.marks = WARE_LENT;
    ASSERT_TRUE(Find(tale) && Find(tome));
    // So is a page of it, which fits in again.
    uint32_t page = 0;
    while (!(tale.amount >> page & 1)) ++page;
    Send(ItemMsgBookTakePage{Find(tale), page, 0, ITEM_SLOT_ANY});
    Ware leaf = WareOfPage(WareGetBook(tale), page);
    leaf.marks = WARE_LENT;
    for (const Ware& lent : {tome, leaf}) EXPECT_EQ(ItemCliGetData(Find(lent)).value, 0u);
    const size_t count = ListLying().Count();
    Send(CharMsgDropItem{Find(leaf), 1});
    EXPECT_EQ(ListLying().Count(), count);
    // Wherever a page has been, it comes out as it was.
    Ware torn = tale, own = leaf;
    WareTakePage(torn, page);
    own.marks = 0;
    Give(own);
    Ware bought = torn;
    bought.marks = 0;
    for (const ItemId book : {Give(bought), Find(torn)})
        for (const Ware& each : {own, leaf}) {
            Send(ItemMsgBookAddPage{book, Find(each), page});
            EXPECT_FALSE(Find(each));
            Send(ItemMsgBookTakePage{book, page, 0, ITEM_SLOT_ANY});
            EXPECT_TRUE(Find(each));
        }
    Send(ItemMsgBookAddPage{Find(torn), Find(leaf), page});
    EXPECT_TRUE(Find(tale));
}

TEST_F(Items, WhatFellToAPlayerIsStillHisWhenHeReturnsFromACut) {
    stage.Play();
    stage.Travel({MISSION_COUNTRY, true});
    ItemsDrop(Ada().game, Ada().GetActor()->GetPoint(), WareOfGold(7), Ada().GetActor());
    stage.sandbox->game->GetLine().Cut();
    stage.Settle();
    ASSERT_TRUE(MissionCliReconnect());
    stage.Settle();
    const uint32_t gold = ItemsGetGold(Ada());
    ItemsPickUpOwn(Ada());
    EXPECT_EQ(ItemsGetGold(Ada()), gold + 7);
}

TEST_F(Items, ABundleTakesBothHandsUntilItIsPutDown) {
    stage.Play();
    CActor& actor = *Ada().GetActor();
    Send(CharMsgPickUp{{ItemsDrop(Ada().game, actor.GetPoint(), WareOfSundry(SUNDRY_CRATE)).agent, false}});
    stage.Advance(500);
    EXPECT_TRUE(ItemCliIsCarriedInBothHands(CharCliAgentGetItem(actor.agent, ITEM_EQUIP_PRIMARY_HAND)));
    EXPECT_FALSE(ItemCliInventoryGetEquipped(INVENTORY_OWN, ITEM_EQUIP_SECONDARY_HAND).isVisible);
    Send(CharMsgDropBundle{});
    EXPECT_EQ(ItemCliGetData(CharCliAgentGetItem(actor.agent, ITEM_EQUIP_PRIMARY_HAND)).type,
              ITEM_TYPE_SWORD);
}

TEST_F(Items, AnUpgradeIsShownFittedAndTakenOffAgain) {
    stage.Play();
    const Ware grip = Upgrade(ITEM_TYPE_SWORD, ITEM_FLAG_SUFFIX);
    const ItemId sword = ItemCliGetWeaponSet(0).mainHand, upgrade = Give(grip),
                 bar = Give(WareOfSundry(SUNDRY_FINE_PRY_BAR));
    EXPECT_TRUE(ItemCliCanApplyComponent(sword, upgrade));
    EXPECT_FALSE(ItemCliCanApplyComponent(ItemCliGetWeaponSet(0).offHand, upgrade));
    UiItemOffer offer = {};
    const auto keep = [&](const UiItemOffer& made) { offer = made; };
    const FrameSubscription spies[] = {FrameSubscribe(UI_MSG_UPGRADE_OFFER, keep),
                                       FrameSubscribe(UI_MSG_SALVAGE_OFFER, keep)};

    Do(ItemCliSelectUpgradeTarget, INVENTORY_OWN, sword);
    Do(ItemCliApplyUpgrade, 1u, upgrade);
    const CodedString preview(ItemCliGetTooltip(offer.item, ITEM_NAME_FULL));
    EXPECT_NE(ItemCliGetTooltip(sword, ITEM_NAME_FULL), CodedView(preview));
    Do(ItemCliUpgradeConfirm);
    EXPECT_EQ(ItemCliGetTooltip(sword, ITEM_NAME_FULL), CodedView(preview));
    EXPECT_EQ(BodyOf(*Ada().GetActor()).arms.health, 25u);
    EXPECT_FALSE(ItemCliValidate(upgrade));

    Do(ItemCliSalvageItem, INVENTORY_OWN, bar, sword);
    EXPECT_TRUE(!offer.components[0] && offer.components[1]);
    Do(ItemCliSalvageComponent, 1u);
    EXPECT_TRUE(Find(grip));
    EXPECT_EQ(BodyOf(*Ada().GetActor()).arms.health, 0u);

    // Half of them don't survive it.
    Ware fitted = WareOfArms(ITEM_TYPE_SWORD, 50);
    uint32_t lost = 0;
    for (uint32_t i = 0; i < 10; ++i) {
        ItemsTake(Ada(), grip);
        fitted.upgrades[1] = grip.row;
        Do(ItemCliSalvageItem, INVENTORY_OWN, bar, Give(fitted));
        Do(ItemCliSalvageComponent, 1u);
        fitted.upgrades[1] = 0;
        if (!ItemsTake(Ada(), fitted)) ++lost;
    }
    EXPECT_TRUE(lost > 1 && lost < 9) << lost;
}

TEST_F(Items, TheFifthBagIsForEquipment) {
    stage.Play();
    const ItemId pouch = Find(WareOfSundry(SUNDRY_POUCH)), loaf = Find(WareOfSundry(SUNDRY_LOAF, 3)),
                 motley = Find(WareOfCostume(1, false));
    Do(ItemCliEquipBag, pouch, ITEM_BAG_SLOT_BASIC_LAST);
    for (const ItemId item : {loaf, motley})
        Send(ItemMsgMove{item, uint16_t(Hers().FindBagAt(ITEM_BAG_SLOT_BASIC_LAST)->id), ITEM_SLOT_ANY});
    EXPECT_EQ(Hers().Find(loaf).bag->bagSlot, ITEM_BAG_SLOT_BASIC_FIRST);
    EXPECT_EQ(Hers().Find(motley).bag->bagSlot, ITEM_BAG_SLOT_BASIC_LAST);
    Send(ItemMsgSwapBags{ITEM_BAG_SLOT_BASIC_FIRST, ITEM_BAG_SLOT_BASIC_LAST});
    EXPECT_TRUE(Hers().Find(loaf).bag->Takes(WareOfSundry(SUNDRY_LOAF)));
    // What finds no room elsewhere waits.
    while (Hers().FindFree(WareOfSundry(SUNDRY_KEY))) Give(WareOfSundry(SUNDRY_LENS));
    Give(WareOfSundry(SUNDRY_CRATE));
    EXPECT_EQ(Hers().FindBagAt(ITEM_BAG_SLOT_BASIC_LAST)->slots.Count(), 5u);
    EXPECT_TRUE(Hers().FindBagAt(ITEM_BAG_SLOT_BASIC_LAST)->FindFree());

    Send(CharMsgItemEquip{motley});
    EXPECT_EQ(ItemCliInventoryGetEquipped(INVENTORY_OWN, ITEM_EQUIP_COSTUME).item, motley);
    // What she doesn't want to show, she doesn't see on herself either.
    const AgentId own = CharCliAgentGetControlled();
    EXPECT_EQ(CharCliAgentGetItem(own, ITEM_EQUIP_COSTUME), motley);
    std::optional<bool> showsCape;
    stage.sandbox->game->GetLine().lie = [&](const MsgDef& def, ByteArray& bytes) {
        if (&def == &MSG_DEF<CharMsgEmblemShown>) showsCape = std::to_integer<int>(bytes.Top()) != 0;
    };
    Do(CharCliSetVisibilityFlags, 0u, CHAR_VISIBLE_COSTUME | CHAR_VISIBLE_CAPE);
    EXPECT_EQ(CharCliAgentGetItem(own, ITEM_EQUIP_COSTUME), 0u);
    EXPECT_EQ(showsCape, false);
}

TEST_F(Items, DyesMixAndPagesGoInAndOutOfTheAlmanac) {
    stage.Play();
    const ItemId coat = ItemCliInventoryGetEquipped(INVENTORY_OWN, ITEM_EQUIP_CHEST).item;
    const ItemId woad = Give(WareOfRow(WARE_DYE, 2)), weld = Give(WareOfRow(WARE_DYE, 6, 2));
    Do(ItemCliDyeItem, coat, std::array{woad, woad});
    EXPECT_TRUE(ItemCliValidate(woad));
    Do(ItemCliDyeItem, coat, std::array{woad, weld, weld});
    EXPECT_EQ(ItemCliGetData(coat).dye, 0x662);

    const ItemId book = Find(WareOfSundry(SUNDRY_ALMANAC));
    Do(ItemCliOpenItem, book);
    EXPECT_TRUE(ItemCliGetBookPageTexts(book, 3));
    Do(ItemCliBookTakePage, book, 0u, ITEM_BAG_SLOT_ANY, ITEM_SLOT_ANY);
    EXPECT_EQ(ItemCliGetBookPageMask(book), 0u);
    const ItemId page = ItemCliFindNextByDef(ConstItemGetBook(ItemCliGetBook(book)).pages[0].itemDef, 0);
    Do(ItemCliBookAddPage, book, page, 1u);
    Do(ItemCliBookAddPage, book, page, 0u);
    EXPECT_EQ(ItemCliGetBookPageMask(book), 1u);
}

TEST_F(Items, WhatWasDoneJustBeforeACutIsToldByItsWholeName) {
    ConstTextRegisterFiles();
    stage.Play();
    const Belongings before = Hers();
    ItemsGive(Ada(), {WareOfRow(WARE_DYE, 2, 3), WareOfRow(WARE_DYE, 5)});
    std::u16string told;
    TextDecodeAsync(
        CodedTrust(BelongingsCompare(before, Hers())),
        [](std::u16string* result, std::u16string_view text) { *result = text; }, &told);
    while (TextCacheIsLoading()) TextCacheAdvance(1);
    EXPECT_EQ(StrToUtf8(told), "+3 Woad Dyes, +Madder Dye");
}

TEST_F(Items, WhoHasMoreGoldThanAllowedCanSpendItButGetsNoMore) {
    stage.Play();
    OwnerChange(Ada(), [](Belongings& mine) -> Refusal {
        mine.gold = 2 * GOLD_CARRIED_MAX;
        return OWNER_DONE;
    });
    EXPECT_TRUE(ItemsGive(Ada(), {}, 10) && ItemsTakeGold(Ada(), 1000));
    EXPECT_EQ(ItemsGetGold(Ada()), 2 * GOLD_CARRIED_MAX - 1000);
    stage.Settle();
    // What she has been given is stored.
    Do(ItemCliSetGold, GOLD_CARRIED_MAX, GOLD_CARRIED_MAX - 990);
    Do(ItemCliSetGold, GOLD_CARRIED_MAX + 1, GOLD_CARRIED_MAX - 991);
    EXPECT_EQ(ItemsGetGold(Ada()), GOLD_CARRIED_MAX);
}

TEST_F(Items, AMerchantKeepsToThePricesThatHeShows) {
    stage.Play();
    const Ware loaf = WareOfSundry(SUNDRY_LOAF);
    const uint32_t gold = ItemCliGetGold(), had = ItemsCount(Ada(), loaf), value = WareGetData(loaf).value;
    const auto buy = [&](uint32_t price) {
        Send(CharMsgTransact{
            CHAR_TRANSACTION_BUY, {{price, {}}, {}}, {{0, {ItemsShowWare(Ada(), loaf)}}, {5}}});
    };
    buy(10 * value);
    WalkUpTo(FOLK_MERCHANT);
    buy(1);
    EXPECT_EQ(ItemsCount(Ada(), loaf), had);
    buy(10 * value);
    EXPECT_EQ(ItemCliGetQuantity(Find(loaf)), had + 5);
    Send(CharMsgTransact{CHAR_TRANSACTION_SELL, {{0, {Find(loaf)}}, {2}}, {{2 * value, {}}, {}}});
    EXPECT_EQ(ItemCliGetGold(), gold - 8 * value);
}

TEST_F(Items, TheSmithCraftsOnlyFromAllTheMaterials) {
    stage.Play();
    WalkUpTo(FOLK_SMITH);
    const Ware bow = WareOfArms(ITEM_TYPE_BOW, 80);
    const ItemFormula& formula = ConstItemGetFormula(WareGetFacts(bow).formula);
    const uint32_t gold = ItemCliGetGold();
    // His window tells what is missing.
    uint32_t toldBeside = 0;
    const FrameSubscription onLine = FrameSubscribe(
        UI_MSG_CHAT_TEXT, [&](const UiChatText& line) { toldBeside += line.commType == COMM_TYPE_ERROR; });
    ItemsGive(Ada(), {}, formula.goldCost);
    for (const ItemIngredient& part : formula.GetIngredients()) {
        EXPECT_FALSE(Find(bow));
        Give(WareOfRow(WARE_MATERIAL, part.element, part.quantity));
        Send(CharMsgTransact{
            CHAR_TRANSACTION_CRAFT, {{formula.goldCost, {}}, {}}, {{0, {ItemsShowWare(Ada(), bow)}}, {1}}});
    }
    EXPECT_EQ(toldBeside, 0u);
    EXPECT_TRUE(Find(bow));
    EXPECT_EQ(ItemCliGetGold(), gold);
    EXPECT_FALSE(Find(WareOfRow(WARE_MATERIAL, formula.GetIngredients()[0].element)));
}

TEST_F(Items, AChestSpillsWhatAHeroCanWield) {
    stage.Play();
    stage.Travel({MISSION_COUNTRY, true});
    const size_t lying = ListLying().Count();
    const PlaceSpot spot = FolkGetSpot(Ada().GetActor()->GetPoint());
    Send(CharMsgUseGadget{{GadgetAdd(Ada().game, GADGET_CHEST, spot).agent, false}});
    stage.Advance(3000);
    EXPECT_GT(ListLying().Count(), lying);

    CActor& hero = CompanionAddHero(Ada(), COMPANION_FIRST_HERO);
    const ItemId bow = Give(WareOfArms(ITEM_TYPE_BOW, 70));
    Send(CharMsgHeroItemEquip{hero.agent, bow});
    stage.Advance(100);
    EXPECT_EQ(CharCliAgentGetItem(hero.agent, ITEM_EQUIP_PRIMARY_HAND), bow);
    EXPECT_EQ(BodyOf(hero).arms.kind, SKILL_WEAPON_BOW);
    Send(CharMsgHeroItemUnequip{hero.agent, {ITEM_EQUIP_PRIMARY_HAND, 0, ITEM_SLOT_ANY}});
    EXPECT_EQ(std::ranges::count(ItemCliCollectItemIds(INVENTORY_OWN), bow), 1);
}

TEST_F(Items, ATradeHappensWhollyOrNotAtAll) {
    stage.Play();
    CPlayer& ben = stage.GetPlayer(stage.AddPlayer(u"Ben Marl"));
    const Ware bow = WareOfArms(ITEM_TYPE_BOW, 70);
    const ItemsOffer offer = {{{Give(bow), 1, bow}}};
    EXPECT_FALSE(ItemsTrade(Ada(), {{offer.stacks[0], offer.stacks[0]}}, ben, {}));
    EXPECT_FALSE(ItemsTrade(Ada(), offer, ben, {{}, ItemsGetGold(ben) + 1}));
    while (OwnerGet(ben).FindFree(bow)) ItemsGive(ben, {WareOfSundry(SUNDRY_SLING)});
    EXPECT_FALSE(ItemsTrade(Ada(), offer, ben, {{}, 10}));
    EXPECT_EQ(ItemsCount(Ada(), bow), 1u);

    ItemsTake(ben, WareOfSundry(SUNDRY_SLING));
    EXPECT_TRUE(ItemsTrade(Ada(), offer, ben, {{}, 10}));
    EXPECT_EQ(ItemsCount(ben, bow), 1u);
    EXPECT_EQ(ItemsGetGold(Ada()) - ItemsGetGold(ben), 20u);
    Do([] {});
}

TEST_F(Items, ADamagedRecordIsNeverSavedOver) {
    stage.Play();
    CDatabase& database = stage.sandbox->accounts->GetDatabase();
    const CLogCapture log;
    ASSERT_TRUE(database.Run("UPDATE Belongings SET bytes = x'0102'"));
    stage.Travel({MISSION_COUNTRY, true});
    EXPECT_FALSE(ItemsGive(Ada(), {}, 5));
    EXPECT_EQ(database.Query("SELECT 1 FROM Belongings WHERE bytes = x'0102'")->Count(), 1u);
}

TEST_F(Items, WhoeverEndsTheServerAmidACommandLosesNothing) {
    stage.Play();
    Ware tome = WareOfSundry(SUNDRY_TOME);
    tome.amount = 1;
    const ItemId item = Give(tome);
    std::string path;
    Ada().GetDatabase().Query("SELECT file FROM pragma_database_list")->Top().Read(path);
    // What the next server would find: whether she has the tome, and the skill that it teaches.
    const auto disk = *CDatabase::Open(path);
    const Character ada = Ada().character;
    uint32_t skill = ConstSkillGetPools(1).main.first;
    while (BuildOwnsSkill(Ada(), skill) || !ConstSkillGetData(skill).isPlayable) ++skill;
    std::set<std::pair<bool, bool>> found;
    const auto look = [&] {
        ItemId lastId = 0;
        ByteArray learning = KeepsakeLoadBytes(*disk, ada.info.id, "Learning");
        learning.SetCount(SKILLS / 8 + 1);
        found.insert({BelongingsLoad(*disk, ada.account, ada.info.id, lastId)->Count(tome),
                      std::to_integer<uint32_t>(learning[skill / 8]) >> skill % 8 & 1});
    };
    stage.sandbox->game->GetLine().lie = [&](const MsgDef&, ByteArray&) { look(); };
    Send(ItemMsgUseTome{item, skill});
    look();
    EXPECT_EQ(found, (std::set<std::pair<bool, bool>>{{true, false}, {false, true}}));
}
