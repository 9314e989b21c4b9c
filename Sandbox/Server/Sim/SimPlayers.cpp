#include "Sandbox/Server/Sim/SimPlayers.h"

#include "Sandbox/Server/Sim/SimPlayer.h"
#include "Sandbox/Server/Social/Guilds.h"

namespace {

constexpr uint32_t WATCH_MS = 200;

}

CSimPlayers::CSimPlayers(CServerPort& port, CAuthServer& auth)
    : m_port(port), m_auth(auth), m_timer(port.GetLoop()) {
    SimAddPhrases(auth.GetGame().FindRules<CWorld>()->phrases);
    AwaitVisitor();
}

CSimPlayers::~CSimPlayers() = default;

bool CSimPlayers::Contains(const NetGuid& account) const {
    return std::ranges::any_of(m_players,
                               [&](const auto& player) { return player->character.account == account; });
}

std::u16string_view CSimPlayers::Word(const Wording& wording, const NetGuid& account) const {
    const CAuthPeer* peer = m_auth.FindPeer(account);
    return peer && peer->language == TEXT_LANGUAGE_GERMAN ? wording.german : wording.english;
}

const Wording& CSimPlayers::DrawLine() {
    const std::span<const Wording> lines = SimGetSmallTalk();
    return lines[m_lineCount++ % lines.size()];
}

void CSimPlayers::AwaitVisitor() {
    if (std::ranges::none_of(m_auth.GetServer().GetPeers(), &CAuthPeer::IsLoggedIn))
        return m_timer.Start(WATCH_MS, [this] { AwaitVisitor(); });
    const auto characters =
        SimGetCharacters(m_auth.GetAccounts(), m_auth.GetGame().FindRules<CGuilds>()->book);
    if (!characters) return LogPrintf(LOG_ERROR, "There are no simulated players: %s", characters.Error());
    for (uint32_t index = 0; index < characters->Count(); ++index)
        if (const std::optional<Character>& character = (*characters)[index])
            m_players.Add(
                std::make_unique<CSimPlayer>(*this, m_port, m_auth, *character, SimGetRoles()[index], index));
}
