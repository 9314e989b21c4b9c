// Objects that modules hand to each other. An object counts its references; a handle holds one, gives it
// back by itself, and is copied to get another. Outside its module the object's type stays a name:
//
//     class CGrTexture;                      // defined in the module only
//     using HGrTexture = THandle<CGrTexture>;
//
// Inside, HandleCreate makes an object and HandleGetObject looks into one. Handles may cross threads; what
// the object allows there is its own affair.
#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <utility>

#include "Base/Rtl/Assert.h"

class CHandleObject {
public:
    CHandleObject() = default;
    CHandleObject(const CHandleObject&) = delete;
    CHandleObject& operator=(const CHandleObject&) = delete;
    virtual ~CHandleObject() { ASSERT(!m_refCount); }

    uint32_t GetRefCount() const { return m_refCount; }
    void AddRef() { ++m_refCount; }
    void Release() {
        const uint32_t prevCount = m_refCount--;
        ASSERT(prevCount);
        if (prevCount == 1) delete this;
    }

private:
    std::atomic<uint32_t> m_refCount = 0;
};

// Says that objects of T are also of Base, so that their handles convert where both are only names:
//
//     template <>
//     inline constexpr bool HANDLE_IS_A<CGrGeoset, CGrGeometry> = true;
template <class T, class Base>
inline constexpr bool HANDLE_IS_A = false;

template <class T>
class THandle {
public:
    THandle() = default;
    THandle(std::nullptr_t) {}
    template <class U>
    requires HANDLE_IS_A<U, T> THandle(const THandle<U>& other) : m_object(other.m_object) {
        if (m_object) m_object->AddRef();
    }
    explicit THandle(T* object) : m_object(object) {
        if (m_object) m_object->AddRef();
    }
    THandle(const THandle& other) : m_object(other.m_object) {
        if (m_object) m_object->AddRef();
    }
    THandle(THandle&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    THandle& operator=(THandle other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~THandle() { Close(); }

    void Close() {
        if (CHandleObject* object = std::exchange(m_object, nullptr)) object->Release();
    }
    explicit operator bool() const { return m_object != nullptr; }
    bool operator==(const THandle&) const = default;
    // Tells objects apart, for tables keyed by object.
    const void* GetId() const { return m_object; }

private:
    template <class U>
    friend U* HandleGetObject(const THandle<U>& handle);
    template <class U>
    friend class THandle;

    // The base class, so that handles work where the object's type is only a name.
    CHandleObject* m_object = nullptr;
};

template <class T, class... Args>
THandle<T> HandleCreate(Args&&... args) {
    return THandle<T>(new T(std::forward<Args>(args)...));
}

// Null for a null handle. The object lives as long as some handle does.
template <class T>
T* HandleGetObject(const THandle<T>& handle) {
    return static_cast<T*>(handle.m_object);
}
