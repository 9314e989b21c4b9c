#include "Tests/Vq/Main/Player/Order.h"

#include <sstream>

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Main/Player/Books.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Attributes/AttribFrame.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"

namespace {

constexpr uint32_t PATIENCE = 30;
constexpr const char* DEVICE_NAMES[ORDER_DEVICES] = {"keyboard", "mouse", "gamepad"};

using Windows = TArray<const GmDialogBase*>;

Windows ListWindows(const CSession& session) {
    Windows windows;
    for (const GmDialogRow& row : GmPanelsGet().dialogs)
        if (session.stage.GetDialog(*row.dialog)) windows.Add(row.dialog);
    return windows;
}

Windows ListClosable(const CSession& session, EOrderDevice device) {
    Windows windows = ListWindows(session);
    windows.RemoveIf([&](const GmDialogBase* dialog) {
        const uint32_t flags = dialog->windowFlags;
        if (!(flags & UI_CTL_DLG_CLOSE)) return true;
        if (device == ORDER_MOUSE) return false;
        return flags & UI_CTL_DLG_NO_CLOSE_KEYS || UiCtlDlgIsPinned(session.stage.GetDialog(*dialog)) ||
               (device == ORDER_KEYBOARD && PrefGetFlag(PREF_FLAG_ESCAPE_KEEPS_WINDOWS));
    });
    return windows;
}

std::string Describe(const CSession& session, const Windows& windows) {
    std::string text;
    for (const GmDialogBase* dialog : windows) text += FrameGetPath(session.stage.GetDialog(*dialog)) + '\n';
    return text;
}

// By their buttons in the corner. Those that others cover come later.
void ClickAway(CSession& session) {
    constexpr Coord2f closeButton = {-16, -10};
    for (const GmDialogBase* dialog : ListClosable(session, ORDER_MOUSE)) {
        const UiTarget corner = UiTarget(session.ui, session.stage.GetDialog(*dialog)).At(closeButton);
        if (corner.IsReachable()) return corner.Click();
    }
    session.ui.Key(KEY_ESCAPE);  // a question is in the way
}

void CloseBy(CSession& session, EOrderDevice device) {
    for (uint32_t i = 0; i < PATIENCE && !ListClosable(session, device).IsEmpty(); ++i) {
        FrameSetFocus({});  // as by a click beside a text box, which would keep the keys
        if (device == ORDER_MOUSE)
            ClickAway(session);
        else if (device == ORDER_GAMEPAD && !session.HasQuestion())  // no question knows the button
            session.ui.Pad(GAMEPAD_RIGHT);
        else
            session.ui.Key(KEY_ESCAPE);
        session.ui.Wait(0.3f);
    }
    if (const Windows left = ListClosable(session, device); !left.IsEmpty())
        TrialFail(StrPrintf("Can't be closed by %s:\n%s", DEVICE_NAMES[device], Describe(session, left)));
}

void Walk(CSession& session) {
    const auto getPlace = [&] { return session.stage.GetOwn().GetPoint().Xy(); };
    const Coord2f start = getPlace();
    float way = 0;
    // There may be a wall on one side.
    for (const uint32_t command : {CMD_KEY_MOVE_FORWARD, CMD_KEY_MOVE_BACKWARD}) {
        session.stage.Command(command, 0, 1);
        session.stage.Wait(0.5f);
        if (!session.IsPlaying() || session.stage.GetOwn().isDead) return;
        way = std::max(way, MathLength(getPlace() - start));
    }
    if (way < 20)
        TrialFail(StrPrintf("She can't walk from %.0f, %.0f\n%s", start.x, start.y, session.ui.Dump()));
}

// What she reads in the windows that tell of her own matters.
Books ReadWindows(CSession& session) {
    Books books;
    constexpr const GmDialogBase* dialogs[] = {&DLG_ATTRIBUTES, &DLG_DECK_BUILDER, &DLG_INVENTORY,
                                               &DLG_INV_AGGREGATE, &DLG_QUEST};
    for (const GmDialogBase* dialog : dialogs) {
        session.stage.Command(dialog->key);
        session.stage.Wait(1);
        std::map<std::string, uint32_t> lines;
        // Of the window itself one would get the title alone.
        if (const FrameId window = session.stage.GetDialog(*dialog))
            for (const FrameId part : CtlGetChildren(window)) {
                std::istringstream text(StrToUtf8(UiTarget(session.ui, part).GetText()));
                for (std::string line; std::getline(text, line);) ++lines[line];
            }
        for (const auto& [line, count] : lines)
            books[StrPrintf("\"%s\" in %s", line, dialog->name)] = std::to_string(count);
        OrderCloseWindows(session, ORDER_MOUSE);
    }
    return books;
}

void ComeBack(CSession& session, EUiState way) {
    TrialTell("  leaves, and comes back");
    const auto read = [&] {
        session.stage.SetTouchLayout(false);  // its windows are pages of one
        Books books = BooksRead(session);
        books.merge(ReadWindows(session));
        // Whoever leaves also leaves his party, and whom he has invited to it.
        std::erase_if(books, [](const auto& entry) {
            return entry.first.find("part") != entry.first.npos || entry.first.starts_with("has invited");
        });
        return books;
    };
    const Books before = read();
    if (!session.GoTo(way)) TrialFail("She can't leave the game\n" + session.ui.Dump());
    OrderReturnToGame(session);
    session.stage.Wait(2);
    if (const std::string changes = BooksCompare(before, read()); !changes.empty())
        TrialFail("When she comes back, she finds this changed: " + changes);
}

std::string Look(CSession& session) {
    std::istringstream audit(session.ui.Audit());
    std::string faults;
    bool isBad = false;
    for (std::string line; std::getline(audit, line);) {
        // The player may have dragged windows and parts of the HUD over each other.
        constexpr auto slashes = 6;  // of "Root/Game/6/Chat overlaps Root/Game/6/Target"
        if (line.find(" overlaps ") != line.npos && std::ranges::count(line, '/') == slashes) continue;
        // Nor does it matter where this one is dragged. All others are popups, which may lie off the screen.
        if (line.find("/InvAuxiliary") != line.npos && line.ends_with(" lies outside its window")) continue;
        // What she has placed keeps its size in the other language.
        if (line.find("/BtnTrade/0 cuts ") != line.npos) continue;
        // The party's window is named after a leader, and its heroes after her characters: names may be long.
        if (line.find("/Party cuts ") != line.npos) continue;
        if (line.find("/Party/") != line.npos && line.find("/CtlDropListList cuts ") != line.npos) continue;
        // On a small screen the map is narrower than the longest name of a place.
        if (line.find("/MapWindow cuts ") != line.npos) continue;
        // She may ask what four billion loaves cost.
        if (line.find("/Detail/Gold/") != line.npos) continue;
        faults += line + '\n';
        isBad |= !line.ends_with(':');  // "In German:"
    }
    return isBad ? faults : "";
}

}  // namespace

void OrderReturnToGame(CSession& session) {
    if (!session.GoTo(UI_STATE_GAME))
        TrialFail(
            StrPrintf("She can't get back into the game from state %u\n%s", UiGetState(), session.ui.Dump()));
}

void OrderCloseWindows(CSession& session, EOrderDevice device) {
    CloseBy(session, device);
    CloseBy(session, ORDER_MOUSE);
    // The rest goes by Escape, and so do the chat's line, the options and the world map.
    const auto isClear = [&] {
        return !FrameGetFocus() && !session.HasQuestion() && !session.stage.GetChild(CONTROL_WORLD_MAP) &&
               !session.ui.Shows("Options") && ListWindows(session).IsEmpty();
    };
    for (uint32_t i = 0; !isClear(); ++i) {
        if (i == PATIENCE)
            TrialFail("Can't be closed:\n" + Describe(session, ListWindows(session)) + session.ui.Dump());
        session.ui.Key(KEY_ESCAPE);
        session.ui.Wait(0.3f);
    }
}

void OrderCheckScreen(CSession& session) {
    if (session.isLiedTo) return;
    // A stick that is held would move on and on.
    for (uint32_t stick = 0; FrameIsGamepadActive() && stick < 2; ++stick) session.ui.PadStick(stick, {});
    // What is about to come or to go, such as a tip, is out of order only if it stays so.
    std::string faults;
    for (uint32_t looks = 0; looks < 2; ++looks) {
        session.stage.Wait(2);
        faults = Look(session);
        if (faults.empty()) return;
    }
    TrialFail(faults);
}

void OrderCheck(CSession& session, const Choose& choose) {
    TrialTell("looks whether all is in order");
    for (CBadLine* line : session.stage.client.sandbox->GetLines())
        line->delayMs = line->jitterMs = line->swapEvery = 0;
    session.ui.ReleaseAll();
    if (!FrameIsUiShown()) session.ui.Key('H', KEY_MODIFIER_CTRL | KEY_MODIFIER_SHIFT);
    session.stage.Wait(3);
    if (session.isLiedTo) {
        session.GoTo(UI_STATE_PREGAME_LOGIN);
        session.CheckLog();
        session.isLiedTo = false;
    }
    OrderCheckScreen(session);
    OrderReturnToGame(session);
    OrderCloseWindows(session, EOrderDevice{choose(ORDER_DEVICES)});
    if (session.IsPlaying() && !session.stage.GetOwn().isDead && !CinematicCliIsRunning()) Walk(session);
    if (choose(3) == 0 && session.IsPlaying() && MissionCliGetMissionId() == MISSION_TOWN &&
        MissionCliGetCharacterId() == session.ada.info.id)
        ComeBack(session, choose(2) ? UI_STATE_PREGAME_LOGIN : UI_STATE_PREGAME_CHAR_SELECT);
}
