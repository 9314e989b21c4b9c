#include "Sandbox/Server/Sim/SimCast.h"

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
    {u"!New? Seek folk with a sign.", u"!Neu? Such Leute mit Zeichen."},
    {u"!The wolves grow bold.", u"!Die Wölfe werden frech."},
    {u"!Lovely light on the river.", u"!Schönes Licht auf dem Fluss."},
    {u"!Take a healer to the rotunda.", u"!Zur Rotunde nur mit Heiler."},
    {u"!Who left the gate open again?", u"!Wer ließ das Tor wieder offen?"},
    {u"$Buying odds and ends from the downs. Just open a trade.",
     u"$Kaufe Krimskrams von den Hügeln. Öffne einfach einen Handel."},
    {u"!Just one more level. Honestly.", u"!Nur noch eine Stufe. Ehrlich."},
    {u"!That blue is worth every coin.", u"!Das Blau ist jede Münze wert."},
    {u"!Back soon, my kettle is on.", u"!Muss weg, der Kessel pfeift."},
    {u"@Evening, all.", u"@Guten Abend zusammen."},
    {u"!Is it always this windy?", u"!Zieht es hier immer so?"},
    {u"!Mind the third step.", u"!Vorsicht an der dritten Stufe."},
    {u"!I dreamt of tiles again.", u"!Ich habe von Fliesen geträumt."},
    {u"!Nice boots.", u"!Schöne Stiefel."},
    {u"!Has anybody seen my hound?", u"!Hat jemand meinen Hund gesehen?"},
    {u"!The crabs pinch. Trust me.", u"!Krabben zwicken. Glaubt mir."},
    {u"$Wanted: a better bow than mine. That's most bows.",
     u"$Suche einen besseren Bogen als meinen. Das sind die meisten."},
    {u"!It smells of bread here.", u"!Hier riecht es nach Brot."},
    {u"!Never trust a quiet wisp.", u"!Trau keinem stillen Irrlicht."},
    {u"!My feet hurt.", u"!Mir tun die Füße weh."},
    {u"!Off to the downs. Who's in?", u"!Ich will hinaus. Wer kommt mit?"},
    {u"!I owe the smith. Hide me.", u"!Ich schulde dem Schmied Geld."},
    {u"%Greetings from next door!", u"%Grüße von nebenan!"},
    {u"!Did that statue just wink?", u"!Hat die Statue gezwinkert?"},
    {u"!Three bags, and all full.", u"!Drei Taschen, und alle voll."},
    {u"!The elder tells it better.", u"!Der Alte erzählt das besser."},
    {u"!Rain by noon, you'll see.", u"!Bis Mittag regnet es, wetten?"},
    {u"!I nearly had that boar.", u"!Den Keiler hatte ich fast."},
    {u"@Anyone for a bout in the yard later?", u"@Später jemand Lust auf einen Kampf im Hof?"},
    {u"!Red suits nobody. Well, me.", u"!Rot steht keinem. Außer mir."},
    {u"!Quiet day. I like those.", u"!Ruhiger Tag. So mag ich das."},
    {u"!Which way to the forge?", u"!Wo geht es zur Schmiede?"},
    {u"!Tusks! Who needs tusks?", u"!Hauer! Wer braucht Hauer?"},
    {u"!Don't pull that lever.", u"!Finger weg von dem Hebel."},
    {u"!I could nap right here.", u"!Hier könnte ich einschlafen."},
    {u"!She never loses at dice.", u"!Beim Würfeln gewinnt immer sie."},
    {u"!Good soup at the well today.", u"!Am Brunnen gibt es gute Suppe."},
    {u"!Old Greymuzzle got me. Again.", u"!Grauschnauze hat mich erwischt."},
    {u"!Has the crier any news?", u"!Hat die Ausruferin Neues?"},
    {u"!Something moved down there.", u"!Da unten hat sich was bewegt."},
    {u"!Last one to the gate pays!", u"!Wer zuletzt am Tor ist, zahlt!"},
};
// A longer line is cut short over the speaker's head.
constexpr size_t BUBBLE_LENGTH_MAX = 31;
static_assert(std::ranges::all_of(SMALL_TALK, [](const Wording& line) {
    return line.english[0] != u'!' ||
           std::max(line.english.size(), line.german.size()) <= 1 + BUBBLE_LENGTH_MAX;
}));

constexpr Wording ANSWERS[] = {
    {u"Hello! Invite me if you want company out there.",
     u"Hallo! Lad mich ein, wenn du draußen Gesellschaft willst."},
    {u"Good to hear from you.", u"Schön, von dir zu hören."},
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

const Wording SIM_GUILD_MOTD = {u"Keep the fire in and the wolves out. New hands are welcome.",
                                u"Haltet das Feuer drinnen und die Wölfe draußen. Neue sind willkommen."};

const Wording SIM_FOLLOWS = {u"!You lead, I'll come along.", u"!Geh vor, ich komme mit."};

void SimAddPhrases(CPhrases& phrases) {
    phrases.Add(SIM_GUILD_MOTD.english, SIM_GUILD_MOTD.german);
    phrases.Add(SIM_FOLLOWS.english.substr(1), SIM_FOLLOWS.german.substr(1));
    for (const SimRole& role : ROLES) phrases.Add(role.advert.english, role.advert.german);
    // Without their marks
    for (const Wording& talk : SMALL_TALK) phrases.Add(talk.english.substr(1), talk.german.substr(1));
}

std::span<const SimRole> SimGetRoles() { return ROLES; }
std::span<const Wording> SimGetSmallTalk() { return SMALL_TALK; }
std::span<const Wording> SimGetAnswers() { return ANSWERS; }

// A sandbox that was made before some of the roles gets those too.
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
