// What trials play in: the whole client of Ada, beside Ben, who buys whatever he is offered and joins any
// guild, and Cleo, who wants something of her all the time. These two only speak the protocol.
#pragma once

#include "Tests/Vq/Main/Player/Trial.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

using Choose = std::function<uint32_t(uint32_t count)>;  // a number below its argument

class CSession {
public:
    CSession();
    ~CSession();

    // Ends the trial if the log has an error, or the test library a failure.
    void CheckLog();
    // Whether she is in a map, and her character stands there.
    bool IsPlaying() const;
    // Whether something covers all screens until it is answered.
    bool HasQuestion() const;
    // From any screen to another, as a player who wants to get on would. False if she doesn't arrive.
    bool GoTo(EUiState screen);
    // Null while he is on his way, as after a cut line.
    const CActor* FindActor(const CBarePlayer& other) const;
    // Cleo asks for one of many things, or goes back on it. Nothing while either of them is on her way.
    void HearCleo(const Choose& choose);

    Character ada, other;  // the one that she plays, and another of hers, of whom one is for matches
    CPlayStage stage;
    UiTest& ui = stage.ui;
    CBarePlayer &ben, &cleo;

    // How often she has said this, so that Ben could hear it.
    static constexpr std::u16string_view GREETING = u"Good morning";
    uint32_t greetings = 0;
    // Until the lines are mended, and she has logged in again, the client may complain of what it is told.
    bool isLiedTo = false;

private:
    void TellInput();
    void AnswerForBen();
    void Approach(EUiState screen);

    TArray<EventHandler> m_handlers;
    const int m_logSink;
    std::mutex m_mutex;  // workers may log too
    std::string m_errors;
};
