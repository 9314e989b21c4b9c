// Names that stand in each other's way.
#include "Benchmarks/Bench.h"
#include "Vq/Ui/Game/AgentText/AtStack.h"

int main() {
    CAtStack stack;
    std::vector<RectF> rects(200);
    const double seconds = BenchSeconds([&] {
        for (size_t i = 0; i < rects.size(); ++i) rects[i] = {0, float(i) / 100, 90, float(i) / 100 + 16};
        stack.Stack(rects);
    });
    BenchReport("200 names on one spot", seconds * 1e3, "ms");
}
