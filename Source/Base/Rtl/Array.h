// The growable array that everything uses. Indexes are checked in every build; hot loops that are sure of
// themselves walk a span or the iterators instead.
#pragma once

#include <algorithm>
#include <concepts>
#include <cstring>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "Base/Rtl/Assert.h"

// Leaves new elements of plain types uninitialised where the array asks for that.
template <class T>
struct TArrayAllocator : std::allocator<T> {
    template <class U>
    struct rebind {
        using other = TArrayAllocator<U>;
    };
    template <class U>
    void construct(U* place) {
        if constexpr (std::is_trivially_default_constructible_v<U>)
            ::new (static_cast<void*>(place)) U;
        else
            ::new (static_cast<void*>(place)) U();  // also zeroes the plain members
    }
    template <class U, class... Args>
    void construct(U* place, Args&&... args) {
        ::new (static_cast<void*>(place)) U(std::forward<Args>(args)...);
    }
};

// The vector below copies and moves its elements one by one, because its allocator is not the standard one.
// Plain elements therefore go as whole blocks here.
template <class T>
class TArray {
public:
    using value_type = T;

    TArray() = default;
    TArray(std::initializer_list<T> items) { Append({items.begin(), items.size()}); }
    explicit TArray(std::span<const T> items) { Append(items); }
    TArray(const TArray& other) { Append(other); }
    TArray(TArray&&) = default;
    TArray& operator=(const TArray& other) {
        Assign(other);
        return *this;
    }
    TArray& operator=(TArray&&) = default;
    ~TArray() = default;

    size_t Count() const { return m_data.size(); }
    bool IsEmpty() const { return m_data.empty(); }
    T& operator[](size_t index) {
        ASSERT(index < Count());
        return m_data[index];
    }
    const T& operator[](size_t index) const {
        ASSERT(index < Count());
        return m_data[index];
    }
    T& Top() { return (*this)[Count() - 1]; }
    const T& Top() const { return (*this)[Count() - 1]; }

    // Returns the new element's index.
    size_t Add(T item) {
        m_data.push_back(std::move(item));
        return Count() - 1;
    }
    template <class... Args>
    T& Emplace(Args&&... args) {
        if constexpr (sizeof...(Args) == 0)
            return m_data.emplace_back(T());
        else
            return m_data.emplace_back(std::forward<Args>(args)...);
    }
    // The source may lie inside this array.
    void Append(std::span<const T> items) {
        if (Owns(items)) {
            Append(TArray(items));
        } else if constexpr (std::is_trivial_v<T>) {
            const size_t before = Count();
            SetCountRaw(before + items.size());
            if (!items.empty()) std::memcpy(m_data.data() + before, items.data(), items.size_bytes());
        } else {
            m_data.insert(m_data.end(), items.begin(), items.end());
        }
    }
    void Assign(std::span<const T> items) {
        if (Owns(items)) {
            *this = TArray(items);
        } else {
            Clear();
            Append(items);
        }
    }
    void Insert(size_t index, T item) {
        ASSERT(index <= Count());
        m_data.insert(m_data.begin() + static_cast<ptrdiff_t>(index), std::move(item));
    }
    T Pop() {
        T item = std::move(Top());
        m_data.pop_back();
        return item;
    }
    void RemoveAt(size_t index, size_t count = 1) {
        ASSERT(index <= Count() && count <= Count() - index);
        const auto first = m_data.begin() + static_cast<ptrdiff_t>(index);
        m_data.erase(first, first + static_cast<ptrdiff_t>(count));
    }
    // Puts the last element into the hole: quick, but the order changes.
    void RemoveSwap(size_t index) {
        T& hole = (*this)[index];
        if (&hole != &Top()) hole = std::move(Top());
        m_data.pop_back();
    }

    // Removes the elements for which the function is true; the others keep their order.
    template <class Function>
    void RemoveIf(Function&& function) {
        m_data.erase(std::remove_if(m_data.begin(), m_data.end(), function), m_data.end());
    }

    // New elements are zero or default-constructed.
    void SetCount(size_t count) {
        const size_t kept = std::min(Count(), count);
        SetCountRaw(count);
        if constexpr (std::is_trivially_default_constructible_v<T>)
            std::fill(m_data.begin() + static_cast<ptrdiff_t>(kept), m_data.end(), T());
    }
    // New elements of plain types hold anything: for buffers that are written whole at once.
    void SetCountRaw(size_t count) {
        if (count > m_data.capacity()) Reserve(std::max(count, m_data.capacity() * 2));
        m_data.resize(count);
    }
    void Reserve(size_t count) {
        if constexpr (std::is_trivial_v<T>) {
            if (count <= m_data.capacity()) return;
            decltype(m_data) larger;
            larger.reserve(count);
            larger.resize(Count());
            if (Count()) std::memcpy(larger.data(), m_data.data(), Count() * sizeof(T));
            m_data.swap(larger);
        } else {
            m_data.reserve(count);
        }
    }
    void Clear() { m_data.clear(); }
    // Gives the memory back too.
    void Free() { std::vector<T, TArrayAllocator<T>>().swap(m_data); }

    // The lower-case names make std::span, ranges and algorithms work.
    T* data() { return m_data.data(); }
    const T* data() const { return m_data.data(); }
    size_t size() const { return m_data.size(); }
    auto begin() { return m_data.begin(); }
    auto end() { return m_data.end(); }
    auto begin() const { return m_data.begin(); }
    auto end() const { return m_data.end(); }

    bool operator==(const TArray&) const = default;

private:
    static_assert(!std::same_as<T, bool>, "use CBitArray");

    bool Owns(std::span<const T> items) const {
        return items.data() >= m_data.data() && items.data() < m_data.data() + Count();
    }

    std::vector<T, TArrayAllocator<T>> m_data;
};

using ByteArray = TArray<std::byte>;
