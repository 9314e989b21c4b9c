// Intrusive lists: the element holds the link, so linking and unlinking allocate nothing, and an element
// leaves its list by itself when it is destroyed. The list never owns its elements.
//
//     struct Sound { TLink<Sound> link; TLink<Sound> dueLink; };
//     TList<Sound, &Sound::link> playing;
//     for (Sound& sound : playing) ...          // the current element may be unlinked or destroyed
#pragma once

#include <cstddef>
#include <iterator>
#include <utility>

#include "Base/Rtl/Assert.h"

template <class T>
class TLink {
public:
    TLink() = default;
    TLink(const TLink&) = delete;
    TLink& operator=(const TLink&) = delete;
    ~TLink() { Unlink(); }

    bool IsLinked() const { return m_next != this; }
    void Unlink() {
        m_prev->m_next = m_next;
        m_next->m_prev = m_prev;
        m_prev = m_next = this;
    }

private:
    template <class U, TLink<U> U::*Link>
    friend class TList;

    // Between `next` and the one before it.
    void LinkBefore(TLink* next) {
        m_prev = next->m_prev;
        m_next = next;
        m_prev->m_next = next->m_prev = this;
    }

    TLink* m_prev = this;
    TLink* m_next = this;
    T* m_owner = nullptr;  // null for the list's own link, which ends every walk
};

template <class T, TLink<T> T::*Link>
class TList {
public:
    TList() = default;
    TList(const TList&) = delete;
    TList& operator=(const TList&) = delete;
    ~TList() { UnlinkAll(); }

    bool IsEmpty() const { return !m_end.IsLinked(); }
    T* Head() const { return m_end.m_next->m_owner; }
    T* Tail() const { return m_end.m_prev->m_owner; }
    T* Next(const T& element) const { return (element.*Link).m_next->m_owner; }
    T* Prev(const T& element) const { return (element.*Link).m_prev->m_owner; }

    // An element that is in a list already, this one or another, leaves it first.
    void LinkTail(T& element) { LinkAt(element, &m_end); }
    void LinkHead(T& element) { LinkAt(element, m_end.m_next); }
    void LinkBefore(T& element, T& existing) {
        ASSERT(&element != &existing);
        LinkAt(element, &(existing.*Link));
    }
    void LinkAfter(T& element, T& existing) {
        ASSERT(&element != &existing);
        LinkAt(element, (existing.*Link).m_next);
    }
    void UnlinkAll() {
        while (!IsEmpty()) m_end.m_next->Unlink();
    }
    // Appends all elements of the other list in their order.
    void TakeAll(TList& other) {
        while (T* element = other.Head()) LinkTail(*element);
    }

    // Looks one element ahead, so that the loop's body may unlink the current one.
    class Iterator {
    public:
        using value_type = T;
        using difference_type = ptrdiff_t;
        using iterator_category = std::input_iterator_tag;
        using pointer = T*;
        using reference = T&;

        explicit Iterator(TLink<T>* at) : m_at(at), m_next(at->m_next) {}
        T& operator*() const { return *m_at->m_owner; }
        T* operator->() const { return m_at->m_owner; }
        Iterator& operator++() { return *this = Iterator(m_next); }
        bool operator==(const Iterator& other) const { return m_at == other.m_at; }

    private:
        TLink<T>* m_at;
        TLink<T>* m_next;
    };
    Iterator begin() const { return Iterator(m_end.m_next); }
    Iterator end() const { return Iterator(const_cast<TLink<T>*>(&m_end)); }

private:
    void LinkAt(T& element, TLink<T>* next) {
        TLink<T>& link = element.*Link;
        if (next == &link) next = link.m_next;
        link.Unlink();
        link.m_owner = &element;
        link.LinkBefore(next);
    }

    TLink<T> m_end;
};
