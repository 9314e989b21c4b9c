// Access to the members of a plain struct without listing them: their number, references to them, and their
// names. For MsgCodec.h.
#pragma once

#include <cstddef>
#include <type_traits>

struct MsgAnyMember {
    template <class T>
    operator T() const;
};

// The largest number of values from which the struct can be initialised.
template <class Record, class... Members>
consteval size_t MsgCountMembers() {
    if constexpr (requires { Record{Members()..., MsgAnyMember()}; })
        return MsgCountMembers<Record, Members..., MsgAnyMember>();
    else
        return sizeof...(Members);
}

// Visit(record, visitor) returns visitor(all members).
template <size_t COUNT>
struct TMsgMembers;

template <>
struct TMsgMembers<0> {
    static constexpr auto Visit(auto&, auto visitor) { return visitor(); }
};

#define MSG_MEMBERS(count, ...)                                                          \
    template <>                                                                          \
    struct TMsgMembers<count> {                                                          \
        [[gnu::always_inline]] static constexpr auto Visit(auto& record, auto visitor) { \
            auto& [__VA_ARGS__] = record;                                                \
            return visitor(__VA_ARGS__);                                                 \
        }                                                                                \
    };
MSG_MEMBERS(1, a)
MSG_MEMBERS(2, a, b)
MSG_MEMBERS(3, a, b, c)
MSG_MEMBERS(4, a, b, c, d)
MSG_MEMBERS(5, a, b, c, d, e)
MSG_MEMBERS(6, a, b, c, d, e, f)
MSG_MEMBERS(7, a, b, c, d, e, f, g)
MSG_MEMBERS(8, a, b, c, d, e, f, g, h)
MSG_MEMBERS(9, a, b, c, d, e, f, g, h, i)
MSG_MEMBERS(10, a, b, c, d, e, f, g, h, i, j)
MSG_MEMBERS(11, a, b, c, d, e, f, g, h, i, j, k)
MSG_MEMBERS(12, a, b, c, d, e, f, g, h, i, j, k, l)
MSG_MEMBERS(13, a, b, c, d, e, f, g, h, i, j, k, l, m)
MSG_MEMBERS(14, a, b, c, d, e, f, g, h, i, j, k, l, m, n)
MSG_MEMBERS(15, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o)
MSG_MEMBERS(16, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p)
MSG_MEMBERS(17, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q)
MSG_MEMBERS(18, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r)
MSG_MEMBERS(19, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s)
MSG_MEMBERS(20, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t)
MSG_MEMBERS(21, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u)
MSG_MEMBERS(22, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v)
MSG_MEMBERS(23, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w)
MSG_MEMBERS(24, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x)
MSG_MEMBERS(25, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y)
MSG_MEMBERS(26, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z)
MSG_MEMBERS(27, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z, A)
MSG_MEMBERS(28, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z, A, B)
MSG_MEMBERS(29, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z, A, B, C)
MSG_MEMBERS(30, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z, A, B, C, D)
MSG_MEMBERS(31, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z, A, B, C, D, E)
MSG_MEMBERS(32, a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z, A, B, C, D, E,
            F)
#undef MSG_MEMBERS

// A record that is never constructed. Only the addresses of its members are used.
template <class Record>
union TMsgSample {
    constexpr TMsgSample() : nothing() {}

    char nothing;
    Record record;
};
template <class Record>
inline constexpr TMsgSample<Record> MSG_SAMPLE;

template <size_t COUNT>
struct TMsgAddresses {
    const void* of[COUNT + 1];
};
struct MsgTakeAddresses {
    constexpr auto operator()(const auto&... members) const {
        return TMsgAddresses<sizeof...(members)>{{&members...}};
    }
};

// The compiler's text for the template's argument, which contains the names of the members.
template <auto ADDRESSES>
consteval const char* MsgGetSignature() {
    return __PRETTY_FUNCTION__;
}
