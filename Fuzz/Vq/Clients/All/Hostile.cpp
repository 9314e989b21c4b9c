// Well-formed messages of all clients with any values and in any order, into a game that the sandbox has
// begun, with the ends of games between. After each, all that the clients list is read, as panels would.
#include "Engine/Agent/Agent.h"
#include "Fuzz/Fuzz.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/GameStage/GameStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Gadget/Cli/GadgetCli.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

// Generated messages prefer small ids.
constexpr uint32_t IDS_READ = 6;

using Entry = TArray<CMsgRecorder::Sent>;

Entry RecordEntry(uint32_t mission) {
    CGameStage stage;
    Entry entry = stage.AddPlayer(u"Ada Quill", mission).heard.Take();
    entry.RemoveIf(
        [](const CMsgRecorder::Sent& sent) { return !MsgChannelGet().FindDef(sent.def->id.code); });
    return entry;
}

void ReadMission() {
    MissionCliDistrictAllowsAnyScript();
    for (const ObservedGame& game : MissionCliObserveGetGames()) {
        ConstMissionGetClientData(game.mission);
        ConstObserveGetCategoryName(game.category);
    }
    for (const Tournament& tournament : MissionCliTournGetAll())
        ConstTournamentGetTicketName(tournament.info.ticketType);
    if (MissionCliGetMap() != MISSION_MAP_GAME) return;
    for (const uint32_t key : MissionCliEnumTeams()) MissionCliGetTeamName(MissionCliFindTeam(key));
}

void ReadItem(ItemId item) {
    if (!ItemCliValidate(item)) return;
    ItemCliGetTooltip(item, 0);
    ItemCliGetEquipSlot(item);
    ItemCliIsEquippable(item);
}

void ReadAgent(AgentId agent) {
    CharCliAgentGetName(agent);
    CharCliAgentGetDisplayKind(agent);
    CharCliCharacterGetComposites(agent);
    CharCliAttribGetListed(agent);
    GadgetCliAgentGetName(agent);
    for (const CharBuffTarget& effect : CharCliGetEffects(agent)) ConstSkillGetData(effect.skill);
    for (uint32_t key = 0; key < CHAR_SKILL_HOTKEYS; ++key) CharCliSkillbarGetSlot(agent, key);
}

void ReadAll() {
    ReadMission();
    for (uint32_t id = 0; id < IDS_READ; ++id) {
        ReadItem(id);
        ReadAgent(id);
        CharCliPlayerGetName(id);
        GuildCliGetTabard(id);
    }
    if (const InventoryId inventory = ItemCliGetPlayerInventoryId())
        for (const ItemId item : ItemCliCollectItemIds(inventory)) ASSERT(ItemCliIsInInventory(item));
    for (const CharHero& hero : CharCliGetHeroes()) ASSERT(CharCliHeroFindByHero(hero.hero));
    for (uint32_t position = 0; PartyCliGetMember(0, position);) ++position;
    for (uint32_t cursor = 0; PartyCliBattleNext(cursor);) continue;
    for (uint32_t cursor = 0; const GuildMember* member = GuildCliMemberNext(cursor);)
        GuildCliGetMinutesOffline(*member);
    GuildCliGetAllianceFaction();
}

class CClients : private IClock {
public:
    CClients() { MissionCliOnGameEvent(); }

    void Enter(const Entry& entry) {
        if (MissionCliIsConnected()) Post(NET_EVENT_GAME_CLOSED, NetGameClosed{NET_ERR_CANCELED});
        AgentClear(true);
        AgentSetWorldRect({-32768, -32768, 32768, 32768});
        Post(NET_EVENT_GAME_CONNECT, NetGameConnectResult{});
        for (const CMsgRecorder::Sent& sent : entry) MsgChannelGet().Dispatch(sent.bytes);
    }
    void Pass(uint32_t ms) {
        m_ms += ms;
        m_context.Step();
        TextBuffersTrim();
    }

private:
    uint32_t GetMs() override { return m_ms; }
    uint64_t GetFileTime() override { return TimeSecondsToFileTime(600'000'000 + m_ms / 1000); }
    void Post(auto event, const auto& record) {
        EventPost(event, record);
        Pass(0);
    }

    uint32_t m_ms = 0;
    EventContext m_context{{.interactive = true, .clock = this}};
    const EventScope m_scope{m_context};
    CNetRecording m_net;
    const std::shared_ptr<void> m_clients = ClientsStart();
};

}  // namespace

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds;
    CRandom random(1);
    while (seeds.size() < 64) {
        ByteArray& seed = seeds.emplace_back();
        while (seed.Count() < 4000) seed.Add(static_cast<std::byte>(random.GetUnsigned()));
    }
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    static const Entry entries[] = {RecordEntry(MISSION_TOWN), RecordEntry(MISSION_COUNTRY), {}};
    static const CContentArchive content;
    static const TArray<const MsgDef*> defs = MsgChannelGet().GetDefs();
    const auto choose = [&](size_t count) {
        size_t choice = 0;
        for (size_t reach = 1; reach < count && !input.empty(); reach <<= 8)
            choice = choice << 8 | std::to_integer<size_t>(std::exchange(input, input.subspan(1))[0]);
        return choice % count;
    };

    CClients clients;
    clients.Enter(entries[choose(std::size(entries))]);
    while (!input.empty()) {
        const size_t action = choose(256);
        if (action == 0xff) {
            clients.Enter(entries[choose(std::size(entries))]);
        } else if (action >= 0xf0) {
            clients.Pass(static_cast<uint32_t>(choose(256)) * 20);
        } else {
            ByteArray message;
            MsgGenerate(*defs[choose(defs.Count())], input, message);
            if (MsgChannelGet().Dispatch(message).status == MSG_OK) ReadAll();
        }
    }
}
