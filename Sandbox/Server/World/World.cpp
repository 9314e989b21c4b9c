#include "Sandbox/Server/World/World.h"

#include "Engine/Map/Base/MapChunkId.h"

CWorld::CWorld(CGameServer& itsServer, FileReader reader) : server(itsServer), readFile(std::move(reader)) {}

Result<std::shared_ptr<const PathStaticData>> CWorld::GetPaths(EPlace place) {
    if (m_paths[place]) return m_paths[place];
    const ByteArray file = TRY(readFile(PLACES[place].GetPathsFileId()));
    const CRiffReader riff = TRY(CRiffReader::Open(file));
    const auto find = [&](EMapChunk chunk) { return riff.Find(MapChunkId(chunk, MAP_STAGE_BLOAT)); };
    const MapParams params =
        TRY(MapParamsRead(find(MAP_CHUNK_PARAMS), FilePath(PLACES[place].fileId).GetCoded()));
    MsProgress progress;
    return m_paths[place] = TRY(PathLoad(params, find(MAP_CHUNK_PATH), progress)).data;
}

Result<CGame*> CWorld::Open(const GameDesc& desc) {
    auto paths = TRY(GetPaths(desc.place));
    const uint32_t id = ++m_lastGameId;
    CGame& game = *(m_games[id] = std::make_unique<CGame>(*this, id, desc, std::move(paths)));
    Tell(&CWorldRules::OnGameOpen, game);
    return &game;
}

void CWorld::Close(CGame& game) {
    TellBackwards(&CWorldRules::OnGameClose, game);
    m_games.extract(game.id);
}

TArray<CGame*> CWorld::GetGames() const {
    TArray<CGame*> games;
    for (const auto& [id, game] : m_games) games.Add(game.get());
    return games;
}

CGame* CWorld::FindGame(uint32_t id) const {
    const auto found = m_games.find(id);
    return found == m_games.end() ? nullptr : found->second.get();
}

CPlayer* CWorld::FindPlayer(const NetGuid& character) const {
    for (CGamePlayer* connection : server.GetPlayers())
        if (connection->GetSeat().game.characterId == character) return PlayerOfConnection(*connection);
    return nullptr;
}

CPlayer* CWorld::FindPlayer(std::u16string_view name) const {
    const Result<Character> character = server.GetAccounts().FindCharacter(name);
    return character ? FindPlayer(character->info.id) : nullptr;
}

void CWorld::OnLeave(CGamePlayer& connection, bool) {
    if (CPlayer* player = PlayerOfConnection(connection)) player->game.Remove(*player);
}

void CWorld::OnShutdown() {
    while (!m_games.empty()) Close(*m_games.begin()->second);
}

CWorldRules::CWorldRules(CGameServer& server) : m_world(*server.FindRules<CWorld>()) {
    m_world.m_rules.Add(this);
}
