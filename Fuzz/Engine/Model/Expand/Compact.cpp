// Compact model files, through the expander and the readers. Without graphics, this runs many times as fast
// as the targets that go on to draw.
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Engine/Model/Format/ModelGeometry.h"
#include "Engine/Model/Format/ModelSkeleton.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Model/Expand/HandLaid.h"
#include "Tests/Sandbox/Content/Model/EveryFeature.h"

void FuzzInput(std::span<const std::byte> input) {
    // Every animation file is the model itself, under another name.
    const auto expansion = MdlDecomp(1, input, [&](const FilePath& path) {
        return MdlAnimationFile{ByteArray(input), MdlDecomp(path, input)->model};
    });
    if (!expansion) return;
    ModelReadInfo(expansion->info);
    ModelReadSightSolids(expansion->info);
    const CRiffReader file = *CRiffReader::Open(expansion->model);
    const auto geometry = ModelReadGeometry(file);
    const auto skeleton = ModelReadSkeleton(file);
    if (geometry && skeleton) (void)ModelCheckMatch(*geometry, *skeleton);
    (void)ModelReadCameras(file);
}

std::vector<ByteArray> FuzzSeeds() {
    return {
        HandLaidModel(), ModelWrite(DescribeEveryFeature()),
        ModelWrite({.sequences = {{.actionPoints = {{1, 0}}}}, .animationFiles = {2, 3}}),
        ModelWrite({.meshes = {{ShapeBox({4, 4, 4}, 1).Mapped(), LookPainted(2)}}, .costLimits = {1, 9}})};
}
