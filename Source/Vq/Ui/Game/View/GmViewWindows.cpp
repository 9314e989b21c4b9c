// The windows that the server or another panel asks for, and the world map.
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Panels/GmChatMsg.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/View/IGmView.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Msg/UiMsgVendor.h"

namespace {

// The world map's user data.
enum EWorldMap : uint32_t { WORLD_MAP_OPENING, WORLD_MAP_CLOSING, WORLD_MAP_OPAQUE };
constexpr float WORLD_MAP_FADE_SECONDS = 0.3f;

void OpenWorldMap(GmView& view) {
    FrameId map = view.children.Get(CONTROL_WORLD_MAP);
    if (!map)
        map = view.children.Create(CONTROL_WORLD_MAP, view.panels.worldMap(MissionCliGetMissionWorld()),
                                   {FRAME_STYLE_FILL_PARENT | FRAME_STYLE_POPUP});
    if (!map) return;
    FrameGamepadRegister(map);
    FrameSetUserData(map, WORLD_MAP_OPENING);
    FrameFadeOpacity(map, 0, 1, WORLD_MAP_FADE_SECONDS);
    FrameRestartTimer(view.frame, GM_TIMER_WORLD_MAP, WORLD_MAP_FADE_SECONDS);
    FrameSendMsg(map, WORLD_MAP_MSG_SHOW, true);
}

void UncoverWorld(GmView& view) {
    FrameKillTimer(view.frame, GM_TIMER_WORLD_MAP);
    if (std::exchange(view.isWorldMapOpaque, false)) view.children.ShowHud(SHOW_WORLD_MAP, true);
}

void CloseWorldMap(GmView& view) {
    const FrameId map = view.children.Get(CONTROL_WORLD_MAP);
    if (!map) return;
    UncoverWorld(view);
    FrameSendMsg(map, WORLD_MAP_MSG_SHOW, false);
    FrameSetUserData(map, WORLD_MAP_CLOSING);
    FrameFadeOpacity(map, 1, 0, WORLD_MAP_FADE_SECONDS, FRAME_FADE_DESTROY);
}

// The broadcast opens the dialog, whose parameter is its record.
template <class Record>
void OpenOn(GmView& view, TFrameMsg<Record> message, EGmDialog dialog) {
    view.On(message, [&, dialog](const Record& record) {
        GmViewOpenDialog(view, dialog, std::is_same_v<Record, FrameNothing> ? std::any() : std::any(record));
    });
}

void ListenToSpeakers(GmView& view) {
    view.On(UI_MSG_NPC_INTERACT_OPEN, [&](const UiNpcInteract& talk) {
        if (talk.text.IsEmpty()) return GmViewCloseDialog(view, DLG_NPC_INTERACT);
        GmViewCloseNpcDialogs(view);
        GmViewOpenDialog(view, DLG_NPC_INTERACT, talk);
        view.npcDialogAgent = talk.agent;
    });
    view.On(UI_MSG_WALK_STOPPED, [&] {
        if (AvGetTarget() != view.npcDialogAgent) GmViewCloseNpcDialogs(view);
        if (!view.isObserver) GmWalkFlush();
    });
    view.On(UI_MSG_OPEN_FEAT_BOARD, [&](const UiAgentValue& board) {
        if (!DialogGetFrame(view, DLG_FEAT_BOARD))
            GmSend(GmViewOpenDialog(view, DLG_FEAT_BOARD), UI_MSG_OPEN_FEAT_BOARD, board);
    });
    view.On(UI_MSG_CHAR_ANNOUNCEMENT,
            [&](CodedView text) { GmViewOpenDialog(view, DLG_ANNOUNCEMENT, CodedString(text)); });
    view.On(UI_MSG_OPEN_STORE_OFFER, [] { FrameBroadcastMsg(UI_MSG_PROMOTION_ACCEPTED, true); });
    OpenOn(view, UI_MSG_OPEN_ACCOUNT_INVENTORY, DLG_INV_ACCOUNT);
    OpenOn(view, UI_MSG_OPEN_AUTO_TOURNAMENTS, DLG_AUTO_TOURN);
    OpenOn(view, UI_MSG_OPEN_HAIR_STYLE, DLG_HAIR_STYLE);
    OpenOn(view, UI_MSG_OPEN_MERCENARY_ROSTER, DLG_MERCENARY_ROSTER);
    OpenOn(view, UI_MSG_OPEN_REPORT, DLG_VOTE);
}

// The server waits for an answer to its offers, so without their dialogs they are declined.
void ListenToSkills(GmView& view) {
    view.On(UI_MSG_OPEN_SKILL_CAPTURE, [&](const UiSkillCapture& capture) {
        if (!GmViewOpenDialog(view, DLG_SKILL_CAPTURE, capture)) CharCliSkillCaptureCancel();
    });
    view.On(UI_MSG_SKILL_PLACE_OPEN, [&](const UiSkillOffer& offer) {
        GmViewCloseNpcDialogs(view);
        if (!GmViewOpenDialog(view, DLG_SKILL_PLACE, offer)) CharCliSkillPlace(std::nullopt);
        view.npcDialogAgent = offer.agent;
    });
    view.On(UI_MSG_SKILL_TOME_OPEN, [&](const UiTomeOpen& tome) {
        GmViewCloseDialog(view, DLG_SKILL_TOME);
        if (!ItemCliValidate(tome.item)) return;
        if (const FrameId frame = GmViewOpenDialog(view, DLG_SKILL_TOME, tome))
            FrameSetTitle(frame, ItemCliGetName(tome.item, 0));
    });
    view.On(UI_MSG_DECK_BUILDER_OPEN,
            [&](AgentId agent) { GmViewToggleDialog(view, DLG_DECK_BUILDER, GmDeckBuilderParams{agent}); });
    // The first attribute points come with the second level.
    view.On(UI_MSG_CHAR_STAT_CHANGED, [&](uint32_t stat) {
        constexpr uint32_t missionWithoutPoints = 212;
        if (stat == CHAR_STAT_LEVEL && CharCliGetStat(CHAR_STAT_LEVEL) == 2 && !GmViewIsMatch() &&
            MissionCliGetMissionId() != missionWithoutPoints)
            GmViewOpenDialog(view, DLG_DECK_BUILDER);
    });
}

EGmDialog GetDialog(ETemplatesDialog templatesDialog) {
    ASSERT(templatesDialog < TEMPLATES_DIALOGS);
    return EGmDialog{uint32_t{DLG_TEMPLATES_CODE_EQUIP} + templatesDialog};
}

void ListenToTemplates(GmView& view) {
    const auto openOnce = [&](EGmDialog dialog, const std::any& parameter) {
        GmViewOpenDialog(view, dialog, DialogGetFrame(view, dialog) ? std::any() : parameter);
    };
    constexpr EAccountTemplateType skills = ACCOUNT_TEMPLATE_TYPE_SKILL;
    view.On(UI_MSG_TEMPLATES_CLOSE_DIALOG,
            [&](ETemplatesDialog which) { GmViewCloseDialog(view, GetDialog(which)); });
    view.On(UI_MSG_TEMPLATES_IS_DIALOG_OPEN, [&](ETemplatesDialog which, bool& isOpen) {
        isOpen = view.children.Has(DialogGetCode(GetDialog(which)));
    });
    view.On(UI_MSG_TEMPLATES_OPEN_LOAD, [&, openOnce](const TemplatesLoadCreateParam& load) {
        if (!view.isGameMap)
            openOnce(load.type == skills ? DLG_TEMPLATES_LOAD_SKILL : DLG_TEMPLATES_LOAD_EQUIP, load);
    });
    view.On(UI_MSG_TEMPLATES_OPEN_MANAGE,
            [=](const TemplatesManageCreateParam& manage) { openOnce(DLG_TEMPLATES_MANAGE, manage); });
    view.On(UI_MSG_TEMPLATES_OPEN_SAVE, [=](const TemplatesSaveCreateParam& save) {
        openOnce(save.type == skills ? DLG_TEMPLATES_SAVE_SKILL : DLG_TEMPLATES_SAVE_EQUIP, save);
    });
    view.On(UI_MSG_TEMPLATES_OPEN_CODE, [&](const TemplatesCodeCreateParam& code) {
        GmViewOpenDialog(view, code.type == skills ? DLG_TEMPLATES_CODE_SKILL : DLG_TEMPLATES_CODE_EQUIP,
                         code);
    });
}

void OpenCreditsDialog(GmView& view) {
    constexpr uint32_t allChapters = 5;
    constexpr uint32_t windowFlags =
        UI_CTL_DLG_CLOSE | UI_CTL_DLG_TITLE | UI_CTL_DLG_PIN | UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y;
    if (view.children.Has(CONTROL_CREDITS_DIALOG)) return;
    const FrameId credits = view.children.ReplaceWithWindow(CONTROL_CREDITS_DIALOG, view.panels.credits(true),
                                                            FRAME_STYLE_POPUP, windowFlags);
    if (!credits) return;
    FrameSetDefaultSize(credits, {300, 300});
    FrameSetPosSize(credits, {362, 234}, {300, 300});
    FrameSendMsg(credits, CREDITS_MSG_SET_CHAPTER, allChapters);
}

}  // namespace

bool GmViewIsWorldMapOpen(const GmView& view) {
    const FrameId map = view.children.Get(CONTROL_WORLD_MAP);
    return map && FrameGetUserData<EWorldMap>(map) != WORLD_MAP_CLOSING;
}

void GmViewToggleWorldMap(GmView& view) {
    GmViewIsWorldMapOpen(view) ? CloseWorldMap(view) : OpenWorldMap(view);
}

void GmViewOnWorldMapOpaque(GmView& view) {
    FrameSetUserData(view.children.Get(CONTROL_WORLD_MAP), WORLD_MAP_OPAQUE);
    view.isWorldMapOpaque = true;
    view.children.ShowHud(SHOW_WORLD_MAP, false);
}

FrameId GmViewAsk(GmView& view, uint32_t code, CodedView question, uint32_t iconStyle) {
    return view.children.Replace(code, UiQuestionProc(question), {DLG_MSG_STYLE_YES_NO | iconStyle});
}

void GmViewListenToWindows(GmView& view) {
    ListenToSpeakers(view);
    ListenToSkills(view);
    ListenToTemplates(view);
    OpenOn(view, UI_MSG_OPEN_HAIR_STYLE_UI, DLG_HAIR_STYLE);
    OpenOn(view, UI_MSG_OPEN_HELP, DLG_HELP_GUIDE);
    OpenOn(view, UI_MSG_DYE_OPEN, DLG_DYE);
    view.On(UI_MSG_AUTO_TOURN_TOGGLE, [&] { GmViewToggleDialog(view, DLG_AUTO_TOURN); });
    view.On(UI_MSG_BATTLE_GUIDE_OPEN, [&](uint32_t tournament) {
        GmSend(GmViewOpenDialog(view, DLG_AUTO_TOURN), AUTO_TOURN_MSG_SHOW, tournament);
    });
    view.On(UI_MSG_CHAT_WHISPER,
            [&](std::u16string_view name) { view.children.Send(CONTROL_CHAT, CHAT_MSG_WHISPER, name); });

    view.On(UI_MSG_CREDITS_DIALOG, [&] { OpenCreditsDialog(view); });
    view.On(UI_MSG_MISSION_CREDITS, [&](uint32_t chapter) {
        if (!view.children.Has(CONTROL_CREDITS))
            GmSend(view.children.Create(CONTROL_CREDITS, view.panels.credits(false),
                                        {FRAME_STYLE_FILL_PARENT, -5}),
                   CREDITS_MSG_SET_CHAPTER, chapter);
    });

    view.On(CONTROL_WORLD_MAP, WORLD_MAP_NOTIFY_CLOSE, [&] { CloseWorldMap(view); });
    view.On(CONTROL_WORLD_MAP, FRAME_NOTIFY_DESTROYED, [&] { UncoverWorld(view); });
    view.On(DialogGetCode(DLG_MAP_WINDOW), MAP_WINDOW_NOTIFY_CLICK,
            [&](Coord2f point) { view.children.Send(CONTROL_COMPASS, COMPASS_MSG_MAP_CLICK, point); });
}
