// What trials play in: the whole client of Ada, beside Ben, who minds his own business, and Cleo, who wants
// something of her all the time. These two only speak the protocol.
#pragma once

#include "Tests/Vq/Main/Player/Trial.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"

using Choose = std::function<uint32_t(uint32_t count)>;  // a number below its argument

class CSession {
public:
    CSession();
    ~CSession();

    // Ends the trial if the log has an error, or the test library a failure.
    void CheckLog();
    // Whether she is in a map, and her character stands there.
    bool IsPlaying() const;
    // Cleo asks for one of many things, or goes back on it. Nothing while either of them is on her way.
    void HearCleo(const Choose& choose);

    Character ada;
    CPlayStage stage;
    UiTest& ui = stage.ui;
    CBarePlayer &ben, &cleo;

private:
    void TellInput();

    TArray<EventHandler> m_inputHandlers;
    const int m_logSink;
    std::mutex m_mutex;  // workers may log too
    std::string m_errors;
};
