// Any messages of a game server reach the whole client while its game view stands, between the player's
// input and with any of its windows open.
#include <set>

#include "Base/Rtl/Random.h"
#include "Engine/Controls/Ctl.h"
#include "Fuzz/Vq/Clients/All/GameMessages.h"
#include "Fuzz/Vq/Ui/Game/OneClient.h"
#include "Sandbox/Server/Char/Talk.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Match/Cups.h"
#include "Tests/Vq/Ui/Game/Fixture/Observe.h"
#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Game/ItemParts/InvSlotTools.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

namespace {

using Choose = std::function<uint32_t(uint32_t)>;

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

// Everybody in the town is asked all that he can be asked, which opens a merchant's window too.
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

// What the player does to open a window, for the inputs. Messages may have taken him out of the game, or his
// things away.

// Null when he has no character.
CPlayer* FindPlayer(CPlayStage& stage) {
    CPlayer* player = stage.client.GetWorld().FindPlayer(MissionCliGetCharacterId());
    return player && player->GetActor() ? player : nullptr;
}

void OpenDialog(CPlayStage&, uint32_t which) {
    const TArray<GmDialogRow>& dialogs = GmPanelsGet().dialogs;
    const GmDialogBase& dialog = *dialogs[which % dialogs.Count()].dialog;
    if (!dialog.takesRecord) GmViewGet().OpenDialog(dialog);
}

void PressKey(CPlayStage& stage, uint32_t which) {
    const uint32_t command = CONST_COMMANDS[which % std::size(CONST_COMMANDS)].code;
    if (command != CONST_KEY_SCREENSHOT) stage.Command(command);
}

void Talk(CPlayStage& stage, uint32_t which) {
    CPlayer* player = FindPlayer(stage);
    const TArray<AgentId> speakers = player ? ListSpeakers(player->game) : TArray<AgentId>();
    if (speakers.IsEmpty()) return;
    const AgentId speaker = speakers[which % speakers.Count()];
    GoTo(*player, speaker);
    MsgConnSend(NetGameClientGetGameConn(), CharMsgTalk{{speaker, false}});
}

void Trade(CPlayStage& stage, uint32_t) {
    const CPlayer* player = FindPlayer(stage);
    if (!player) return;
    for (CPlayer* partner : player->game.GetPlayers())
        if (partner != player && partner->GetActor())
            MsgConnSend(NetGameClientGetGameConn(), CharMsgRequestTrade{partner->GetActor()->agent});
}

// One thing on another, to take it apart, to dye or to improve it; or it opens by itself.
void UseItem(CPlayStage&, uint32_t which) {
    const InventoryId own = ItemCliGetPlayerInventoryId();
    const TArray<ItemId> items = own ? ItemCliCollectItemIds(own) : TArray<ItemId>();
    TArray<std::pair<ItemId, EGmDrag>> tools;
    for (const ItemId item : items) {
        const EItemType type = ItemCliGetData(item).type;
        if (type == ITEM_TYPE_COMPONENT) tools.Add({item, MOUSE_OP_DRAG_TOOL_UPGRADE});
        if (type == ITEM_TYPE_DYE) tools.Add({item, MOUSE_OP_DRAG_TOOL_DYE});
        if (type == ITEM_TYPE_KIT) tools.Add({item, MOUSE_OP_DRAG_TOOL_SALVAGE});
        if (type == ITEM_TYPE_USABLE) tools.Add({item, MOUSE_OP_DRAG_ITEM});
    }
    if (tools.IsEmpty()) return;
    const auto [tool, kind] = tools[which % tools.Count()];
    if (kind == MOUSE_OP_DRAG_ITEM) return ItemCliOpenItem(tool);
    const auto getAnswer = [&](ItemId target) { return InvSlotGetAnswer({.item = target}, kind, tool); };
    TArray<ItemId> targets = items;
    targets.RemoveIf([&](ItemId target) { return !getAnswer(target); });
    if (targets.IsEmpty()) return;
    const ItemId target = targets[which / tools.Count() % targets.Count()];
    InvSlotUseTool(getAnswer(target), tool, target);
}

void PlanBuild(CPlayStage&, uint32_t which) {
    const AgentId own = CharCliAgentGetControlled();
    if (!own) return;
    const auto type = which & 1 ? ACCOUNT_TEMPLATE_TYPE_EQUIP : ACCOUNT_TEMPLATE_TYPE_SKILL;
    switch (which / 2 % 5) {
        case 0: return FrameBroadcastMsg(UI_MSG_DECK_BUILDER_OPEN, own);
        case 1: return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_MANAGE, {});
        case 2: return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_LOAD, {type, own});
        case 3: return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_SAVE, {type, own});
        default: return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_CODE, {own, type});
    }
}

void LeadCompanion(CPlayStage&, uint32_t which) {
    const std::span<const PartyHero> heroes = PartyCliGetHeroes(PARTY_OWN);
    const std::span<const CharPet> pets = CharCliGetPets();
    if (heroes.empty()) return CharCliHeroAdd(COMPANION_FIRST_HERO + which % 3);
    if (which % 2 || pets.empty())
        return FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_OPEN, heroes[which / 2 % heroes.size()].hero);
    const uint32_t owner = which / 2 % (1 + GM_COMMANDERS);
    GmViewGet().OpenDialog(owner == GM_COMMANDERS ? DLG_PET_COMMANDER : DLG_HERO_PET_COMMANDERS[owner],
                           pets[which / 2 % pets.size()].agent);
}

// What the party's leader decides.
void LeadParty(CPlayStage& stage, uint32_t which) {
    if (which % 2) return PartyCliAskMissionChoice();
    const CPlayer* player = FindPlayer(stage);
    if (!player) return;
    for (const CActor* other : player->game.GetActors())
        if (other != player->GetActor() && FolkGetKind(*other) == FOLK_HEALER) AvSetTarget(other->agent);
    GmViewGet().children.Send(CONTROL_PARTY_MAIN, PARTY_MSG_ACT_ON_TARGET);
}

// What a server comes up with at rare moments.
void HearOffer(CPlayStage&, uint32_t which) {
    const AgentId own = CharCliAgentGetControlled();
    const uint32_t skill = 1 + which % 32;
    switch (which % 6) {
        case 0: MsgChannelGet().Deliver(PartyMsgRedirectOffer{}); return;
        case 1: MsgChannelGet().Deliver(PartyMsgQuestion{PARTY_NOTICE_LEAVES_PARTY}); return;
        case 2: MsgChannelGet().Deliver(CharMsgSkillOffer{own, skill}); return;
        case 3: return FrameBroadcastMsg(UI_MSG_OPEN_SKILL_CAPTURE, {std::array{own}, std::array{skill}});
        case 4: return FrameBroadcastMsg(UI_MSG_OPEN_REPORT, {which < 128, u"Ben Marl"});
        default: return FrameBroadcastMsg(UI_MSG_CHAR_ANNOUNCEMENT, TextEncodeId(TEXT_ID_LITERAL, u"Hear"));
    }
}

constexpr void (*OPENERS[])(CPlayStage&, uint32_t) = {OpenDialog, PressKey,      Talk,      Trade,    UseItem,
                                                      PlanBuild,  LeadCompanion, LeadParty, HearOffer};

void ClickInDialog(CPlayStage& stage, const Choose& choose) {
    if (const FrameId chosen = ChooseButton(stage.ui, choose))
        stage.ui.ClickAt(UiTarget(stage.ui, chosen).GetPoint());
}

// Where the clients stand, one after the other, as some windows open only there.

void StandInTown(CPlayStage& stage) { stage.client.AddPlayer(u"Ben Marl"); }

void StandInCountry(CPlayStage& stage) {
    for (uint32_t i = 0; i < GM_COMMANDERS; ++i) CharCliHeroAdd(COMPANION_FIRST_HERO + i);
    ASSERT(stage.WaitFor([] { return PartyCliGetHeroes(PARTY_OWN).size() == GM_COMMANDERS; }));
    stage.Travel(MISSION_COUNTRY);
    CompanionAddPet(stage.client.GetPlayer());
}

// Whose parties have a choice of missions.
void StandInYard(CPlayStage& stage) {
    ASSERT(TravelSend(stage.client.GetPlayer(), {MISSION_SEALED}));
    stage.WaitForMap(MISSION_SEALED);
}

constexpr void (*PLACES[])(CPlayStage&) = {StandInTown, StandInCountry, Observe, StandInYard};

void StartClient(std::optional<CPlayStage>& client) {
    static uint32_t s_started = 0;
    client.emplace();
    GiveTools(client->client.GetPlayer());
    PLACES[s_started % std::size(PLACES)](*client);
    if (s_started++ / std::size(PLACES) % 2) client->SetTouchLayout(true);
}

// Says which dialogs no input has opened yet, for whoever adds one.
class CUnopened {
public:
    void Watch(const CPlayStage& stage) {
        for (const GmDialogRow& row : GmPanelsGet().dialogs)
            if (stage.GetDialog(*row.dialog)) m_opened.insert(row.dialog);
    }
    void Report() const {
        std::string names;
        for (const GmDialogRow& row : GmPanelsGet().dialogs)
            if (!m_opened.contains(row.dialog)) names += ' ' + StrToUtf8(row.dialog->name);
        std::fprintf(stderr, "Not opened yet:%s\n", names.c_str());
    }

private:
    std::set<const GmDialogBase*> m_opened;
};

// Another client would have to be started, which takes longer than many inputs.
bool EndsGame(std::span<const std::byte> message) {
    const auto code = ByteCursor(message).Read<uint16_t>();
    return code && *code == MSG_DEF<MissionMsgTransfer>.id.code;
}

// What the next bytes of an input are for.
enum EDeed : uint8_t { OPEN, CLICK = OPEN + 2, INPUT = CLICK + 3, MESSAGE = INPUT + 3, DEEDS = 32 };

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
    // Each into another window.
    for (size_t i = 0; i < seeds.size(); ++i)
        for (const size_t byte : {i / std::size(OPENERS), i % std::size(OPENERS), size_t{OPEN}})
            seeds[i].Insert(0, std::byte(byte));
    CRandom random(1);
    for (int i = 0; i < 8; ++i) {
        ByteArray& seed = seeds.emplace_back();
        for (int j = 0; j < 400; ++j) seed.Add(std::byte(random.GetUnsigned() >> (j % 3 ? 29 : 24)));
    }
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    constexpr uint32_t inputsForEachClient = 100;
    static uint32_t s_count = 0;
    static CUnopened s_unopened;
    std::optional<CPlayStage>& client = FuzzGetClient();
    // The player may be on his way to another map.
    const auto isInGame = [&] { return static_cast<bool>(client->GetView()); };
    if (s_count++ % inputsForEachClient == 0 || !client->WaitFor(isInGame)) {
        s_unopened.Report();
        StartClient(client);
    }

    const Choose choose = [&](uint32_t count) { return FuzzChoose(input, count); };
    while (!input.empty() && client->GetView()) {
        const uint32_t deed = choose(DEEDS);
        if (deed < CLICK) {
            const uint32_t opener = choose(std::size(OPENERS));
            OPENERS[opener](*client, choose(256));
            client->Wait(0.3f);
            s_unopened.Watch(*client);
        } else if (deed < INPUT) {
            ClickInDialog(*client, choose);
            s_unopened.Watch(*client);
        } else if (deed < MESSAGE) {
            PlayAtRandom(*client, choose);
        } else if (const ByteArray message = FuzzTakeMessage(input); !EndsGame(message)) {
            MsgChannelGet().Dispatch(message);
        }
    }
    client->ui.ReleaseAll();
    client->ui.Step();
}
