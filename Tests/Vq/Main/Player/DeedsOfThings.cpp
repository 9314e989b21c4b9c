// Things and gold: bought, sold, made, changed, thrown away and stored.
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Text/Assets.h"
#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/Main/Player/Deeds.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

const Ware TILES = WareOfRow(WARE_MATERIAL, 0, 5), SWORD = WareOfArms(ITEM_TYPE_SWORD, 50),
           BOW = WareOfArms(ITEM_TYPE_BOW, 50), KIT = WareOfSundry(SUNDRY_PRY_BAR),
           FINE_KIT = WareOfSundry(SUNDRY_FINE_PRY_BAR), HAMMER = WareOfArms(ITEM_TYPE_HAMMER, 55),
           TUSKS = WareOfSundry(SUNDRY_TUSK, 20), DYE = WareOfRow(WARE_DYE, 3),
           COAT = WareOfOutfit(1, OUTFIT_GRAND, OUTFIT_CHEST);

Ware GetUpgrade() {
    uint32_t row = 1;
    while (!WareUpgrade(SWORD, WareOfRow(WARE_UPGRADE, row))) ++row;
    return WareOfRow(WARE_UPGRADE, row);
}
Ware GetFineSword() {
    Ware sword = *WareUpgrade(SWORD, GetUpgrade());
    sword.rarity = WARE_RARE;
    return sword;
}

void GiveMaterials(CSession& session, const Ware& ware) {
    for (const ItemIngredient& part : ConstItemGetFormula(WareGetFacts(ware).formula).GetIngredients())
        DeedGive(session, {WareOfRow(WARE_MATERIAL, part.element, part.quantity)});
}
void OpenStorage(CSession& session) {
    DeedVisit<FOLK_STOREKEEPER>(session);
    const AgentId storekeeper = session.stage.Find(FOLK_STOREKEEPER).agent;
    MsgConnSend(session.stage.client.GetPlayer(), CharMsgOpenWindow{storekeeper, CHAR_WINDOW_STORAGE, 0});
    session.stage.Wait(0.5f);
}
void OpenStorageAndBags(CSession& session) {
    DeedGive(session, {TUSKS, TILES});
    OpenStorage(session);
    DeedOpenBags(session);
}

constexpr Deed DEEDS_OF_THINGS[] = {
    {.name = "buys a loaf",
     .prepare = DeedVisit<FOLK_MERCHANT>,
     .act = [](CHand& hand) { return hand.Click("VnBuy/BtnBuy"); },
     .change = "Kiln Bun +1, gold -8"},
    {.name = "buys three loaves",
     .prepare = DeedVisit<FOLK_MERCHANT>,
     .act =
         [](CHand& hand) {
             return hand.Click("VnBuy/VnQuantity/Edit") && hand.Type(u"3") && hand.Click("VnBuy/BtnBuy");
         },
     .change = "Kiln Bun +3, gold -24",
     .traits = DEED_TYPES | DEED_PRESET},
    {.name = "sells the tiles",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {TILES, TUSKS, SWORD});
             DeedVisit<FOLK_MERCHANT>(session);
         },
     .act = [](CHand& hand) { return hand.ClickText(u"Sell") && hand.Click("VnSell/BtnSell"); },
     .change = "Clay Tile -5, gold +15"},
    {.name = "buys tiles at the price of the day",
     .prepare = DeedVisit<FOLK_MERCHANT>,
     .act =
         [](CHand& hand) {
             return hand.ClickText(u"Quotes") && hand.Click("VnTradeBuy/BtnRequestQuote") &&
                    hand.Click("VnTradeBuy/BtnBuy");
         },
     .change = "Clay Tile +10, gold -60"},
    {.name = "throws the tiles away",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {TILES, SWORD});
             session.stage.Command(CONST_KEY_PANEL_INVENTORY);
             DeedOpenBags(session);
         },
     .act = [](CHand& hand) { return hand.DragThing(TILES, "InvTrash") && hand.ClickText(TEXT_OK); },
     .change = "Clay Tile -5"},
    {.name = "drops the sword",
     .prepare =
         [](CSession& session) {
             CClientStage& client = session.stage.client;
             if (!TravelSend(client.GetPlayer(), {MISSION_COUNTRY, true})) return;
             const auto hasArrived = [&] {
                 return session.IsPlaying() && !client.GetPlayer().game.desc.isOutpost;
             };
             if (!session.stage.WaitFor(hasArrived, 90)) return;
             session.stage.Wait(2);
             DeedGive(session, {SWORD, BOW});
             DeedOpenBags(session);
         },
     .act = [](CHand& hand) { return hand.DragThing(SWORD, "Game/6"); },
     .change = "Plain Sword -1"},
    {.name = "salvages the bow",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {KIT, BOW, SWORD});
             DeedOpenBags(session);
         },
     .act = [](CHand& hand) { return hand.UseThing(KIT) && hand.ClickThing(BOW); },
     .change = "Withy Bow -1",
     .traits = DEED_YIELDS},
    {.name = "thinks better of salvaging the fine sword",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {KIT, GetFineSword(), BOW});
             DeedOpenBags(session);
         },
     .act =
         [](CHand& hand) {
             return hand.UseThing(KIT) && hand.ClickThing(GetFineSword()) && hand.ClickText(TEXT_NO);
         },
     .change = ""},
    {.name = "leaves the fine sword whole after all",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {FINE_KIT, GetFineSword(), BOW});
             DeedOpenBags(session);
         },
     .act =
         [](CHand& hand) {
             return hand.UseThing(FINE_KIT) && hand.ClickThing(GetFineSword()) && hand.Click("InvSalvage/1");
         },
     .change = ""},
    {.name = "dyes the coat",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {DYE, COAT, SWORD});
             DeedOpenBags(session);
         },
     .act =
         [](CHand& hand) { return hand.UseThing(DYE) && hand.ClickThing(COAT) && hand.Click("GmDye/Apply"); },
     .change = "Master Mason's Hauberk in color 3 +1, Master Mason's Hauberk in color 9 -1, Moss Dye -1"},
    {.name = "improves the sword",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {GetUpgrade(), SWORD, BOW});
             DeedOpenBags(session);
         },
     .act =
         [](CHand& hand) {
             return hand.UseThing(GetUpgrade()) && hand.ClickThing(SWORD) && hand.Click("InvUpgrade/1");
         },
     .change = "Plain Sword -1, Plain Sword, improved +1, Sword Guard -1"},
    {.name = "has a hammer made",
     .prepare =
         [](CSession& session) {
             GiveMaterials(session, HAMMER);
             DeedVisit<FOLK_SMITH>(session);
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(u"Craft") && hand.ClickText(u"Setting Hammer", "VnCraft") &&
                    hand.Click("VnCraft/BtnCraft");
         },
     .change = "Hare Skin -2, Iron Bar -6, Setting Hammer +1, gold -25"},
    {.name = "puts the bow on",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {SWORD, BOW});
             DeedOpenBags(session);
         },
     .act = [](CHand& hand) { return hand.UseThing(BOW); },
     .change = "Plain Sword +1, Plain Sword on her -1, Withy Bow -1, Withy Bow on her +1"},
    {.name = "deposits 100 gold",
     .prepare = OpenStorage,
     .act =
         [](CHand& hand) {
             return hand.ClickText(u"Deposit") && hand.Type(u"100") && hand.Click("GmGoldSplit/BtnOk");
         },
     .change = "gold -100, gold in storage +100",
     .traits = DEED_TYPES},
    {.name = "stores the tusks",
     .prepare = OpenStorageAndBags,
     .act = [](CHand& hand) { return hand.DragThing(TUSKS, "InvAccountPages/InvBag/5"); },
     .change = "Chipped Tusk -20, Chipped Tusk in storage +20"},
    {.name = "stores two of the tusks",
     .prepare = OpenStorageAndBags,
     .act =
         [](CHand& hand) {
             return hand.DragThing(TUSKS, "InvAccountPages/InvBag/5", KEY_SHIFT) && hand.Type(u"2") &&
                    hand.Click("GmItemSplit/BtnOk");
         },
     .change = "Chipped Tusk -2, Chipped Tusk in storage +2",
     .traits = DEED_TYPES},
};

}  // namespace

std::span<const Deed> DeedsGetOfThings() { return DEEDS_OF_THINGS; }
