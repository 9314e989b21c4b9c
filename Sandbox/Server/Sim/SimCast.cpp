#include "Sandbox/Server/Sim/SimCast.h"

#include "Base/Rtl/Time.h"
#include "Sandbox/Server/Entry/Creation.h"
#include "Sandbox/Server/Sim/SimGuilds.h"
#include "Vq/Protocol/PartyMsg.h"

namespace {

constexpr EGuildRank LEADER = GUILD_RANK_LEADER, OFFICER = GUILD_RANK_OFFICER, MEMBER = GUILD_RANK_MEMBER;

constexpr SimRole ROLES[] = {
    {u"Oswin Slipware", SIM_GATHERS, "well", SIM_FIRST_GUILD, LEADER},
    {u"Petra Grout",
     SIM_GATHERS,
     "well",
     SIM_FIRST_GUILD,
     OFFICER,
     {u"Late Firing wants new hands", u"Late Firing sucht neue Leute"},
     PARTY_SEARCH_GUILD},
    {u"Hob Underglaze", SIM_GATHERS, "well", SIM_FIRST_GUILD},
    {u"Agathe Pugmill", SIM_GATHERS, "well"},
    {u"Ivo Saggar", SIM_GATHERS, "fruiterer", SIM_ALLIED_GUILD, LEADER},
    {.name = u"Lotte Smalt",
     .habit = SIM_GATHERS,
     .haunt = "fruiterer",
     .guild = SIM_ALLIED_GUILD,
     .rank = OFFICER,
     .advert = {u"Qui vient à la rotonde ?", u"Qui vient à la rotonde ?"},
     .advertCategory = PARTY_SEARCH_MISSION,
     .language = TEXT_LANGUAGE_FRENCH},
    {u"Bram Ochre",
     SIM_GATHERS,
     "fruiterer",
     SIM_NO_GUILD,
     MEMBER,
     {u"Buying whatever you find", u"Kaufe, was ihr findet"},
     PARTY_SEARCH_TRADE},
    {u"Wenna Shard",
     SIM_GATHERS,
     "before the gate",
     SIM_NO_GUILD,
     MEMBER,
     {u"Wolves on the downs", u"Wölfe auf den Hügeln"},
     PARTY_SEARCH_HUNTING,
     false,
     1200,
     true},
    {u"Corin Wedge",
     SIM_GATHERS,
     "before the gate",
     SIM_NO_GUILD,
     MEMBER,
     {u"To the rotunda, anyone?", u"Wer kommt mit zur Rotunde?"},
     PARTY_SEARCH_MISSION,
     true},
    {u"Tansy Bisque", SIM_SITS, "well", SIM_FIRST_GUILD},
    {u"Old Man Lime", SIM_SITS, "terrace", SIM_NO_GUILD, MEMBER, {}, 0, false, 10'000},
    {u"Mirrin Clay", SIM_SITS, "terrace", SIM_ALLIED_GUILD},
    {u"Dunstan Fettle", SIM_SITS, "garden"},
    {u"Isolde Frit", SIM_SITS, "potter"},
    {u"Jory Twostep", SIM_DANCES, "potter", SIM_FIRST_GUILD},
    {u"Pim Lustre", SIM_DANCES, "potter", SIM_FIRST_GUILD},
    {u"Sable Crackle", SIM_DANCES, "potter"},
    {u"Una Whirl", SIM_DANCES, "terrace", SIM_FREE_GUILD, OFFICER},
    {u"Garth Flint", SIM_STROLLS, "forge", SIM_FIRST_GUILD, OFFICER},
    {u"Elspeth Tessel",
     SIM_STROLLS,
     "glazier",
     SIM_NO_GUILD,
     MEMBER,
     {u"Stuck on the first errand", u"Hänge am ersten Auftrag fest"},
     PARTY_SEARCH_QUEST,
     false,
     10'000},
    {u"Rollo Burnish", SIM_STROLLS, "well", SIM_NEIGHBOUR_GUILD},
    {u"Maud Celadon", SIM_STROLLS, "garden", SIM_ALLIED_GUILD},
    {u"Finn Kilnwatch", SIM_STROLLS, "kilns"},
    {u"Hester Umber", SIM_STROLLS, "fruiterer", SIM_FREE_GUILD, LEADER},
    {u"Tobit Chip", SIM_STROLLS, "before the gate", SIM_FREE_GUILD},
    {u"Yarrow Slate", SIM_STROLLS, "terrace", SIM_NEIGHBOUR_GUILD, LEADER},
    {u"Agnes Mortar", SIM_COMES_AND_GOES, "well", SIM_FIRST_GUILD},
    {u"Perrin Quarry", SIM_COMES_AND_GOES, "glazier", SIM_FIRST_GUILD},
    {u"Clemency Inlay", SIM_COMES_AND_GOES, "potter", SIM_ALLIED_GUILD},
    {u"Wat Rubble", SIM_COMES_AND_GOES, "forge"},
    {u"Rook Cobalt", SIM_DUELS, "red team", SIM_FIRST_GUILD},
    {u"Vesper Madder", SIM_DUELS, "blue team", SIM_ALLIED_GUILD},
};

constexpr Wording SMALL_TALK[] = {
    {u"!Has anybody been past the crossroads today?", u"!War heute schon jemand hinter der Kreuzung?"},
    {u"!The wolves are bolder than last week.", u"!Die Wölfe sind frecher als letzte Woche."},
    {u"!Take a healer if you go to the rotunda.", u"!Nehmt zur Rotunde jemanden mit, der heilt."},
    {u"!Lovely light on the river just now.", u"!Schönes Licht gerade auf dem Fluss."},
    {u"!Who left the gate open again?", u"!Wer hat schon wieder das Tor offen gelassen?"},
    {u"!One more level and I'll stop. Honestly.", u"!Noch eine Stufe, dann höre ich auf. Ehrlich."},
    {u"!The dyer's blue is worth every coin.", u"!Das Blau der Färberin ist jede Münze wert."},
    {u"!If you're new: look for folk with a mark over their heads.",
     u"!Falls du neu bist: Such Leute mit einem Zeichen über dem Kopf."},
    {u"!Back in a moment, my kettle is on.", u"!Bin gleich wieder da, der Kessel pfeift."},
    {u"$Buying odds and ends from the downs. Just open a trade.",
     u"$Kaufe Krimskrams von den Hügeln. Öffne einfach einen Handel."},
    {u"$Wanted: a better bow than mine. That's most bows.",
     u"$Suche einen besseren Bogen als meinen. Das sind die meisten."},
    {u"@Evening, all.", u"@Guten Abend zusammen."},
    {u"@Anyone for a bout in the yard later?", u"@Später jemand Lust auf einen Kampf im Hof?"},
    {u"%Greetings from next door!", u"%Grüße von nebenan!"},
};

constexpr Wording ANSWERS[] = {
    {u"Hello! Invite me if you want company out there.",
     u"Hallo! Lad mich ein, wenn du draußen Gesellschaft willst."},
    {u"Good to hear from you.", u"Schön, von dir zu hören."},
    {u"I'm about the town. Come and find me.", u"Ich bin irgendwo in der Stadt. Komm und such mich."},
    {u"If it's a guild you want, whisper that word to Petra Grout.",
     u"Wenn du eine Gilde suchst, flüstere Petra Grout dieses Wort zu."},
    {u"Ha! Quite so.", u"Ha! Genau so."},
};

std::u16string GetAccountName(size_t index) { return StrPrintf(u"simulated%u@sandbox.invalid", index); }

// No password fits its account.
Result<void> Make(CAccounts& accounts, uint32_t index) {
    if (accounts.FindCharacter(ROLES[index].name)) return {};
    const Account account = TRY(accounts.Create(GetAccountName(index), {}));
    TRY(CreationMakeCharacter(accounts, account.id, ROLES[index].name, CreationDrawProfile(index)));
    return {};
}

TArray<std::optional<Character>> FindAll(CAccounts& accounts) {
    TArray<std::optional<Character>> characters;
    for (const SimRole& role : ROLES) {
        const Result<Account> account = accounts.FindByName(GetAccountName(characters.Count()));
        const Result<Character> character =
            account ? accounts.FindOwnCharacter(account->id, role.name) : account.GetFailure();
        characters.Add(character ? std::optional(*character) : std::nullopt);
    }
    return characters;
}

}  // namespace

std::span<const SimRole> SimGetRoles() { return ROLES; }
std::span<const Wording> SimGetSmallTalk() { return SMALL_TALK; }
std::span<const Wording> SimGetAnswers() { return ANSWERS; }

// A sandbox that was made before some of them gets those too.
Result<TArray<std::optional<Character>>> SimGetCharacters(CAccounts& accounts, CGuildBook& guilds) {
    TArray<std::optional<Character>> newcomers, characters;
    TRY(accounts.GetDatabase().Together([&]() -> Result<void> {
        const TArray<std::optional<Character>> before = FindAll(accounts);
        for (uint32_t index = 0; index < std::size(ROLES); ++index)
            if (!before[index]) TRY(Make(accounts, index));
        newcomers = characters = FindAll(accounts);
        for (size_t i = 0; i < std::size(ROLES); ++i)
            if (before[i]) newcomers[i].reset();
        if (const Result<void> kept = SimKeepGuilds(accounts, guilds, characters, newcomers); !kept)
            LogPrintf(LOG_ERROR, "The simulated players lack a guild: %s", kept.Error());
        return {};
    }));
    SimInviteGuests(accounts, guilds, characters);
    return characters;
}
