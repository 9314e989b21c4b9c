// Writes files whose records point at each other by 32-bit offsets, each counted from where it stands.
//
//     out.Word(names.Count());
//     out.Table(names, [&](const std::string& name) { out.Offset([&] { out.Out().WriteString(name); }); });
//     return out.Finish();
#pragma once

#include <functional>

#include "Base/Rtl/ByteCursor.h"

class COffsetWriter {
public:
    ByteWriter& Out() { return m_bytes; }
    void Word(uint32_t word) { m_bytes.Write(word); }
    void Words(const TArray<uint32_t>& words) { m_bytes.WriteBytes(std::as_bytes(std::span(words))); }

    // An offset to what `write` will write once the record around it is complete. All that it uses must live
    // until Finish.
    void Offset(std::function<void()> write) {
        m_parts.Add({m_bytes.Position(), std::move(write)});
        Word(0);
    }
    // An offset to a record for each item.
    template <class Item, class Function>
    void Table(const TArray<Item>& items, Function write) {
        Offset([&items, write] {
            for (const Item& item : items) write(item);
        });
    }

    ByteArray Finish() {
        while (!m_parts.IsEmpty())
            for (const auto& [field, write] : std::exchange(m_parts, {})) {
                m_bytes.Patch(field, static_cast<int32_t>(m_bytes.Position() - field));
                write();
            }
        return m_bytes.Take();
    }

private:
    struct Part {
        size_t field;
        std::function<void()> write;
    };

    ByteWriter m_bytes;
    TArray<Part> m_parts;
};
