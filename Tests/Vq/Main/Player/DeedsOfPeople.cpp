// What is done with others: in a party, by trading, in a guild, among friends, in the chat.
#include "Engine/Text/Assets.h"
#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Reach.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Tests/Vq/Main/Player/Deeds.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstGuild.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Friends/Assets.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Party/Assets.h"

namespace {

const Ware KEPT = WareOfArms(ITEM_TYPE_SWORD, 50), OFFERED = WareOfArms(ITEM_TYPE_BOW, 50);

void HearBen(CSession& session) {
    session.stage.Wait(REACH_REFUSED_MS / 1000);  // she may have declined one before
    if (!session.IsPlaying()) return;             // some matches are watched by themselves
    MsgConnSend(session.ben, PartyMsgInviteByName{session.stage.client.GetPlayer().GetName()});
    session.stage.Wait(1);
}
void JoinBen(CSession& session) {
    PartyCliInviteByName(session.ben.character.info.name);
    session.stage.Wait(0.5f);
    MsgConnSend(session.ben, PartyMsgAcceptInvite{PartyCliGetPartyId()});
    session.stage.Wait(1);
}
void TradeWithBen(CSession& session) {
    if (const CActor* ben = session.FindActor(session.ben)) CharCliRequestTrade(ben->agent);
    session.stage.Wait(1);
}
// Nobody can leave a guild that he leads while it has others. Cleo keeps hers.
CGuildBook& EndGuild(CSession& session) {
    CGuildBook& book = session.stage.client.sandbox->game->FindRules<CGuilds>()->book;
    if (const GuildRecord* guild = book.FindOf(session.ada.account)) {
        GuildRecord left = *guild;
        left.seats.RemoveIf(
            [&](const GuildSeat& seat) { return seat.account != session.cleo.character.account; });
        ASSERT(book.Store({left}));
    }
    return book;
}
// A new one, which has nothing yet.
void LeadGuild(CSession& session) {
    CGuildBook& book = EndGuild(session);
    ASSERT(GuildFound(
        {book, *session.stage.client.sandbox->accounts, session.stage.client.GetPlayer().character},
        {.name = u"Quill and Ink", .tag = u"INK"}));
    session.stage.Wait(1);
}
void OpenGuild(CSession& session) {
    LeadGuild(session);
    session.stage.Command(CONST_KEY_PANEL_GUILD);
    CHand(session, HAND_MOUSE, {}).ClickText(TEXT_GUILD_ROSTER);  // it opens where it was left
}
void LeadRichGuild(CSession& session) {
    constexpr uint32_t enough = 20'000;
    LeadGuild(session);
    ItemsGive(session.stage.client.GetPlayer(), {}, enough);
    DeedVisit<FOLK_STEWARD>(session);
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
    DeedVisit<FOLK_PRISER>(session);
}
void OpenGuildWithBen(CSession& session) {
    OpenGuild(session);
    GuildCliInviteSend(session.ben.character.info.name, GUILD_INVITE_MEMBER, 0);
    session.stage.Wait(1);
}

constexpr Deed DEEDS_OF_PEOPLE[] = {
    {.name = "invites Ben",
     .prepare = [](CSession&) {},
     .act =
         [](CHand& hand) {
             return hand.Click("Party/PtInvite/1") && hand.Type(u"Ben Marl") && hand.Confirm();
         },
     .change = "has invited Ben Marl: yes",
     .traits = DEED_TYPES},
    {.name = "takes up Ben's invitation",
     .prepare = HearBen,
     .act = [](CHand& hand) { return hand.ClickText(TEXT_PT_ACCEPT); },
     .change = "party with Ben Marl: yes"},
    {.name = "declines Ben's invitation",
     .prepare = HearBen,
     .act = [](CHand& hand) { return hand.ClickText(TEXT_PT_DECLINE); },
     .change = ""},
    {.name = "sends Ben away",
     .prepare = JoinBen,
     .act =
         [](CHand& hand) {
             return hand.ClickText(u"Ben Marl", "PtRoster") && hand.ClickText(TEXT_PT_REMOVE);
         },
     .change = "party with Ben Marl: no more"},
    {.name = "leaves Ben's party",
     .prepare = JoinBen,
     .act = [](CHand& hand) { return hand.ClickText(TEXT_PT_LEAVE); },
     .change = "party with Ben Marl: no more"},
    {.name = "makes Ben a friend",
     .prepare = [](CSession& session) { session.stage.Command(CONST_KEY_PANEL_FRIENDS); },
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_FRIENDS_ADD) && hand.Type(u"Ben Marl") && hand.Confirm();
         },
     .change = "Friends +1",
     .traits = DEED_TYPES},
    {.name = "sells Ben the bow",
     .prepare =
         [](CSession& session) {
             DeedGive(session, {OFFERED, KEPT});
             DeedOpenBags(session);
             TradeWithBen(session);
         },
     .act =
         [](CHand& hand) {
             return hand.DragThing(OFFERED, "CartPlayer") && hand.Click("DlgTrade/BtnModify") &&
                    hand.Read() && hand.Click("DlgTrade/BtnAccept");
         },
     .change = "Withy Bow -1, gold +20"},
    {.name = "gives Ben 50 gold",
     .prepare = TradeWithBen,
     .act =
         [](CHand& hand) {
             return hand.Click("GoldEditPlayer/EditGold") && hand.Type(u"50") &&
                    hand.Click("DlgTrade/BtnModify") && hand.Read() && hand.Click("DlgTrade/BtnAccept");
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
             EndGuild(session);
             DeedVisit<FOLK_STEWARD>(session);
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_STEWARD_OPEN) && hand.Click("VnGuildNameEntry/0/UiCtlEdit") &&
                    hand.Type(u"Lantern Keepers") && hand.Click("VnGuildNameEntry/1/UiCtlEdit") &&
                    hand.Type(u"LK") && hand.Click("Vendor/BtnFound");
         },
     .change = "gold -40, guild: Lantern Keepers",
     .traits = DEED_TYPES},
    {.name = "joins Cleo's guild",
     .prepare =
         [](CSession& session) {
             EndGuild(session);
             session.stage.Wait(0.5f);
             const CActor* cleo = session.FindActor(session.cleo);
             if (!cleo) return;
             ItemsGive(*cleo->player, {}, ConstGuildGetInvitePrice(GUILD_INVITE_MEMBER));
             MsgConnSend(
                 session.cleo,
                 GuildMsgInvite{0, session.stage.client.GetPlayer().GetName(), {GUILD_INVITE_MEMBER}});
             session.stage.Command(CONST_KEY_PANEL_GUILD);
             session.stage.Wait(1);
         },
     .act = [](CHand& hand) { return hand.ClickText(u"Accept", "Guild"); },
     .change = "guild: Varn and Kin, guild's other members +1"},
    {.name = "asks Ben into her guild",
     .prepare = OpenGuild,
     .act =
         [](CHand& hand) {
             return hand.Click("GuildInviteEdit/1") && hand.Type(u"Ben Marl") && hand.Confirm() &&
                    hand.ClickText(TEXT_YES);
         },
     .change = "gold -100, guild's other members +1",
     .traits = DEED_TYPES},
    {.name = "makes Ben an officer",
     .prepare = OpenGuildWithBen,
     .act =
         [](CHand& hand) {
             return hand.ClickMenuOf(u"Ben Marl", "GuildRoster") &&
                    hand.ClickText(u"Make Ben Marl an officer") && hand.ClickText(TEXT_YES);
         },
     .change = "guild's officers +1"},
    {.name = "sends Ben out of her guild",
     .prepare = OpenGuildWithBen,
     .act =
         [](CHand& hand) {
             return hand.ClickMenuOf(u"Ben Marl", "GuildRoster") && hand.ClickText(u"Send Ben Marl away") &&
                    hand.ClickText(TEXT_YES);
         },
     .change = "guild's other members -1"},
    {.name = "writes to her guild",
     .prepare = OpenGuild,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_GUILD_STATUS) && hand.ClickText(TEXT_GUILD_MOTD_EDIT) &&
                    hand.Type(u"Be kind") && hand.Confirm();
         },
     .change = "guild's message: Be kind",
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
             return hand.ClickText(TEXT_STEWARD_OPEN) && hand.Click("VnGuildTabard/BtnAccept");
         },
     .change = "gold -20, guild's cape: ordered"},
    {.name = "has a kitchen built in the guild's hall",
     .prepare = LeadRichGuild,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_STEWARD_OPEN) && hand.ClickText(TEXT_VN_HALL_TITLE) &&
                    hand.Click("Vendor/BtnBuy");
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
     .prepare = DeedVisit<FOLK_STEWARD>,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_STEWARD_OPEN) && hand.ClickText(TEXT_VN_ACCOUNT_TITLE) &&
                    hand.Click("VnAcctNameSet/BtnAccept") && hand.Type(u"Ada Quill") &&
                    hand.Click("VnAcctNameConfirm/2");
         },
     .change = "AccountNames +1",
     .traits = DEED_TYPES},
};

}  // namespace

std::span<const Deed> DeedsGetOfPeople() { return DEEDS_OF_PEOPLE; }
