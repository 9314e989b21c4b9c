// What modules of rules keep for a player, an actor or a game: one record of each type, made at the first
// call.
#pragma once

#include <memory>
#include <typeindex>

#include "Base/Rtl/Array.h"

class CStates {
public:
    CStates() = default;
    CStates(const CStates&) = delete;
    CStates& operator=(const CStates&) = delete;
    ~CStates() { ClearStates(); }

    template <class State>
    State& GetState() {
        if (State* state = FindState<State>()) return *state;
        const auto state = std::make_shared<State>();
        m_states.Add({typeid(State), state});
        return *state;
    }
    // Null unless it has been made.
    template <class State>
    State* FindState() const {
        for (const auto& [type, state] : m_states)
            if (type == typeid(State)) return static_cast<State*>(state.get());
        return nullptr;
    }

protected:
    // The youngest goes first.
    void ClearStates() {
        while (!m_states.IsEmpty()) m_states.Pop();
    }

private:
    TArray<std::pair<std::type_index, std::shared_ptr<void>>> m_states;
};
