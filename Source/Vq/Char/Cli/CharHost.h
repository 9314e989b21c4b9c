// What the character client's stores need of the game around them, and what they all share. Like them, it
// belongs to the interactive thread.
#pragma once

#include <functional>
#include <memory>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/SortedArray.h"
#include "Net/Msg/MsgChannel.h"
#include "Net/Msg/MsgConn.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

class ICharHost {
public:
    virtual ~ICharHost() = default;

    virtual IMsgConn* GetConn() = 0;
    virtual AgentId GetControlledAgent() const = 0;  // 0 without one
    // Where there is fighting; and where bars may be changed, which a bar that no character has always may.
    virtual bool IsInGameMap() const = 0;
    virtual bool MayChangeSkills() const = 0;

    // Runs the step when the agent views have shown all that happened before, which may be at once.
    virtual void AfterViews(std::function<void()> step) = 0;
    virtual void PreloadSkill(uint32_t skill) = 0;
    // Over the controlled character.
    virtual void FloatExperience(uint32_t gain) = 0;
    virtual void FloatFactionPoints(uint32_t faction, uint32_t gain) = 0;
    // A line in the chat, from the game itself.
    virtual void PostNotice(CodedView text) = 0;
};

// Steps that wait for the views. They may outlive a game, and then do nothing.
class CCharLaterSteps {
public:
    template <class Step>
    void Add(ICharHost& host, Step step) {
        host.AfterViews([game = std::weak_ptr(m_game), step] {
            if (!game.expired()) step();
        });
    }
    void Cancel() { m_game = std::make_shared<char>(); }

private:
    std::shared_ptr<char> m_game = std::make_shared<char>();
};

// Far more agents than any map has.
template <class Record>
using TCharByAgent = TSortedArray<Record, &Record::agent, 4096>;

// For a message that doesn't fit what the client knows. It changes nothing.
template <class... Args>
void CharRefuse(FormatText<Args...> format, const Args&... args) {
    LogPrintfThrottled(LOG_ERROR, format, args...);
}
