#include "Base/Rtl/Array.h"
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Geom/GrFvf.h"

namespace {

// A model's worth, which stays in the cache, with groups of 40 vertices.
constexpr size_t COUNT = 5000, GROUP_SIZE = 40;

void Measure(const char* name, uint32_t destFvf, uint32_t sourceFvf) {
    TArray<GrMatrix> matrices;
    for (size_t i = 0; i < COUNT / GROUP_SIZE; ++i)
        matrices.Add(GrMatrixFromRows({1, 0.1f, 0, 1}, {0, 1, 0.2f, 2}, {0.1f, 0, 1, 3}));
    const size_t sourceSize = GrVertexSize(sourceFvf);
    ByteArray source, dest;
    source.SetCount(COUNT * sourceSize);
    dest.SetCount(COUNT * GrVertexSize(destFvf));
    for (size_t i = 0; i < COUNT; ++i)
        source[i * sourceSize + GrFvfGetOffset(sourceFvf, GR_FVF_GROUP)] = std::byte(i / GROUP_SIZE);
    const double seconds = BenchSeconds([&] {
        GrFvfConvert(dest.data(), destFvf, source.data(), sourceFvf, COUNT, matrices);
        BenchKeep(dest);
    });
    const double copy = BenchSeconds([&] {
        std::copy_n(source.data(), dest.Count(), dest.data());
        BenchKeep(dest);
    });
    BenchReport(name, COUNT / seconds / 1e6, "million vertices/s", seconds / copy, "times as long as a copy");
}

}  // namespace

int main() {
    constexpr uint32_t plain = GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1);
    Measure("Skin positions and normals", plain, plain | GR_FVF_GROUP);
    Measure("Skin positions and packed tangent frames",
            GR_FVF_POSITION | GR_FVF_TANGENT_FRAME | GR_FVF_TEXCOORDS(1),
            plain | GR_FVF_TANGENT | GR_FVF_BITANGENT | GR_FVF_GROUP);
}
