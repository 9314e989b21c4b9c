#include "Tests/Sandbox/Server/Social/SocialStage.h"

// The names are those of the real world, in both languages.
TEST_F(SocialStage, NobodyPosesAsTheGame) {
    CAccounts& accounts = *sandbox->accounts;
    for (const auto* name : {u"Steward Averil",
                             u"sTEWARD aVERIL",
                             u"Stew Ardaveril",
                             u"Stéward  Averil",
                             u"Steward Averil Two",
                             u"Verwalterin Averil",
                             u"Hueter Tull",
                             u"Huter Tull",
                             u"Merrin Dask",
                             u"Captain Merrin Dask",
                             u"Townsman",
                             u"Game Masters",
                             u"Gamemaster Bob",
                             u"Ga Memaster",
                             u"GM",
                             u"Gm Bob",
                             u"G M Bob",
                             u"GM가",
                             u"The Admins",
                             u"Tessarine Help",
                             u"Support",
                             u"DEV"})
        EXPECT_TRUE(accounts.reservedNames.Has(name)) << StrToUtf8(name);
    for (const auto* name :
         {u"Averil Steward", u"Sue Tull", u"Big Mary", u"Badminton Club", u"Dev Patel", u"Staff and Sword",
          u"Kiln Crabs", u"Townsman Club", u"Old Wolf", u"GMT", u"SUPP"})
        EXPECT_FALSE(accounts.reservedNames.Has(name)) << StrToUtf8(name);
    EXPECT_EQ(accounts.CreateCharacter(ada.account, u"Steward Averil").ErrorCode(),
              NET_ERR_CHARACTER_NAME_RESERVED);
}
