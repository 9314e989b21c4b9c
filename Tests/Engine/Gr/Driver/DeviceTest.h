// A device with a real driver, for tests that look at the pixels.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>
#include <vector>

#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

constexpr uint32_t RED = 0xFFFF0000, GREEN = 0xFF00FF00, BLUE = 0xFF0000FF, BLACK = 0xFF000000;

class DeviceTest : public testing::Test {
protected:
    void Create(EGrInterface interface, IDdiDriver& driver, Coord2u dims = {8, 4}) {
        DdiDriverRegister(interface, &driver);
        m_device = GrDeviceCreate(interface);
        SetSize(dims);
        GrDeviceSetMode(GR_MODE_WINDOWED);
    }
    // Nothing in the driver may have gone wrong.
    ~DeviceTest() override {
        m_device.Close();
        LogRemoveSink(m_sink);
        EXPECT_EQ(m_log, "");
    }

    static void SetSize(Coord2u dims, EGrMode mode = GR_MODE_WINDOWED) {
        GrDeviceSetMetric(mode, GR_METRIC_WIDTH, dims.x);
        GrDeviceSetMetric(mode, GR_METRIC_HEIGHT, dims.y);
    }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
    std::string m_log;
    int m_sink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        if (severity >= LOG_ERROR) m_log += std::string(line) + "\n";
    });
    HGrDevice m_device;
};

// A device that draws in memory.
class MemoryDeviceTest : public DeviceTest {
protected:
    MemoryDeviceTest() {
        unsetenv("DISPLAY");
        unsetenv("WAYLAND_DISPLAY");
    }

    static bool HasInput(uint8_t id) {
        while (const auto event = InputPoll())
            if (event->id == id) return true;
        return false;
    }
    static CImage ReadBack(Coord2u dims = {8, 4}) {
        CImage image(GR_FORMAT_ARGB8888, dims, 1);
        GrDeviceReadBack(image);
        return image;
    }
    static uint32_t Pixel(const CImage& image, uint32_t x, uint32_t y) {
        uint32_t pixel;
        std::memcpy(&pixel, &image.GetBits()[(y * image.GetDims().x + x) * 4], sizeof(pixel));
        return pixel;
    }
    static CImage Filled(uint32_t color, Coord2u dims = {4, 4}) {
        CImage image(GR_FORMAT_ARGB8888, dims, 1);
        const auto bits = image.GetBits();
        for (size_t i = 0; i < bits.size(); i += 4) std::memcpy(&bits[i], &color, 4);
        return image;
    }

    // The screen goes from 0 to 8 and, upwards, from 0 to 4.
    static void DrawModel(const HGrModel& model, float farDistance = 1) {
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0, 0, 8, 4}, farDistance);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrModelSetTransform(model, 0);
        GrModelSetCamera(model);
        GrDeviceRenderModels({&model, 1});
    }
    // Draws a rectangle of the screen.
    void DrawRect(const RectF& rect, const HGrMaterial& material, float depth = 0.5f,
                  uint32_t color = 0xFFFFFFFF) {
        struct Vertex {
            Coord3f position;
            Coord2f uv;
        };
        // Pixels take what lies at their top left corner, so half a pixel more is the middle of a texel.
        const float u = 0.5f / (rect.x1 - rect.x0), v = 0.5f / (rect.y1 - rect.y0);
        const Vertex vertices[] = {{{rect.x0, rect.y0, depth}, {u, 1 + v}},
                                   {{rect.x0, rect.y1, depth}, {u, v}},
                                   {{rect.x1, rect.y1, depth}, {1 + u, v}},
                                   {{rect.x1, rect.y0, depth}, {1 + u, 1 + v}}};
        constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
        const HGrModel& model = m_models.emplace_back(GrModelCreate(
            {{.geometry = GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices),
              .material = material,
              .color = color}}));
        DrawModel(model);
    }

    std::vector<HGrModel> m_models;
};
