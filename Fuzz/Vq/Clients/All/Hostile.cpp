// Well-formed messages of all clients with any values and in any order, into a game that the sandbox has
// begun, with the ends of games between. After each, all that the clients list is read, as panels would.
#include "Base/Rtl/Random.h"
#include "Engine/Agent/Agent.h"
#include "Fuzz/Vq/Clients/All/GameMessages.h"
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

std::span<const GameMessages> GetEntries() {
    static const GameMessages s_entries[] = {
        FuzzRecordGame(MISSION_TOWN), FuzzRecordGame(MISSION_COUNTRY), {}};
    return s_entries;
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

    void Enter(const GameMessages& entry) {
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
    const std::span<const GameMessages> entries = GetEntries();
    std::vector<ByteArray> seeds;
    for (const GameMessages& entry : entries)
        for (ByteArray& seed : FuzzMakeSeeds(entry, std::byte{0}, 2000)) {
            seed.Insert(0, std::byte(seeds.size() % entries.size()));
            seeds.push_back(std::move(seed));
        }
    CRandom random(1);
    for (int i = 0; i < 64; ++i) {
        ByteArray& seed = seeds.emplace_back();
        while (seed.Count() < 4000) seed.Add(static_cast<std::byte>(random.GetUnsigned()));
    }
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    static const std::span<const GameMessages> entries = GetEntries();  // while there is no other archive
    static const CContentArchive content;
    const auto enter = [&](CClients& clients) {
        clients.Enter(entries[FuzzChoose(input, static_cast<uint32_t>(entries.size()))]);
    };
    CClients clients;
    enter(clients);
    while (!input.empty()) {
        const uint32_t action = FuzzChoose(input, 256);
        if (action == 0xff) {
            enter(clients);
        } else if (action >= 0xf0) {
            clients.Pass(FuzzChoose(input, 256) * 20);
        } else if (MsgChannelGet().Dispatch(FuzzTakeMessage(input)).status == MSG_OK) {
            ReadAll();
        }
    }
}
