#include <gtest/gtest.h>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Str.h"
#include "Vq/Pref/PrefStore.h"

namespace {

struct Pref : testing::Test {
    Pref() {
        PrefLoadProfile({});
        PrefSetObserver(
            [this](EPrefKind kind, uint32_t pref) { changes += StrPrintf("%u:%u ", kind, pref); });
        for (const EPrefLocation location : {PREF_LOCATION_CHAR, PREF_LOCATION_ACCT})
            PrefSetServerSender(location, [this, location](std::span<const std::byte> data) {
                sent[location] = ByteArray(data);
            });
    }
    ~Pref() override {
        PrefSetObserver({});
        for (const EPrefLocation location : {PREF_LOCATION_CHAR, PREF_LOCATION_ACCT})
            PrefSetServerSender(location, {});
    }

    std::string changes;
    ByteArray sent[PREF_LOCATIONS];
};

}  // namespace

TEST_F(Pref, ComesBackFromItsProfile) {
    EXPECT_EQ(PrefWriteProfile(), "");
    // Character slots are bytes in a string's clothing: line ends, half surrogates and all.
    const std::u16string slots = {u'\n', 0xD801, u'%', 0xFFFF, 0x0201, u'"', u','};
    PrefSetFlag(PREF_FLAG_WINDOWED, false);
    PrefSetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD, 3);
    PrefSetValue(PREF_VALUE_WINDOW_POS_X, uint32_t(-200));
    PrefSetEnum(PREF_ENUM_UI_SCALE, 2);
    PrefSetString(PREF_STRING_SLOT_ORDER, slots);
    PrefSetString(PREF_STRING_EMAIL, u" \"jörg\"@example.com");
    PrefSetWindow(PREF_WINDOW_CHAT, {0x15, {1.5f, -2, 1e6f, 0}});
    const std::string profile = PrefWriteProfile();
    EXPECT_NE(profile.find("SkillListSortMethod=7\n"), std::string::npos) << profile;

    PrefLoadProfile({});
    EXPECT_TRUE(PrefGetFlag(PREF_FLAG_WINDOWED));
    PrefLoadProfile(StrFromUtf8(profile));
    EXPECT_EQ(PrefWriteProfile(), profile);
    EXPECT_FALSE(PrefGetFlag(PREF_FLAG_WINDOWED));
    EXPECT_EQ(PrefGetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD), 3u);
    EXPECT_EQ(PrefGetValue(PREF_VALUE_WINDOW_POS_X), uint32_t(-200));
    EXPECT_EQ(PrefGetEnum(PREF_ENUM_UI_SCALE), 2);
    EXPECT_EQ(PrefGetString(PREF_STRING_SLOT_ORDER), slots);
    EXPECT_EQ(PrefGetString(PREF_STRING_EMAIL), u" \"jörg\"@example.com");
    EXPECT_TRUE(PrefWindowEqual(PrefGetWindow(PREF_WINDOW_CHAT), {0x15, {1.5f, -2, 1e6f, 0}}));
}

TEST_F(Pref, KeepsBadProfilesInBounds) {
    PrefLoadProfile(
        u"[Prefs]\nCameraFov=9000\nFpsLimit=-7\nVolMusic=loud\nSkillListViewMode=17\nEmail=%00%004\n"
        u"Window4=oops,nan,1e99\nWindow5=1,1e10,-1e10,3,4\nSlotOrder=" +
        std::u16string(5000, u'x'));
    EXPECT_EQ(PrefGetValue(PREF_VALUE_CAMERA_FOV), 100u);
    EXPECT_EQ(PrefGetEnum(PREF_ENUM_FPS_LIMIT), 0);
    EXPECT_EQ(PrefGetValue(PREF_VALUE_VOL_MUSIC), 80u);
    EXPECT_EQ(PrefGetValue(PREF_VALUE_SKILL_LIST_VIEW_MODE), 2u);
    EXPECT_TRUE(PrefIsWindowDefault(PREF_WINDOW_CHAT));
    EXPECT_EQ(PrefGetWindow(EPrefWindow(5)).offsets, (std::array<float, 4>{1e6f, -1e6f, 3, 4}));
    EXPECT_EQ(PrefGetString(PREF_STRING_SLOT_ORDER).size(), PREF_STRING_LENGTH_MAX);
}

TEST_F(Pref, TellsOfChangesOnce) {
    PrefSetFlag(PREF_FLAG_COMPASS_LOCK, true);
    PrefSetFlag(PREF_FLAG_COMPASS_LOCK, true);
    PrefSetValue(PREF_VALUE_VOL_MASTER, 1000);  // 100, as it is
    PrefSetValue(PREF_VALUE_VOL_MASTER, 0);
    PrefSetWindowVisible(PREF_WINDOW_COMPASS, false);
    EXPECT_FALSE(PrefIsWindowVisible(PREF_WINDOW_COMPASS));
    PrefResetWindow(PREF_WINDOW_COMPASS);
    EXPECT_TRUE(PrefIsWindowVisible(PREF_WINDOW_COMPASS));
    EXPECT_EQ(changes, "0:92 1:39 4:7 4:7 ");
}

TEST_F(Pref, TravelsToTheServerAndBack) {
    PrefKeys keys = PREF_DEFAULT_KEYS;
    std::swap(keys[KEY_A], keys[KEY_Z]);
    PrefSetKeys(keys);
    PrefSetFlag(PREF_FLAG_COMPASS_LOCK, true);
    PrefSetChatFilterLevel(2);
    ASSERT_TRUE(PrefFlush());
    EXPECT_TRUE(sent[PREF_LOCATION_CHAR].IsEmpty());
    const ByteArray data = std::exchange(sent[PREF_LOCATION_ACCT], {});
    ASSERT_LE(data.Count(), PREF_SERVER_DATA_MAX);

    changes.clear();
    PrefResetServerData(PREF_LOCATION_ACCT);
    EXPECT_FALSE(PrefGetFlag(PREF_FLAG_COMPASS_LOCK));
    EXPECT_EQ(changes, "0:92 5:0 ");
    for (size_t length = 0; length < data.Count(); ++length)
        PrefSetServerData(PREF_LOCATION_ACCT, std::span(data).first(length));
    EXPECT_EQ(PrefGetKeys(), PREF_DEFAULT_KEYS);  // nothing half read

    PrefSetServerData(PREF_LOCATION_ACCT, data);
    EXPECT_TRUE(PrefGetFlag(PREF_FLAG_COMPASS_LOCK));
    EXPECT_EQ(PrefGetKeys(), keys);
    EXPECT_EQ(PrefGetChatFilterLevel(), 2u);
    ASSERT_TRUE(PrefFlush());
    EXPECT_TRUE(sent[PREF_LOCATION_ACCT].IsEmpty());  // what came from there needn't go back

    PrefSetValue(PREF_VALUE_TERRITORY, 5);
    EXPECT_EQ(PrefGetChatFilterLevel(), 3u);
}
