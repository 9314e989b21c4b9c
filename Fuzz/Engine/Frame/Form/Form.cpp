#include "Base/Rtl/Str.h"
#include "Engine/Frame/Form/FrameFormTable.h"
#include "Fuzz/Fuzz.h"

// A form file, with all its controls placed in parents from tiny to huge.
void FuzzInput(std::span<const std::byte> input) {
    CProfile profile;
    profile.AddText(StrFromFile(input));
    IFrameFormLoad(profile);
    for (const ProfileSection& section : profile.GetSections()) {
        const FrameFormSpec* form = IFrameFormFind(section.name);
        if (!form) continue;
        for (const FrameFormControl& control : form->controls)
            for (const int32_t side : {0, 1, 700, INT32_MAX}) {
                const FrameFormRoom room = {{side, side}, {1024, 768}, {-side, side}};
                const Coord2i size = IFrameFormGetSize(*form, control, room);
                ASSERT(size.x >= 0 && size.y >= 0);
                IFrameFormGetPosition(*form, control, room, size);
            }
    }
    IFrameFormShutdown();
}

std::vector<ByteArray> FuzzSeeds() {
    const std::string_view file = "[Dlg]\nDefSize=400,300\nScaleMode=contain\nOk=-1,2,30,40,LRTBSHV,50,60\n";
    return {ByteArray(std::as_bytes(std::span(file)))};
}
