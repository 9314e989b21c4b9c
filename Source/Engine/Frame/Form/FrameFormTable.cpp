#include "Engine/Frame/Form/FrameFormTable.h"

#include <algorithm>
#include <unordered_set>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr std::u16string_view KEY_SIZE = u"DefSize";
constexpr std::u16string_view KEY_SCALE = u"ScaleMode";

// The forms by their names in small letters. Frames point to their forms, which therefore never move.
std::unordered_map<std::u16string, FrameFormSpec> s_forms;

uint32_t ReadFlags(std::u16string_view letters) {
    constexpr std::u16string_view byBit = u"BLRTSHV";
    uint32_t flags = 0;
    for (const char16_t letter : letters)
        if (const size_t bit = byBit.find(StrCharToUpper(letter)); bit != byBit.npos) flags |= 1u << bit;
    return flags;
}

// The values of one key.
struct KeyReader {
    std::u16string_view form, key;
    const CProfileValue& values;

    int32_t Read(size_t index, int32_t least, int32_t most) const {
        const int32_t value = values[index].ToInt();
        if (value < least || value > most)
            LogPrintf(LOG_ERROR, "Frame: Value %d of '%s' in form '%s' is out of range", value, key, form);
        return std::clamp(value, least, most);
    }
    Coord2i ReadPosition(size_t first) const {
        return {Read(first, INT16_MIN, INT16_MAX), Read(first + 1, INT16_MIN, INT16_MAX)};
    }
    Coord2i ReadSize(size_t first) const {
        return {Read(first, 0, UINT16_MAX), Read(first + 1, 0, UINT16_MAX)};
    }
};

FrameFormControl ReadControl(const KeyReader& reader, Coord2i formSize) {
    enum { POSITION = 0, SIZE = 2, FLAGS = 4, MAX_SIZE = 5 };
    FrameFormControl control = {.position = reader.ReadPosition(POSITION),
                                .size = reader.ReadSize(SIZE),
                                .flags = ReadFlags(reader.values[FLAGS].ToString()),
                                .maxSize = reader.ReadSize(MAX_SIZE),
                                .name = std::u16string(reader.key)};
    // Only what clings to the left or the top alone is placed without the form's size.
    const auto check = [&](int32_t length, uint32_t near, uint32_t far, const char* dimension) {
        if (!length && !(control.flags & FRAME_FORM_SCREEN) && (control.flags & (near | far)) != near)
            LogPrintf(LOG_ERROR, "Control '%s' in form '%s' requires a non-zero 'DefSize' %s value",
                      reader.key, reader.form, dimension);
    };
    check(formSize.x, FRAME_FORM_LEFT, FRAME_FORM_RIGHT, "width");
    check(formSize.y, FRAME_FORM_TOP, FRAME_FORM_BOTTOM, "height");
    return control;
}

FrameFormSpec ReadForm(const CProfile& profile, const ProfileSection& section) {
    const std::u16string_view name = section.name;
    FrameFormSpec form = {.size = KeyReader{name, KEY_SIZE, profile.Get(name, KEY_SIZE)}.ReadSize(0)};
    if (!StrCmpI(profile.Get(name, KEY_SCALE).ToString(), u"contain")) {
        if (form.size.x && form.size.y)
            form.scale = FRAME_FORM_SCALE_CONTAIN;
        else
            LogPrintf(LOG_ERROR, "Frame: Form '%s' cannot be scaled without a 'DefSize'", name);
    }
    std::unordered_set<std::u16string> seen;
    for (const auto& [key, values] : section.keys) {
        if (!StrCmpI(key, KEY_SIZE) || !StrCmpI(key, KEY_SCALE)) continue;
        if (seen.insert(StrLower(key)).second)
            form.controls.Add(ReadControl({name, key, values}, form.size));
        else
            LogPrintf(LOG_ERROR,
                      "Frame: Control key '%s' in form '%s' hashes to the same value as another key in the "
                      "same section.",
                      key, name);
    }
    return form;
}

}  // namespace

void FrameLoadForms(const FilePath& path) {
    CProfile profile;
    if (!profile.AddFile(path))
        return LogPrintf(LOG_ERROR, "Frame: Failed to load form file %s", path.GetDisplayName());
    IFrameFormLoad(profile);
}

void IFrameFormLoad(const CProfile& profile) {
    for (const ProfileSection& section : profile.GetSections()) {
        // What stands before the first form are settings of the interface.
        if (section.name.empty()) continue;
        if (IFrameFormFind(section.name))
            LogPrintf(LOG_ERROR, "Frame: Form '%s' hashes to same value as an existing form.", section.name);
        else
            IFrameFormAdd(section.name, ReadForm(profile, section));
    }
}

const FrameFormSpec& IFrameFormAdd(std::u16string_view name, FrameFormSpec form) {
    return s_forms.try_emplace(StrLower(std::u16string(name)), std::move(form)).first->second;
}

const FrameFormSpec* IFrameFormFind(std::u16string_view name) {
    const auto found = s_forms.find(StrLower(std::u16string(name)));
    return found == s_forms.end() ? nullptr : &found->second;
}

void IFrameFormShutdown() { s_forms.clear(); }
