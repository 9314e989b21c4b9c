#include <malloc.h>

#include "Tests/Platform/Direct3d/D3dFixture.h"

TEST_F(D3dTest, ALostDeviceComesBackOnceTheDefaultPoolIsEmpty) {
    const auto managed = UseTexture({{1, 1}, 1, D3D_FORMAT_A8R8G8B8}, {GREEN});
    auto buffer = device->CreateBuffer({.bytes = 64}).object;
    auto backBuffer = device->GetBackBuffer();
    device->SetRenderState(D3D_RS_FOG, true);
    Cover(RED);

    machine.TakeScreen();
    EXPECT_EQ(Cover(RED), D3D_OK);
    EXPECT_EQ(device->Present(), D3D_DEVICE_LOST);
    EXPECT_EQ(device->CreateBuffer({.bytes = 64}).result, D3D_DEVICE_LOST);
    EXPECT_EQ(device->Reset(PRESENTATION), D3D_DEVICE_LOST);
    machine.GiveScreenBack();
    EXPECT_EQ(device->TestCooperativeLevel(), D3D_DEVICE_NOT_RESET);
    EXPECT_EQ(device->Reset(PRESENTATION), D3D_INVALID_CALL);
    buffer = nullptr;
    EXPECT_EQ(device->Reset(PRESENTATION), D3D_INVALID_CALL);
    backBuffer = nullptr;
    ASSERT_EQ(device->Reset(PRESENTATION), D3D_OK);
    EXPECT_EQ(device->GetRenderState(D3D_RS_FOG), 0u);

    Prepare();
    device->SetTexture(0, managed);
    device->SetStageState(0, D3D_TS_COLOR_OP, D3D_OP_SELECT_1);
    Cover(RED);
    EXPECT_EQ(Read(5, 5), GREEN);
}

TEST_F(D3dTest, ManagedTexturesGiveWayByPriorityAndAge) {
    constexpr D3dTextureDesc DESC = {{16, 16}, 1, D3D_FORMAT_A8R8G8B8};
    machine.videoMemory = machine.GetUsedVideoMemory() + 3 * 1024;
    std::shared_ptr<ID3dTexture> textures[4];
    for (auto& texture : textures) texture = device->CreateTexture(DESC).object;
    textures[0]->SetPriority(1);
    for (const size_t i : {0, 1, 2, 1, 3}) textures[i]->Preload();
    for (size_t i = 0; i < 4; ++i) EXPECT_EQ(textures[i]->IsInVideoMemory(), i != 2) << i;

    EXPECT_EQ(device->CreateBuffer({.bytes = 64}).result, D3D_OUT_OF_VIDEO_MEMORY);
    device->EvictManagedResources();
    EXPECT_EQ(device->CreateBuffer({.bytes = 64}).result, D3D_OK);
    UseTexture({{32, 32}, 1, D3D_FORMAT_A8R8G8B8}, {0});
    EXPECT_EQ(Cover(RED), D3D_OUT_OF_VIDEO_MEMORY);
    device = nullptr;
    EXPECT_EQ(machine.GetUsedVideoMemory(), 0u);
}

TEST_F(D3dTest, DrawsNeverReadBeyondTheirBuffers) {
    Cover(RED);
    Clear(BLACK);
    EXPECT_EQ(device->Draw(D3D_TRIANGLES, 1, 1), D3D_INVALID_CALL);
    device->SetIndices(MakeBuffer<uint16_t>(D3D_BUFFER_INDICES, TArray<uint16_t>{0, 1, 60000}));
    EXPECT_EQ(device->DrawIndexed(D3D_TRIANGLES, 0, 3, 1, 1), D3D_INVALID_CALL);
    EXPECT_EQ(device->DrawIndexed(D3D_TRIANGLES, 0, 60001, 0, 1), D3D_INVALID_CALL);
    EXPECT_EQ(device->DrawIndexed(D3D_TRIANGLES, 0, 3, 0, 1), D3D_OK);
    EXPECT_EQ(Count(BLACK), WIDTH * HEIGHT);
}

// Each frame has one large pass among small ones, which take turns with what is kept for them.
TEST_F(D3dTest, OneLargePassDoesNotMakeAllOthersKeepAsMuch) {
    const auto getHeap = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const auto drawFrame = [&] {
        for (const uint32_t draws : {1, 1, 1, 1, 1, 1, 1, 1, 1, 2000, 1, 1, 1, 1, 1, 1}) {
            Cover(RED);
            for (uint32_t draw = 1; draw < draws; ++draw) device->Draw(D3D_TRIANGLES, 0, 1);
            Clear(BLACK);
        }
        Read();
    };
    drawFrame();
    const size_t before = getHeap();
    for (int frame = 0; frame < 30; ++frame) drawFrame();
    EXPECT_LT(getHeap(), before + 4'000'000);
}
