#include "Base/Os/Window/Input.h"
#include "Base/Rtl/Time.h"
#include "Engine/Gr/Gles3/Gles3Driver.h"
#include "Engine/Gr/Gles3/Gles3Gpu.h"
#include "Tests/Engine/Gr/Driver/DeviceTest.h"

namespace {

// Loses its context whenever it is told to, and may not get another one.
class CFragileDriver final : public CDrvDriver {
public:
    bool losesContext = false, isGone = false;

    std::optional<GrAdapterInfo> GetAdapter(uint32_t adapter) override {
        return m_driver.GetAdapter(adapter);
    }
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t, uint32_t) override { return {}; }

private:
    struct Gpu final : CGles3Gpu {
        Gpu(const DrvDevice& device, CFragileDriver& driver)
            : CGles3Gpu(device, CGles3Context::Create(nullptr)), m_driver(driver) {}
        bool Present(const DrvPresent& present) override {
            return CGles3Gpu::Present(present) && !std::exchange(m_driver.losesContext, false);
        }
        CFragileDriver& m_driver;
    };
    std::unique_ptr<IDrvGpu> CreateGpu(const DrvDevice& device, IWindow*) override {
        return isGone ? nullptr : std::make_unique<Gpu>(device, *this);
    }

    CGles3Driver m_driver;
};

class Gles3LostContext : public MemoryDeviceTest {
protected:
    Gles3LostContext() {
        Create(GR_INTERFACE_GLES3, m_driver);
        while (InputPoll()) {
        }
    }
    ~Gles3LostContext() override {
        m_models.clear();
        m_device.Close();
        DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
    }

    void DrawFrame() {
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        DrawRect({0, 0, 4, 4}, m_material);
    }

    CFragileDriver m_driver;
    HGrMaterial m_material =
        GrMaterialCreate({{.texture = GrTextureCreate(Filled(GREEN))}}, GR_MATERIAL_INTERFACE);
};

}  // namespace

TEST_F(Gles3LostContext, AnotherOneShowsTheSame) {
    for (int i = 0; i < 3; ++i) {
        DrawFrame();
        const CImage image = ReadBack();
        EXPECT_EQ(Pixel(image, 0, 0), GREEN) << i;
        EXPECT_EQ(Pixel(image, 7, 0), BLACK) << i;
        m_driver.losesContext = true;
        GrDeviceEndFrame();
        EXPECT_TRUE(HasInput(INPUT_DEVICE_RESET.id));
    }
    EXPECT_EQ(GrDeviceGetResetCount(), 3u);
}

TEST_F(Gles3LostContext, WithoutAnotherOneEachFrameTriesAgain) {
    m_driver.losesContext = m_driver.isGone = true;
    for (int i = 0; i < 3; ++i) {
        DrawFrame();
        GrDeviceEndFrame();
        m_models.clear();
    }
    CImage image(GR_FORMAT_ARGB8888, {8, 4}, 1);
    EXPECT_FALSE(GrDeviceReadBack(image));
    EXPECT_FALSE(HasInput(INPUT_DEVICE_ERROR.id));

    m_driver.isGone = false;
    GrDeviceEndFrame();
    EXPECT_TRUE(HasInput(INPUT_DEVICE_RESET.id));
    DrawFrame();
    EXPECT_EQ(Pixel(ReadBack(), 0, 0), GREEN);
}
