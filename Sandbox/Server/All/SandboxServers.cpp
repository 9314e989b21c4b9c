#include "Sandbox/Server/All/SandboxServers.h"

#include <filesystem>
#include <fstream>

#include "Base/File/File.h"
#include "Base/Os/DiskFile.h"
#include "Base/Os/Path.h"
#include "Sandbox/Server/Char/Discoveries.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Char/Talk.h"
#include "Sandbox/Server/Entry/Creation.h"
#include "Sandbox/Server/Entry/Entry.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Fight/Fights.h"
#include "Sandbox/Server/Fight/Foes.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Match/Feats.h"
#include "Sandbox/Server/Match/Heralds.h"
#include "Sandbox/Server/Match/Hunts.h"
#include "Sandbox/Server/Match/Matches.h"
#include "Sandbox/Server/Match/Observing.h"
#include "Sandbox/Server/Match/Tournaments.h"
#include "Sandbox/Server/Social/Social.h"
#include "Sandbox/Server/Story/Gadgets.h"
#include "Sandbox/Server/Story/Hints.h"
#include "Sandbox/Server/Story/Population.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Sandbox/Server/Story/Signals.h"
#include "Sandbox/Server/Story/Tour.h"
#include "Sandbox/Server/Story/Trainer.h"
#include "Sandbox/Server/World/Unseen.h"
#include "Sandbox/Server/World/Walking.h"
#include "Vq/Protocol/All/GameMsgDefs.h"

namespace {

// Nobody else may read the key or the accounts.
Result<void> CreatePrivateFolder(const std::string& folder) {
    TRY(PathCreateDirectory(folder));
    std::error_code error;
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
    if (error) return Fail("Can't keep '%s' private: %s", folder, error.message());
    return {};
}

Result<DhNumber> LoadOrMakeKey(const std::string& path) {
    if (!DiskFileGetInfo(path)) TRY(DiskFileReplace(path, CptRandom<DH_BYTES>()));
    const ByteArray bytes = TRY(FileRead(FilePath::FromDisk(path)));
    if (bytes.Count() != DH_BYTES)
        return Fail("'%s' is damaged. Without it the sandbox makes a new key.", path);
    DhNumber key;
    std::ranges::copy(bytes, key.begin());
    return key;
}

void ReservePeople(CReservedNames& names, const auto& findText) {
    for (uint32_t kind = FOLK_NONE + 1; kind < FOLK_KINDS; ++kind) {
        const auto folk = EFolk{kind};
        if (!FolkIsPerson(folk)) continue;
        const TextId text =
            FolkIsHero(folk) ? ConstHeroGetClientData(folk - FOLK_HERO + 1).name : FolkGetData(folk).name;
        for (const std::u16string_view name : findText(text)) names.Add(name);
    }
    names.Add(MATCH_CAPTAIN);
}

}  // namespace

Result<std::unique_ptr<CSandboxServers>> CSandboxServers::Start(CNetLoop& loop, const std::string& folder,
                                                                uint16_t port, FileServerContent files) {
    TRY(CreatePrivateFolder(folder));
    const DhNumber key = TRY(LoadOrMakeKey(PathCombine(folder, "Server.key")));

    auto servers = std::make_unique<CSandboxServers>();
    servers->accounts = TRY(CAccounts::Open(PathCombine(folder, "Accounts.sqlite")));
    servers->port = TRY(CServerPort::Open(loop, key, port));
    servers->m_readFile = files.read;
    if (files.findText) ReservePeople(servers->accounts->reservedNames, files.findText);
    servers->file = std::make_unique<CFileServer>(*servers->port, std::move(files));
    servers->game = std::make_unique<CGameServer>(*servers->port, *servers->accounts);
    servers->auth = TRY(CAuthServer::Start(*servers->port, *servers->game));
    servers->auth->sendMail = [path = PathCombine(folder, "Mail.txt")](std::u16string_view to,
                                                                       std::string_view text) {
        std::ofstream(path, std::ios::app) << StrPrintf("To %s: %s\n", to, text);
    };

    // Clients keep a remembered password for this address.
    const std::string portPath = PathCombine(folder, "Portal.port");
    uint16_t portalPort = 0;
    std::ifstream(portPath) >> portalPort;
    servers->portal = TRY(CPortalServer::Start(loop, *servers->auth, portalPort));
    const std::string& address = servers->portal->GetAddress();
    std::ofstream(portPath) << address.substr(address.rfind(':') + 1);
    servers->m_authorityPath = std::filesystem::absolute(PathCombine(folder, "PortalAuthority.pem"));
    TRY(DiskFileReplace(servers->m_authorityPath, CptBytes(servers->portal->GetAuthorityPem())));
    return servers;
}

Result<void> CSandboxServers::AddGameRules() {
    TRY(KeepsakesCreateTable(accounts->GetDatabase()));
    TRY(CUnseen::CreateTable(accounts->GetDatabase()));
    game->AddRules<CWorld>(m_readFile);
    game->AddRules<CWalking>();
    game->AddRules<CUnseen>();

    // Characters.
    game->AddRules<CBodies>();
    game->AddRules<CBuilds>();
    game->AddRules<CDiscoveries>();
    game->AddRules<CProgress>();
    game->AddRules<CTalks>();
    game->AddRules<CFights>();
    game->AddRules<CFoes>();
    game->AddRules<CCompanions>();
    game->AddRules<CQuests>();
    game->AddRules<CTours>();
    game->AddRules<CTraining>();
    game->AddRules<CGadgets>();
    game->AddRules<CSignals>();
    game->AddRules<CPopulation>();
    game->AddRules<CHints>();

    // Items.
    TRY(ItemsAddRules(*game));

    // Playing together.
    TRY(SocialAddRules(*auth));

    // Matches.
    TRY(FeatsCreateTable(accounts->GetDatabase()));
    game->AddRules<CMatches>();
    game->AddRules<CHeralds>();
    game->AddRules<CObserving>();
    game->AddRules<CFeats>();
    game->AddRules<CHunts>();
    game->AddRules<CTournaments>();

    // The way in, which sees all that the others have told.
    game->AddRules<CTravel>();
    game->AddRules<CEntry>();
    game->AddRules<CCreation>();

    // A command that nobody answers doesn't cost the player his connection.
    game->GetChannel().Ignore(GameMsgGetDefs(MSG_DIRECTION_TO_SERVER));
    return {};
}

NetServers CSandboxServers::GetServersForClient(bool isByPortal) const {
    return {.auth = {port->GetHost()},
            .file = {port->GetHost()},
            .key = port->GetPublicKey(),
            .portal = isByPortal ? portal->GetAddress() : "",
            .portalAuthority = m_authorityPath};
}
