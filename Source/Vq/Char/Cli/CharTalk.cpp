#include "Vq/Char/Cli/CharTalk.h"

#include "Vq/Char/Cli/CharContext.h"
#include "Vq/Char/Cli/CharScoreTeams.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

namespace {

constexpr size_t BLURBS_MAX = 256, MEDAL_REWARDS_MAX = 16;

void OnMonolog(const CharMsgMonolog& message) {
    FrameBroadcastMsg(UI_MSG_AGENT_MONOLOG, {message.agent, GameMsgGetCoded(message.text)});
}

void OnSpokenLine(const CharMsgSpokenLine& message) {
    FrameBroadcastMsg(UI_MSG_CHAR_DIALOGUE, {message.agent, GameMsgGetCoded(message.name),
                                             GameMsgGetCoded(message.text), message.isUrgent});
}

void OnDialogOption(const CharMsgDialogOption& message) {
    FrameBroadcastMsg(UI_MSG_NPC_OPTION,
                      {message.type, GameMsgGetCoded(message.text), message.reply, message.extra});
}

void OnOpenWindow(const CharMsgOpenWindow& message) {
    switch (message.window) {
        case CHAR_WINDOW_STORAGE:
            FrameBroadcastMsg(UI_MSG_OPEN_ACCOUNT_INVENTORY,
                              {message.agent, bool(message.value & message.STORAGE_MATERIALS),
                               bool(message.value & message.STORAGE_UPGRADES)});
            break;
        case CHAR_WINDOW_TOURNAMENTS: FrameBroadcastMsg(UI_MSG_OPEN_AUTO_TOURNAMENTS, message.agent); break;
        case CHAR_WINDOW_FEAT_BOARD:
            FrameBroadcastMsg(UI_MSG_OPEN_FEAT_BOARD, {message.agent, message.value});
            break;
        case CHAR_WINDOW_STYLIST: FrameBroadcastMsg(UI_MSG_OPEN_HAIR_STYLE); break;
        case CHAR_WINDOW_MERCENARIES: FrameBroadcastMsg(UI_MSG_OPEN_MERCENARY_ROSTER); break;
        case CHAR_WINDOW_STORE_OFFER: FrameBroadcastMsg(UI_MSG_OPEN_STORE_OFFER); break;
    }
}

void OnOpenReport(const CharMsgOpenReport& message) {
    FrameBroadcastMsg(UI_MSG_OPEN_REPORT, {message.isForLeeching, message.name});
}

void OnAnnouncement(const CharMsgAnnouncement& message) {
    FrameBroadcastMsg(UI_MSG_CHAR_ANNOUNCEMENT, GameMsgGetLetter(message.text));
}

void OnLabel(const CharMsgLabel& message) {
    FrameBroadcastMsg(UI_MSG_LABEL_SHOW, {.text = GameMsgGetCoded(message.text),
                                          .subText = GameMsgGetCoded(message.subText),
                                          .isEmphasized = message.isEmphasized,
                                          .color = message.color});
}

void OnHint(const CharMsgHint& message) {
    constexpr uint32_t FADE_MS = 500;
    UiMsgHint hint = {message.id, {}, message.pictures, message.seconds * 1000 + FADE_MS, message.element};
    std::ranges::transform(message.texts, hint.texts.begin(), GameMsgGetCoded<8>);
    FrameBroadcastMsg(UI_MSG_HINT, hint);
}

void OnHintRemove(const CharMsgHintRemove& message) { FrameBroadcastMsg(UI_MSG_HINT_REMOVE, message.id); }

void OnBarred(const CharMsgBarredByAccount&) { FrameBroadcastMsg(UI_MSG_PROMOTION_NOTICE, {0, 0, true}); }

template <class Message, const TFrameMsg<UiCompletion>& UI_MESSAGE>
void OnQuestReward(const Message& message) {
    const UiReward reward = {CHAR_MISSION_MEDAL_NONE, message.experience, message.gold, message.skillPoints};
    const bool isAny = reward.experience || reward.gold || reward.skillPoints;
    FrameBroadcastMsg(UI_MESSAGE, {.rewards = {&reward, isAny}});
}

void OnMissionComplete(const CharMsgMissionComplete& message) {
    const UiReward reward = {CHAR_MISSION_MEDAL_NONE, message.experience, message.gold, message.skillPoints};
    FrameBroadcastMsg(UI_MSG_MISSION_COMPLETE, {.rewards = {&reward, reward.experience || reward.gold},
                                                .goalsBefore = message.goalsBefore & message.GOALS,
                                                .goalsGained = message.goalsGained & message.GOALS});
}

}  // namespace

void CCharTalk::Listen(CMsgChannel& channel) {
    using Self = CCharTalk;
    channel.Register(
        MsgHandlers<&Self::OnChatText, &Self::OnChatNotice, &Self::OnChatOfAgent, &Self::OnChatOfName,
                    &Self::OnChatOfPlayer, &Self::OnDialogText, &Self::OnDialogOpen, &Self::OnBlurbAdd,
                    &Self::OnBlurbsClear, &Self::OnRestart, &Self::OnMedalReward, &Self::OnMissionMedal,
                    &Self::OnScoreSummary>(),
        *this);
    channel.Register(MsgHandlers<OnMonolog, OnSpokenLine, OnDialogOption, OnOpenWindow, OnOpenReport,
                                 OnAnnouncement, OnLabel, OnHint, OnHintRemove, OnBarred, OnMissionComplete,
                                 OnQuestReward<CharMsgQuestReward, UI_MSG_QUEST_REWARD>,
                                 OnQuestReward<CharMsgQuestRewardLogged, UI_MSG_QUEST_REWARD_LOGGED>>());
}

void CCharTalk::Reset() {
    m_chatText.Clear();
    m_dialogText.Clear();
    m_blurbs.Clear();
    m_scoreSummary.reset();
    m_medalRewards.Clear();
}

// Chat

std::u16string_view CCharTalk::GetSender(uint32_t player) const {
    return player ? m_chars.roster.GetPlayer(player).name : std::u16string_view();
}

std::optional<CodedString> CCharTalk::TakeChatText(std::u16string_view sender) {
    std::optional<CodedString> text = m_chatText.Take();
    if (!sender.empty() && FriendIsIgnored(sender)) return std::nullopt;
    if (text && !text->IsEmpty()) text = CodedString(TextSubstitute(*text, CharCliPlayerGetName));
    return text;
}

void CCharTalk::OnChatNotice(const CharMsgChatNotice& message) {
    std::optional<CodedString> text = TakeChatText(GetSender(message.player));
    if (!text) return;
    // In some languages the wording depends on the sex of the character in question.
    const uint32_t subject = message.player ? message.player : m_chars.localPlayer;
    if (const CharClassData* data = m_chars.roster.FindClassData(CHAR_CLASS_PLAYER_BASE + subject);
        data && !text->IsEmpty()) {
        const bool isWoman = CharDataAppearanceGet(CHAR_APPEARANCE_SEX, data->appearance) == CHAR_SEX_FEMALE;
        text = CodedString(TextConcatId(*text, isWoman ? TEXT_ID_OF_WOMAN : TEXT_ID_OF_MAN));
    }
    FrameBroadcastMsg(UI_MSG_CHAT_TEXT, {message.type, *text});
}

void CCharTalk::OnChatOfAgent(const CharMsgChatOfAgent& message) {
    if (const std::optional<CodedString> text = TakeChatText({}))
        FrameBroadcastMsg(UI_MSG_CHAT_NAMED_TEXT,
                          {message.type, *text, GameMsgGetCoded(message.name), message.agent, false});
}

void CCharTalk::OnChatOfName(const CharMsgChatOfName& message) {
    if (const std::optional<CodedString> text = TakeChatText(message.name))
        FrameBroadcastMsg(UI_MSG_CHAT_SUFFIXED_TEXT, {message.type, *text, message.name, message.guildTag});
}

void CCharTalk::OnChatOfPlayer(const CharMsgChatOfPlayer& message) {
    if (const std::optional<CodedString> text = TakeChatText(GetSender(message.player)))
        FrameBroadcastMsg(UI_MSG_CHAT_PLAYER_TEXT, {message.type, *text, message.player});
}

// Dialogs, hints and rewards

void CCharTalk::OnDialogOpen(const CharMsgDialogOpen& message) {
    const std::optional<CodedString> text = m_dialogText.Take();
    if (!text) return;
    m_chars.FaceWithControlled(message.speaker);
    FrameBroadcastMsg(UI_MSG_NPC_INTERACT_OPEN, {UI_SPEAKER_CHAR, message.speaker, *text});
}

void CCharTalk::OnBlurbAdd(const CharMsgBlurbAdd& message) {
    if (m_blurbs.Count() == BLURBS_MAX) return CharRefuse("There are too many blurbs");
    const CharBlurb blurb = {CodedString(GameMsgGetCoded(message.text)), message.flags};
    m_blurbs.Add(blurb);
    FrameBroadcastMsg(UI_MSG_BLURB_ADDED, &blurb);
}

void CCharTalk::OnBlurbsClear(const CharMsgBlurbsClear&) {
    m_blurbs.Clear();
    FrameBroadcastMsg(UI_MSG_BLURB_CLEARED);
}

void CCharTalk::OnScoreSummary(const CharMsgScoreSummary& message) {
    m_scoreSummary = message;
    CharCliScoreAnnounceSummary();
}

void CCharTalk::OnRestart(const CharMsgRestart&) {
    m_blurbs.Clear();
    m_chars.Restart();
}

void CCharTalk::OnMedalReward(const CharMsgMedalReward& message) {
    if (m_medalRewards.Count() == MEDAL_REWARDS_MAX) return CharRefuse("There are too many medals");
    m_medalRewards.Add({message.medal, message.experience, message.gold, message.skillPoints});
}

void CCharTalk::OnMissionMedal(const CharMsgMissionMedal& message) {
    const TArray<UiReward> rewards = std::exchange(m_medalRewards, {});
    FrameBroadcastMsg(UI_MSG_MISSION_MEDAL, {rewards, GameMsgGetCoded(message.notes), message.medal});
}
