// The sandbox's accounts and their characters, with the rules for their names. Records are copies: change one
// and save it. For the servers' thread.
//
//     Account account = TRY(accounts.Create(u"ada@example.com", ScramMakeVerifier(password)));
//     account.mail = NET_MAIL_VALIDATION_RETURNED;
//     TRY(accounts.Save(account));
//     TRY(accounts.CreateCharacter(account.id, u"Ada Quill"));
//
// A failure's code is the ENetError to answer with.
#pragma once

#include "Net/Auth/AuthNotices.h"
#include "Net/Auth/Scram.h"
#include "Sandbox/Server/Store/Database.h"
#include "Sandbox/Server/Store/ReservedNames.h"

inline Failure NetRefuse(ENetError error) { return FailCode(error, "refused with error %u", error); }
template <class T>
ENetError NetGetError(const Result<T>& result) {
    if (result) return NET_SUCCESS;
    return result.ErrorCode() ? static_cast<ENetError>(result.ErrorCode()) : NET_ERR_INTERNAL;
}

constexpr uint32_t ACCOUNT_TYPE_GAME_MASTER = 0x100;

struct Account {
    NetGuid id = {};
    NetAccountName name = {};  // without capitals
    ScramVerifier verifier = {};
    ENetTerritory territory = TERRITORY_AMERICA;
    uint32_t type = 0;
    ENetMailValidation mail = NET_MAIL_VALIDATION_DONE;
    uint8_t acceptedLicence = 0;
    NetAccountRights rights = {};
    uint32_t promotions = 0;
    uint32_t paidRenamesUsed = 0;
    uint32_t suspensionMinutes = 0;
    uint32_t suspensionReason = 0;  // 0 unless it is suspended
    NetGuid lastCharacter = {};
    NetAccountData data = {};

    // The portal's side.
    ENetSecondFactor secondFactor = NET_SECOND_FACTOR_NONE;
    std::string trustedAddress = {};  // isn't asked for the second factor
    NetGuid owner = {};               // another account, which may play this one too
    uint64_t platformUser = 0;
};

struct Character {
    NetGuid account = {};
    NetCharacterInfo info = {};
};

class CAccounts {
public:
    static Result<std::unique_ptr<CAccounts>> Open(const std::string& path);

    CReservedNames reservedNames;

    // Lets modules have tables of their own. Rows that are a character's say REFERENCES Characters ON DELETE
    // CASCADE.
    CDatabase& GetDatabase() { return *m_database; }

    // Account names are the same in capitals and without.
    Result<Account> Create(std::u16string_view name, const ScramVerifier& verifier);
    Result<Account> Get(const NetGuid& id);
    Result<Account> FindByName(std::u16string_view name);
    Result<Account> FindByPlatformUser(uint64_t user);
    Result<TArray<Account>> ListOwnedBy(const NetGuid& owner);
    Result<void> Save(const Account& account);
    Result<void> Change(const NetGuid& id, const std::function<void(Account&)>& change);

    Result<NetAccountItems> GetItems(const NetGuid& account);
    Result<uint32_t> CountItems(const NetGuid& account, uint32_t kind);
    Result<void> AddItems(const NetGuid& account, uint32_t kind, uint32_t count);
    Result<void> UseItem(const NetGuid& account, uint32_t kind);  // one, if there is any

    Result<Character> CreateCharacter(const NetGuid& account, std::u16string_view name,
                                      const NetCharacterSummary& summary = {});
    Result<Character> GetCharacter(const NetGuid& id);
    Result<Character> FindCharacter(std::u16string_view name);
    // Somebody else's is as good as none.
    Result<Character> FindOwnCharacter(const NetGuid& account, std::u16string_view name);
    // The oldest first.
    Result<TArray<Character>> ListCharacters(const NetGuid& account);
    // A changed name is checked as a new one is.
    Result<void> SaveCharacter(const Character& character);
    Result<void> DeleteCharacter(const NetGuid& id);

private:
    Result<TArray<Account>> SelectAccounts(const char* condition, const DbValue& value);
    Result<TArray<Character>> SelectCharacters(const char* condition, const DbValue& value);
    Result<void> CheckNewName(std::u16string_view name);

    std::unique_ptr<CDatabase> m_database;
};
