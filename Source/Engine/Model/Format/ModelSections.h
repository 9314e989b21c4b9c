// What the readers of geometry and skeleton share among themselves.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Model/Format/ModelCursor.h"
#include "Engine/Model/Format/ModelGeometry.h"

template <class Header, class Data>
struct TModelSection {
    void (*read)(CModelCursor& in, const Header& header, Data& data);
    EModelError error;
    const char* name;
};

// The header, and then one section after the other.
template <class Header, class Data, size_t COUNT>
Result<Header> ModelReadSections(CModelCursor& in, const TModelSection<Header, Data> (&sections)[COUNT],
                                 Data& data) {
    if (CModelCursor(in).Read<uint32_t>() != MODEL_FILE_VERSION)
        return FailCode(MODEL_ERROR_VERSION, "unknown version");
    const Header header = in.Read<Header>();
    if (!in.IsSound()) return FailCode(MODEL_ERROR_HEADER, "header cut short");
    for (const auto& section : sections) {
        section.read(in, header, data);
        if (!in.IsSound()) return FailCode(section.error, "bad %s", section.name);
    }
    return header;
}

void ModelReadMaterials(CModelCursor& in, const ModelGeometryHeader& header, ModelGeometryData& geometry);
