#include "Sandbox/Server/World/Player.h"

#include "Sandbox/Server/World/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Sandbox/Server/World/World.h"
#include "Vq/Char/CharData.h"

namespace {

struct PlayerLink {
    CPlayer* player = nullptr;
};

}  // namespace

uint32_t PlayerProfile::GetProfession() const {
    return CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, appearance);
}

uint32_t PlayerProfile::GetLevel() const {
    return std::min(CharDataExperienceGetLevel(experience).step + 1, PLAYER_LEVEL_MAX);
}

void PlayerProfile::MakeForMatches() {
    isPvp = true;
    while (GetLevel() < PLAYER_LEVEL_MAX) experience = CharDataExperienceGetLevel(experience).atNext;
}

CPlayer::CPlayer(CGame& itsGame, CGamePlayer& itsConnection, uint32_t itsId, Character itsCharacter)
    : game(itsGame),
      connection(itsConnection),
      id(itsId),
      character(std::move(itsCharacter)),
      profile(Load<PlayerProfile>()) {
    connection.GetState<PlayerLink>().player = this;
}

CPlayer::~CPlayer() {
    ClearStates();
    connection.GetState<PlayerLink>().player = nullptr;
}

bool CPlayer::IsGameMaster() const {
    const Result<Account> account = game.world.server.GetAccounts().Get(character.account);
    return account && account->type == ACCOUNT_TYPE_GAME_MASTER;
}

std::u16string_view CPlayer::Translate(std::u16string_view said) const {
    return game.world.phrases.Translate(said, textLanguage);
}

CDatabase& CPlayer::GetDatabase() const { return game.world.server.GetAccounts().GetDatabase(); }

void CPlayer::ReportFailure(const Result<void>& saved) const {
    if (saved) return;
    LogPrintf(LOG_ERROR, "Can't save %s: %s", GetName(), saved.Error());
    if (m_hasEntered) PlayerNotify(connection, Words(TEXT_NOT_SAVED), COMM_TYPE_ERROR);
}

CPlayer* PlayerOfConnection(CGamePlayer& connection) { return connection.GetState<PlayerLink>().player; }
