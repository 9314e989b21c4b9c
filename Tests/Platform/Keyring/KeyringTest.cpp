// Against a real keyring, on a session bus of its own: the player's is never touched.
#include "Platform/Keyring/Keyring.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "Base/Os/Seal.h"

namespace {

constexpr char INSIDE[] = "TESSARINE_TEST_KEYRING";
const KeyringCredential ADA = {u"ada@example.com", CSecret(u"pä\nss 😀")};

// The test again, in a process whose bus is the one that the command provides.
void RunInside(const std::string& command) {
    const std::string home = testing::TempDir() + "/keyring";
    std::filesystem::create_directories(home);
    setenv("TEST_PROGRAM", std::filesystem::read_symlink("/proc/self/exe").c_str(), true);
    const std::string line = StrPrintf(
        "env -i PATH=\"$PATH\" TEST_PROGRAM=\"$TEST_PROGRAM\" TEST_TMPDIR='%s' HOME='%s' "
        "XDG_RUNTIME_DIR='%s' %s=1 "
        "GTEST_FILTER=Keyring.%s %s",
        home, home, home, INSIDE, testing::UnitTest::GetInstance()->current_test_info()->name(), command);
    EXPECT_EQ(std::system(line.c_str()), 0);
    // Nothing holds the password in the clear.
    EXPECT_NE(std::system(StrPrintf("grep -rqs 'ss 😀' '%s'", home).c_str()), 0);
    std::filesystem::remove_all(home);
}

TEST(Keyring, KeepsOnePasswordForEachRealm) {
    if (!std::getenv(INSIDE))
        return RunInside(
            "dbus-run-session -- sh -c 'printf test | gnome-keyring-daemon --unlock --components=secrets "
            ">/dev/null"
            " && \"$TEST_PROGRAM\"'");

    EXPECT_FALSE(*KeyringRead("one"));
    ASSERT_TRUE(KeyringWrite("one", {u"before", CSecret(u"old")}));
    ASSERT_TRUE(KeyringWrite("one", ADA));
    const KeyringCredential read = KeyringRead("one")->value();
    EXPECT_EQ(read.accountName, ADA.accountName);
    EXPECT_EQ(read.password.View(), ADA.password.View());
    EXPECT_FALSE(*KeyringRead("two"));

    ASSERT_TRUE(KeyringWrite("two", ADA));
    EXPECT_TRUE(KeyringDelete("one"));
    EXPECT_TRUE(KeyringDelete("one"));
    EXPECT_FALSE(*KeyringRead("one"));
    {
        const COsSeal seal;
        EXPECT_FALSE(KeyringRead("two"));
        EXPECT_FALSE(KeyringWrite("two", {u"forged", CSecret(u"new")}));
        EXPECT_FALSE(KeyringDelete("two"));
    }
    EXPECT_EQ((*KeyringRead("two"))->accountName, ADA.accountName);
}

TEST(Keyring, FailsWhereThereIsNone) {
    if (!std::getenv(INSIDE))
        return RunInside("DBUS_SESSION_BUS_ADDRESS=unix:path=/nonexistent \"$TEST_PROGRAM\"");
    const Result<void> written = KeyringWrite("one", ADA);
    EXPECT_NE(written.Error().find("keyring"), std::string::npos);
    EXPECT_FALSE(KeyringRead("one"));
}

}  // namespace
