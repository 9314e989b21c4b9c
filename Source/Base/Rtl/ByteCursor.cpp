#include "Base/Rtl/ByteCursor.h"

void ByteWriter::WriteBytes(std::span<const std::byte> bytes) { m_bytes.Append(bytes); }

void ByteWriter::WriteString(std::string_view text) {
    m_bytes.Append(std::as_bytes(std::span(text)));
    Write('\0');
}

void ByteWriter::WriteString(std::u16string_view text) {
    m_bytes.Append(std::as_bytes(std::span(text)));
    Write(u'\0');
}
