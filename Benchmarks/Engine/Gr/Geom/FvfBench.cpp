#include "Base/Rtl/Array.h"
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Geom/GrFvf.h"

int main() {
    // A model's worth, which stays in the cache, with groups of 40 vertices.
    constexpr uint32_t fvf = GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1);
    constexpr size_t count = 5000;
    TArray<GrMatrix> matrices;
    for (size_t i = 0; i < 125; ++i)
        matrices.Add(GrMatrixFromRows({1, 0.1f, 0, 1}, {0, 1, 0.2f, 2}, {0.1f, 0, 1, 3}));
    ByteArray source, skinned;
    source.SetCount(count * GrVertexSize(fvf | GR_FVF_GROUP));
    skinned.SetCount(count * GrVertexSize(fvf));
    for (size_t i = 0; i < count; ++i)
        source[i * GrVertexSize(fvf | GR_FVF_GROUP) + GrFvfGetOffset(fvf | GR_FVF_GROUP, GR_FVF_GROUP)] =
            std::byte(i / 40);
    const double seconds = BenchSeconds([&] {
        GrFvfConvert(skinned.data(), fvf, source.data(), fvf | GR_FVF_GROUP, count, matrices);
        BenchKeep(skinned);
    });
    const double copy = BenchSeconds([&] {
        std::copy_n(source.data(), skinned.Count(), skinned.data());
        BenchKeep(skinned);
    });
    BenchReport("Skin positions and normals", count / seconds / 1e6, "million vertices/s", seconds / copy,
                "times as long as a copy");
}
