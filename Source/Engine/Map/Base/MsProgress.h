// How far the loading or the conversion of a map has come, from 0 to 1. Work is cut into tasks, each with a
// share of the task around it. One object serves one thread.
//
//     return progress.RunSteps({{0.1f, [&] { return ReadHeader(cursor); }},
//                               {0.9f, [&] { return ReadLamps(cursor, progress); }}});
#pragma once

#include <functional>
#include <initializer_list>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

using MsProgressCallback = std::function<void(float progress)>;

struct MsStep {
    float share;
    std::function<Result<void>()> run;
};

class MsProgress {
public:
    // The callback is called when a task ends. The value never falls, and never passes 1.
    explicit MsProgress(MsProgressCallback callback = {});

    void PushTask(float cost);
    void PopTask();
    // Runs the steps in their order, each as a task, until one fails.
    Result<void> RunSteps(std::initializer_list<MsStep> steps);
    // Calls the callback with the value that has been reached.
    void Report() const;

private:
    struct Task {
        float start, end;
    };

    MsProgressCallback m_callback;
    float m_value = 0;
    TArray<Task> m_tasks;
};
