// For what happens only once, such as a window's first opening: other programs don't lengthen it.
#pragma once

#include "Benchmarks/Bench.h"
#include "Tests/Vq/ClientStage/ClientStage.h"

template <class Function>
double BenchThreadSecondsOnce(Function&& function) {
    const double before = ClientStageGetThreadSeconds();
    function();
    return ClientStageGetThreadSeconds() - before;
}
