// Opens every window of the game where it has the least room, and looks for what is empty, cut off or
// covered.
//
// With TESSARINE_PICTURES=1 it goes on to the usual sizes, and in German, and photographs each.
#include "Engine/Controls/Page/CtlPage.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Welcome/Welcome.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Tests/Vq/Ui/Game/Fixture/Observe.h"
#include "Tests/Vq/Ui/Game/Merchant/MerchantStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

struct Setting {
    const char* name;
    Coord2u size;
    int32_t scale = 0;
    bool isTouch = false;
    bool isShrunk = false;                           // each window as far as the player can
    ETextLanguage language = TEXT_LANGUAGE_ENGLISH;  // of the pictures; the audit reads German too
};
constexpr Setting SETTINGS[] = {
    {"Touch", {800, 600}, 0, true},
    {"VeryLarge", {1280, 720}, 2, false, false, TEXT_LANGUAGE_GERMAN},
    {"Shrunk", {1280, 720}, 0, false, true},
    {"Small", {800, 600}},
    {"Usual", {1280, 720}},
    {"Wide", {1920, 1080}},
    {"WideVeryLarge", {1920, 1080}, 2, false, false, TEXT_LANGUAGE_GERMAN},
};
auto GetSettings() {
    return testing::ValuesIn(std::span(SETTINGS).first(std::getenv("TESSARINE_PICTURES") ? 7 : 3));
}

// Somebody who has seen the world, so that his windows are full.
Character ChooseVeteran(CClientStage& client) {
    EXPECT_TRUE(WelcomePrepare(*client.sandbox->auth, CSecret(NET_STAGE_PASSWORD)));
    return *client.sandbox->accounts->FindCharacter(u"Vesna Spar");
}

class Tour : public CMerchantStage, public testing::WithParamInterface<Setting> {
protected:
    Tour() : CMerchantStage({.size = GetParam().size, .makeCharacter = ChooseVeteran}) {
        FrameSetUiScale(GetParam().scale);
        ui.SetLanguage(GetParam().language);
        SetLayout();
    }
    // The server tells each map's client anew.
    void SetLayout() {
        if (GetParam().isTouch) stage.SetTouchLayout(true);
        stage.Wait(1);
    }

    // At all that is open, which closes then.
    void Look(const std::string& name) {
        if (GetParam().isShrunk) Shrink();
        stage.Wait(0.6f);
        // The HUD's own faults once. In the narrowest window a title's end may be cut, which tells its key.
        std::istringstream faults(ui.Audit());
        for (std::string fault; std::getline(faults, fault);)
            if (m_faults.insert(fault).second &&
                !(GetParam().isShrunk && fault.find("  [") != std::string::npos))
                ADD_FAILURE() << name << ": " << fault;
        stage.Photograph(StrPrintf("Tour-%s-%s", name, GetParam().name));
        CloseAll();
    }
    void Shrink() const {
        for (const GmDialogRow& row : GmPanelsGet().dialogs)
            if (row.dialog->windowFlags & UI_CTL_DLG_SIZE_X)
                if (const FrameId frame = stage.GetDialog(*row.dialog)) FrameSetSize(frame, {1, 1});
    }
    void CloseAll() {
        for (const GmDialogRow& row : GmPanelsGet().dialogs)
            if (const FrameId frame = stage.GetDialog(*row.dialog)) FrameClose(frame);
        if (const FrameId menu = stage.GetChild(CONTROL_MOBILE_MENU)) FrameClose(menu);
        stage.Wait(0.3f);
    }
    template <class Data, class Reply>
    void LookAfter(const std::string& name, const TFrameMsg<Data, Reply>& message,
                   const std::type_identity_t<Data>& data = {}) {
        FrameBroadcastMsg(message, data);
        Look(name);
    }

private:
    std::set<std::string> m_faults;
};
INSTANTIATE_TEST_SUITE_P(At, Tour, GetSettings(), [](const auto& info) { return info.param.name; });

TEST_P(Tour, OfWhatKeysOpen) {
    for (const GmDialogRow& row : GmPanelsGet().dialogs) {
        if (row.dialog->key == CONST_KEY_NONE) continue;
        stage.Command(row.dialog->key);
        // Some need a fight, or a companion.
        if (stage.GetDialog(*row.dialog) || stage.GetChild(CONTROL_MOBILE_MENU))
            Look(StrToUtf8(row.dialog->name));
    }
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    stage.Wait(1);
    Look("WorldMap");
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    stage.Wait(1);
    stage.Command(UI_KEY_START_MENU);
    Look("StartMenu");
    stage.Command(UI_KEY_START_MENU);
    ui.Key(KEY_F1 + 10);
    Look("Options");
    LookAfter("GameMenu", UI_MSG_SHOW_GAME_MENU);
}

TEST_P(Tour, OfWhatPeopleAndThingsOpen) {
    const AgentId own = CharCliAgentGetControlled();
    const ItemId dye = GiveItem(stage, WareOfRow(WARE_DYE, 7)),
                 kit = GiveItem(stage, WareOfSundry(SUNDRY_FINE_PRY_BAR)),
                 sword = GiveItem(stage, WareOfArms(ITEM_TYPE_SWORD, 50));
    LookAfter("Stylist", UI_MSG_OPEN_HAIR_STYLE);
    LookAfter("Dye", UI_MSG_DYE_OPEN, {dye, GetWorn(ITEM_EQUIP_CHEST)});
    LookAfter("Report", UI_MSG_OPEN_REPORT, {true, u"Ben Marl"});
    LookAfter("Tournaments", UI_MSG_AUTO_TOURN_TOGGLE);
    LookAfter("Storage", UI_MSG_OPEN_ACCOUNT_INVENTORY, {0, true, true});
    for (const auto& [name, window] :
         {std::pair{"Mercenaries", CHAR_WINDOW_MERCENARIES}, {"Feats", CHAR_WINDOW_FEAT_BOARD}}) {
        MsgConnSend(player, CharMsgOpenWindow{own, window, 1});
        stage.Wait(1);
        Look(name);
    }
    const ECharProfession profession = CharCliAgentGetPrimaryProfession(own);
    const SkillPools pools = ConstSkillGetPools(profession);
    const uint32_t skills[] = {pools.elite.first, pools.fixed.first};
    LookAfter("SkillCapture", UI_MSG_OPEN_SKILL_CAPTURE, {std::array{own}, skills});
    LookAfter("SkillPlace", UI_MSG_SKILL_PLACE_OPEN, {skills[0], 0, true});
    ItemsOpenTome(player, profession);
    Look("Tome");
    GmViewGet().OpenDialog(DLG_SALVAGE, GmSalvage{{INVENTORY_OWN, sword, {}}, {sword, kit}});
    Look("Salvage");
    stage.Command(CONST_KEY_PANEL_INVENTORY);
    GmViewGet().OpenDialog(DLG_INV_EQUIP_SET);
    Look("WeaponSets");
}

TEST_P(Tour, OfATradeAndAMatch) {
    const CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
    const auto hasCome = [&] { return stage.client.GetWorld().FindPlayer(ben.character.info.id); };
    ASSERT_TRUE(stage.WaitFor([&] { return hasCome() && hasCome()->GetActor(); }));
    stage.Wait(0.3f);
    CharCliRequestTrade(hasCome()->GetActor()->agent);
    Look("Trade");

    Observe(stage);
    SetLayout();
    Look("Watching");
    stage.Command(CONST_KEY_PANEL_SCORES);
    Look("Scores");
}

TEST_P(Tour, OfThoseWhoServe) {
    for (const auto& [name, folk] : {std::pair{"Captain", FOLK_CAPTAIN},
                                     {"Merchant", FOLK_MERCHANT},
                                     {"Smith", FOLK_SMITH},
                                     {"Elder", FOLK_ELDER},
                                     {"Trainer", FOLK_TRAINER},
                                     {"Herald", FOLK_HERALD},
                                     {"Steward", FOLK_STEWARD},
                                     {"Quartermaster", FOLK_QUARTERMASTER},
                                     {"Storekeeper", FOLK_STOREKEEPER},
                                     {"Setter", FOLK_SETTER},
                                     {"Priser", FOLK_PRISER}}) {
        Ask(folk, {});
        stage.Wait(2);
        Look(name);
    }
}

TEST_P(Tour, OfCommandersAndTheFight) {
    for (uint32_t hero = COMPANION_FIRST_HERO; hero < COMPANION_FIRST_HERO + 3; ++hero) CharCliHeroAdd(hero);
    EXPECT_TRUE(stage.WaitFor([&] { return GmContextGet().heroCommanders.Count() == 3; }));
    stage.client.GetPlayer().profile.isPvp = false;  // or she would have to stay in the town
    stage.Travel(MISSION_COUNTRY);
    CompanionAddPet(stage.client.GetPlayer());
    SetLayout();
    AvSetTarget(stage.AddAhead(FOLK_BANDIT, 300, TEAM_MONSTERS).agent);
    for (const GmHeroCommander& each : TArray(GmContextGet().heroCommanders))
        FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_OPEN, each.hero);
    stage.Command(CONST_KEY_PANEL_PET);
    Look("Commanders");
}

}  // namespace
