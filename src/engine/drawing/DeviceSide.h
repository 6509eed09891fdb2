#pragma once

#include <cstdint>
#include <memory>

namespace engine {

// What the drawing device keeps for one of our objects.
struct DeviceObject {
    virtual ~DeviceObject() = default;
};

// The objects that are drawn with keep their data; the device makes its own copy when it first needs one and renews it
// when a version has moved on. The copy goes with the object.
struct DeviceSide {
    std::unique_ptr<DeviceObject> object;
    uint32_t contentVersion = 1;
    uint32_t settingsVersion = 1;
};

} // namespace engine
