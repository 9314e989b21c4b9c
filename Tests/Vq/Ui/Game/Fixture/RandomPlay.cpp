#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"

#include "Engine/Controls/Ctl.h"
#include "Sandbox/Server/Char/Talk.h"
#include "Sandbox/Server/Items/Items.h"

static FrameId ChooseInside(TArray<FrameId> frames, const std::function<uint32_t(uint32_t)>& choose) {
    for (FrameId chosen;; frames = CtlGetChildren(chosen)) {
        frames.RemoveIf([](FrameId frame) { return !FrameIsShown(frame); });
        if (frames.IsEmpty()) return chosen;
        chosen = frames[choose(static_cast<uint32_t>(frames.Count()))];
    }
}

void PlayAtRandom(CPlayStage& stage, const std::function<uint32_t(uint32_t)>& choose) {
    // The game's own menu would end the play.
    for (const FrameId window : CtlGetChildren(FrameGetParent(stage.client.GetGameFrame())))
        if (FrameTestStyles(window, FRAME_STYLE_POPUP)) FrameDestroy(window);
    stage.ui.PlayAtRandom(choose);
}

FrameId ChooseInDialog(const CPlayStage& stage, const std::function<uint32_t(uint32_t)>& choose) {
    TArray<FrameId> dialogs;
    for (const GmDialogRow& row : GmPanelsGet().dialogs)
        if (const FrameId frame = stage.GetDialog(*row.dialog)) dialogs.Add(frame);
    return ChooseInside(std::move(dialogs), choose);
}

FrameId ChooseOnScreen(const std::function<uint32_t(uint32_t)>& choose) {
    return ChooseInside(CtlGetChildren(FrameGetRoot()), choose);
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
