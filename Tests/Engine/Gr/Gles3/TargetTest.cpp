#include "Tests/Engine/Gr/Gles3/Gles3Test.h"

TEST_F(Gles3, ATargetIsRefusedWhenItsDepthHasNoStorage) {
    GrDeviceValidate();
    GrDeviceSetRenderTarget(GrTextureCreateRenderTarget({8, 4}), true,
                            GrTextureCreateRenderTarget({8, 4}, GR_FORMAT_DXT1));
    EXPECT_FALSE(GrDeviceEndSubFrame());
    EXPECT_EQ(std::exchange(m_log, {}), "No render target can be DXT1\n");
    GrDeviceSetRenderTarget({});
}
