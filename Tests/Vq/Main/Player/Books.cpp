#include "Tests/Vq/Main/Player/Books.h"

#include <filesystem>

#include "Base/Rtl/Str.h"
#include "Engine/Text/CodedReader.h"
#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Party.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/Const/ConstAttrib.h"
#include "Vq/Const/ConstSkill.h"

namespace {

constexpr const char* ON_HER = " on her";

class CReader {
public:
    explicit CReader(CSession& session) : m_session(session), m_player(session.stage.client.GetPlayer()) {}

    Books Read() {
        ReadBelongings();
        ReadBuild();
        ReadCompany();
        ReadAccount();
        for (const EAccountTemplateType type : {ACCOUNT_TEMPLATE_TYPE_SKILL, ACCOUNT_TEMPLATE_TYPE_EQUIP}) {
            std::error_code none;
            for (const auto& file :
                 std::filesystem::directory_iterator(AccountCliTemplateGetDirPath(type), none))
                m_books["template " + file.path().stem().string()] = "saved";
        }
        return std::move(m_books);
    }

private:
    // Each is decoded once, as that takes time in the game.
    const std::string& Name(std::u16string_view words) {
        static std::map<std::u16string, std::string, std::less<>> s_names;
        const auto [name, isNew] = s_names.try_emplace(std::u16string(words));
        if (isNew) name->second = StrToUtf8(m_session.ui.Decode(CodedTrust(words)));
        return name->second;
    }

    void ReadBelongings() {
        const Belongings& own = OwnerGet(m_player);
        m_books["gold"] = std::to_string(own.gold);
        m_books["gold in storage"] = std::to_string(own.storedGold);
        std::map<std::string, uint32_t> things;
        for (const Bag& bag : own.bags)
            for (const Held& held : bag.slots)
                if (held)
                    things[Name(WareGetWords(held.ware.Times(1))) + GetMarks(held.ware) + GetPlace(bag)] +=
                        held.ware.quantity;
        for (const auto& [thing, count] : things) m_books[thing] = std::to_string(count);
    }
    static std::string GetMarks(const Ware& ware) {
        std::string marks;
        if (ware.dye) marks += StrPrintf(" in color %u", ware.dye);
        if (std::ranges::any_of(ware.upgrades, std::identity())) marks += ", improved";
        return marks;
    }
    static const char* GetPlace(const Bag& bag) {
        if (bag.IsStored()) return " in storage";
        return bag.bagSlot == ITEM_BAG_SLOTS ? ON_HER : "";
    }

    void ReadBuild() {
        CActor& actor = *m_player.GetActor();
        const BuildPlan& plan = BuildOf(actor).plan;
        for (uint32_t attribute = 0; attribute < CHAR_ATTRIBS; ++attribute)
            if (plan.ranks[attribute])
                m_books[Name(ConstAttribGetName(attribute))] = std::to_string(plan.ranks[attribute]);
        for (uint32_t slot = 0; slot < plan.bar.size(); ++slot)
            m_books[StrPrintf("skill %u", slot + 1)] = GetSkillName(plan.bar[slot]);
        for (uint32_t skill = 1; skill < SKILLS; ++skill)
            if (BuildOwnsSkill(m_player, skill)) m_books["knows " + GetSkillName(skill)] = "yes";
        m_books["second profession"] = std::to_string(BuildOf(actor).secondary);
        m_books["skill points"] = std::to_string(ProgressGetSkillPoints(m_player));
    }
    const std::string& Name(TextId text) { return Name(TextEncodeId(text).GetWords()); }
    std::string GetSkillName(uint32_t skill) { return skill ? Name(ConstSkillGetData(skill).name) : ""; }

    void ReadCompany() {
        for (uint32_t quest = 1; quest < QUEST_END; ++quest)
            if (QuestIsTaken(m_player, EQuest{quest})) m_books[StrPrintf("quest %u", quest)] = "taken";
        const CParty& party = PartyOf(m_player);
        for (const CPlayer* mate : party.players)
            if (mate != &m_player) m_books["party with " + StrToUtf8(mate->GetName())] = "yes";
        m_books["companions"] = std::to_string(party.companions.Count());
        for (const CParty* other : party.invited)
            m_books["has invited " + StrToUtf8(other->GetLeader().GetName())] = "yes";
        const CGuilds& guilds = *m_session.stage.client.sandbox->game->FindRules<CGuilds>();
        if (const GuildRecord* guild = guilds.book.FindOf(m_player.character.account)) {
            m_books["guild"] = StrToUtf8(guild->name.View());
            if (guild->status >= GUILD_STATUS_TABARD) m_books["guild's cape"] = "ordered";
            m_books["guild's other members"] = std::to_string(guild->seats.Count() - 1);
            m_books["guild's officers"] =
                std::to_string(std::ranges::count(guild->seats, GUILD_RANK_OFFICER, &GuildSeat::rank));
            m_books["guild's message"] = StrToUtf8(guild->motd.View());
            m_books["guild's faction points"] = std::to_string(guild->factionPoints);
        }
        m_books["greetings"] = std::to_string(m_session.greetings);
    }

    // Nobody else has any of these.
    void ReadAccount() {
        for (const char* table : {"AccountNames", "Friends", "HallServices", "Mercenaries", "Unlocks"}) {
            const auto rows =
                m_player.GetDatabase().Query(StrPrintf("SELECT COUNT(*) FROM %s", table).c_str());
            uint32_t count = 0;
            if (rows) (*rows)[0].Read(count);
            m_books[table] = std::to_string(count);
        }
        for (const EFaction faction : {FACTION_SETTERS, FACTION_PRISERS, FACTION_YARD})
            m_books[StrPrintf("points with faction %u", faction)] =
                std::to_string(FactionsGetPoints(m_player, faction));
    }

    CSession& m_session;
    CPlayer& m_player;
    Books m_books;
};

std::string Find(const Books& books, const std::string& entry) {
    const auto found = books.find(entry);
    return found == books.end() ? "" : found->second;
}

// An entry that isn't there counts as none.
std::optional<int64_t> ReadNumber(const std::string& text) {
    if (text.empty()) return 0;
    if (text.find_first_not_of("0123456789") != text.npos) return {};
    return std::stoll(text);
}

}  // namespace

Books BooksRead(CSession& session) { return CReader(session).Read(); }

Books BooksForgetPlaces(const Books& books) {
    Books merged;
    for (const auto& [entry, value] : books) {
        const size_t place = entry.find(ON_HER);
        std::string& sum = merged[entry.substr(0, place)];
        const bool isCount = !sum.empty() && ReadNumber(sum) && ReadNumber(value);
        sum = isCount ? std::to_string(*ReadNumber(sum) + *ReadNumber(value)) : value;
    }
    return merged;
}

std::string BooksCompare(const Books& before, const Books& now, bool withGains) {
    Books all = before;
    all.insert(now.begin(), now.end());
    std::string changes;
    for (const auto& [entry, value] : all) {
        const std::string was = Find(before, entry), is = Find(now, entry);
        const std::optional<int64_t> first = ReadNumber(was), last = ReadNumber(is);
        if (was == is || (first && first == last) || (!withGains && first && last && *first < *last))
            continue;
        if (!changes.empty()) changes += ", ";
        if (first && last)
            changes += StrPrintf("%s %s%d", entry, *last > *first ? "+" : "", *last - *first);
        else
            changes += StrPrintf("%s: %s", entry, is.empty() ? "no more" : is);
    }
    return changes;
}
