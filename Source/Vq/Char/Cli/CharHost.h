// The interface through which the character client's stores reach the rest of the game, and helpers that all
// stores share. On the interactive thread.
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
    virtual AgentId GetControlledAgent() const = 0;  // 0 if there is none
    // IsInGameMap: whether the map has fighting. MayChangeSkills: whether skill bars may be changed.
    virtual bool IsInGameMap() const = 0;
    virtual bool MayChangeSkills() const = 0;

    // Runs the step when the agent views have shown everything before it, which may be at once.
    virtual void AfterViews(std::function<void()> step) = 0;
    virtual void PreloadSkill(uint32_t skill) = 0;
    // Shows a text over the controlled character.
    virtual void FloatExperience(uint32_t gain) = 0;
    virtual void FloatFactionPoints(uint32_t faction, uint32_t gain) = 0;
    // Adds a line to the chat in the game's own name.
    virtual void PostNotice(CodedView text) = 0;
};

// Steps that wait for the views. After Cancel, waiting steps do nothing.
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

// The limit is far above any map's number of agents.
template <class Record>
using TCharByAgent = TSortedArray<Record, &Record::agent, 4096>;

// Logs a message that contradicts what the client knows, and is therefore ignored.
template <class... Args>
void CharRefuse(FormatText<Args...> format, const Args&... args) {
    LogPrintfThrottled(LOG_ERROR, format, args...);
}
