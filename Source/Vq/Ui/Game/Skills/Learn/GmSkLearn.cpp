#include "Vq/Ui/Game/Skills/Learn/GmSkLearn.h"

#include "Engine/Frame/Input/FrameNonclient.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"

void GmSkLearnJoin(IGmView& view) {
    view.On(UI_MSG_SKILL_PLACE_OPEN, [&](const UiSkillOffer& offer) {
        view.BeginTalk(offer.agent);
        view.OpenDialog(DLG_SKILL_PLACE, offer);
    });
    view.On(UI_MSG_SKILL_TOME_OPEN, [&](const UiTomeOpen& tome) {
        view.CloseDialog(DLG_SKILL_TOME);
        if (!ItemCliValidate(tome.item)) return;
        FrameSetTitle(view.OpenDialog(DLG_SKILL_TOME, tome), ItemCliGetName(tome.item, 0));
    });
}
