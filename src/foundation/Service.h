#pragma once

#include <cassert>
#include <memory>
#include <utility>

// Where the one object of a class is that the whole game uses, while there is one. The headers of such classes end with
// a short name for it: `Damage()`, `Sound()`.
template <class T> inline T* service = nullptr;

// For those who run only while there is one.
template <class T> T& The() {
    assert(service<T>);
    return *service<T>;
}

// Owns such an object and makes it known.
template <class T> class Service {
public:
    template <class... Arguments>
    explicit Service(Arguments&&... arguments) : object(std::make_unique<T>(std::forward<Arguments>(arguments)...)) {
        service<T> = object.get();
    }
    ~Service() {
        object.reset();
        service<T> = nullptr;
    }
    Service(const Service&) = delete;
    Service& operator=(const Service&) = delete;

    T& operator*() const { return *object; }
    T* operator->() const { return object.get(); }

private:
    std::unique_ptr<T> object;
};
