#include "Engine/Gr/Material/GrMaterialProgram.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"

namespace {

struct Constant {
    std::string name;
    uint32_t registerCount;
};
struct ConstantTable {
    std::deque<Constant> constants;  // by id; names stay in place
    std::unordered_map<std::string_view, uint32_t> ids;
};
ConstantTable& GetConstants() {
    static auto& table = *new ConstantTable;
    return table;
}

using ProgramTable = THashTable<CGrMaterialProgram, &CGrMaterialProgram::link>;
ProgramTable& GetPrograms() {
    static auto& table = *new ProgramTable;
    return table;
}

}  // namespace

uint32_t MaterialConstantRegister(std::string_view name, uint32_t registerCount) {
    auto& [constants, ids] = GetConstants();
    if (const auto found = ids.find(name); found != ids.end()) {
        Constant& constant = constants[found->second];
        if (constant.registerCount != registerCount) {
            LogPrintf(LOG_ERROR, "Constant %s already specified as %u registers not %u.", name,
                      constant.registerCount, registerCount);
            constant.registerCount = std::min(constant.registerCount, registerCount);
        }
        return found->second;
    }
    const auto id = static_cast<uint32_t>(constants.size());
    ids.emplace(constants.emplace_back(std::string(name), registerCount).name, id);
    return id;
}

std::string_view MaterialConstantGetName(uint32_t constantId) {
    const auto& constants = GetConstants().constants;
    return constantId < constants.size() ? std::string_view(constants[constantId].name) : std::string_view();
}

uint32_t GrMaterialConstantGetId(std::string_view name) { return MaterialConstantRegister(name, 1); }

CGrMaterialProgram::CGrMaterialProgram(EGrProgram kind, std::span<const std::byte> code,
                                       std::span<const std::string> constantNames)
    : CGrIdObject(kind == GR_PROGRAM_PIXEL ? DDI_ID_PIXEL_PROGRAM : DDI_ID_VERTEX_PROGRAM),
      m_code(code),
      m_constantNames(constantNames) {}

bool CGrMaterialProgram::Matches(EGrProgram kind, std::span<const std::byte> code) const {
    return (GetIdType() == DDI_ID_PIXEL_PROGRAM) == (kind == GR_PROGRAM_PIXEL) &&
           std::ranges::equal(m_code, code);
}

HGrMaterialProgram GrMaterialProgramCreate(EGrProgram kind, std::span<const std::byte> code,
                                           std::span<const std::string> constantNames) {
    ASSERT(PropIsInteractive());
    ASSERT(!code.empty());
    const uint32_t hash = HashBytes(code, kind);
    if (CGrMaterialProgram* program = GetPrograms().Find(
            hash, [&](const CGrMaterialProgram& other) { return other.Matches(kind, code); }))
        return HGrMaterialProgram(program);
    auto program = HandleCreate<CGrMaterialProgram>(kind, code, constantNames);
    GetPrograms().Add(*HandleGetObject(program), hash);
    return program;
}
