#include "Engine/Gr/Gles3/Gles3Programs.h"

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Shader/Glsl.h"

namespace {

// Programs that no material needs any more are kept up to here: it may come back.
constexpr size_t IDLE_CHECK = 512;

// What can't be drawn as it should shows itself.
constexpr char DEFAULT_PIXEL_TEXT[] =
    "#version 300 es\nprecision highp float;\nout vec4 fragColor;\nvoid main () {\n  fragColor = vec4(1.0, "
    "0.0, 1.0, 1.0);\n}\n";

std::string GetInfoLog(GLuint name, decltype(&glGetShaderInfoLog) getLog) {
    char text[1024];
    GLsizei length = 0;
    getLog(name, sizeof(text), &length, text);
    return {text, static_cast<size_t>(length)};
}

using Constants = TArray<ShaderConstantUse>;

void AddConstants(CGles3Program& program, const char* array, const Constants& constants) {
    for (const ShaderConstantUse& use : constants) {
        const std::string name = StrPrintf("%s[%u]", array, use.firstRegister);
        // Registers that the program doesn't read have no place.
        const GLint place = glGetUniformLocation(program.GetName(), name.c_str());
        if (place >= 0) program.AddConstant(use.id, use.registerCount, place);
    }
}

// Asks for all names now, so that drawing needs none.
void FindConstants(CGles3Program& program) {
    constexpr struct {
        const char* name;
        uint32_t id, count;
    } own[] = {
        {"gr_factor", DRV_CONSTANT_FACTOR, 1},
        {"gr_haze", DRV_CONSTANT_HAZE, 1},
        {"gr_bump", DRV_CONSTANT_BUMP, SHADER_TEXTURES_MAX},
    };
    for (const auto& constant : own) {
        const GLint place = glGetUniformLocation(program.GetName(), constant.name);
        if (place >= 0) program.AddConstant(constant.id, constant.count, place);
    }
    for (GLint unit = 0; unit < static_cast<GLint>(SHADER_TEXTURES_MAX); ++unit) {
        const GLint place = glGetUniformLocation(program.GetName(), StrPrintf("gr_texture%d", unit).c_str());
        if (place >= 0) glUniform1i(place, unit);
    }
}

}  // namespace

CGles3Programs::~CGles3Programs() {
    for (const Shader& shader : m_shaders) glDeleteShader(shader.name);
}

std::shared_ptr<CDrvProgram> CGles3Programs::Create(const DrvProgramSource& source, CGles3State& state) {
    Constants constants, instanceConstants;
    for (const ShaderConstantUse& use : source.vertexCode.constants)
        (source.isInstanced && DrvIsInstanceConstant(use) ? instanceConstants : constants).Add(use);
    const Constants pixelConstants = source.pixelCode ? source.pixelCode->constants : Constants();
    const auto vertexText = GlslTranslateVertex(source.vertexCode.tokens, source.fvf, instanceConstants);
    if (!vertexText) {
        LogPrintf(LOG_ERROR, "A vertex program can't be translated: %s", vertexText.Error());
        return nullptr;
    }
    const GLuint vertexShader = GetShader(GL_VERTEX_SHADER, *vertexText);
    if (!vertexShader) return nullptr;
    const GLuint pixelShader = GetPixelShader(source);

    for (const Linked& linked : m_linked)
        if (linked.vertexShader == vertexShader && linked.pixelShader == pixelShader &&
            linked.vertexConstants == source.vertexCode.constants && linked.pixelConstants == pixelConstants)
            return linked.program;
    if (m_linked.Count() % IDLE_CHECK == IDLE_CHECK - 1) DropIdle();
    auto program = Link(vertexShader, pixelShader);
    if (program) {
        state.SetProgram(program->GetName());
        FindConstants(*program);
        AddConstants(*program, "gr_vertex", constants);
        AddConstants(*program, "gr_pixel", pixelConstants);
        program->SetInstanceConstants(instanceConstants,
                                      glGetUniformLocation(program->GetName(), "gr_instance[0]"));
    }
    m_linked.Add({vertexShader, pixelShader, source.vertexCode.constants, pixelConstants, program});
    return program;
}

GLuint CGles3Programs::GetPixelShader(const DrvProgramSource& source) {
    if (source.pixelCode) {
        if (const auto text = GlslTranslatePixel(source.pixelCode->tokens, source.options)) {
            if (const GLuint shader = GetShader(GL_FRAGMENT_SHADER, *text)) return shader;
        } else {
            LogPrintf(LOG_ERROR, "A pixel program can't be translated: %s", text.Error());
        }
    } else {
        const std::string text = GlslFromStages(source.stages, source.hasDiffuse, source.options);
        if (const GLuint shader = GetShader(GL_FRAGMENT_SHADER, text)) return shader;
    }
    return GetShader(GL_FRAGMENT_SHADER, DEFAULT_PIXEL_TEXT);
}

GLuint CGles3Programs::GetShader(GLenum type, const std::string& text) {
    for (const Shader& shader : m_shaders)
        if (shader.text == text) return shader.name;

    GLuint name = glCreateShader(type);
    const char* source = text.data();
    const auto length = static_cast<GLint>(text.size());
    glShaderSource(name, 1, &source, &length);
    glCompileShader(name);
    GLint isCompiled = 0;
    glGetShaderiv(name, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled) {
        LogPrintf(LOG_ERROR, "A shader doesn't compile: %s\n%s", GetInfoLog(name, glGetShaderInfoLog), text);
        glDeleteShader(name);
        name = 0;
    }
    m_shaders.Add({text, name});
    return name;
}

std::shared_ptr<CGles3Program> CGles3Programs::Link(GLuint vertexShader, GLuint pixelShader) {
    auto program = std::make_shared<CGles3Program>(glCreateProgram());
    glAttachShader(program->GetName(), vertexShader);
    glAttachShader(program->GetName(), pixelShader);
    glLinkProgram(program->GetName());
    GLint isLinked = 0;
    glGetProgramiv(program->GetName(), GL_LINK_STATUS, &isLinked);
    if (isLinked) return program;
    LogPrintf(LOG_ERROR, "A program doesn't link: %s", GetInfoLog(program->GetName(), glGetProgramInfoLog));
    return nullptr;
}

void CGles3Programs::DropIdle() {
    for (size_t i = m_linked.Count(); i-- > 0;)
        if (m_linked[i].program.use_count() == 1) m_linked.RemoveSwap(i);
}
