#include "Sandbox/Server/World/Keepsakes.h"

#include <gtest/gtest.h>

#include "Sandbox/Server/Store/Accounts.h"

namespace {

struct Boots {
    static constexpr char KEEPSAKE[] = "Boots";
    uint32_t miles = 0;
    bool areWet = false;
};
struct BetterBoots {
    static constexpr char KEEPSAKE[] = "Boots";
    uint32_t miles = 0;
    bool areWet = false;
    uint8_t holes = 0;  // in the room that was left
    uint32_t laces = 0;
};

}  // namespace

TEST(Keepsakes, GrowWithoutLosingWhatWasSaved) {
    const auto accounts = *CAccounts::Open(":memory:");
    CDatabase& database = accounts->GetDatabase();
    ASSERT_TRUE(KeepsakesCreateTable(database));
    const auto account = accounts->Create(u"ada@sandbox", ScramVerifier());
    ASSERT_TRUE(account) << account.Error();
    const NetGuid ada = accounts->CreateCharacter(account->id, u"Ada Quill")->info.id;

    EXPECT_FALSE(KeepsakeLoad<BetterBoots>(database, ada));
    Boots old;
    std::memset(static_cast<void*>(&old), 0xff, sizeof(old));
    old.miles = 70;
    old.areWet = true;
    ASSERT_TRUE(KeepsakeSave(database, ada, old));
    std::optional<BetterBoots> better = KeepsakeLoad<BetterBoots>(database, ada);
    ASSERT_TRUE(better);
    EXPECT_TRUE(better->miles == 70 && better->areWet && !better->holes && !better->laces);

    // And an older program doesn't mind the new one.
    better->laces = 2;
    ASSERT_TRUE(KeepsakeSave(database, ada, *better));
    EXPECT_EQ(KeepsakeLoad<Boots>(database, ada)->miles, 70u);
}
