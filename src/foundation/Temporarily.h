#pragma once

#include <utility>

// Gives a place another value until the end of the block.
template <class T> class Temporarily {
public:
    Temporarily(T& place, T value) : place(place), old(std::exchange(place, value)) {}
    ~Temporarily() { place = old; }
    Temporarily(const Temporarily&) = delete;
    Temporarily& operator=(const Temporarily&) = delete;

private:
    T& place;
    const T old;
};
