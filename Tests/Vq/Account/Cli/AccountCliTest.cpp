#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "Tests/Vq/Clients/ClientsAlone.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Protocol/AccountMsg.h"

namespace fs = std::filesystem;
using Names = TArray<std::u16string>;

static constexpr EAccountTemplateType SKILL = ACCOUNT_TEMPLATE_TYPE_SKILL;

static AccountTemplateDataSkill Build(uint32_t primary, uint32_t secondary = 0) {
    return {primary, secondary, {}, {}};
}

TEST(TemplateCode, KnownCodes) {
    const AccountTemplateDataEquip one = {{{0, 1, 0, {2}}}};
    EXPECT_EQ(AccountTemplateEncode(Build(1)), u"OQAAAAAAAAAAAAAA");
    EXPECT_EQ(AccountTemplateEncode(AccountTemplateDataEquip()), u"PkJA");
    EXPECT_EQ(AccountTemplateEncode(one), u"PkZQACEA");
    EXPECT_EQ(AccountTemplateDecodeEquip(u"PkZQACEA== and so on"), one);
    for (const auto* bad : {u"", u"PkJA", u"OQAAAAAAAAAAAA", u"eQAAAAAAAAAAAAAA", u"OAAAAAAAAAAAAAAA"})
        EXPECT_FALSE(AccountTemplateDecodeSkill(bad));
    EXPECT_FALSE(AccountTemplateEncode(AccountTemplateDataEquip{{{8, 1, 0, {}}}}));
    EXPECT_FALSE(AccountTemplateEncode(AccountTemplateDataSkill{1, 0, {{1, 13}}, {}}));
}

TEST(TemplateCode, AgreesWithAReaderOfSingleBits) {
    for (uint32_t primary = 1; primary < CHAR_PROFESSIONS; ++primary) {
        AccountTemplateDataSkill build = Build(primary, primary % 10 + 1);
        for (const ECharAttrib attrib : ConstAttribGetOfProfession(primary))
            build.attribs.Add({attrib, attrib % 13u});
        build.skills[primary % 8] = ConstSkillGetPools(primary).main.first;
        const std::u16string code = *AccountTemplateEncode(build);

        size_t at = 0;
        const auto read = [&](uint32_t count) {
            uint32_t value = 0;
            for (uint32_t bit = 0; bit < count; ++bit, ++at) {
                const int c = code.at(at / 6);
                const int index = c == '+'   ? 62
                                  : c == '/' ? 63
                                  : c <= '9' ? c + 4
                                  : c <= 'Z' ? c - 65
                                             : c - 71;
                value |= (index >> at % 6 & 1) << bit;
            }
            return value;
        };
        EXPECT_EQ(read(10), 14u);
        AccountTemplateDataSkill seen = {read(4), read(4), {}, {}};
        for (uint32_t left = read(4), width = 4 + read(4); left--;) seen.attribs.Add({read(width), read(4)});
        for (const uint32_t width = 8 + read(4); uint32_t & skill : seen.skills) skill = read(width);
        EXPECT_EQ(seen, build);
        EXPECT_EQ(AccountTemplateDecodeSkill(code), build);

        // A primary attribute belongs to the first profession alone.
        std::swap(seen.profPrimary, seen.profSecondary);
        EXPECT_FALSE(AccountTemplateDecodeSkill(*AccountTemplateEncode(seen)));
        EXPECT_TRUE(AccountTemplateUsesSecondary(seen) && !AccountTemplateUsesSecondary(build));
    }
}

struct AccountCli : testing::Test, CClientsAlone {
    fs::path folder = AccountCliTemplateGetDirPath(SKILL);

    void Put(const std::string& path, const char* text = "OQAAAAAAAAAAAAAA") {
        fs::create_directories((folder / path).parent_path());
        std::ofstream(folder / path) << text;
    }
    Names List(std::u16string_view in) {
        Names names;
        for (uint32_t id = 0; AccountCliTemplateFindNext(SKILL, in, id);)
            names.Emplace(AccountCliTemplateGetName(id));
        return names;
    }
    void Reload() {
        AccountCliTemplateUnload(SKILL);
        AccountCliTemplateLoad(SKILL);
    }
};

TEST_F(AccountCli, NamesStayInTheFolder) {
    EXPECT_TRUE(AccountCliTemplateSave(u"  ..My:Build? ", Build(1)));
    EXPECT_TRUE(AccountCliTemplateSave(u"\\..\\\\etc\\x", Build(1)));
    EXPECT_EQ(AccountCliTemplateSave(u" .. \\", Build(1)).ErrorCode(), ACCOUNT_TEMPLATE_ERROR_NAME);
    EXPECT_TRUE(fs::exists(folder / "MyBuild.txt") && fs::exists(folder / "etc/x.txt"));
}

TEST_F(AccountCli, ANameThatLooksLikeAPathIsAName) {
    for (const char* name : {"E: healer.txt", "\\Healer.txt", "a\\b.txt"}) Put(name);
    Reload();
    EXPECT_EQ(List(u""), (Names{u"E healer", u"Healer", u"ab"}));
    // Who saves under that name gets a file that has it, and the other one keeps what it holds.
    EXPECT_TRUE(AccountCliTemplateSave(u"ab", Build(2)));
    EXPECT_EQ(fs::file_size(folder / "a\\b.txt"), 16u);
    Reload();
    EXPECT_EQ(List(u""), (Names{u"E healer", u"Healer", u"ab"}));
    for (uint32_t id = 0; AccountCliTemplateFindNext(SKILL, u"", id);)
        EXPECT_EQ(*AccountCliTemplateGetSkill(id), Build(AccountCliTemplateGetName(id) == u"ab" ? 2 : 1));
}

TEST_F(AccountCli, ATemplateKeepsItsFileWhateverTheCase) {
    Put("PvP/v1.2.TXT");
    Put("OldPvP/Other.txt", "\xef\xbb\xbfOQAAAAAAAAAAAAAA");
    Reload();
    EXPECT_EQ(List(u"PvP\\"), Names{u"v12"});
    EXPECT_EQ(AccountCliTemplateGetSkill(1).ErrorCode(), ACCOUNT_TEMPLATE_ERROR_CODE);
    EXPECT_EQ(*AccountCliTemplateGetSkill(2), Build(1));

    const auto& changed = Watch(UI_MSG_TEMPLATE_CHANGED);
    EXPECT_TRUE(AccountCliTemplateSave(u"pvp\\V12", Build(2)));
    EXPECT_TRUE(AccountCliTemplateSave(u"pvp\\New", Build(3)));
    EXPECT_FALSE(AccountCliTemplateRename(2, u"PVP\\NEW"));
    EXPECT_TRUE(AccountCliTemplateRename(3, u"PvP\\NEW"));
    EXPECT_TRUE(AccountCliTemplateRename(2, u"Moved"));
    EXPECT_EQ(changed, (TArray<uint32_t>{2, 3}));
    Reload();
    EXPECT_EQ(List(u"PvP\\"), (Names{u"NEW", u"v12"}));  // no file that has another name was written over
    uint32_t id = 0;
    ASSERT_TRUE(AccountCliTemplateFindNext(SKILL, u"", id));
    EXPECT_EQ(*AccountCliTemplateGetSkill(id), Build(2));
}

TEST_F(AccountCli, NeitherAFullDiskNorAKillLosesATemplate) {
    Put("Kept.txt");
    Reload();
    const auto saveWithoutRoom = [](sighandler_t onLimit) {
        std::signal(SIGXFSZ, onLimit);
        const rlimit fourBytes = {4, 4};
        setrlimit(RLIMIT_FSIZE, &fourBytes);
        _exit(AccountCliTemplateSave(u"Kept", Build(2)).ErrorCode());
    };
    EXPECT_EXIT(saveWithoutRoom(SIG_IGN), testing::ExitedWithCode(ACCOUNT_TEMPLATE_ERROR_FILE), "");
    EXPECT_EXIT(saveWithoutRoom([](int) { raise(SIGKILL); }), testing::KilledBySignal(SIGKILL), "");
    Put("NoFolder");
    EXPECT_EQ(AccountCliTemplateRename(1, u"NoFolder\\Kept").ErrorCode(), ACCOUNT_TEMPLATE_ERROR_FILE);
    Reload();
    EXPECT_EQ(List(u""), Names{u"Kept"});
    uint32_t kept = 0;
    ASSERT_TRUE(AccountCliTemplateFindNext(ACCOUNT_TEMPLATE_TYPE_SKILL, u"", kept));
    EXPECT_EQ(*AccountCliTemplateGetSkill(kept), Build(1));
}

TEST_F(AccountCli, PromotionsGiveEachNoticeOnceAndTakeTurns) {
    const auto& notices = Watch(UI_MSG_PROMOTION_NOTICE);
    const auto& changes = Watch(UI_MSG_PROMOTION_CHANGED);
    Deliver(AccountMsgPromotionAdd{2, 500, 9000}, AccountMsgPromotionAdd{3, 70, UINT32_MAX},
            AccountMsgPromotionAdd{10, 1, 1}, AccountMsgPromotionShorten{2, 250});
    EXPECT_EQ(notices.Count(), 1u);
    Deliver(AccountMsgPromotionShorten{2, 20});
    EXPECT_EQ(notices.Count(), 3u);
    Pass(100'000);
    Deliver(AccountMsgPromotionRemove{2});
    ASSERT_EQ(changes.Count(), 2u);
    EXPECT_TRUE(changes[1].promotion == 3 && changes[1].secondsLeft == 70);
}

TEST_F(AccountCli, UnlocksCountOnceCommittedAndInAnyOrder) {
    Deliver(AccountMsgUpgradeStage{9, {}}, AccountMsgFeature{5, 2, 3});
    EXPECT_EQ(AccountCliFeatureGetAvailable(5), 0u);
    AccountCliReset();
    Deliver(AccountMsgUpgradeStage{7, {}}, AccountMsgUpgradeStage{3, {}}, AccountMsgUpgradeStage{390, {}});
    EXPECT_FALSE(AccountCliUnlockIsReady());
    Deliver(AccountMsgUpgradesCommit{}, AccountMsgUpgradeLock{7});
    EXPECT_TRUE(std::ranges::equal(AccountCliUnlockGetUpgradeBits().GetWords(), std::array{1u << 3}));
}
