#include "render/post/BlurEffect.h"

#include "foundation/Unbuilt.h"

void BlurEffect::BlurOnUpdate(int32_t) {
    Unbuilt("BlurEffect::BlurOnUpdate");
}
void BlurEffect::PresentPausedFrame() {
    Unbuilt("BlurEffect::PresentPausedFrame");
}
