#include "Base/Rtl/Str.h"
#include "Fuzz/Fuzz.h"

void FuzzInput(std::span<const std::byte> input) {
    const std::u16string wide = StrFromUtf8({reinterpret_cast<const char*>(input.data()), input.size()});
    ASSERT(StrFromUtf8(StrToUtf8(wide)) == wide);
}

std::vector<ByteArray> FuzzSeeds() {
    const std::string_view text = "aé漢\U0001F600";
    return {ByteArray(std::as_bytes(std::span(text)))};
}
