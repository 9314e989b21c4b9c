#include "Tests/Vq/GameStage/GameStage.h"

#include <filesystem>

#include "Engine/Agent/Agent.h"
#include "Engine/Map/Map.h"
#include "Engine/Model/Model.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Sandbox/Server/Entry/Creation.h"
#include "Sandbox/Server/File/FileContent.h"
#include "Vq/Char/CharData.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Composite/Data/CpsData.h"

namespace {

// Larger than any of the maps.
constexpr RectF BARE_WORLD = {-32768, -32768, 32768, 32768};

std::string MakeFolder() {
    std::string folder = std::filesystem::temp_directory_path() / "TessarineStage.XXXXXX";
    ASSERT(mkdtemp(folder.data()));
    return folder;
}

std::unique_ptr<EventRecorder> Record(const std::string& path) {
    return path.empty() ? nullptr : *EventRecorder::Create(path, {});
}

}  // namespace

CGameStageGround::CGameStageGround() : m_stateFolder(MakeFolder()) { ClientsRegister(); }

CGameStageGround::~CGameStageGround() { std::filesystem::remove_all(m_stateFolder); }

CGameStage::CGameStage(GameStageDesc desc)
    : CNetStage(m_stateFolder, {.recorder = Record(desc.recording)},
                FileServerGetContent(ContentGetCatalog())),
      m_desc(desc) {
    ASSERT(sandbox->AddGameRules());
    if (desc.hasNoClient) {
        StopClient();
        return;
    }
    ASSERT(CpsDataLoad(CPS_DATA_FILE));
    m_clients = ClientsStart();
    m_onTick = EventRegister(EVENT_TICK, [](const EventStep& step) {
        TextCacheAdvance(step.elapsedMs);
        TextBuffersTrim();
    });
    if (desc.loadsMaps) {
        DdiDriverRegister(GR_INTERFACE_GLES3, &m_driver);
        m_device = GrDeviceCreate();
        ModelEffectsLoad(MODEL_FILE_EFFECTS);
    }
    MissionCliOnGameEvent();
    m_subscriptions.Add(FrameSubscribe(
        UI_MSG_MISSION_MAP_FILE,
        [this](const UiMapOffer& offer, std::optional<bool>& isAccepted) { isAccepted = MakeMap(offer); }));
    m_subscriptions.Add(
        FrameSubscribe(UI_MSG_MISSION_GAME_CLOSED, [this](ENetError reason) { OnClosed(reason); }));
    m_subscriptions.Add(FrameSubscribe(UI_MSG_MISSION_GAME_RESULT, [this](const UiGameResult& result) {
        if (result.result) errors.Add(result.result);
    }));
}

CGameStage::~CGameStage() {
    m_others.Clear();
    if (m_desc.hasNoClient) return;
    OnClosed(NET_ERR_CANCELED);
    MissionCliResetGame();
    m_clients.reset();
    if (!m_desc.loadsMaps) return;
    ModelShutdown();
    m_device.Close();
    DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
}

bool CGameStage::MakeMap(const UiMapOffer& offer) {
    if (mapsToRefuse) {
        --mapsToRefuse;
        return false;
    }
    if (m_desc.loadsMaps) {
        MapCreate(offer.file);
        MapSetId(offer.mission);
    }
    AgentSetWorldRect(m_desc.loadsMaps ? MapGetRect() : BARE_WORLD);
    return m_hasMap = true;
}

void CGameStage::OnClosed(ENetError reason) {
    if (reason != NET_ERR_CANCELED) errors.Add(reason);
    if (!std::exchange(m_hasMap, false)) return;
    AgentClear(true);
    MapDestroy();
}

Character CGameStage::MakeCharacter(std::u16string_view name, uint32_t profession) {
    const Account account = AddAccount(StrFromUtf8(StrPrintf("player%u@example.com", ++m_accountCount)));
    // A newcomer would get hints in the middle of a test.
    const PlayerProfile profile = {
        .appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, profession), .experience = 1};
    return *CreationMakeCharacter(*sandbox->accounts, account.id, name, profile);
}

void CGameStage::Choose(const Character& character) {
    ASSERT(LogIn(*sandbox->accounts->Get(character.account)).result == NET_SUCCESS);
    MissionCliSetCharacterId(character.info.id);
    MissionCliSetCharacterName(character.info.name);
}

bool CGameStage::Enter(uint32_t mission, uint32_t district) {
    MissionCliRequestGameEx(MsnGetGameType(mission, MsnHasOnlyGameMap(mission)), mission, TERRITORY_CURRENT,
                            district);
    Settle();
    const CPlayer* player = GetWorld().FindPlayer(MissionCliGetCharacterId());
    return MissionCliIsConnected() && player && player->HasEntered();
}

Character CGameStage::Play(std::u16string_view name, uint32_t mission, uint32_t profession) {
    const Character character = MakeCharacter(name, profession);
    Choose(character);
    ASSERT(Enter(mission));
    return character;
}

void CGameStage::Travel(const TravelGoal& goal) {
    ASSERT(TravelSend(GetPlayer(), goal));
    Settle();
    ASSERT(GetPlayer().HasEntered() && MissionCliGetMissionId() == goal.mission);
}

void CGameStage::Teleport(const AgentPoint& point) {
    CPlayer& player = GetPlayer();
    player.game.GetMoves().Teleport(player.GetActor()->agent, point);
    Settle();
}

CBarePlayer& CGameStage::AddPlayer(std::u16string_view name, uint32_t mission, uint32_t profession) {
    m_others.Add(std::make_unique<CBarePlayer>(*sandbox, MakeCharacter(name, profession)));
    CBarePlayer& added = *m_others.Top();
    added.Request(mission);
    Settle();
    ASSERT(added.HasEntered());
    return added;
}

CPlayer& CGameStage::GetPlayer() const {
    CPlayer* player = GetWorld().FindPlayer(MissionCliGetCharacterId());
    ASSERT(player);
    return *player;
}
