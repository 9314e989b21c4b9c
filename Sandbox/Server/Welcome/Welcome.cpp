#include "Sandbox/Server/Welcome/Welcome.h"

#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"
#include "Sandbox/Server/Entry/Creation.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Sandbox/Server/Social/Whispers.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstColor.h"

namespace {

struct Prepared {
    std::u16string_view name;
    std::initializer_list<std::u16string_view> characters = {};  // women and men in turn
    uint32_t slots = 6;                                          // as many cards as are in full view at once
    void (*change)(Account& account) = [](Account&) {};
    std::u16string_view owner = {};
    uint32_t paidRenames = 0;
    bool mustRename = false;  // its first character
    bool isForMatches = false;
};

const Prepared PREPARED[] = {
    {u"player@sandbox", {u"Ada Quill", u"Bertram Glaze", u"Cora Tessel"}},
    {u"master@sandbox",
     {u"Warden Ilse"},
     6,
     [](Account& account) { account.type = ACCOUNT_TYPE_GAME_MASTER; }},
    {u"europe@sandbox",
     {u"Odile Carreau"},
     6,
     [](Account& account) { account.territory = TERRITORY_EUROPE; }},
    {u"empty@sandbox"},
    {u"full@sandbox",
     {u"Alys Stone",  u"Bram Stone",    u"Cecily Stone", u"Dunstan Stone", u"Edith Stone",
      u"Fulke Stone", u"Greta Stone",   u"Hugh Stone",   u"Isolde Stone",  u"Jasper Stone",
      u"Kerra Stone", u"Leofric Stone", u"Maud Stone",   u"Noll Stone",    u"Odile Stone",
      u"Piers Stone", u"Quenby Stone",  u"Rolf Stone",   u"Sibyl Stone",   u"Tobias Stone"},
     20},
    {.name = u"rename@sandbox",
     .characters = {u"Needs New Name", u"May Change Name"},
     .paidRenames = 2,
     .mustRename = true},
    {u"suspended@sandbox",
     {},
     6,
     [](Account& account) {
         account.suspensionMinutes = 3 * 24 * 60;
         account.suspensionReason = 1;
     }},
    {u"returned@sandbox",
     {u"Lost Letter"},
     6,
     [](Account& account) { account.mail = NET_MAIL_VALIDATION_RETURNED; }},
    {u"factor@sandbox",
     {u"Twice Sure"},
     6,
     [](Account& account) { account.secondFactor = NET_SECOND_FACTOR_EMAIL; }},
    {u"several@sandbox", {u"First Self"}},
    {.name = u"second@sandbox", .characters = {u"Second Self"}, .owner = u"several@sandbox"},
    // Made after those whom its guild takes in.
    {.name = u"arena@sandbox", .characters = {u"Vesna Spar"}, .isForMatches = true},
};

// %1 and %2 stand for the password.
constexpr std::string_view NEWS = R"(
[Welcome]
partial = LangEnglish LangKorean LangFrench LangItalian LangSpanish LangCHT LangCHS LangJPN LangPolish LangRussian
header = Welcome to the sandbox
text = This world runs on your own machine. Log in as <c=#FFEAB8>player@sandbox</c> with %1, or create an account: any address like <c=#FFEAB8>me@home.net</c> will do, since no mail leaves this machine.

[Accounts]
partial = LangEnglish LangKorean LangFrench LangItalian LangSpanish LangCHT LangCHS LangJPN LangPolish LangRussian
header = More accounts to try
text = All have the same password.<brx><c=#FFEAB8>master@sandbox</c> is a game master.<br><c=#FFEAB8>arena@sandbox</c> leads a guild, and may use equipment templates.<br><c=#FFEAB8>europe@sandbox</c> plays in Europe, where districts have languages.<br><c=#FFEAB8>empty@sandbox</c> has no characters.<br><c=#FFEAB8>full@sandbox</c> has twenty.<br><c=#FFEAB8>rename@sandbox</c> has names to change.<br><c=#FFEAB8>suspended@sandbox</c> may not play.<br><c=#FFEAB8>returned@sandbox</c> gets no mail.<brx>With SANDBOX_SWITCHES=--portal, <c=#FFEAB8>factor@sandbox</c> is asked for a code, which is in the sandbox's Mail.txt, and <c=#FFEAB8>several@sandbox</c> has two game accounts.<brx>To see a game rejoined, play with SANDBOX_SWITCHES='--cut 300', and leave the town.

[Willkommen]
exact = LangGerman
header = Willkommen im Sandkasten
text = Diese Welt läuft auf deinem eigenen Rechner. Melde dich als <c=#FFEAB8>player@sandbox</c> mit %2 an oder erstelle ein Konto: Jede Adresse wie <c=#FFEAB8>ich@daheim.net</c> geht, denn keine Post verlässt diesen Rechner.

[Konten]
exact = LangGerman
header = Weitere Konten zum Ausprobieren
text = Alle haben dasselbe Passwort.<brx><c=#FFEAB8>master@sandbox</c> ist Spielleiter.<br><c=#FFEAB8>arena@sandbox</c> führt eine Gilde und darf Ausrüstungsvorlagen verwenden.<br><c=#FFEAB8>europe@sandbox</c> spielt in Europa, wo Distrikte eine Sprache haben.<br><c=#FFEAB8>empty@sandbox</c> hat keine Charaktere.<br><c=#FFEAB8>full@sandbox</c> hat zwanzig.<br><c=#FFEAB8>rename@sandbox</c> hat Namen zu ändern.<br><c=#FFEAB8>suspended@sandbox</c> darf nicht spielen.<br><c=#FFEAB8>returned@sandbox</c> bekommt keine Post.<brx>Mit SANDBOX_SWITCHES=--portal wird <c=#FFEAB8>factor@sandbox</c> nach einem Code gefragt, der in der Datei Mail.txt des Sandkastens steht, und <c=#FFEAB8>several@sandbox</c> hat zwei Spielkonten.<brx>Um in ein Spiel zurückzukehren, spiele mit SANDBOX_SWITCHES='--cut 300', und verlasse die Stadt.
)";

PlayerProfile DrawProfile(uint32_t seed, ECharSex sex) {
    for (;; ++seed)
        if (const PlayerProfile profile = CreationDrawProfile(seed);
            CharDataAppearanceGet(CHAR_APPEARANCE_SEX, profile.appearance) == sex)
            return profile;
}

Result<void> MakeCharacters(CAccounts& accounts, const NetGuid& account, const Prepared& prepared) {
    for (const std::u16string_view& name : prepared.characters) {
        const ECharSex sex = (&name - prepared.characters.begin()) % 2 ? CHAR_SEX_MALE : CHAR_SEX_FEMALE;
        // A player may have taken the name before there was such an account.
        if (accounts.FindCharacter(name)) continue;
        PlayerProfile profile = DrawProfile(StrHash(name), sex);
        if (prepared.isForMatches) profile.MakeForMatches();
        Character character = TRY(CreationMakeCharacter(accounts, account, name, profile));
        if (!prepared.mustRename || &name != prepared.characters.begin()) continue;
        character.info.playCode = NET_ERR_RENAME_REQUIRED;
        TRY(accounts.SaveCharacter(character));
    }
    return {};
}

// The other accounts' characters become members, as if they had long played together.
Result<void> GatherMembers(CAccounts& accounts, GuildRecord& guild) {
    constexpr struct {
        std::u16string_view account;
        EGuildRank rank;
        uint32_t joinedDaysAgo, seenDaysAgo;
    } members[] = {
        {u"full@sandbox", GUILD_RANK_OFFICER, 390, 2},      {u"master@sandbox", GUILD_RANK_OFFICER, 372, 0},
        {u"returned@sandbox", GUILD_RANK_MEMBER, 365, 340}, {u"several@sandbox", GUILD_RANK_MEMBER, 120, 25},
        {u"second@sandbox", GUILD_RANK_MEMBER, 14, 1},      {u"player@sandbox", GUILD_RANK_INVITED, 0, 0}};
    constexpr uint32_t FOUNDED_DAYS_AGO = 400, MINUTES_PER_DAY = 24 * 60;
    const GuildMemberName leader = guild.seats[0].name;
    guild.seats[0].date = guild.history[0].date = GuildGetDate(FOUNDED_DAYS_AGO);
    for (const auto& [name, rank, joinedDaysAgo, seenDaysAgo] : members) {
        const TArray<Character> characters = TRY(accounts.ListCharacters(TRY(accounts.FindByName(name)).id));
        if (characters.IsEmpty()) continue;
        const auto& [account, info] = characters[0];
        const uint32_t date = GuildGetDate(joinedDaysAgo);
        guild.seats.Add(
            {account, info.name, leader, rank, date, TimeGetMinutes() - seenDaysAgo * MINUTES_PER_DAY});
        if (rank < GUILD_RANK_MEMBER) continue;
        guild.history.Add({date, Words(TEXT_GUILD_JOINED, info.name.View(), leader.View())});
        if (rank == GUILD_RANK_OFFICER)
            guild.history.Add({date, Words(TEXT_GUILD_PROMOTED, info.name.View(), leader.View())});
    }
    return {};
}

Result<void> FoundGuild(CAuthServer& server, const Character& leader) {
    CGuildBook& book = server.GetGame().FindRules<CGuilds>()->book;
    const GuildRecord plan = {
        .name = GUILD_PREPARED,
        .tag = u"SPAR",
        .status = GUILD_STATUS_HALL,
        .tabard = {uint8_t(ConstColorGuildPack({0, 6})), uint8_t(ConstColorGuildPack({5, 9})),
                   uint8_t(ConstColorGuildPack({2, 13})), 2, 5, 12, 1},
        .faction = 1,
        .factionPoints = 21'000};
    if (book.FindByName(plan.name) || book.FindOf(leader.account)) return {};
    TRY(GuildFound({book, server.GetAccounts(), leader}, plan));
    GuildRecord guild = *book.FindOf(leader.account);
    TRY(GatherMembers(server.GetAccounts(), guild));
    return book.Store({guild});
}

Result<void> Prepare(CAuthServer& server, const Prepared& prepared, const ScramVerifier& verifier) {
    CAccounts& accounts = server.GetAccounts();
    if (const Result<Account> known = accounts.FindByName(prepared.name))
        return accounts.Change(known->id, [&](Account& account) { account.verifier = verifier; });

    Account account = TRY(accounts.Create(prepared.name, verifier));
    account.territory = server.territory;
    if (!prepared.owner.empty()) account.owner = TRY(accounts.FindByName(prepared.owner)).id;
    prepared.change(account);
    TRY(accounts.AddItems(account.id, NET_ACCOUNT_ITEM_CHARACTER_SLOT,
                          prepared.slots - NET_FREE_CHARACTER_SLOTS));
    if (prepared.paidRenames)
        TRY(accounts.AddItems(account.id, NET_ACCOUNT_ITEM_PAID_RENAME, prepared.paidRenames));
    TRY(MakeCharacters(accounts, account.id, prepared));

    if (prepared.isForMatches)
        for (const EAccountGrant grant :
             {ACCOUNT_GRANT_SKILL, ACCOUNT_GRANT_ELITE_SKILL, ACCOUNT_GRANT_WEAPON_UPGRADE,
              ACCOUNT_GRANT_ARMOR_UPGRADE, ACCOUNT_GRANT_ANY_UPGRADE})
            TRY(accounts.AddItems(account.id, grant, 1));

    // The selection begins with the one who was played last.
    const TArray<Character> characters = TRY(accounts.ListCharacters(account.id));
    if (!characters.IsEmpty()) account.lastCharacter = characters[0].info.id;
    if (!characters.IsEmpty() && prepared.isForMatches) TRY(FoundGuild(server, characters[0]));
    return accounts.Save(account);
}

}  // namespace

Result<void> WelcomePrepare(CAuthServer& server, const CSecret& password) {
    const ScramVerifier verifier = ScramMakeVerifier(password);
    TRY(server.GetAccounts().GetDatabase().Together([&]() -> Result<void> {
        for (const Prepared& prepared : PREPARED) TRY(Prepare(server, prepared, verifier));
        return {};
    }));

    // Only the password that everybody knows is told.
    const bool isKnown = password.View() == WELCOME_PASSWORD;
    const std::string known = StrPrintf(" <c=#FFEAB8>%s</c>", WELCOME_PASSWORD);
    std::string file(NEWS);
    const auto fill = [&](std::string_view place, const std::string& words) {
        file.replace(file.find(place), place.size(), words);
    };
    fill("%1", "the password" + (isKnown ? known : " that the sandbox was started with"));
    fill("%2", "dem Passwort" + (isKnown ? known : ", mit dem der Sandkasten gestartet wurde,"));
    return server.SetAnnouncements(CptBytes(file.append(WhispersGetWordList())));
}
