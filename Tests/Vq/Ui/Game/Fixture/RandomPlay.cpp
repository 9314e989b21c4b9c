#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"

#include "Engine/Controls/Ctl.h"
#include "Sandbox/Server/Char/Talk.h"
#include "Sandbox/Server/Items/Items.h"

namespace {

// What takes a press of the left button, for each window. The first is the screen itself.
using Buttons = TArray<TArray<FrameId>>;

void ListButtons(UiTest& ui, FrameId parent, size_t window, Buttons& buttons) {
    for (const FrameId child : CtlGetChildren(parent)) {
        if (!FrameIsShown(child)) continue;
        size_t itsWindow = window;
        if (FrameTestStyles(child, FRAME_STYLE_POPUP)) {
            itsWindow = buttons.Count();
            buttons.Add({});
        }
        if (UiTarget(ui, child).TakesPress()) buttons[itsWindow].Add(child);
        ListButtons(ui, child, itsWindow, buttons);
    }
}

}  // namespace

void PlayAtRandom(CPlayStage& stage, const std::function<uint32_t(uint32_t)>& choose) {
    // The game's own menu would end the play.
    for (const FrameId window : CtlGetChildren(FrameGetParent(stage.client.GetGameFrame())))
        if (FrameTestStyles(window, FRAME_STYLE_POPUP)) FrameDestroy(window);
    stage.ui.PlayAtRandom(choose);
}

FrameId ChooseButton(UiTest& ui, const std::function<uint32_t(uint32_t)>& choose) {
    Buttons buttons = {{}};
    ListButtons(ui, FrameGetRoot(), 0, buttons);
    buttons.RemoveIf([](const TArray<FrameId>& window) { return window.IsEmpty(); });
    if (buttons.IsEmpty()) return {};
    const TArray<FrameId>& window = choose(2) ? buttons.Top() : buttons[choose(buttons.Count())];
    return window[choose(window.Count())];
}

void GiveTools(CPlayer& player) {
    Ware tome = WareOfSundry(SUNDRY_TOME);
    tome.amount = player.profile.GetProfession();
    const Ware bow = WareOfArms(ITEM_TYPE_BOW, 80);
    uint32_t row = 1;
    while (!WareUpgrade(bow, WareOfRow(WARE_UPGRADE, row))) ++row;
    const Ware upgrade = WareOfRow(WARE_UPGRADE, row);
    ItemsGive(
        player,
        {WareOfSundry(SUNDRY_PRY_BAR), WareOfSundry(SUNDRY_FINE_PRY_BAR), WareOfRow(WARE_DYE, 3), upgrade,
         tome, WareOfSundry(SUNDRY_TALE), WareOfSundry(SUNDRY_TUSK, 20), bow, *WareUpgrade(bow, upgrade)},
        500);
}

TArray<AgentId> ListSpeakers(const CGame& game) {
    TArray<AgentId> speakers;
    for (CActor* actor : game.GetActors())
        if (actor->FindState<Speaker>()) speakers.Add(actor->agent);
    return speakers;
}

bool GoTo(CPlayer& player, AgentId agent) {
    constexpr float besideHim = 60;
    const CActor* actor = player.game.FindActor(agent);
    if (!actor || !player.GetActor()) return false;
    player.game.GetMoves().Teleport(player.GetActor()->agent,
                                    player.game.FindPointNear(actor->GetPoint(), besideHim));
    return true;
}
