// Whole frames through the OpenGL ES driver, in memory. Triangles are tiny, so that it's the calls that
// count.
#include <GLES3/gl3.h>

#include "Base/Rtl/Format.h"
#include "Benchmarks/Bench.h"
#include "Benchmarks/Engine/Gr/Gles3/BenchDriver.h"
#include "Engine/Gr/Gles3/Gles3Context.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

struct Vertex {
    Coord3f position;
    Coord2f uv;
};
constexpr Vertex TRIANGLE[] = {{{0, 0, 0.5f}, {0, 0}}, {{0, 1, 0.5f}, {0, 1}}, {{1, 0, 0.5f}, {1, 0}}};
constexpr uint16_t INDICES[] = {0, 1, 2};
constexpr Coord2u DIMS = {512, 512};

struct Scene {
    uint32_t drawCount;
    uint32_t materialCount;
    uint32_t shapeCount;  // with more than one, no draw has its neighbour's geometry
    uint32_t GetShape(uint32_t draw) const { return draw / materialCount % shapeCount; }
};

// Where the draw's triangle lies, in pixels.
Coord3f GetPlace(uint32_t draw) {
    return {static_cast<float>(draw % 128) * 4, static_cast<float>(draw / 128 % 128) * 4, 0};
}

class DeviceFrame {
public:
    explicit DeviceFrame(const Scene& scene) : m_device(GrDeviceCreate(GR_INTERFACE_GLES3)) {
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WIDTH, DIMS.x);
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_HEIGHT, DIMS.y);
        GrDeviceSetMode(GR_MODE_WINDOWED);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0, 0, DIMS.x, DIMS.y}, 1);

        TArray<HGrMaterial> materials;
        for (uint32_t i = 0; i < scene.materialCount; ++i)
            materials.Add(
                GrMaterialCreate({{.texture = GrTextureCreate(CImage(GR_FORMAT_ARGB8888, {4, 4}, 1))}}));
        TArray<HGrGeoset> shapes;
        for (uint32_t i = 0; i < scene.shapeCount; ++i)
            shapes.Add(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), TRIANGLE, INDICES));
        for (uint32_t i = 0; i < scene.drawCount; ++i) {
            const CGrTransformScope scope(GR_TRANSFORM_WORLD);
            GrTransformIdentity(GR_TRANSFORM_WORLD);
            GrTransformTranslate(GR_TRANSFORM_WORLD, GetPlace(i));
            m_models.Add(GrModelCreate(
                {{.geometry = shapes[scene.GetShape(i)], .material = materials[i % scene.materialCount]}}));
            GrModelSetTransform(m_models.Top(), 0);
        }
        GrModelListSetCamera(m_models);
    }

    void DrawAll() {
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH);
        GrDeviceRenderModels(m_models);
        GrDeviceEndFrame();
        glFinish();
    }

private:
    HGrDevice m_device;
    TArray<HGrModel> m_models;
};

// The same with nothing but the calls, sorted by texture.
class PlainFrame {
public:
    explicit PlainFrame(const Scene& scene) : m_context(CGles3Context::Create(nullptr)) {
        CreateProgram();
        CreateTriangles(scene.shapeCount);
        CreateTarget();
        for (uint32_t texture = 0; texture < scene.materialCount; ++texture) {
            Group& group = m_groups.Emplace();
            glGenTextures(1, &group.texture);
            glBindTexture(GL_TEXTURE_2D, group.texture);
            glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, 4, 4);
            for (uint32_t i = texture; i < scene.drawCount; i += scene.materialCount) {
                const Coord3f place = GetPlace(i);
                group.draws.Add({scene.GetShape(i),
                                 {{{2.0f / DIMS.x, 0, 0, 2 * place.x / DIMS.x - 1},
                                   {0, 2.0f / DIMS.y, 0, 2 * place.y / DIMS.y - 1},
                                   {0, 0, 1, 0},
                                   {0, 0, 0, 1}}}});
            }
        }
    }

    void DrawAll() {
        m_context->MakeCurrent();
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        for (const Group& group : m_groups) {
            glBindTexture(GL_TEXTURE_2D, group.texture);
            for (const Draw& draw : group.draws) {
                const GLuint vertex = draw.shape * 3;
                glUniform4fv(m_rowsPlace, 4, &draw.rows[0].x);
                glDrawRangeElements(GL_TRIANGLES, vertex, vertex + 2, 3, GL_UNSIGNED_SHORT,
                                    reinterpret_cast<void*>(vertex * sizeof(uint16_t)));
            }
        }
        glFinish();
    }

private:
    struct Draw {
        uint32_t shape;
        std::array<Coord4f, 4> rows;
    };
    struct Group {
        GLuint texture;
        TArray<Draw> draws;
    };

    void CreateProgram() {
        const GLuint program = glCreateProgram();
        const auto attach = [program](GLenum type, const char* text) {
            const GLuint shader = glCreateShader(type);
            glShaderSource(shader, 1, &text, nullptr);
            glCompileShader(shader);
            glAttachShader(program, shader);
        };
        attach(GL_VERTEX_SHADER, R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
uniform vec4 rows[4];
out vec2 place;
void main() {
    vec4 p = vec4(position, 1.0);
    gl_Position = vec4(dot(rows[0], p), dot(rows[1], p), dot(rows[2], p), dot(rows[3], p));
    place = uv;
})");
        attach(GL_FRAGMENT_SHADER, R"(#version 300 es
precision highp float;
uniform sampler2D picture;
in vec2 place;
out vec4 color;
void main() { color = texture(picture, place); })");
        glLinkProgram(program);
        glUseProgram(program);
        m_rowsPlace = glGetUniformLocation(program, "rows");
    }

    static void CreateTriangles(uint32_t count) {
        TArray<Vertex> vertices;
        TArray<uint16_t> indices;
        for (uint32_t i = 0; i < count; ++i) {
            vertices.Append(TRIANGLE);
            for (const uint32_t index : INDICES) indices.Add(static_cast<uint16_t>(i * 3 + index));
        }
        GLuint buffers[2];
        glGenBuffers(2, buffers);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBufferData(GL_ARRAY_BUFFER, std::span(vertices).size_bytes(), vertices.data(), GL_STATIC_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::span(indices).size_bytes(), indices.data(),
                     GL_STATIC_DRAW);
        glEnableVertexAttribArray(0);
        glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Vertex), nullptr);
        glEnableVertexAttribArray(1);
        glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Vertex),
                              reinterpret_cast<void*>(sizeof(Coord3f)));
    }

    static void CreateTarget() {
        GLuint target;
        glGenFramebuffers(1, &target);
        glBindFramebuffer(GL_FRAMEBUFFER, target);
        for (const auto& [attachment, format] :
             {std::pair(GL_COLOR_ATTACHMENT0, GL_RGB8), {GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8}}) {
            GLuint buffer;
            glGenRenderbuffers(1, &buffer);
            glBindRenderbuffer(GL_RENDERBUFFER, buffer);
            glRenderbufferStorage(GL_RENDERBUFFER, format, DIMS.x, DIMS.y);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
        }
        glViewport(0, 0, DIMS.x, DIMS.y);
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(GL_LEQUAL);
    }

    std::unique_ptr<CGles3Context> m_context;  // takes everything with it
    GLint m_rowsPlace = 0;
    TArray<Group> m_groups;
};

void Measure(const Scene& scene) {
    DeviceFrame frame(scene);
    PlainFrame plainFrame(scene);
    const auto [ours, plain] = BenchSecondsOfTwo([&] { frame.DrawAll(); }, [&] { plainFrame.DrawAll(); });
    BenchReport(StrPrintf("A frame of %u draws with %u materials and %u shapes", scene.drawCount,
                          scene.materialCount, scene.shapeCount),
                ours * 1e3, "ms", ours / plain, "times as long as the plain calls");
}

}  // namespace

int main() {
    const BenchDriver driver;
    Measure({20'000, 64, 1});
    Measure({20'000, 64, 20});
    for (const uint32_t drawCount : {1'000u, 10'000u})
        for (const uint32_t materialCount : {1u, 10u, 100u}) Measure({drawCount, materialCount, 20});
}
