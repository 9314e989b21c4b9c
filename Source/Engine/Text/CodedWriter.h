// Writing coded strings. The results are valid by construction.
#pragma once

#include <span>

#include "Engine/Text/CodedReader.h"

void CodedWriteNumber(std::u16string& words, uint32_t number);
// With brackets and backslashes escaped. A text with control characters comes from a broken or hostile
// source, is logged, and shows nothing.
void CodedWriteLiteral(std::u16string& words, std::u16string_view text);
void CodedWriteParams(std::u16string& words, std::span<const TextParam> params);

// Whether a text holds no control character but line feeds. If it does, it goes to the log.
bool TextCheckPrintable(std::u16string_view text);
