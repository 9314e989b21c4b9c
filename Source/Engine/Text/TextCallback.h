// A function with the parameter that it is called with, for callers of any pointer-sized type. Two are equal
// when both parts are, so what was started with them can be cancelled with them.
#pragma once

#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

template <class Param>
using TextResult = void (*)(Param param, std::u16string_view text);

class TextCallback {
public:
    template <class Param>
    TextCallback(TextResult<Param> result, Param param) : m_function(reinterpret_cast<Function>(result)) {
        static_assert(sizeof(Param) <= sizeof(m_param) && std::is_trivially_copyable_v<Param>);
        std::memcpy(&m_param, &param, sizeof(Param));
        m_call = [](Function function, uint64_t bits, std::u16string_view text) {
            Param given;
            std::memcpy(&given, &bits, sizeof(Param));
            reinterpret_cast<TextResult<Param>>(function)(given, text);
        };
    }

    void operator()(std::u16string_view text) const { m_call(m_function, m_param, text); }
    bool operator==(const TextCallback& other) const {
        return m_function == other.m_function && m_param == other.m_param;
    }
    uint32_t GetHash() const {
        const uint64_t key = reinterpret_cast<uint64_t>(m_function) ^ m_param;
        return static_cast<uint32_t>(key >> 4 ^ key >> 32);
    }

private:
    using Function = void (*)();

    Function m_function;
    uint64_t m_param = 0;
    void (*m_call)(Function function, uint64_t bits, std::u16string_view text);
};
