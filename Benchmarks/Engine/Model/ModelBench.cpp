// What models cost in a frame, and when they are made.
#include <cstdlib>
#include <thread>

#include "Benchmarks/Bench.h"
#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"

namespace {

constexpr uint32_t BONES = 40, PARTS = 8;
constexpr float STEP = 1 / 60.0f;
thread_local size_t s_allocations = 0;

ModelDesc MakeProp() { return {.meshes = {{ShapeBall({9, 9, 9}).Mapped(), LookPainted(TEST_TEXTURE)}}}; }

void AnimateAll(CModelStage& stage, const TArray<HModel>& models) {
    stage.drawn.Clear();
    for (const HModel& model : models) ModelAnimate(model, STEP, &stage.drawn);
}

void MeasureFigures(CModelStage& stage) {
    const FileId skeleton = stage.Store(MakeTestSkeleton(BONES)), weapon = stage.Store(MakeProp());
    TArray<FileId> parts;
    for (uint32_t part = 0; part < PARTS; ++part) parts.Add(stage.Store(MakeTestPart(BONES, part, PARTS)));
    TArray<HModel> crowd;
    for (uint32_t i = 0; i < 200; ++i) {
        crowd.Add(ModelCreateWithSkeleton(skeleton, {float(i), 0, 0}, MODEL_CREATE_NO_TEXTURE_WAIT));
        ModelLoadGeometryFileIds(crowd[i], parts);
        for (const uint32_t hand : {TEST_HAND, TEST_HAND + 1})
            ModelLink(crowd[i], hand, ModelCreate(weapon, {}, MODEL_CREATE_NO_TEXTURE_WAIT));
        ModelAnimate(crowd[i], float(i) / 200, &stage.drawn);
    }

    // Each starts another sequence before its cross-fade has ended.
    uint32_t frame = 0;
    const auto animate = [&] {
        ++frame;
        for (uint32_t i = frame % 10; i < crowd.Count(); i += 10)
            ModelPlaySequence(crowd[i], 1 + (i + frame) % 11);
        AnimateAll(stage, crowd);
    };
    for (int i = 0; i < 20; ++i) animate();
    const size_t before = s_allocations;
    const double seconds = BenchSeconds(animate);
    const auto allocations = static_cast<double>(s_allocations - before);
    BenchReport("Animate 200 cross-fading figures with two weapons each", seconds * 1e3, "ms");
    BenchReport("Allocations in all those frames", allocations, "");
    BenchReport("Combine and build a figure of 8 parts and 4,000 triangles",
                BenchSeconds([&] { ModelLoadGeometryFileIds(crowd[0], parts); }) * 1e3, "ms");
}

void MeasureProps(CModelStage& stage) {
    const FileId prop = stage.Store(MakeProp());
    TArray<HModel> props;
    for (uint32_t i = 0; i < 2000; ++i)
        props.Add(ModelCreate(prop, {float(i), 0, 0}, MODEL_CREATE_NO_TEXTURE_WAIT));
    BenchReport("An unchanged prop",
                BenchSeconds([&] { AnimateAll(stage, props); }) * 1e9 / double(props.Count()), "ns");
    BenchReport("Make another one", BenchSeconds([&] { ModelCreate(prop, {}); }) * 1e6, "µs");
}

void MeasureFirstFrame(CModelStage& stage) {
    ASSERT(MdlDecompFile(MODEL_FILE_SPROUT));
    while (!ModelPreload(MODEL_FILE_SPROUT)) std::this_thread::yield();
    const double seconds =
        BenchSecondsOnce([&] { ModelAnimate(ModelCreateAt(MODEL_FILE_SPROUT, {}), STEP, &stage.drawn); });
    BenchReport("Make and animate a preloaded model", seconds * 1e3, "ms");
}

}  // namespace

[[gnu::noinline]] void* operator new(size_t size) {
    ++s_allocations;
    return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

int main() {
    CModelStage stage;
    MeasureFigures(stage);
    MeasureProps(stage);
    MeasureFirstFrame(stage);
}
