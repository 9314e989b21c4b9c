#include "Benchmarks/Bench.h"
#include "Tests/Vq/ClientStage/ClientStage.h"

// With the content made and all files there, up to the driver. The servers start alongside, so their time is
// taken off.
int main() {
    const auto start = [] { CClientStage().ui.Find("ActDlgLogin"); };
    start();
    const double servers = BenchSeconds([] { CGameStage({.hasNoClient = true}); }, 3),
                 all = BenchSeconds(start, 3);
    BenchReport("Log-in: from the client's start to the screen, and its end", (all - servers) * 1e3, "ms");
}
