// A driver that draws nothing and remembers what it was told: for tests, and for running without a screen.
//
//     CDdiRecorder recorder;
//     DdiDriverRegister(GR_INTERFACE_GLES3, &recorder);
//     ...
//     EXPECT_EQ(recorder.Get<DdiCmdClear>().Top().color, 0xFF000000);
#pragma once

#include "Engine/Gr/Ddi/DdiDriver.h"

class CDdiRecorder final : public IDdiDriver {
public:
    // Everything since the last Clear, in order. Draws are copied with all that they point to in the queue's
    // memory.
    const TArray<DdiCommand>& GetCommands() const { return m_commands; }
    template <class Command>
    TArray<Command> Get() const {
        TArray<Command> found;
        for (const DdiCommand& command : m_commands)
            if (const Command* match = std::get_if<Command>(&command)) found.Add(*match);
        return found;
    }
    void Clear();

    // What it answers from now on.
    void SetResult(EDdiResult result) { m_result = result; }

    EDdiResult Execute(uint32_t deviceId, std::span<const DdiCommand> commands) override;
    std::optional<GrAdapterInfo> GetAdapter(uint32_t adapter) override;
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t adapter, uint32_t index) override;

private:
    template <class T>
    std::span<const T> Keep(std::span<const T> items) {
        auto copy = std::make_shared<TArray<T>>(items);
        m_kept.Add(copy);
        return *copy;
    }

    TArray<DdiCommand> m_commands;
    TArray<std::shared_ptr<void>> m_kept;  // what the commands point to
    EDdiResult m_result = DDI_RESULT_OK;
};
