#include "Tests/Engine/Gr/Dx9/Dx9Test.h"

namespace {

class Dx9Loss : public Dx9Test {
protected:
    // A frame with every kind of command. It draws into a texture, changes another one, and copies the
    // screen.
    CImage DrawFrame() {
        const uint32_t color = ++m_frame % 2 ? RED : GREEN;
        GrTextureCopy(m_changing, {0, 0}, GrTextureCreate(Filled(color)));
        GrDeviceSetRenderTarget(m_target);
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, RED);
        DrawRect({0, 0, 8, 2}, Plain(GREEN));
        GrDeviceEndSubFrame();
        GrDeviceSetRenderTarget({});
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
        DrawRect({0, 0, 8, 4}, m_showsTarget);
        GrDeviceEndSubFrame();
        GrDeviceCopyRenderTarget(m_copy);
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
        GrDeviceSetHaze(0xFF808080, 0, 1);
        DrawRect({0, 0, 2, 4}, m_showsCopy);
        DrawRect({2, 0, 4, 4}, m_showsChanging);
        DrawRect({4, 0, 6, 4}, m_hazy);
        CImage image = ReadBack();
        EndFrame();
        return image;
    }
    bool IsRight(const CImage& image) const {
        return Pixel(image, 1, 0) == RED && Pixel(image, 1, 3) == GREEN &&
               Pixel(image, 3, 1) == (m_frame % 2 ? RED : GREEN) && Pixel(image, 5, 1) == 0xFF404040 &&
               Pixel(image, 7, 1) == BLUE;
    }
    static HGrMaterial Showing(const HGrTexture& texture) {
        return GrMaterialCreate({{.texture = texture, .flags = GR_TEXFLAG_CLAMP}}, GR_MATERIAL_INTERFACE);
    }

    uint32_t m_frame = 0;
    const HGrTexture m_target = GrTextureCreateRenderTarget({16, 8}),
                     m_copy = GrTextureCreateRenderTarget({8, 4});
    const HGrTexture m_changing = GrTextureCreate(Filled(BLACK), GR_TEXTURE_ENABLE_MODIFICATION);
    const HGrMaterial m_showsTarget = Showing(m_target), m_showsCopy = Showing(m_copy),
                      m_showsChanging = Showing(m_changing);
    const HGrMaterial m_hazy = GrMaterialCreate({{.texture = GrBuildColorTexture(BLACK)}});
};

}  // namespace

// From the device's creation to the end of its second frame.
TEST_F(Dx9Loss, AtAnyCallAndForAnyTimeThePictureComesBack) {
    uint32_t calls = 0, losingCall = ~0u;
    m_machine.records = false;
    m_machine.onCall = [&](const D3dCall&) {
        if (calls++ == losingCall) m_machine.TakeScreen();
        return D3D_OK;
    };
    Start();
    ASSERT_TRUE(IsRight(DrawFrame()) && IsRight(DrawFrame()));
    const uint32_t callCount = calls;
    ASSERT_GT(callCount, 100u);

    for (losingCall = 0; losingCall < callCount; ++losingCall) {
        m_device.Close();
        calls = 0;
        Start();
        for (uint32_t frame = 0; frame < 2 + losingCall % 4; ++frame) DrawFrame();
        ASSERT_GT(calls, losingCall);
        m_machine.GiveScreenBack();
        DrawFrame();
        ASSERT_TRUE(IsRight(DrawFrame())) << losingCall;
        ASSERT_FALSE(HasInput(INPUT_DEVICE_ERROR.id)) << losingCall;
    }
    m_machine.onCall = {};
}

TEST_F(Dx9Loss, ItWaitsQuietlyAndKeepsShadersAndImages) {
    ASSERT_TRUE(Start());
    DrawFrame();
    const HGrMaterial green = Plain(GREEN);
    Show(green);
    m_machine.TakeScreen();
    EndFrame();
    m_machine.calls.Clear();
    for (int i = 0; i < 700; ++i) ASSERT_EQ(Show(green), 0u);
    // Only the buffers that have grown old meanwhile are let go.
    for (const D3dCall& call : m_machine.calls)
        EXPECT_TRUE(call.call == D3D_CALL_SET_VERTICES || call.call == D3D_CALL_SET_INDICES) << call.call;
    CImage image(GR_FORMAT_ARGB8888, {8, 4}, 1);
    EXPECT_FALSE(GrDeviceReadBack(image));
    EXPECT_EQ(GrDeviceGetResetCount(), 0u);

    // What is set meanwhile counts.
    SetSize({16, 4});
    GrDeviceSetViewport({0, 0, 0.25f, 1});
    EXPECT_FALSE(GrDeviceValidate());
    m_machine.GiveScreenBack();
    EndFrame();
    EXPECT_TRUE(HasInput(INPUT_DEVICE_RESET.id));
    EXPECT_EQ(GrDeviceGetResetCount(), 1u);
    const uint64_t shaders = m_machine.GetCount(D3D_CALL_CREATE_VERTEX_SHADER);
    const uint64_t textures = m_machine.GetCount(D3D_CALL_CREATE_TEXTURE);
    DrawRect({0, 0, 8, 4}, green);
    image = ReadBack({16, 4});
    EXPECT_EQ(Pixel(image, 3, 0), GREEN);
    EXPECT_NE(Pixel(image, 4, 0), GREEN);
    EXPECT_EQ(m_machine.GetCount(D3D_CALL_CREATE_VERTEX_SHADER), shaders);
    EXPECT_EQ(m_machine.GetCount(D3D_CALL_CREATE_TEXTURE), textures);
}

TEST_F(Dx9Loss, ADeviceThatCantBeMadeOrResetIsTriedAgain) {
    for (const ED3dCall call : {D3D_CALL_CREATE_DEVICE, D3D_CALL_RESET}) {
        m_machine.Fail(call, D3D_OUT_OF_VIDEO_MEMORY, CD3dMachine::ALWAYS);
        if (call == D3D_CALL_RESET)
            GrDeviceReset();
        else
            EXPECT_FALSE(Start());
        EXPECT_FALSE(IsRight(DrawFrame()));
        m_machine.Fail(call, D3D_OK, 0);
        DrawFrame();
        EXPECT_TRUE(IsRight(DrawFrame()));
        EXPECT_TRUE(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_STENCIL);
    }
}

TEST_F(Dx9Loss, ADriverErrorSkipsTheRestOfTheFrameAndIsToldOnce) {
    for (const ED3dCall call :
         {D3D_CALL_CREATE_BUFFER, D3D_CALL_LOCK_BUFFER, D3D_CALL_DRAW, D3D_CALL_SET_RENDER_TARGET}) {
        ASSERT_TRUE(Start());
        m_machine.calls.Clear();
        m_machine.Fail(call, D3D_DRIVER_ERROR);
        DrawFrame();
        EXPECT_EQ(TakeCalls(D3D_CALL_DRAW).Count(), call == D3D_CALL_DRAW) << call;
        EXPECT_TRUE(HasInput(INPUT_DEVICE_ERROR.id)) << call;
        EXPECT_TRUE(IsRight(DrawFrame())) << call;
        EXPECT_FALSE(HasInput(INPUT_DEVICE_ERROR.id)) << call;
    }
}

TEST_F(Dx9Loss, WhatIsRefusedIsLeftOutAndNotDrawnWrong) {
    for (const ED3dCall call : {D3D_CALL_CREATE_BUFFER, D3D_CALL_LOCK_BUFFER, D3D_CALL_CREATE_DECLARATION}) {
        ASSERT_TRUE(Start());
        m_machine.Fail(call, D3D_NOT_AVAILABLE, CD3dMachine::ALWAYS);
        m_machine.calls.Clear();
        DrawRect({0, 0, 8, 4}, Plain(GREEN));
        const HGrModel model = m_models.back();
        EndFrame();
        EXPECT_TRUE(TakeCalls(D3D_CALL_DRAW).IsEmpty()) << call;
        m_machine.Fail(call, D3D_OK, 0);
        DrawModel(model);
        EXPECT_EQ(Pixel(ReadBack(), 4, 2), GREEN) << call;
    }
}

TEST_F(Dx9Loss, AFailedSwitchLeavesTheTargetAsItWas) {
    for (const ED3dCall call : {D3D_CALL_CREATE_TEXTURE, D3D_CALL_CREATE_SURFACE, D3D_CALL_SET_RENDER_TARGET,
                                D3D_CALL_SET_DEPTH_SURFACE}) {
        ASSERT_TRUE(Start());
        GrDeviceClear(GR_CLEAR_COLOR, BLUE);
        GrDeviceEndSubFrame();
        m_machine.Fail(call, D3D_OUT_OF_VIDEO_MEMORY, CD3dMachine::ALWAYS);
        GrDeviceSetRenderTarget(m_target);
        GrDeviceClear(GR_CLEAR_COLOR, RED);
        EXPECT_FALSE(GrDeviceEndSubFrame()) << call;
        m_machine.Fail(call, D3D_OK, 0);
        EXPECT_EQ(Pixel(ReadBack(), 4, 2), BLUE) << call;
    }
}

TEST_F(Dx9Loss, TheGammaComesBackAfterAReset) {
    ASSERT_TRUE(Start());
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_GAMMA, 0x20000);
    for (int round = 0; round < 2; ++round) {
        EndFrame();
        EndFrame();
        EXPECT_EQ(TakeCalls(D3D_CALL_SET_GAMMA_RAMP).Count(), 1u);
        GrDeviceReset();
    }
}
