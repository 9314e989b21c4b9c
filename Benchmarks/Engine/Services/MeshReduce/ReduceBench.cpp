// Both reduced levels of a mesh, beside meshoptimizer making one with as few triangles.
#include <meshoptimizer.h>

#include "Base/Rtl/Format.h"
#include "Benchmarks/Bench.h"
#include "Tests/Engine/Services/MeshReduce/Rock.h"

int main() {
    for (const uint32_t sides : {64, 200}) {
        const PlainMesh rock = MakeRock(sides);
        TArray<TArray<uint16_t>> levels;
        const std::vector<uint32_t> indices(rock.indices.begin(), rock.indices.end());
        std::vector<uint32_t> theirs(indices.size());
        const auto [ours, other] = BenchSecondsOfTwo(
            [&] {
                levels = MeshReduceToError(rock.Get(), MeshReduceBuildAdjacency(rock.Get(), 0.1f), {},
                                           {{0.6f, 1.5f}});
            },
            [&] {
                BenchKeep(meshopt_simplify(theirs.data(), indices.data(), indices.size(),
                                           &rock.vertices[0].position.x, rock.vertices.Count(),
                                           sizeof(PlainMesh::Vertex), levels[1].Count(), 1, 0, nullptr));
            },
            6);
        BenchReport(StrPrintf("Reduce %u triangles to %u and %u", indices.size() / 3, levels[0].Count() / 3,
                              levels[1].Count() / 3),
                    double(indices.size()) / 3 / ours / 1e6, "million a second", other / ours,
                    "times the speed of meshoptimizer");
    }
}
