#include "Sandbox/Server/Store/Accounts.h"

#include "Vq/Name/GmName.h"

namespace {

constexpr const char* TABLES[] = {
    "CREATE TABLE IF NOT EXISTS Accounts (id BLOB PRIMARY KEY, name TEXT UNIQUE COLLATE NOCASE,"
    " verifier BLOB, territory, type, mail, acceptedLicence, rights BLOB, promotions, paidRenamesUsed,"
    " suspensionMinutes, suspensionReason, lastCharacter BLOB, data BLOB, secondFactor, trustedAddress TEXT,"
    " owner BLOB, platformUser)",
    "CREATE TABLE IF NOT EXISTS AccountItems (account BLOB REFERENCES Accounts, kind, count,"
    " PRIMARY KEY (account, kind))",
    "CREATE TABLE IF NOT EXISTS Characters (id BLOB PRIMARY KEY, account BLOB REFERENCES Accounts,"
    " name TEXT UNIQUE COLLATE NOCASE, summary BLOB, playCode)",
    "CREATE INDEX IF NOT EXISTS CharactersByAccount ON Characters (account)",
};

constexpr char ACCOUNT_COLUMNS[] =
    "name, verifier, territory, type, mail, acceptedLicence, rights, promotions, paidRenamesUsed,"
    " suspensionMinutes, suspensionReason, lastCharacter, data, secondFactor, trustedAddress, owner,"
    " platformUser";
constexpr char ACCOUNT_VALUES[] =
    "?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9, ?10, ?11, ?12, ?13, ?14, ?15, ?16, ?17, ?18";

// Calls the function with the fields in the order of the table's columns.
auto WithColumns(auto& account, auto function) {
    return function(account.id, account.name, account.verifier, account.territory, account.type, account.mail,
                    account.acceptedLicence, account.rights, account.promotions, account.paidRenamesUsed,
                    account.suspensionMinutes, account.suspensionReason, account.lastCharacter, account.data,
                    account.secondFactor, account.trustedAddress, account.owner, account.platformUser);
}

bool IsGoodName(std::u16string_view name) {
    for (uint32_t mode = 0; mode < NAME_MODES; ++mode)
        if (!GmNameCheckKind0(name, static_cast<ENameMode>(mode)).failedRuleFlags) return true;
    return false;
}

template <class Record>
Result<Record> TakeFirst(Result<TArray<Record>> records, ENetError errorForNone) {
    if (!records) return records.GetFailure();
    if (records->IsEmpty()) return NetRefuse(errorForNone);
    return std::move((*records)[0]);
}

}  // namespace

Result<std::unique_ptr<CAccounts>> CAccounts::Open(const std::string& path) {
    auto accounts = std::make_unique<CAccounts>();
    accounts->m_database = TRY(CDatabase::Open(path));
    for (const char* table : TABLES) TRY(accounts->m_database->Run(table));
    return accounts;
}

Result<TArray<Account>> CAccounts::SelectAccounts(const char* condition, const DbValue& value) {
    const std::string statement = StrPrintf("SELECT * FROM Accounts WHERE %s ORDER BY rowid", condition);
    TArray<Account> accounts;
    for (const DbRow& row : TRY(m_database->Query(statement.c_str(), {value})))
        WithColumns(accounts.Emplace(), [&](auto&... fields) { row.Read(fields...); });
    return accounts;
}

Result<Account> CAccounts::Create(std::u16string_view name, const ScramVerifier& verifier) {
    const NetGuid id = CptRandom<sizeof(NetGuid)>();
    TRY(Save({.id = id, .name = name, .verifier = verifier}));
    return Get(id);
}

Result<Account> CAccounts::Get(const NetGuid& id) {
    return TakeFirst(SelectAccounts("id = ?", id), NET_ERR_NO_SUCH_ACCOUNT);
}

Result<Account> CAccounts::FindByName(std::u16string_view name) {
    return TakeFirst(SelectAccounts("name = ?", name), NET_ERR_NO_SUCH_ACCOUNT);
}

Result<Account> CAccounts::FindByPlatformUser(uint64_t user) {
    return TakeFirst(SelectAccounts("platformUser = ? AND platformUser != 0", user), NET_ERR_NO_SUCH_ACCOUNT);
}

Result<TArray<Account>> CAccounts::ListOwnedBy(const NetGuid& owner) {
    return SelectAccounts("owner = ?", owner);
}

Result<void> CAccounts::Save(const Account& account) {
    Account saved = account;
    saved.name = StrLower(std::u16string(account.name.View()));
    const auto isVisible = [](char16_t c) { return c > u' '; };
    if (saved.name.IsEmpty() || !std::ranges::all_of(saved.name.View(), isVisible))
        return NetRefuse(NET_ERR_BAD_REQUEST);
    if (const auto other = FindByName(saved.name); other && other->id != saved.id)
        return NetRefuse(NET_ERR_ACCOUNT_EXISTS);

    // Not REPLACE, which deletes the old row, and with it all that cascades from it.
    static const std::string statement =
        StrPrintf("INSERT INTO Accounts (id, %s) VALUES (?1, %s) ON CONFLICT (id) DO UPDATE SET (%s) = (%s)",
                  ACCOUNT_COLUMNS, ACCOUNT_VALUES, ACCOUNT_COLUMNS, ACCOUNT_VALUES);
    return WithColumns(
        saved, [&](const auto&... fields) { return m_database->Run(statement.c_str(), {fields...}); });
}

Result<void> CAccounts::Change(const NetGuid& id, const std::function<void(Account&)>& change) {
    Account account = TRY(Get(id));
    change(account);
    return Save(account);
}

Result<NetAccountItems> CAccounts::GetItems(const NetGuid& account) {
    NetAccountItems held;
    for (const DbRow& row :
         TRY(m_database->Query("SELECT kind, count FROM AccountItems WHERE account = ?", {account}))) {
        NetAccountItems::Item item;
        row.Read(item.kind, item.count);
        if (!held.items.IsFull()) held.items.Add(item);
    }
    return held;
}

Result<uint32_t> CAccounts::CountItems(const NetGuid& account, uint32_t kind) {
    return TRY(GetItems(account)).GetCount(kind);
}

Result<void> CAccounts::AddItems(const NetGuid& account, uint32_t kind, uint32_t count) {
    return m_database->Run(
        "INSERT INTO AccountItems VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET count = count + excluded.count",
        {account, kind, count});
}

Result<void> CAccounts::UseItem(const NetGuid& account, uint32_t kind) {
    return m_database->Run(
        "UPDATE AccountItems SET count = count - 1 WHERE account = ? AND kind = ? AND count > 0",
        {account, kind});
}

Result<TArray<Character>> CAccounts::SelectCharacters(const char* condition, const DbValue& value) {
    const std::string statement = StrPrintf("SELECT * FROM Characters WHERE %s ORDER BY rowid", condition);
    TArray<Character> characters;
    for (const DbRow& row : TRY(m_database->Query(statement.c_str(), {value}))) {
        auto& [account, info] = characters.Emplace();
        row.Read(info.id, account, info.name, info.summary, info.playCode);
    }
    return characters;
}

Result<void> CAccounts::CheckNewName(std::u16string_view name) {
    if (!IsGoodName(name)) return NetRefuse(NET_ERR_CHARACTER_NAME_INVALID);
    if (FindCharacter(name)) return NetRefuse(NET_ERR_CHARACTER_NAME_TAKEN);
    if (reservedNames.Has(name)) return NetRefuse(NET_ERR_CHARACTER_NAME_RESERVED);
    return {};
}

Result<Character> CAccounts::CreateCharacter(const NetGuid& account, std::u16string_view name,
                                             const NetCharacterSummary& summary) {
    const uint64_t slots =
        uint64_t{NET_FREE_CHARACTER_SLOTS} + TRY(CountItems(account, NET_ACCOUNT_ITEM_CHARACTER_SLOT));
    const size_t count = TRY(ListCharacters(account)).Count();
    if (count >= std::min<uint64_t>(slots, NET_CHARACTERS_MAX))
        return NetRefuse(NET_ERR_CHARACTER_SLOTS_FULL);

    const NetGuid id = CptRandom<sizeof(NetGuid)>();
    TRY(CheckNewName(name));
    TRY(m_database->Run("INSERT INTO Characters VALUES (?, ?, ?, ?, 0)", {id, account, name, summary}));
    return GetCharacter(id);
}

Result<Character> CAccounts::GetCharacter(const NetGuid& id) {
    return TakeFirst(SelectCharacters("id = ?", id), NET_ERR_NO_SUCH_CHARACTER);
}

Result<Character> CAccounts::FindCharacter(std::u16string_view name) {
    return TakeFirst(SelectCharacters("name = ?", name), NET_ERR_NO_SUCH_CHARACTER);
}

Result<Character> CAccounts::FindOwnCharacter(const NetGuid& account, std::u16string_view name) {
    Character character = TRY(FindCharacter(name));
    if (character.account != account) return NetRefuse(NET_ERR_NO_SUCH_CHARACTER);
    return character;
}

Result<TArray<Character>> CAccounts::ListCharacters(const NetGuid& account) {
    return SelectCharacters("account = ?", account);
}

Result<void> CAccounts::SaveCharacter(const Character& character) {
    const NetCharacterInfo& info = character.info;
    const Character before = TRY(GetCharacter(info.id));
    if (info.name != before.info.name) TRY(CheckNewName(info.name));
    return m_database->Run("UPDATE Characters SET name = ?, summary = ?, playCode = ? WHERE id = ?",
                           {info.name, info.summary, info.playCode, info.id});
}

Result<void> CAccounts::DeleteCharacter(const NetGuid& id) {
    return m_database->Run("DELETE FROM Characters WHERE id = ?", {id});
}
