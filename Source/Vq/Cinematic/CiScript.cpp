#include "Vq/Cinematic/CiScript.h"

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Log.h"

namespace {

// The value of a number's type is its size in bytes.
enum EField : uint8_t { NONE = 0, BYTE = 1, WORD = 2, DWORD = 4, TEXT };
using Fields = std::array<EField, 4>;

constexpr uint32_t CineStatement::*VALUES[] = {&CineStatement::a, &CineStatement::b, &CineStatement::c,
                                               &CineStatement::d};

constexpr auto COMMANDS = [] {
    std::array<std::optional<Fields>, CINE_STATEMENTS> commands{};
    const auto define = [&](Fields fields, std::initializer_list<ECineStatement> kinds) {
        for (const ECineStatement kind : kinds) commands[kind] = fields;
    };
    define({}, {CINE_HEIGHT_RESET});
    define({NONE, NONE, NONE, BYTE}, {CINE_ANGLE_HOLD});
    define({NONE, BYTE}, {CINE_FOV_HOLD, CINE_LOOK_AT_START});
    define({BYTE}, {CINE_FOLLOW_CHARACTER, CINE_POST_PROC_BLOOM, CINE_TERRAIN_UPDATES, CINE_REPEAT});
    define({BYTE, BYTE}, {CINE_FOV, CINE_LOOK_AT_CHARACTER, CINE_LOOK_AT_POINT, CINE_POST_PROC_FILTER});
    define({BYTE, BYTE, BYTE}, {CINE_LOOK_OVER_POINT, CINE_POST_PROC_TINT});
    define({BYTE, BYTE, WORD}, {CINE_FADE_SOUNDS});
    define({BYTE, BYTE, DWORD}, {CINE_SHAKE_SMOOTH});
    define({BYTE, DWORD}, {CINE_SHAKE});
    define({BYTE, DWORD, DWORD}, {CINE_POINT_ON_GROUND});
    define({BYTE, DWORD, DWORD, DWORD}, {CINE_POINT});
    define({WORD}, {CINE_UNCOVER, CINE_COVER, CINE_POST_PROC_FADE_IN, CINE_POST_PROC_FADE_OUT});
    define({WORD, BYTE}, {CINE_COVER_TINTED});
    define({WORD, WORD, BYTE, BYTE}, {CINE_ANGLE});
    define({WORD, WORD, WORD}, {CINE_FADE_ENVIRONMENT});
    define({DWORD}, {CINE_WAIT, CINE_HEIGHT_OF_CHARACTER, CINE_ANIMATE_LOOP_END});
    define({DWORD, BYTE}, {CINE_EFFECT, CINE_MUSIC, CINE_VOICE, CINE_HIDE_WEAPONS});
    define({DWORD, BYTE, WORD}, {CINE_FADE_CHARACTER});
    define({DWORD, DWORD}, {CINE_ANIMATE, CINE_ANIMATE_LOOP, CINE_MODEL_SEQUENCE_LOOP,
                            CINE_MODEL_SEQUENCE_STOP, CINE_MODEL_SEQUENCE});
    define({DWORD, DWORD, BYTE}, {CINE_EFFECT_AT_CHARACTER, CINE_EFFECT_AT_POINT, CINE_VOICE_OF_CHARACTER,
                                  CINE_MODEL_SEQUENCE_RATE});
    define({DWORD, DWORD, DWORD}, {CINE_ANIMATE_OFFSET, CINE_ANIMATE_LOOP_OFFSET});
    define({DWORD, TEXT}, {CINE_SAY});
    define({DWORD, TEXT, TEXT}, {CINE_SAY_TWO});
    define({TEXT, BYTE}, {CINE_CAPTION});
    define({TEXT, TEXT, WORD}, {CINE_LABEL});
    return commands;
}();

// Calls visit(field, value) for each stored value after the statement's kind, until one call returns false.
template <class Statement>
bool VisitFields(Statement& statement, bool hasTriggers, auto&& visit) {
    if (!statement.IsPoint() && !((!hasTriggers || visit(BYTE, statement.trigger)) &&
                                  visit(BYTE, statement.sequence) && visit(DWORD, statement.timeMs)))
        return false;
    const Fields& fields = *COMMANDS[statement.kind];
    for (size_t i = 0; i < fields.size(); ++i)
        if (!visit(fields[i], statement.*VALUES[i])) return false;
    return true;
}

bool ReadStatement(ByteCursor& cursor, bool hasTriggers, CineScript& script) {
    CineStatement statement = {*cursor.Read<ECineStatement>()};
    if (statement.kind >= CINE_STATEMENTS || !COMMANDS[statement.kind]) return false;
    const bool isWhole = VisitFields(statement, hasTriggers, [&]<class Value>(EField field, Value& value) {
        if (field == TEXT) {
            const std::optional<std::u16string> text = cursor.ReadString<char16_t>();
            if (text) value = static_cast<Value>(script.AddText(*text));
            return text.has_value();
        }
        const auto bytes = cursor.ReadBytes(field);
        if (bytes) std::ranges::copy(*bytes, std::as_writable_bytes(std::span(&value, 1)).begin());
        return bytes.has_value();
    });
    if (isWhole) script.statements.Add(statement);
    return isWhole;
}

}  // namespace

CineScript CiScriptParse(std::span<const std::byte> bytes) {
    CineScript script;
    ByteCursor cursor(bytes);
    const std::optional<uint8_t> hasTriggers = cursor.Read<uint8_t>();
    bool isSound = hasTriggers.has_value();
    while (isSound && !cursor.IsAtEnd()) isSound = ReadStatement(cursor, *hasTriggers, script);
    if (!isSound) LogWrite(LOG_ERROR, "Invalid cinematic script received");
    return script;
}

ByteArray CiScriptWrite(const CineScript& script) {
    const bool hasTriggers = std::ranges::any_of(script.statements, &CineStatement::trigger);
    ByteWriter writer;
    writer.Write(hasTriggers);
    for (const CineStatement& statement : script.statements) {
        ASSERT(statement.kind < CINE_STATEMENTS && COMMANDS[statement.kind]);
        writer.Write(statement.kind);
        VisitFields(statement, hasTriggers, [&](EField field, const auto& value) {
            if (field == TEXT)
                writer.WriteString(script.texts[value]);
            else
                writer.WriteBytes(std::as_bytes(std::span(&value, 1)).first(field));
            return true;
        });
    }
    return writer.Take();
}
