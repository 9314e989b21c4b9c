#include "Net/Msg/MsgDef.h"

#include <bit>
#include <limits>

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Format.h"

namespace {

uint64_t ToNumber(std::span<const std::byte> bytes) {
    uint64_t number = 0;
    std::memcpy(&number, bytes.data(), bytes.size());
    return number;
}

EMsgStatus Skip(const MsgField& field, ByteCursor& cursor);

EMsgStatus SkipItems(const MsgField& item, uint64_t count, ByteCursor& cursor) {
    if (item.IsFixed()) return cursor.Skip(count * item.minBytes) ? MSG_OK : MSG_INCOMPLETE;
    for (; count; --count)
        if (const EMsgStatus status = Skip(item, cursor); status != MSG_OK) return status;
    return MSG_OK;
}

EMsgStatus Skip(const MsgField& field, ByteCursor& cursor) {
    if (field.IsFixed()) return cursor.Skip(field.minBytes) ? MSG_OK : MSG_INCOMPLETE;
    if (field.type == MSG_FIELD_ARRAY) return SkipItems(*field.item, field.maxItems, cursor);
    if (field.type == MSG_FIELD_RECORD) {
        for (const MsgField* member : field.members)
            if (const EMsgStatus status = Skip(*member, cursor); status != MSG_OK) return status;
        return MSG_OK;
    }
    const auto countBytes = cursor.ReadBytes(field.minBytes);
    if (!countBytes) return MSG_INCOMPLETE;
    const uint64_t count = ToNumber(*countBytes);
    return count > field.maxItems ? MSG_MALFORMED : SkipItems(*field.item, count, cursor);
}

// Returns the next member's name. A signature lists the members as "(&
// SAMPLE<Record>.TSample<Record>::record.Record::name)".
std::string_view TakeName(std::string_view& signature) {
    const size_t member = signature.find("::record.");
    const size_t end = signature.find(')', signature.find("::", member + 1));
    if (member == signature.npos || end == signature.npos) return "?";
    const size_t start = signature.rfind(':', end) + 1;
    const std::string_view name = signature.substr(start, end - start);
    signature.remove_prefix(end);
    return name;
}

// Prints bytes that MsgMeasure has accepted.
class Dumper {
public:
    Dumper(std::span<const std::byte> bytes, std::string& text) : m_cursor(bytes), m_text(text) {}

    void Field(const MsgField& field) {
        switch (field.type) {
            case MSG_FIELD_UNSIGNED: return StrAppendf(m_text, "%u", Number(field));
            case MSG_FIELD_SIGNED: {
                const uint32_t unusedBits = 64 - 8 * field.minBytes;
                return StrAppendf(m_text, "%d",
                                  static_cast<int64_t>(Number(field) << unusedBits) >> unusedBits);
            }
            case MSG_FIELD_FLOAT: return StrAppendf(m_text, "%g", *m_cursor.Read<float>());
            case MSG_FIELD_SECRET: m_cursor.Skip(field.minBytes); return StrAppendf(m_text, "(secret)");
            case MSG_FIELD_TEXT: return Text(Number(field));
            case MSG_FIELD_LIST: return Items(*field.item, Number(field));
            case MSG_FIELD_ARRAY: return Items(*field.item, field.maxItems);
            case MSG_FIELD_RECORD: return Record(field);
        }
    }

private:
    uint64_t Number(const MsgField& field) { return ToNumber(*m_cursor.ReadBytes(field.minBytes)); }

    // Escaped, since a peer chooses the text, and the output may go to a terminal.
    void Text(uint64_t length) {
        m_text += '"';
        for (; length; --length) {
            const uint16_t unit = *m_cursor.Read<uint16_t>();
            if (unit >= ' ' && unit <= '~' && unit != '"' && unit != '\\')
                m_text += static_cast<char>(unit);
            else
                StrAppendf(m_text, "\\u%04x", unit);
        }
        m_text += '"';
    }
    void Items(const MsgField& item, uint64_t count) {
        m_text += '[';
        for (uint64_t i = 0; i < count; ++i) {
            if (i) m_text += ", ";
            Field(item);
        }
        m_text += ']';
    }
    void Record(const MsgField& record) {
        std::string_view signature = record.signature;
        m_text += '{';
        for (const MsgField* const& member : record.members) {
            StrAppendf(m_text, "%s%s: ", &member == record.members.data() ? "" : ", ", TakeName(signature));
            Field(*member);
        }
        m_text += '}';
    }

    ByteCursor m_cursor;
    std::string& m_text;
};

class Generator {
public:
    Generator(std::span<const std::byte>& choices, ByteArray& out) : m_choices(choices), m_out(out) {}

    void Put(uint64_t number, size_t bytes) {
        m_out.Append(std::as_bytes(std::span(&number, 1)).first(bytes));
    }

    void Field(const MsgField& field) {
        switch (field.type) {
            case MSG_FIELD_UNSIGNED:
            case MSG_FIELD_SIGNED: return Put(Integer(field.minBytes), field.minBytes);
            case MSG_FIELD_FLOAT: return Put(std::bit_cast<uint32_t>(Float()), sizeof(float));
            case MSG_FIELD_SECRET: return m_out.SetCount(m_out.Count() + field.minBytes);
            case MSG_FIELD_TEXT:
            case MSG_FIELD_LIST: {
                const uint64_t count = std::min<uint64_t>(Integer(field.minBytes), field.maxItems);
                Put(count, field.minBytes);
                return Items(*field.item, count);
            }
            case MSG_FIELD_ARRAY: return Items(*field.item, field.maxItems);
            case MSG_FIELD_RECORD:
                for (const MsgField* member : field.members) Field(*member);
        }
    }

private:
    // A quarter of the choices give arbitrary values, which then take further bytes of `choices`.
    static constexpr uint64_t FIRST_FREE_CHOICE = 192;

    uint64_t Choose(size_t bytes) {
        const auto taken = m_choices.first(std::min(bytes, m_choices.size()));
        m_choices = m_choices.subspan(taken.size());
        return taken.empty() ? 0 : ToNumber(taken);
    }
    // Mostly small numbers, so that ids match those of earlier messages.
    uint64_t Integer(size_t bytes) {
        constexpr uint64_t firstExtremeChoice = 176;
        constexpr uint64_t smallValues = 16;
        const uint64_t choice = Choose(1);
        if (choice >= FIRST_FREE_CHOICE) return Choose(bytes);
        if (choice < firstExtremeChoice) return choice % smallValues;
        const uint64_t signBit = uint64_t{1} << (8 * bytes - 1);
        const uint64_t extremes[] = {signBit - 1, signBit, 2 * signBit - 2, 2 * signBit - 1};
        return extremes[choice % std::size(extremes)];
    }
    float Float() {
        using Limits = std::numeric_limits<float>;
        constexpr float usual[] = {
            0, 1, -1, 0.5f, 3, 100, -300, 2000, 1e6f, Limits::min(), Limits::max(), Limits::infinity()};
        const uint64_t choice = Choose(1);
        if (choice < FIRST_FREE_CHOICE) return usual[choice % std::size(usual)];
        return std::bit_cast<float>(static_cast<uint32_t>(Choose(sizeof(float))));
    }
    void Items(const MsgField& item, uint64_t count) {
        for (; count; --count) Field(item);
    }

    std::span<const std::byte>& m_choices;
    ByteArray& m_out;
};

}  // namespace

MsgExtent MsgMeasure(const MsgDef& def, std::span<const std::byte> bytes) {
    if (def.fields->IsFixed()) {
        const uint32_t size = MSG_CODE_BYTES + def.fields->minBytes;
        return bytes.size() >= size ? MsgExtent{MSG_OK, size} : MsgExtent{MSG_INCOMPLETE};
    }
    ByteCursor cursor(bytes);
    if (!cursor.Skip(MSG_CODE_BYTES)) return {MSG_INCOMPLETE};
    const EMsgStatus status = Skip(*def.fields, cursor);
    return {status, status == MSG_OK ? static_cast<uint32_t>(cursor.Position()) : 0};
}

bool MsgIsWhole(const MsgField& field, std::span<const std::byte> bytes) {
    ByteCursor cursor(bytes);
    return Skip(field, cursor) == MSG_OK && cursor.IsAtEnd();
}

std::string MsgDump(const MsgDef& def, std::span<const std::byte> bytes) {
    std::string text = def.id.name;
    if (MsgMeasure(def, bytes).status != MSG_OK) return text + " (malformed)";
    Dumper(bytes.subspan(MSG_CODE_BYTES), text).Field(*def.fields);
    return text;
}

void MsgGenerate(const MsgDef& def, std::span<const std::byte>& choices, ByteArray& out) {
    Generator generator(choices, out);
    generator.Put(def.id.code, MSG_CODE_BYTES);
    generator.Field(*def.fields);
}
