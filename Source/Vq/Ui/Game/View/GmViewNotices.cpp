// Messages to the player: the error text, pop-ups in their queues, and lines in the chat.
#include "Base/Rtl/Log.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Event/Event.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/FrameText.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstAccount.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Party/Cli/Assets.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiAccountUnlock.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Widgets/UiPlacementContainer.h"

namespace {

void PostNotice(CodedView text) { CommCliPostCodedText(COMM_TYPE_NOTICE, text); }

constexpr float ERROR_SECONDS = 1.5f;  // until it begins to fade, which takes as long again

void ShowError(GmView& view, CodedView text) {
    const GmChild label = {CtlTextProc(text), CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER};
    const FrameId frame = view.children.Replace(CONTROL_ERROR_TEXT, label,
                                                {FRAME_STYLE_POPUP | FRAME_STYLE_MEASURED, 1, u"TxtError"});
    FrameSetTextStyle(frame, TEXT_STYLE_HEADER2);
    CtlTextSetColor(frame, UI_COLOR_ERROR);
    CtlTextSetFontFlags(frame, GR_FONT_FLAG_OUTLINE);
    FrameRestartTimer(view.frame, CONTROL_ERROR_TEXT, ERROR_SECONDS);
    UiPlaySound(SOUND_ERROR, true);
    FrameSetForm(view.frame, u"GmView-Popup");
}

// Pop-ups

// No frame if the player has hidden the queue.
FrameId GetQueue(const GmView& view, uint32_t code) {
    return view.children.IsHiddenBy(code, SHOW_CUSTOMIZE) ? FrameId() : view.children.Get(code);
}

void Enqueue(FrameId queue, const GmChild& child, uint32_t code = 0, uint32_t styles = 0) {
    if (queue) UiFrameQueueAdd(queue, {child.recipe, code, child.styles | styles});
}

void OnSpokenLine(const GmView& view, const UiSpokenLine& line) {
    if (line.text.IsEmpty()) return;
    const FrameId queue = GetQueue(view, line.isUrgent ? CONTROL_NPC_DIALOGUE_1 : CONTROL_NPC_DIALOGUE_2);
    if (!queue)
        return FrameBroadcastMsg(UI_MSG_CHAT_NAMED_TEXT,
                                 {COMM_TYPE_PARTY, line.text, line.name, line.agent, false});
    Enqueue(queue, view.panels.spokenLine(line), line.agent,
            line.isUrgent ? 0 : SPOKEN_LINE_STYLE_PORTRAIT_RIGHT);
}

void OnUnlock(GmView& view, const GmUnlock& unlock) {
    if (!view.children.Has(CONTROL_UNLOCK_BLURB)) {
        view.children.Create(CONTROL_UNLOCK_BLURB,
                             {UiFrameQueueProc({.order = 1}), UI_FRAME_QUEUE_STYLE_END_WHEN_EMPTY},
                             {.name = u"UnlockBlurb"});
        FrameSetForm(view.frame, u"GmView-Popup");
    }
    Enqueue(view.children.Get(CONTROL_UNLOCK_BLURB), view.panels.unlockBlurb(unlock));
}

void ListenToQueues(GmView& view) {
    view.On(UI_MSG_CHAR_DIALOGUE, [&](const UiSpokenLine& line) { OnSpokenLine(view, line); });
    view.On(UI_MSG_MISSION_TEXT, [&](CodedView text) {
        Enqueue(view.children.Get(CONTROL_NOTIFY_TEXT), view.panels.notifyText(text));
    });
    view.On(CONTROL_NOTIFY_TEXT, GM_NOTIFY_TEXT_NOTIFY_QUIT, EventQuit);
    view.On(UI_MSG_CHAR_CHALLENGE_ADD, [](const CharQuest* quest) {
        if (!quest->name.IsEmpty())
            FrameBroadcastMsg(UI_MSG_MISSION_TEXT, TextEncodeId(TEXT_QUEST_ADDED, quest->name));
    });
    view.On(UI_MSG_HINT, [&](const UiMsgHint& hint) {
        if (const FrameId queue = GetQueue(view, CONTROL_HINT); queue && !UiFrameQueueGetItem(queue, hint.id))
            Enqueue(queue, view.panels.hint(hint), hint.id);
    });
    view.On(UI_MSG_HINT_REMOVE,
            [&](uint32_t id) { GmSend(GetQueue(view, CONTROL_HINT), UI_FRAME_QUEUE_MSG_DEQUEUE, id); });

    const auto onUnlock = [&](const GmUnlock& unlock) { OnUnlock(view, unlock); };
    view.On(UI_MSG_UNLOCKED_HERO_ADDED, onUnlock);
    view.On(UI_MSG_UNLOCKED_UPGRADE_ADDED, onUnlock);
    view.On(UI_MSG_UNLOCKED_SKILL_ADDED, onUnlock);
    view.On(UI_MSG_CHAR_UNLOCK, [&](const UiMissionUnlock& unlock) {
        if (unlock.isAnnounced) OnUnlock(view, unlock);
    });
}

// Heroes

void LetSay(const CharHero& hero, CodedView text) {
    const CharHeroData* data = CharCliHeroFindByHero(hero.hero);
    const std::u16string_view own = data ? std::u16string_view(data->name) : u"";
    const CodedView name = own.empty() ? CharCliAgentGetName(hero.agent) : TextEncodeId(TEXT_ID_LITERAL, own);
    CommCliPostCodedText(COMM_TYPE_PARTY, TextEncodeId(TEXT_CHAT_SPOKEN, name, text));
}

void Greet(const CharHero& hero, ECommType commType) {
    constexpr uint32_t fewPoints = 9;
    const uint32_t points = CharCliAttribGetPointsAvail(hero.agent);
    if (points > fewPoints && points > CharCliAttribGetPointsTotal(hero.agent) / 2)
        LetSay(hero, TextEncodeId(TEXT_HERO_HAS_POINTS, points,
                                  UiInputGetKeyOrCommandName(CONST_KEY_PANEL_SKILLS)));
    if (hero.hero == HERO_APART && GmViewIsMatch())
        CommCliPostCodedText(commType,
                             TextEncodeId(TEXT_PARTY_NEEDS_CHAPTER, TextEncodeId(TEXT_PARTY_CHAPTER_NEEDED)));
}

void AskForGear(const CharHero& hero) {
    bool hasSkill = false;
    for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot)
        hasSkill |= CharCliSkillbarGetSlot(hero.agent, slot).skill.skill != 0;
    if (!hasSkill)
        LetSay(hero,
               TextEncodeId(TEXT_HERO_HAS_NO_SKILLS, UiInputGetKeyOrCommandName(CONST_KEY_PANEL_SKILLS)));
    if (!ItemCliInventoryGetEquipped(hero.inventory, ITEM_EQUIP_PRIMARY_HAND).item)
        LetSay(hero,
               TextEncodeId(TEXT_HERO_HAS_NO_WEAPON, UiInputGetKeyOrCommandName(CONST_KEY_PANEL_INVENTORY)));
}

void OnAiMode(const CharHero* hero) {
    constexpr TextId answers[] = {TEXT_HERO_FIGHTS, TEXT_HERO_GUARDS, TEXT_HERO_AVOIDS};
    if (hero->aiMode >= std::size(answers))
        return LogPrintf(LOG_ERROR, "GmView: A hero has no mode %u", hero->aiMode);
    LetSay(*hero, TextEncodeId(answers[hero->aiMode]));
}

// Other players

void OnGuildInvite(const GuildInvite* invite) {
    const std::u16string_view guild = invite->name, inviter = invite->inviter;
    if (invite->kind == GUILD_INVITE_ALLIANCE)
        return PostNotice(TextEncodeId(TEXT_INVITED_TO_ALLIANCE, guild));
    PostNotice(TextEncodeId(
        invite->kind == GUILD_INVITE_GUEST ? TEXT_INVITED_AS_GUEST : TEXT_INVITED_AS_MEMBER, inviter, guild));
}

void OnFeatureAdded(const AccountFeature& added) {
    const uint32_t type = added.feature < ACCOUNT_FEATURES ? UiAccountUnlockTypeFromFeature(added.feature)
                                                           : UI_ACCOUNT_UNLOCK_TYPES;
    if (const uint32_t count = type == UI_ACCOUNT_UNLOCK_TYPES ? 0 : UiAccountUnlockCount(type))
        PostNotice(TextEncodeId(TEXT_UNLOCKS_UNUSED, count, TextEncodeId(UiAccountUnlockGetText(type))));
}

void ListenForChat(GmView& view) {
    view.On(UI_MSG_ACCOUNT_FEATURE_ADDED, OnFeatureAdded);
    view.On(UI_MSG_CHAR_HERO_ACTIVATED, [](const CharHero* hero) { Greet(*hero, COMM_TYPE_NOTICE); });
    view.On(UI_MSG_HERO_AI_MODE, OnAiMode);
    view.On(UI_MSG_GUILD_INVITE_ADD, OnGuildInvite);
    view.On(UI_MSG_PARTY_NOTICE, [](const UiPartyReason& notice) {
        if (!notice.text.IsEmpty()) CommCliPostCodedText(COMM_TYPE_ERROR, notice.text);
    });
    view.On(UI_MSG_PARTY_SEARCH_REQUEST_IN, [](uint32_t id) {
        if (const PartySearchEntry* entry = PartyCliSearchGet(id))
            PostNotice(TextEncodeId(TEXT_ASKS_TO_JOIN, std::u16string_view(entry->leaderName)));
    });
}

}  // namespace

void GmViewPostGreetings(const GmView& view) {
    constexpr std::pair<EGuildInviteKind, TTextId<1, 0>> invitations[] = {
        {GUILD_INVITE_MEMBER, TEXT_INVITATIONS_AS_MEMBER},
        {GUILD_INVITE_ALLIANCE, TEXT_INVITATIONS_TO_ALLIANCE},
        {GUILD_INVITE_GUEST, TEXT_INVITATIONS_AS_GUEST}};
    for (const auto& [kind, text] : invitations)
        if (const uint32_t count = GuildCliGetInviteCount(kind); count && !view.isGameMap)
            PostNotice(TextEncodeId(text, count));
    for (const CharHero& hero : CharCliGetHeroes()) {
        Greet(hero, COMM_TYPE_PARTY);
        if (view.isGameMap) AskForGear(hero);
    }
}

void GmViewListenToNotices(GmView& view) {
    view.On(UI_MSG_CHAT_TEXT, [&](const UiChatText& line) {
        if (line.commType == COMM_TYPE_ERROR) ShowError(view, line.text);
    });
    view.On(FRAME_MSG_TIMER, [&](const FrameMsgTimer& timer) {
        if (const FrameId error = view.children.Get(CONTROL_ERROR_TEXT);
            error && timer.code == CONTROL_ERROR_TEXT)
            FrameFadeOpacity(error, 1, 0, ERROR_SECONDS, FRAME_FADE_DESTROY);
    });
    ListenToQueues(view);
    ListenForChat(view);
}
