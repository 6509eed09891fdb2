#include "assets/ModelFile.h"

#include "foundation/Unbuilt.h"

const ModelFrame* ModelFile::GetFrame(int32_t, int32_t) const {
    return Unbuilt<const ModelFrame*>("ModelFile::GetFrame");
}
