// Texts from the game: chat lines, dialogs, hints, blurbs and the reward screen.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharTextPieces.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

struct CharContext;

class CCharTalk {
public:
    explicit CCharTalk(CharContext& chars) : m_chars(chars) {}
    void Listen(CMsgChannel& channel);
    void Reset();

    std::span<const CharBlurb> GetBlurbs() const { return m_blurbs; }
    const std::optional<CharMsgScoreSummary>& GetScoreSummary() const { return m_scoreSummary; }

private:
    void OnChatText(const CharMsgChatText& message) { m_chatText.Append(message.piece); }
    void OnChatNotice(const CharMsgChatNotice& message);
    void OnChatOfAgent(const CharMsgChatOfAgent& message);
    void OnChatOfName(const CharMsgChatOfName& message);
    void OnChatOfPlayer(const CharMsgChatOfPlayer& message);
    void OnDialogText(const CharMsgDialogText& message) { m_dialogText.Append(message.piece); }
    void OnDialogOpen(const CharMsgDialogOpen& message);
    void OnBlurbAdd(const CharMsgBlurbAdd& message);
    void OnBlurbsClear(const CharMsgBlurbsClear&);
    void OnRestart(const CharMsgRestart&);
    void OnScoreSummary(const CharMsgScoreSummary& message);
    void OnMedalReward(const CharMsgMedalReward& message);
    void OnMissionMedal(const CharMsgMissionMedal& message);

    // The text with players' names filled in. Nothing if it is malformed, or its sender is ignored.
    std::optional<CodedString> TakeChatText(std::u16string_view sender);
    std::u16string_view GetSender(uint32_t player) const;

    CharContext& m_chars;
    CCharTextPieces m_chatText, m_dialogText;
    TArray<CharBlurb> m_blurbs;
    std::optional<CharMsgScoreSummary> m_scoreSummary;
    TArray<UiReward> m_medalRewards;
};
