#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Main/Player/Hand.h"
#include "Tests/Vq/Main/Player/Order.h"
#include "Tests/Vq/Main/Player/WildDeeds.h"
#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"

void WildDeeds::UseHands(CSession& session, const Choose& choose) {
    TrialTell("input at random");
    for (uint32_t left = 1 + choose(8); left; --left) session.ui.PlayAtRandom(choose);
}

void WildDeeds::ClickInWindow(CSession& session, const Choose& choose) {
    const FrameId frame = ChooseButton(session.ui, choose);
    if (!frame) return;
    UiTest& ui = session.ui;
    const uint32_t button = choose(4) ? MOUSE_LEFT : MOUSE_RIGHT;
    TrialTell("clicks on %s with button %u", FrameGetPath(frame), button);
    ui.ClickAt(UiTarget(ui, frame).GetPoint(), button);
    if (choose(4) == 0) {
        ui.MouseDown(button, true);
        ui.MouseUp(button);
    }
    if (!FrameGetFocus() || choose(2)) return;
    constexpr std::u16string_view words[] = {u"Ben Marl", u"Cleo Varn", u"Lantern", u"3", u"4294967296"};
    const std::u16string_view word = words[choose(std::size(words))];
    TrialTell("types %s", word);
    ui.Type(word);
    ui.Key(KEY_RETURN);
}

// Or uses it on another.
void WildDeeds::UseThing(CSession& session, const Choose& choose) {
    if (!session.GoTo(UI_STATE_GAME)) return;
    TArray<Ware> wares;
    for (const Bag& bag : OwnerGet(session.stage.client.GetPlayer()).bags)
        for (const Held& held : bag.slots)
            if (held) wares.Add(held.ware);
    if (wares.IsEmpty()) return;
    TrialTell("uses a thing");
    if (!session.stage.GetDialog(DLG_INV_AGGREGATE)) session.stage.Command(CONST_KEY_PANEL_ALL_BAGS);
    CHand hand(session, EHandDevice{choose(HAND_DEVICES)}, {});
    if (hand.UseThing(wares[choose(wares.Count())])) hand.ClickThing(wares[choose(wares.Count())]);
    for (uint32_t left = choose(4); left; --left) ClickInWindow(session, choose);
}

void WildDeeds::Drag(CSession& session, const Choose& choose) {
    const FrameId from = ChooseButton(session.ui, choose), to = ChooseButton(session.ui, choose);
    if (!from || !to) return;
    TrialTell("drags %s to %s", FrameGetPath(from), FrameGetPath(to));
    const Coord2f start = UiTarget(session.ui, from).GetPoint(), end = UiTarget(session.ui, to).GetPoint();
    session.ui.MouseMove(start);
    session.ui.MouseDown();
    for (const float share : {0.5f, 1.0f}) session.ui.MouseMove(start + (end - start) * share);
    session.ui.MouseUp();
}

void WildDeeds::PressCommand(CSession& session, const Choose& choose) {
    const uint32_t command = CONST_COMMANDS[choose(std::size(CONST_COMMANDS))].code;
    if (command == CONST_KEY_SCREENSHOT) return;
    TrialTell("presses the key of \"%s\"", session.ui.Decode(ConstKeyGetName(command)));
    session.stage.Command(command);
}

void WildDeeds::OpenWindow(CSession& session, const Choose& choose) {
    if (!session.GoTo(UI_STATE_GAME)) return;
    const TArray<GmDialogRow>& dialogs = GmPanelsGet().dialogs;
    const GmDialogBase& dialog = *dialogs[choose(static_cast<uint32_t>(dialogs.Count()))].dialog;
    if (dialog.key == CONST_KEY_NONE) return;
    TrialTell("presses the key of the window %s", dialog.name);
    session.stage.Command(dialog.key);
    OrderCheckScreen(session);
}

void WildDeeds::LookThrough(CSession& session, const Choose&) {
    if (!session.GoTo(UI_STATE_GAME)) return;
    TrialTell("looks through all windows");
    for (const GmDialogRow& row : GmPanelsGet().dialogs)
        if (row.dialog->key != CONST_KEY_NONE && session.IsPlaying()) session.stage.Command(row.dialog->key);
    OrderCheckScreen(session);
}

void WildDeeds::Write(CSession& session, const Choose& choose) {
    constexpr std::u16string_view lines[] = {u"!Good morning",
                                             u"@Hello",
                                             u"#Hello",
                                             u"$WTS <c=@ItemRare>bow</c> [x]",
                                             u"/dance",
                                             u"/age",
                                             u"/resign",
                                             u"/roll 100",
                                             u"/invite Ben Marl",
                                             u"\"Ben Marl,Are you there?",
                                             u"/sit",
                                             u"/stuck",
                                             u"/kick Ben Marl",
                                             u"<a=1>link</a>",
                                             u"[Kiln;OwAAAAAAAAAAAAAA]",
                                             u"/ignore Ben Marl",
                                             u"/friend Ben Marl"};
    const std::u16string_view line = lines[choose(std::size(lines))];
    TrialTell("writes \"%s\"", line);
    session.stage.Command(CONST_KEY_CHAT_OPEN);
    session.ui.Type(line);
    session.ui.Key(KEY_RETURN);
}

void WildDeeds::Rest(CSession& session, const Choose& choose) {
    const uint32_t seconds = 1 + choose(10);
    TrialTell("waits for %u s", seconds);
    session.stage.Wait(static_cast<float>(seconds));
}
