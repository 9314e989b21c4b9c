// A value of any type that the engine keeps for its owner: a frame's user data, or what is being dragged.
#pragma once

#include <any>
#include <type_traits>
#include <utility>

class FrameValue {
public:
    FrameValue() = default;
    template <class T, class = std::enable_if_t<!std::is_same_v<T, FrameValue>>>
    FrameValue(T value) : m_value(std::move(value)) {}

    // Null when it holds another type, or nothing.
    template <class T>
    const T* Get() const {
        return std::any_cast<T>(&m_value);
    }

private:
    std::any m_value;
};
