// What the tests of whole models share: the stage, the log, and a look into what is drawn.
#pragma once

#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Scene/GrModelObject.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"

class ModelTest : public testing::Test, protected CModelStage {
protected:
    ~ModelTest() override {
        LogRemoveSink(m_sink);
        EXPECT_EQ(log, "") << "nobody expected this";
    }

    static HModel Create(FileId id, uint32_t flags = 0) {
        return ModelCreate(id, {0, 0, 0}, flags | MODEL_CREATE_NO_TEXTURE_WAIT);
    }
    static Coord3f GetPoint(const HModel& model, uint32_t key = TEST_HAND) {
        TArray<Coord3f> positions;
        ModelGetLinkPoints(model, key, positions);
        return positions[0];
    }
    const CGrModel::Submodel& GetSubmodel(size_t submodel, size_t model = 0) const {
        return HandleGetObject(drawn[model])->submodels[submodel];
    }
    uint32_t CountVertices(uint32_t submodel, size_t model = 0) const {
        return HandleGetObject(drawn[model])->GetGeometry(submodel).GetDrawnVertexCount();
    }
    uint32_t CountTriangles(uint32_t submodel, size_t model = 0) const {
        return HandleGetObject(drawn[model])->GetGeometry(submodel).GetDrawnTriangleCount();
    }
    // Forgets the log.
    testing::AssertionResult Logged(std::string_view text) {
        const std::string lines = std::exchange(log, {});
        return lines.find(text) != lines.npos ? testing::AssertionSuccess()
                                              : testing::AssertionFailure() << lines;
    }

    std::string log;

private:
    int m_sink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        if (severity >= LOG_ERROR) log += std::string(line) + "\n";
    });
};

inline testing::AssertionResult IsNear(const Coord3f& a, const Coord3f& b) {
    if (MathLength(a - b) < 0.05f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "(" << a.x << ", " << a.y << ", " << a.z << ")";
}
