// Compiled shader code that materials bring themselves, and the named constants that all shaders read.
#pragma once

#include "Base/Rtl/HashTable.h"
#include "Engine/Gr/Ddi/DdiId.h"
#include "Engine/Gr/Ddi/DdiServices.h"
#include "Engine/Gr/Material/GrMaterial.h"

class CGrMaterialProgram final : public CGrIdObject {
public:
    CGrMaterialProgram(EGrProgram kind, std::span<const std::byte> code,
                       std::span<const std::string> constantNames);

    DdiProgram GetProgram() const { return {m_code, m_constantNames}; }
    bool Matches(EGrProgram kind, std::span<const std::byte> code) const;

    THashLink<CGrMaterialProgram> link;

private:
    const ByteArray m_code;
    const TArray<std::string> m_constantNames;
};

uint32_t MaterialConstantRegister(std::string_view name, uint32_t registerCount);
std::string_view MaterialConstantGetName(uint32_t constantId);  // empty when there is none
