/*
 * Converts angles: 90 degrees across at aspect 2 give about 53.13.
 */
#include "engine/Camera.h"

#include <cmath>

namespace engine {

float Camera::HorizontalToVerticalFieldOfView(float degrees, float aspect) {
    return 2 * std::atan(std::tan(degrees * 0.017453292f / 2) / aspect) * 57.29578f;
}

} // namespace engine
