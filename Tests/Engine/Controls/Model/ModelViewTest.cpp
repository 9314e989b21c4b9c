#include "Engine/Controls/Model/Ctl3dModel.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Model/Model.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Tests/UiTest/UiTest.h"

namespace {

class ModelViewTest : public testing::Test {
protected:
    ~ModelViewTest() override { ModelShutdown(); }

    bool Changes(const CImage& before) {
        return !std::ranges::equal(ui.Picture().GetBits(), before.GetBits());
    }

    UiTest ui{{.size = {320, 240}, .draws = true}};
    const CImage empty = ui.Picture();
};

TEST_F(ModelViewTest, DrawsOnlyWithModelLightAndCamera) {
    const Ctl3dModelLight light = {{0, -1, 0}, 0xFFFFFFFF, 1};
    const FrameId view = ui.Open(Ctl3dModelProc(), {100, 100, 500, 500});
    Ctl3dModelPlaySequence(view, 1);
    Ctl3dModelSetLight(view, light);
    EXPECT_FALSE(Changes(empty));
    Ctl3dModelSetModel(view, MODEL_FILE_SPROUT);
    EXPECT_FALSE(Changes(empty));
    Ctl3dModelSetEye(view, {0, 300, -40});
    EXPECT_TRUE(ui.WaitFor([&] { return Changes(empty); }, 60));
    Ctl3dModelSetLight(view, {});
    EXPECT_FALSE(Changes(empty));

    Ctl3dModelSetLight(view, light);
    Ctl3dModelSetModel(view, FileId{0x20FFFF});
    while (!ModelPreload(FileId{0x20FFFF})) ui.Step();
    EXPECT_FALSE(Changes(empty));
    ui.ExpectError("no file 0x20ffff");
    FrameDestroy(view);
}

TEST_F(ModelViewTest, ADragModelComesAndGoes) {
    const FrameId frame = ui.Open(CtlDragModelProc(), {100, 100, 500, 500});
    EXPECT_FALSE(Changes(empty));
    CtlDragModelSetModel(
        frame, GrBuildQuadModel({0, 0, 99, 99}, 0, GR_BUILD_UV_TEXTURE, GrBuildColorMaterial(0xFFFF0000)));
    EXPECT_TRUE(Changes(empty));
    CtlDragModelSetModel(frame, nullptr);
    EXPECT_FALSE(Changes(empty));
}

}  // namespace
