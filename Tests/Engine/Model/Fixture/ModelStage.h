// Where models live in tests, benchmarks and fuzz targets: a clock that stands still, the sandbox's files,
// and a device that draws nothing.
#pragma once

#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Time.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Model/Model.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Model/ModelFiles.h"

class CModelStage : private IClock {
public:
    CModelStage();
    ~CModelStage() override;

    // Puts the file into the archive, under an id that nothing else has.
    static FileId Store(std::span<const std::byte> bytes);
    static FileId Store(const ModelDesc& desc) { return Store(ModelWrite(desc)); }
    static FileId GetNextId();

    // A whole frame. Returns what ModelAnimate does, and leaves what is to be drawn in `drawn`.
    uint32_t Frame(const HModel& model, float seconds = 0.02f, uint32_t flags = 0);
    void Pass(float seconds);

    TArray<HGrModel> drawn;
    CDdiRecorder driver;

private:
    uint32_t GetMs() override { return m_ms; }
    uint64_t GetFileTime() override { return m_ms * (TIME_FILETIME_PER_SECOND / 1000); }

    uint32_t m_ms = 1000;
    PropContext m_context{true, this};
    CPropScope m_scope{&m_context};
    CContentArchive m_content;
    HGrDevice m_device;
};

constexpr FileId TEST_TEXTURE = MODEL_FILE_RIM;
constexpr uint32_t TEST_HAND = 7, TEST_REACH = 11, TEST_SPIN = 12;

// A ball on an arm that has its pivot 10 units along x, and a hand 5 units further. TEST_REACH moves the arm
// 100 units along y in a second, and TEST_SPIN turns it from x to y.
ModelDesc MakeTestArm();
// Something of everything that a file can hold.
ModelDesc MakeTestWonder();

// A composited skeleton of so many bones, each with many keys in TEST_REACH and TEST_SPIN, and parts for it:
// stretches of a tube of 4,000 triangles, which meet in seams.
ModelDesc MakeTestSkeleton(uint32_t boneCount);
ModelDesc MakeTestPart(uint32_t boneCount, uint32_t part, uint32_t partCount);
