#include "Vq/Pref/PrefStore.h"

#include <algorithm>
#include <cmath>

#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Base/Services/BitStream.h"
#include "Base/Services/Profile.h"
#include "Vq/Const/Keys/Assets.h"
#include "Vq/Pref/PrefState.h"

namespace {

constexpr char16_t SECTION[] = u"Prefs";

// A profile can hold only text. Other units, which strings may contain, are written as % and four digits.
std::u16string Escape(std::u16string_view text) {
    std::u16string escaped;
    for (const char16_t c : text) {
        const bool isText =
            c >= u' ' && c != u'%' && (c < 0x7F || c > 0x9F) && (c < 0xD800 || c > 0xDFFF) && c < 0xFEFF;
        if (isText)
            escaped += c;
        else
            StrAppendf(escaped, u"%%%04X", c);
    }
    return escaped;
}

std::u16string Unescape(std::u16string_view escaped) {
    std::u16string text;
    while (!escaped.empty()) {
        std::u16string_view digits = escaped.substr(1, 4);
        const bool isEscape = escaped[0] == u'%' && digits.size() == 4;
        const auto code = isEscape ? StrToUnsigned(digits, 16) : std::nullopt;
        const bool isCode = code && digits.empty();
        text += isCode ? static_cast<char16_t>(*code) : escaped[0];
        escaped.remove_prefix(isCode ? 5 : 1);
    }
    return text;
}

// Far beyond any screen, but such a window can still be measured in whole pixels.
constexpr float WINDOW_OFFSET_MAX = 1e6f;

std::u16string WindowName(uint32_t pref) { return StrPrintf(u"Window%u", pref); }

uint32_t FromStored(const PrefValueInfo& info, uint32_t stored) {
    if (info.mapping.empty()) return std::clamp(stored, info.lowest, info.highest);
    const auto row = std::ranges::find(info.mapping, stored, &PrefMapping::stored);
    return (row == info.mapping.end() ? info.mapping.front() : *row).value;
}

uint32_t ToStored(const PrefValueInfo& info, uint32_t value) {
    if (info.mapping.empty()) return value;
    return std::ranges::find(info.mapping, value, &PrefMapping::value)->stored;
}

// The server's data: a version, the flags of the location in order, and for the account the chat filter and
// the keys, if the player has changed them.
constexpr uint32_t SERVER_DATA_VERSION = 1;
constexpr uint32_t VERSION_BITS = 8, FILTER_BITS = 2, KEY_BITS = 9;
static_assert(std::rbegin(CONST_COMMANDS)->code >> KEY_BITS == 0,
              "Commands with longer codes can't be stored");

ByteArray WriteServerData(const PrefState& state, EPrefLocation location) {
    CBitWriter writer;
    writer.Write(VERSION_BITS, SERVER_DATA_VERSION);
    for (uint32_t i = 0; i < PREF_FLAGS; ++i)
        if (PREF_FLAG_INFO[i].location == location) writer.Write(1, state.flags[i]);
    if (location == PREF_LOCATION_ACCT) {
        writer.Write(FILTER_BITS, state.chatFilterLevel);
        const bool hasKeys = state.keys != PREF_DEFAULT_KEYS;
        writer.Write(1, hasKeys);
        for (const uint32_t code : state.keys)
            if (hasKeys) writer.Write(KEY_BITS, code);
    }
    return writer.Finish();
}

bool ReadServerData(PrefState& state, EPrefLocation location, std::span<const std::byte> data) {
    CBitReader reader(data);
    if (reader.Read(VERSION_BITS) != SERVER_DATA_VERSION) return false;
    for (uint32_t i = 0; i < PREF_FLAGS; ++i)
        if (PREF_FLAG_INFO[i].location == location) state.flags[i] = reader.Read(1);
    if (location == PREF_LOCATION_ACCT) {
        state.chatFilterLevel = reader.Read(FILTER_BITS);
        state.keys = PREF_DEFAULT_KEYS;
        if (reader.Read(1))
            for (uint32_t& code : state.keys) code = reader.Read(KEY_BITS);
    }
    return !reader.HasOverflowed() && std::ranges::all_of(state.keys, PrefCanKeyGive);
}

// Replaces the state, and tells the observer of each changed flag and of changed keys.
void Replace(const PrefState& state) {
    PrefModule& module = PrefGetModule();
    const auto changed = module.state.flags ^ state.flags;
    const bool hasNewKeys = module.state.keys != state.keys;
    module.state = state;
    for (uint32_t i = 0; i < PREF_FLAGS; ++i)
        if (changed[i]) module.Tell(PREF_KIND_FLAG, i);
    if (hasNewKeys) module.Tell(PREF_KIND_KEYS, 0);
}

}  // namespace

void PrefLoadProfile(std::u16string_view text) {
    CProfile profile;
    profile.AddText(text);
    const auto get = [&](std::u16string_view name) -> const CProfileValue& {
        return profile.Get(SECTION, name);
    };

    PrefState state;
    for (uint32_t i = 0; i < PREF_FLAGS; ++i) {
        const PrefFlagInfo& info = PREF_FLAG_INFO[i];
        if (info.name) state.flags[i] = get(info.name).ToInt(state.flags[i]) != 0;
    }
    for (uint32_t i = 0; i < PREF_VALUES; ++i) {
        const PrefValueInfo& info = PREF_VALUE_INFO[i];
        const uint32_t stored = ToStored(info, state.values[i]);
        state.values[i] = FromStored(info, get(info.name).ToUnsigned(stored));
    }
    for (uint32_t i = 0; i < PREF_ENUMS; ++i) {
        const PrefEnumInfo& info = PREF_ENUM_INFO[i];
        state.enums[i] = std::clamp(get(info.name).ToInt(info.initial), info.lowest, info.highest);
    }
    for (uint32_t i = 0; i < PREF_STRINGS; ++i)
        state.strings[i] =
            StrUntilZero(Unescape(get(PREF_STRING_NAMES[i]).ToString())).substr(0, PREF_STRING_LENGTH_MAX);
    for (uint32_t i = 0; i < PREF_WINDOWS; ++i) {
        const CProfileValue& value = get(WindowName(i));
        PrefWindow& window = state.windows[i];
        window.flags = value.ToUnsigned(window.flags);
        for (size_t n = 0; n < window.offsets.size(); ++n)
            window.offsets[n] = std::clamp(value[n + 1].ToFloat(), -WINDOW_OFFSET_MAX, WINDOW_OFFSET_MAX);
    }
    PrefGetModule().state = std::move(state);
    PrefGetModule().changed.reset();
}

std::string PrefWriteProfile() {
    const PrefState& state = PrefGetModule().state;
    const PrefState initial;
    CProfile profile;
    for (uint32_t i = 0; i < PREF_FLAGS; ++i)
        if (PREF_FLAG_INFO[i].name && state.flags[i] != initial.flags[i])
            profile.Set(SECTION, PREF_FLAG_INFO[i].name, int(state.flags[i]));
    for (uint32_t i = 0; i < PREF_VALUES; ++i)
        if (state.values[i] != initial.values[i])
            profile.Set(SECTION, PREF_VALUE_INFO[i].name, ToStored(PREF_VALUE_INFO[i], state.values[i]));
    for (uint32_t i = 0; i < PREF_ENUMS; ++i)
        if (state.enums[i] != initial.enums[i]) profile.Set(SECTION, PREF_ENUM_INFO[i].name, state.enums[i]);
    for (uint32_t i = 0; i < PREF_STRINGS; ++i)
        if (!state.strings[i].empty())
            profile.Set(SECTION, PREF_STRING_NAMES[i], std::u16string_view(Escape(state.strings[i])));
    for (uint32_t i = 0; i < PREF_WINDOWS; ++i) {
        const auto& [flags, offsets] = state.windows[i];
        if (!PrefWindowEqual(state.windows[i], initial.windows[i]))
            profile.Set(SECTION, WindowName(i), flags, offsets[0], offsets[1], offsets[2], offsets[3]);
    }
    return profile.Write();
}

void PrefSetServerData(EPrefLocation location, std::span<const std::byte> data) {
    ASSERT(location != PREF_LOCATION_LOCAL);
    PrefState state = PrefGetModule().state;
    if (!ReadServerData(state, location, data))
        return LogPrintf(LOG_ERROR, "The server's preferences (%u, %u bytes) can't be read", location,
                         data.size());
    Replace(state);
    PrefGetModule().changed.reset(location);
}

void PrefResetServerData(EPrefLocation location) {
    // Encodes the initial values, as if they came from the server.
    PrefSetServerData(location, WriteServerData(PrefState(), location));
}

void PrefSetServerSender(EPrefLocation location,
                         std::function<void(std::span<const std::byte> data)> sender) {
    ASSERT(location != PREF_LOCATION_LOCAL);
    PrefGetModule().senders[location] = std::move(sender);
}

void PrefSendAgain(EPrefLocation location) { PrefGetModule().changed.set(location); }

Result<bool> PrefFlush() {
    PrefModule& module = PrefGetModule();
    for (const EPrefLocation location : {PREF_LOCATION_CHAR, PREF_LOCATION_ACCT}) {
        if (!module.changed[location] || !module.senders[location]) continue;
        module.changed.reset(location);
        module.senders[location](WriteServerData(module.state, location));
    }
    if (!module.changed[PREF_LOCATION_LOCAL]) return false;
    const std::string profile = PrefWriteProfile();
    TRY(FileWrite(PREF_FILE, std::as_bytes(std::span(profile))));
    module.changed.reset(PREF_LOCATION_LOCAL);
    return true;
}
