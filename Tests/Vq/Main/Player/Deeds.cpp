#include "Tests/Vq/Main/Player/Deeds.h"

#include "Engine/Text/Assets.h"
#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstGuild.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Quest/Assets.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"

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
Ware GetFineSword() { return *WareUpgrade(SWORD, GetUpgrade()); }

void Give(CSession& session, std::initializer_list<Ware> wares) {
    ItemsGive(session.stage.client.GetPlayer(), wares);
    session.stage.Wait(0.5f);
}
void OpenBags(CSession& session) {
    session.stage.Command(CONST_KEY_PANEL_ALL_BAGS);
    session.stage.Wait(0.5f);
}
void GiveMaterials(CSession& session, const Ware& ware) {
    for (const ItemIngredient& part : ConstItemGetFormula(WareGetFacts(ware).formula).GetIngredients())
        Give(session, {WareOfRow(WARE_MATERIAL, part.element, part.quantity)});
}
template <EFolk FOLK>
void Visit(CSession& session) {
    session.stage.TalkTo(FOLK);
    session.stage.Wait(1);
}

void TradeWithBen(CSession& session) {
    if (const CActor* ben = session.FindActor(session.ben)) CharCliRequestTrade(ben->agent);
    session.stage.Wait(1);
}
// A new one, which has nothing yet.
void LeadGuild(CSession& session) {
    const CPlayer& player = session.stage.client.GetPlayer();
    const CSandboxServers& sandbox = *session.stage.client.sandbox;
    CGuildBook& book = sandbox.game->FindRules<CGuilds>()->book;
    if (const GuildRecord* guild = book.FindOf(player.character.account)) {
        GuildRecord left = *guild;
        left.seats.Clear();
        ASSERT(book.Store({left}));
    }
    ASSERT(
        GuildFound({book, *sandbox.accounts, player.character}, {.name = u"Quill and Ink", .tag = u"INK"}));
    session.stage.Wait(1);
}
void OpenGuild(CSession& session) {
    LeadGuild(session);
    session.stage.Command(CONST_KEY_PANEL_GUILD);
}
void LeadRichGuild(CSession& session) {
    constexpr uint32_t enough = 20'000;
    LeadGuild(session);
    ItemsGive(session.stage.client.GetPlayer(), {}, enough);
    Visit<FOLK_STEWARD>(session);
}
// Whose guild has taken the Prisers' side, and who has earned their points.
void ServePrisers(CSession& session) {
    LeadGuild(session);
    CPlayer& player = session.stage.client.GetPlayer();
    CGuildBook& book = session.stage.client.sandbox->game->FindRules<CGuilds>()->book;
    GuildRecord guild = *book.FindOf(player.character.account);
    guild.faction = FACTION_PRISERS;
    ASSERT(book.Store({guild}));
    FactionsEarn(player, FACTION_PRISERS, GUILD_FACTION_GIFT);
    Visit<FOLK_PRISER>(session);
}
void MeetCaptain(CSession& session) {
    CharCliQuestAbandon(QUEST_WOLVES);
    Visit<FOLK_CAPTAIN>(session);
}
void TakeErrand(CSession& session) {
    MeetCaptain(session);
    CHand hand(session, HAND_MOUSE, {});
    if (hand.ClickText(TEXT_CAPTAIN_ASK)) hand.ClickText(TEXT_CAPTAIN_ACCEPT);
}

void OpenStorage(CSession& session) {
    const AgentId storekeeper = session.stage.Find(FOLK_STOREKEEPER).agent;
    MsgConnSend(session.stage.client.GetPlayer(), CharMsgOpenWindow{storekeeper, CHAR_WINDOW_STORAGE, 0});
    session.stage.Wait(0.5f);
}

constexpr Deed ALL_DEEDS[] = {
    {.name = "buys a loaf",
     .prepare = Visit<FOLK_MERCHANT>,
     .act = [](CHand& hand) { return hand.Click("VnBuy/BtnBuy"); },
     .change = "Kiln Bun +1, gold -8",
     .traits = DEED_REPEATS},
    {.name = "buys three loaves",
     .prepare = Visit<FOLK_MERCHANT>,
     .act =
         [](CHand& hand) {
             return hand.Click("VnBuy/VnQuantity/Edit") && hand.Type(u"3") && hand.Click("VnBuy/BtnBuy");
         },
     .change = "Kiln Bun +3, gold -24",
     .traits = DEED_REPEATS | DEED_TYPES | DEED_PRESET},
    {.name = "sells the tiles",
     .prepare =
         [](CSession& session) {
             Give(session, {TILES, TUSKS, SWORD});
             Visit<FOLK_MERCHANT>(session);
         },
     .act = [](CHand& hand) { return hand.ClickText(u"Sell") && hand.Click("VnSell/BtnSell"); },
     .change = "Clay Tile -5, gold +15"},
    {.name = "buys tiles at the price of the day",
     .prepare = Visit<FOLK_MERCHANT>,
     .act =
         [](CHand& hand) {
             return hand.ClickText(u"Quotes") && hand.Click("VnTradeBuy/BtnRequestQuote") &&
                    hand.Click("VnTradeBuy/BtnBuy");
         },
     .change = "Clay Tile +10, gold -60"},
    {.name = "throws the tiles away",
     .prepare =
         [](CSession& session) {
             Give(session, {TILES, SWORD});
             session.stage.Command(CONST_KEY_PANEL_INVENTORY);
             OpenBags(session);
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
             Give(session, {SWORD, BOW});
             OpenBags(session);
         },
     .act = [](CHand& hand) { return hand.DragThing(SWORD, "Game/6"); },
     .change = "Plain Sword -1"},
    {.name = "salvages the bow",
     .prepare =
         [](CSession& session) {
             Give(session, {KIT, BOW, SWORD});
             OpenBags(session);
         },
     .act = [](CHand& hand) { return hand.UseThing(KIT) && hand.ClickThing(BOW); },
     .change = "Withy Bow -1",
     .traits = DEED_YIELDS},
    {.name = "thinks better of salvaging the fine sword",
     .prepare =
         [](CSession& session) {
             Give(session, {KIT, GetFineSword(), BOW});
             OpenBags(session);
         },
     .act =
         [](CHand& hand) {
             return hand.UseThing(KIT) && hand.ClickThing(GetFineSword()) && hand.ClickText(TEXT_NO);
         },
     .change = ""},
    {.name = "leaves the fine sword whole after all",
     .prepare =
         [](CSession& session) {
             Give(session, {FINE_KIT, GetFineSword(), BOW});
             OpenBags(session);
         },
     .act =
         [](CHand& hand) {
             return hand.UseThing(FINE_KIT) && hand.ClickThing(GetFineSword()) && hand.Click("InvSalvage/1");
         },
     .change = ""},
    {.name = "dyes the coat",
     .prepare =
         [](CSession& session) {
             Give(session, {DYE, COAT, SWORD});
             OpenBags(session);
         },
     .act =
         [](CHand& hand) { return hand.UseThing(DYE) && hand.ClickThing(COAT) && hand.Click("GmDye/Apply"); },
     .change = "Master Mason's Hauberk in color 3 +1, Master Mason's Hauberk in color 9 -1, Moss Dye -1"},
    {.name = "improves the sword",
     .prepare =
         [](CSession& session) {
             Give(session, {GetUpgrade(), SWORD, BOW});
             OpenBags(session);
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
             Visit<FOLK_SMITH>(session);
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
             Give(session, {SWORD, BOW});
             OpenBags(session);
         },
     .act = [](CHand& hand) { return hand.UseThing(BOW); },
     .change = "Plain Sword +1, Plain Sword on her -1, Withy Bow -1, Withy Bow on her +1"},
    {.name = "learns a skill",
     .prepare =
         [](CSession& session) {
             ProgressGainSkillPoints(session.stage.client.GetPlayer(), 1);
             Visit<FOLK_TRAINER>(session);
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(u"Teach me a skill.") && hand.Click("VnLearnSkill/BtnAccept");
         },
     .change = "Unlocks +1, gold -50, knows Bring Down the Arch: yes, skill points -1"},
    {.name = "spends an attribute point",
     .prepare = [](CSession& session) { session.stage.Command(CONST_KEY_PANEL_SKILLS); },
     .act = [](CHand& hand) { return hand.Click("AttribList/CtlFrameList/20/BtnInc"); },
     .change = "Hammerfall +1",
     .traits = DEED_REPEATS},
    {.name = "saves a build",
     .prepare = [](CSession&) {},
     .act =
         [](CHand& hand) {
             return hand.Press(CONST_KEY_TEMPLATE_LOAD_EQUIPMENT + 4) && hand.Type(u"Mine") &&
                    hand.ClickText(TEXT_TEMPLATES_SAVE);
         },
     .change = "template Mine: saved",
     .traits = DEED_TYPES},
    {.name = "loads a build",
     .prepare =
         [](CSession& session) {
             const AgentId own = session.stage.GetOwn().agent;
             if (!AccountCliTemplateSave(u"Hers", TemplatesSkillDataFromAgent(own))) return;
             CharCliSkillbarSetSlot(own, 0, {});
             session.stage.Wait(0.5f);
         },
     .act =
         [](CHand& hand) {
             return hand.Press(CONST_KEY_TEMPLATE_LOAD_SKILLS) && hand.ClickText(u"Hers") &&
                    hand.ClickText(TEXT_TEMPLATES_LOAD);
         },
     .change = "skill 1: Chisel Cut"},
    {.name = "chooses a second profession",
     .prepare =
         [](CSession& session) {
             BuildUnlockSecondary(session.stage.client.GetPlayer());
             session.stage.Command(CONST_KEY_PANEL_SKILLS);
         },
     .act =
         [](CHand& hand) {
             return hand.Click("DeckBuilder/UiCtlDropList") && hand.ClickText(u"Mason / Weaver");
         },
     .change = "knows Close Weave: yes, knows Flying Shuttle: yes, knows Loose End: yes, "
               "knows Moth in the Cloth: yes, knows Neat Stitches: yes, knows Patchwork: yes, "
               "knows Pinprick: yes, knows Slipknot: yes, knows Tangle: yes, knows Wind the Bobbin: yes, "
               "second profession +6"},
    {.name = "unlocks a hero",
     .prepare =
         [](CSession& session) {
             constexpr uint32_t enough = 9000;
             FactionsEarn(session.stage.client.GetPlayer(), FACTION_YARD, enough);
             Visit<FOLK_QUARTERMASTER>(session);
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_QUARTERMASTER_OPEN) && hand.Click("VnUnlockHero/BtnUnlock") &&
                    hand.ClickText(TEXT_YES);
         },
     .change = "Unlocks +1, points with faction 2 -3000"},
    {.name = "hires a mercenary",
     .prepare = Visit<FOLK_QUARTERMASTER>,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_QUARTERMASTER_MERCENARIES) && hand.Click("GmMercenaryRoster/Random");
         },
     .change = "Mercenaries +1"},
    {.name = "takes a hero along",
     .prepare =
         [](CSession& session) {
             CharCliHeroKick(HEROES);
             // The key would lead to an invitation that waits.
             if (session.ui.ShowsText(TEXT_PT_SEARCH))
                 session.ui.ClickAt(session.ui.FindText(TEXT_PT_SEARCH).GetPoint());
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_PT_SEARCH_HEROES) &&
                    hand.Click("PtSearchHeroList/GmCtlGroupList/2") && hand.ClickText(TEXT_PT_TAKE_HERO);
         },
     .change = "Hedging Glaive on her +1, companions +1"},
    {.name = "invites Ben",
     .prepare = [](CSession&) {},
     .act =
         [](CHand& hand) {
             return hand.Click("Party/PtInvite/1") && hand.Type(u"Ben Marl") && hand.Confirm();
         },
     .change = "has invited Ben Marl: yes",
     .traits = DEED_TYPES},
    {.name = "sells Ben the bow",
     .prepare =
         [](CSession& session) {
             Give(session, {BOW, SWORD});
             TradeWithBen(session);
         },
     .act =
         [](CHand& hand) {
             return hand.DragThing(BOW, "CartPlayer") && hand.Click("DlgTrade/BtnModify") &&
                    hand.Click("DlgTrade/BtnAccept");
         },
     .change = "Withy Bow -1, gold +20"},
    {.name = "gives Ben 50 gold",
     .prepare = TradeWithBen,
     .act =
         [](CHand& hand) {
             return hand.Click("GoldEditPlayer/EditGold") && hand.Type(u"50") &&
                    hand.Click("DlgTrade/BtnModify") && hand.Click("DlgTrade/BtnAccept");
         },
     .change = "gold -30",
     .traits = DEED_TYPES | DEED_PRESET},
    {.name = "greets everybody",
     .prepare = [](CSession&) {},
     .act =
         [](CHand& hand) {
             return hand.Press(CONST_KEY_CHAT_OPEN) &&
                    hand.Type(std::u16string(u"!").append(CSession::GREETING)) && hand.Confirm();
         },
     .change = "greetings +1",
     .traits = DEED_TYPES},
    {.name = "founds a guild",
     .prepare =
         [](CSession& session) {
             GuildCliLeave(0);
             Visit<FOLK_STEWARD>(session);
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_STEWARD_OPEN) && hand.Click("VnGuildNameEntry/0/UiCtlEdit") &&
                    hand.Type(u"Lantern Keepers") && hand.Click("VnGuildNameEntry/1/UiCtlEdit") &&
                    hand.Type(u"LK") && hand.Click("Vendor/BtnFound");
         },
     .change = "gold -40, guild: Lantern Keepers",
     .traits = DEED_TYPES},
    {.name = "asks Ben into her guild",
     .prepare = OpenGuild,
     .act =
         [](CHand& hand) {
             return hand.Click("GuildInviteEdit/1") && hand.Type(u"Ben Marl") && hand.Confirm() &&
                    hand.ClickText(TEXT_YES);
         },
     .change = "gold -100, guild's other members +1",
     .traits = DEED_TYPES},
    {.name = "gives up her guild",
     .prepare = OpenGuild,
     .act =
         [](CHand& hand) {
             return hand.Click("GuildRoster/GmCtlMenuFace") && hand.ClickText(TEXT_GUILD_DISSOLVE) &&
                    hand.ClickText(TEXT_YES);
         },
     .change = "guild: no more"},
    {.name = "orders a cape",
     .prepare = LeadRichGuild,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_STEWARD_OPEN) && hand.Click("VnGuildTabard/BtnAccept") &&
                    hand.ClickText(TEXT_YES);
         },
     .change = "gold -20, guild's cape: ordered"},
    {.name = "has a kitchen built in the guild's hall",
     .prepare = LeadRichGuild,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_STEWARD_OPEN) && hand.ClickText(TEXT_VN_HALL_TITLE) &&
                    hand.Click("Vendor/BtnBuy") && hand.ClickText(TEXT_YES);
         },
     .change = "HallServices +1, gold -10000"},
    {.name = "gives the guild her points",
     .prepare = ServePrisers,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_ENVOY_GIVE) && hand.Click("NPCInteract/UiCtlEdit") &&
                    hand.Type(u"Ada Quill") && hand.Click("NPCInteract/BtnDonate");
         },
     .change = "guild's faction points +5000, points with faction 1 -5000",
     .traits = DEED_TYPES},
    {.name = "names her account",
     .prepare = Visit<FOLK_STEWARD>,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_STEWARD_OPEN) && hand.ClickText(TEXT_VN_ACCOUNT_TITLE) &&
                    hand.Click("VnAcctNameSet/BtnAccept") && hand.Type(u"Ada Quill") &&
                    hand.Click("VnAcctNameConfirm/2");
         },
     .change = "AccountNames +1",
     .traits = DEED_TYPES},
    {.name = "takes the captain's errand",
     .prepare = MeetCaptain,
     .act =
         [](CHand& hand) { return hand.ClickText(TEXT_CAPTAIN_ASK) && hand.ClickText(TEXT_CAPTAIN_ACCEPT); },
     .change = "quest 1: taken"},
    {.name = "abandons the captain's errand",
     .prepare =
         [](CSession& session) {
             TakeErrand(session);
             session.stage.Command(CONST_KEY_PANEL_QUESTS);
         },
     .act = [](CHand& hand) { return hand.ClickText(TEXT_QUEST_ABANDON) && hand.ClickText(TEXT_OK); },
     .change = "quest 1: no more"},
    {.name = "deposits 100 gold",
     .prepare =
         [](CSession& session) {
             Visit<FOLK_STOREKEEPER>(session);
             OpenStorage(session);
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(u"Deposit") && hand.Type(u"100") && hand.Click("GmGoldSplit/BtnOk");
         },
     .change = "gold -100, gold in storage +100",
     .traits = DEED_TYPES},
    {.name = "stores the tusks",
     .prepare =
         [](CSession& session) {
             Give(session, {TUSKS, TILES});
             Visit<FOLK_STOREKEEPER>(session);
             OpenStorage(session);
             OpenBags(session);
         },
     .act = [](CHand& hand) { return hand.DragThing(TUSKS, "InvAccountPages/InvBag/5"); },
     .change = "Chipped Tusk -20, Chipped Tusk in storage +20"},
};

}  // namespace

std::span<const Deed> DeedsGetAll() { return ALL_DEEDS; }
