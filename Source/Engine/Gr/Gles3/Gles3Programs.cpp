#include "Engine/Gr/Gles3/Gles3Programs.h"

#include <GLES3/gl31.h>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Shader/Glsl.h"

namespace {

enum EStage { STAGE_VERTEX, STAGE_PIXEL, STAGES };

// Programs that no material needs any more are kept up to here: it may come back.
constexpr size_t IDLE_CHECK = 512;

// What can't be drawn as it should shows itself.
constexpr char DEFAULT_PIXEL_TEXT[] =
    "#version 300 es\nprecision highp float;\nout vec4 fragColor;\nvoid main () {\n  fragColor = vec4(1.0, "
    "0.0, 1.0, 1.0);\n}\n";

Gles3StageRef Build(GLenum type, const std::string& text) {
    const char* source = text.data();
    const GLuint name = glCreateShaderProgramv(type, 1, &source);
    GLint isLinked = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isLinked);
    if (isLinked) {
        for (GLint unit = 0; unit < static_cast<GLint>(SHADER_TEXTURES_MAX); ++unit) {
            const GLint place = glGetUniformLocation(name, StrPrintf("gr_texture%d", unit).c_str());
            if (place >= 0) glProgramUniform1i(name, place, unit);
        }
        return std::make_shared<Gles3Stage>(name);
    }
    char reason[1024];
    GLsizei length = 0;
    glGetProgramInfoLog(name, sizeof(reason), &length, reason);
    LogPrintf(LOG_ERROR, "A shader doesn't compile: %s\n%s",
              std::string_view(reason, static_cast<size_t>(length)), text);
    glDeleteProgram(name);
    return nullptr;
}

using Constants = TArray<ShaderConstantUse>;

// Asks for all names now, so that drawing needs none.
void AddConstants(CGles3Program& program, const char* array, const Constants& constants) {
    for (const ShaderConstantUse& use : constants) {
        // Registers that the program doesn't read have no place.
        const int32_t place = program.FindConstant(StrPrintf("%s[%u]", array, use.firstRegister).c_str());
        if (place >= 0) program.AddConstant(use.id, use.registerCount, place);
    }
}

void AddOwnConstants(CGles3Program& program) {
    constexpr struct {
        const char* name;
        uint32_t id, count;
    } own[] = {
        {"gr_factor", DRV_CONSTANT_FACTOR, 1},
        {"gr_haze", DRV_CONSTANT_HAZE, 1},
        {"gr_bump", DRV_CONSTANT_BUMP, SHADER_TEXTURES_MAX},
    };
    for (const auto& constant : own) {
        const int32_t place = program.FindConstant(constant.name);
        if (place >= 0) program.AddConstant(constant.id, constant.count, place);
    }
}

}  // namespace

CGles3Program::CGles3Program(Gles3StageRef vertex, Gles3StageRef pixel)
    : m_stages{std::move(vertex), std::move(pixel)} {
    glGenProgramPipelines(1, &m_name);
    glUseProgramStages(m_name, GL_VERTEX_SHADER_BIT, m_stages[STAGE_VERTEX]->name);
    glUseProgramStages(m_name, GL_FRAGMENT_SHADER_BIT, m_stages[STAGE_PIXEL]->name);
}

CGles3Program::~CGles3Program() {
    for (const Gles3StageRef& stage : m_stages)
        if (stage->user == this) stage->user = nullptr;
    glDeleteProgramPipelines(1, &m_name);
}

void CGles3Program::Use(CGles3State& state) {
    state.SetProgram(m_name);
    bool isOwn = true;
    for (const Gles3StageRef& stage : m_stages) isOwn = std::exchange(stage->user, this) == this && isOwn;
    if (!isOwn) ForgetHeld();
}

int32_t CGles3Program::FindConstant(const char* name) const {
    for (int32_t stage = 0; stage < STAGES; ++stage)
        if (const GLint place = glGetUniformLocation(m_stages[stage]->name, name); place >= 0)
            return place * STAGES + stage;
    return -1;
}

void CGles3Program::SetConstant(int32_t place, std::span<const Coord4f> values) const {
    glProgramUniform4fv(m_stages[place % STAGES]->name, place / STAGES, static_cast<GLsizei>(values.size()),
                        &values[0].x);
}

std::shared_ptr<CDrvProgram> CGles3Programs::Create(const DrvProgramSource& source, CGles3State& state) {
    Constants constants, instanceConstants;
    for (const ShaderConstantUse& use : source.vertexCode.constants)
        (source.isInstanced && DrvIsInstanceConstant(use) ? instanceConstants : constants).Add(use);
    const Constants pixelConstants = source.pixelCode ? source.pixelCode->constants : Constants();
    const Built pixel = GetPixelStage(source);
    const auto vertexText =
        GlslTranslateVertex(source.vertexCode, source.fvf, GlslGetInputs(pixel.text), instanceConstants);
    if (!vertexText) {
        LogPrintf(LOG_ERROR, "A vertex program can't be translated: %s", vertexText.Error());
        return nullptr;
    }
    const Gles3StageRef vertex = GetStage(GL_VERTEX_SHADER, *vertexText).stage;
    if (!vertex || !pixel.stage) return nullptr;

    for (const Linked& linked : m_linked)
        if (linked.vertex == vertex && linked.pixel == pixel.stage &&
            linked.vertexConstants == source.vertexCode.constants && linked.pixelConstants == pixelConstants)
            return linked.program;
    if (m_linked.Count() % IDLE_CHECK == IDLE_CHECK - 1) DropIdle(state);
    auto program = std::make_shared<CGles3Program>(vertex, pixel.stage);
    AddOwnConstants(*program);
    AddConstants(*program, "gr_vertex", constants);
    AddConstants(*program, "gr_pixel", pixelConstants);
    program->SetInstanceConstants(instanceConstants, program->FindConstant("gr_instance[0]"));
    m_linked.Add({vertex, pixel.stage, source.vertexCode.constants, pixelConstants, program});
    return program;
}

CGles3Programs::Built CGles3Programs::GetPixelStage(const DrvProgramSource& source) {
    if (source.pixelCode) {
        if (const auto text = GlslTranslatePixel(*source.pixelCode, source.options)) {
            if (const Built& built = GetStage(GL_FRAGMENT_SHADER, *text); built.stage) return built;
        } else {
            LogPrintf(LOG_ERROR, "A pixel program can't be translated: %s", text.Error());
        }
    } else {
        const std::string text = GlslFromStages(source.stages, source.hasDiffuse, source.options);
        if (const Built& built = GetStage(GL_FRAGMENT_SHADER, text); built.stage) return built;
    }
    return GetStage(GL_FRAGMENT_SHADER, DEFAULT_PIXEL_TEXT);
}

const CGles3Programs::Built& CGles3Programs::GetStage(GLenum type, const std::string& text) {
    for (const Built& built : m_stages)
        if (built.text == text) return built;
    m_stages.Add({text, Build(type, text)});
    return m_stages.Top();
}

void CGles3Programs::DropIdle(CGles3State& state) {
    // Another one may get the name of one that is deleted.
    state.SetProgram(0);
    for (size_t i = m_linked.Count(); i-- > 0;)
        if (m_linked[i].program.use_count() == 1) m_linked.RemoveSwap(i);
    m_stages.RemoveIf([](const Built& built) { return built.stage.use_count() == 1; });
}
