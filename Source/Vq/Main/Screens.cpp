// The table from which the root opens the screens. Vq/Ui/Screen/UiScreens.h says what each row takes.
#include "Vq/Main/Modules.h"
#include "Vq/Main/Panels.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/Assets.h"
#include "Vq/Ui/Account/Concise/ActDlgConcise.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/Looks/Assets.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlTextureCache.h"
#include "Vq/Ui/Game/Skills/Learn/Assets.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Game/View/GmView.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/Options.h"
#include "Vq/Ui/Pregame/Create/Assets.h"
#include "Vq/Ui/Pregame/Create/CharCreate.h"
#include "Vq/Ui/Pregame/PlayMode/Assets.h"
#include "Vq/Ui/Pregame/Screen/Assets.h"
#include "Vq/Ui/Pregame/Screen/UiPregame.h"
#include "Vq/Ui/Pregame/Select/Assets.h"
#include "Vq/Ui/Pregame/Select/UiReconnect.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/Store.h"

UiScreens ModulesGetScreens() {
    static constexpr FileId formFiles[] = {
        FORM_ACCOUNT,    FORM_PREGAME,   FORM_CHAR_SELECT, FORM_PLAY_MODE,  FORM_CHAR_CREATE,
        FORM_STORE,      FORM_GAME_VIEW, FORM_OPTIONS,     FORM_SKILL_CARD, FORM_SKILL_PLACE,
        FORM_ITEM_PARTS, FORM_MAP,       FORM_INVENTORY,   FORM_MERCHANT,   FORM_LOOKS};
    UiScreens screens = {.formFiles = formFiles};
    // Before the game
    screens.pregame = &UiPregameProc;
    screens.accountCreate = &ActCreateProc;
    screens.accountEdit = &ActEditProc;
    screens.reauthenticate = &ActDlgAuthProc;
    screens.charCreate = &CharCreateProc;
    screens.conciseTextOffer = &ActDlgConciseSkillTextOfferProc;
    screens.reconnect = &DlgReconnectProc;

    // The game view and its panels
    screens.acquireSkillIcons = []() -> std::shared_ptr<void> { return GmCtlSkImageAcquireCache(); };
    screens.loadSkillIcons = GmCtlSkImagePreloadIcons;
    screens.purgeSkillIcons = GmApiPurgeSkillIcons;
    screens.createGameContext = [] { return GmContextCreate(ModulesGetPanels()); };
    screens.gameView = &GmViewProc;
    screens.setCameraOptions = [](uint32_t fovDegrees, float rotationSpeed) {
        GmCamSetFov(static_cast<float>(fovDegrees));
        GmCamSetRotationSpeed(rotationSpeed);
    };

    // The options and the store
    screens.store = &StoreProc;
    screens.options = &OptionsWindowProc;

    return screens;
}
