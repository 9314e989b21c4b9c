// Any messages of a game server reach the whole client while its game view stands, between the player's
// input and with any of its windows open.
#include "Base/Rtl/Random.h"
#include "Engine/Controls/Ctl.h"
#include "Fuzz/Vq/Clients/All/GameMessages.h"
#include "Fuzz/Vq/Ui/Game/OneClient.h"
#include "Sandbox/Server/Char/Talk.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Match/Cups.h"
#include "Tests/Vq/Ui/Game/Fixture/Observe.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Game/ItemParts/InvSlotTools.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"

namespace {

using Choose = std::function<uint32_t(uint32_t)>;

// What is used on other things, and what it is used on.
void GiveTools(CPlayer& player) {
    ItemsGive(player,
              {WareOfSundry(SUNDRY_PRY_BAR), WareOfSundry(SUNDRY_FINE_PRY_BAR), WareOfRow(WARE_DYE, 3),
               WareOfRow(WARE_UPGRADE, 1), WareOfSundry(SUNDRY_TUSK, 20), WareOfArms(ITEM_TYPE_BOW, 80)},
              500);
}

// What the sandbox says to a player who does all sorts of things, for the seeds.

void Tell(CGameStage& stage, CBarePlayer& player, const auto& message) {
    MsgConnSend(player, message);
    stage.Advance(300);
}

// A party is formed, takes heroes along, and sets out.
void PlayParty(CGameStage& stage, CBarePlayer& leader) {
    CBarePlayer& friendly = stage.AddPlayer(u"Ben Marl", MISSION_RUIN);
    Tell(stage, friendly, PartyMsgInviteByName{u"Ada Quill"});
    Tell(stage, leader, PartyMsgInviteByName{u"Ben Marl"});
    for (uint32_t hero = 1; hero <= 2; ++hero) Tell(stage, leader, CharMsgHeroInvite{hero});
    Tell(stage, leader, PartyMsgBattleJoin{});
    Tell(stage, friendly, PartyMsgBattleLeave{});
    Tell(stage, leader, CharMsgHeroKick{1});
    Tell(stage, friendly, PartyMsgLeave{});
}

// Somebody reads the lists of all tournaments.
void PlayTournaments(CGameStage& stage, CBarePlayer& reader) {
    MsgConnSend(stage.GetPlayer(reader), CharMsgOpenWindow{0, CHAR_WINDOW_TOURNAMENTS, 0});
    for (const Cup& cup : CupGetAll()) MsgConnSend(reader, MissionMsgTournRequestParties{cup.id, 1, 0});
    stage.Advance(300);
}

// A match, as whoever watches hears of it.
void WatchMatch(CGameStage& stage, CBarePlayer& player) {
    MsgConnSend(player, MissionMsgObserveRefresh{});
    stage.Advance(300);
    MsgConnSend(player, MissionMsgObserve{player.heard.Find<MissionMsgObservable>()[1].key});
    stage.Advance(15'000);
}

TArray<AgentId> ListSpeakers(CGame& game) {
    TArray<AgentId> speakers;
    for (CActor* actor : game.GetActors())
        if (actor->FindState<Speaker>()) speakers.Add(actor->agent);
    return speakers;
}
// False when he has left with somebody.
bool GoTo(CPlayer& player, AgentId agent) {
    constexpr float besideHim = 60;
    const CActor* actor = player.game.FindActor(agent);
    if (!actor || !player.GetActor()) return false;
    player.game.GetMoves().Teleport(player.GetActor()->agent,
                                    player.game.FindPointNear(actor->GetPoint(), besideHim));
    return true;
}

// Everybody in the town is asked all that he can be asked, which opens his shop too.
void AskAround(CGameStage& stage, CBarePlayer& player) {
    GiveTools(stage.GetPlayer(player));
    for (const AgentId speaker : ListSpeakers(stage.GetPlayer(player).game))
        for (size_t asked = 0, count = 1; asked < count && GoTo(stage.GetPlayer(player), speaker); ++asked) {
            const size_t before = player.heard.Find<CharMsgDialogOption>().Count();
            Tell(stage, player, CharMsgTalk{{speaker, false}});
            const auto options = player.heard.Find<CharMsgDialogOption>();
            count = options.Count() - before;
            if (asked < count) Tell(stage, player, CharMsgDialogReply{options[before + asked].reply});
        }
}

// What the player does, for the inputs. Messages may have taken him out of the game, or his things away.

// Those that need nothing from whoever opens them.
constexpr EGmDialog WINDOWS[] = {
    DLG_ATTRIBUTES,    DLG_AUTO_TOURN,   DLG_FEAT_BOARD,       DLG_FRIENDS,        DLG_GUILD,
    DLG_HAIR_STYLE,    DLG_HELP_GUIDE,   DLG_INVENTORY,        DLG_INV_AGGREGATE,  DLG_INV_AUXILIARY,
    DLG_INV_EQUIP_SET, DLG_MAP_WINDOW,   DLG_MERCENARY_ROSTER, DLG_OBSERVE_SELECT, DLG_PARTY_BATTLE,
    DLG_PARTY_MINIONS, DLG_PARTY_SEARCH, DLG_PVP_ITEM_CREATE,  DLG_QUEST,          DLG_SCORE_CHART};

void Talk(CPlayStage& stage, const Choose& choose) {
    CPlayer* player = stage.client.GetWorld().FindPlayer(MissionCliGetCharacterId());
    if (!player || !player->GetActor()) return;
    const TArray<AgentId> speakers = ListSpeakers(player->game);
    if (speakers.IsEmpty()) return;
    const AgentId speaker = speakers[choose(static_cast<uint32_t>(speakers.Count()))];
    GoTo(*player, speaker);
    MsgConnSend(NetGameClientGetGameConn(), CharMsgTalk{{speaker, false}});
    stage.Wait(0.3f);
}

void Trade(CPlayStage& stage, CBarePlayer& partner) {
    const CPlayer* player = stage.client.GetWorld().FindPlayer(MissionCliGetCharacterId());
    if (!player || !player->GetActor()) return;
    MsgConnSend(partner, CharMsgRequestTrade{player->GetActor()->agent});
    stage.Wait(0.3f);
}

EGmDrag GetToolKind(ItemId tool) {
    switch (ItemCliGetData(tool).type) {
        case ITEM_TYPE_COMPONENT: return MOUSE_OP_DRAG_TOOL_UPGRADE;
        case ITEM_TYPE_DYE: return MOUSE_OP_DRAG_TOOL_DYE;
        case ITEM_TYPE_KIT: return MOUSE_OP_DRAG_TOOL_SALVAGE;
        default: return MOUSE_OP_DRAG_ITEM;
    }
}

// One thing on another: to take it apart, to dye or to improve it.
void UseTool(CPlayStage& stage, const Choose& choose) {
    const InventoryId own = ItemCliGetPlayerInventoryId();
    const TArray<ItemId> items = own ? ItemCliCollectItemIds(own) : TArray<ItemId>();
    if (items.IsEmpty()) return;
    const auto chooseItem = [&] { return items[choose(static_cast<uint32_t>(items.Count()))]; };
    const ItemId tool = chooseItem(), target = chooseItem();
    InvSlotUseTool(InvSlotGetAnswer({.item = target}, GetToolKind(tool), tool), tool, target);
    stage.Wait(0.2f);
}

// Something in one of the open dialogs, which chance alone would seldom hit.
void ClickInDialog(CPlayStage& stage, const Choose& choose) {
    TArray<FrameId> frames;
    for (uint32_t dialog = 0; dialog <= DLG_VOTE; ++dialog)
        if (const FrameId frame = stage.GetDialog(EGmDialog(dialog))) frames.Add(frame);
    FrameId chosen;
    while (!frames.IsEmpty()) {
        chosen = frames[choose(static_cast<uint32_t>(frames.Count()))];
        frames = CtlGetChildren(chosen);
        frames.RemoveIf([](FrameId frame) { return !FrameIsShown(frame); });
    }
    if (chosen) stage.ui.ClickAt(UiTarget(stage.ui, chosen).GetPoint());
}

// What the next bytes of an input are for.
enum EDeed : uint8_t { WINDOW, TALK, TOOL, TRADE, CLICK, INPUT = CLICK + 3, MESSAGE = INPUT + 3, DEEDS = 32 };

}  // namespace

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds;
    const auto add = [&](size_t size, const GameMessages& messages) {
        for (ByteArray& seed : FuzzMakeSeeds(messages, std::byte{MESSAGE}, size))
            seeds.push_back(std::move(seed));
    };
    add(400, FuzzRecordGame(MISSION_COUNTRY));
    add(400, FuzzRecordGame(MISSION_RUIN, PlayParty));
    add(400, FuzzRecordGame(MISSION_TOWN, AskAround));
    add(4000, FuzzRecordGame(MISSION_TOWN, PlayTournaments));
    add(400, FuzzRecordGame(MISSION_ARENA, WatchMatch));
    CRandom random(1);
    for (int i = 0; i < 8; ++i) {
        ByteArray& seed = seeds.emplace_back();
        for (int j = 0; j < 400; ++j) seed.Add(std::byte(random.GetUnsigned() >> (j % 3 ? 29 : 24)));
    }
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    constexpr uint32_t inputsForEachClient = 300;
    static uint32_t s_count = 0;
    static CBarePlayer* s_partner = nullptr;
    std::optional<CPlayStage>& client = FuzzGetClient();
    if (s_count++ % inputsForEachClient == 0 || !client->GetView()) {
        client.emplace();
        s_partner = &client->client.AddPlayer(u"Ben Marl");
        GiveTools(client->client.GetPlayer());
        // Every second one watches a match.
        if (s_count / inputsForEachClient % 2 == 0) Observe(*client);
    }

    const Choose choose = [&](uint32_t count) { return FuzzChoose(input, count); };
    while (!input.empty() && client->GetView()) {
        const uint32_t deed = choose(DEEDS);
        if (deed == WINDOW)
            GmViewGet().OpenDialog(WINDOWS[choose(std::size(WINDOWS))]);
        else if (deed == TALK)
            Talk(*client, choose);
        else if (deed == TOOL)
            UseTool(*client, choose);
        else if (deed == TRADE)
            Trade(*client, *s_partner);
        else if (deed < INPUT)
            ClickInDialog(*client, choose);
        else if (deed < MESSAGE)
            client->ui.PlayAtRandom(choose);
        else
            MsgChannelGet().Dispatch(FuzzTakeMessage(input));
    }
    client->ui.ReleaseAll();
    client->ui.Step();
}
