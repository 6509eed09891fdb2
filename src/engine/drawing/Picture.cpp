#include "engine/drawing/Picture.h"

#include "foundation/Log.h"

#include <png.h>

namespace engine {

std::optional<Picture> Picture::Load(const std::string& path) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    Picture picture;
    if (png_image_begin_read_from_file(&image, path.c_str())) {
        image.format = PNG_FORMAT_RGBA;
        picture.width = static_cast<int>(image.width);
        picture.height = static_cast<int>(image.height);
        picture.texels.resize(PNG_IMAGE_SIZE(image));
        if (png_image_finish_read(&image, nullptr, picture.texels.data(), 0, nullptr)) return picture;
    }
    LogWarning("{}: {}", path, image.message);
    png_image_free(&image);
    return {};
}

bool Picture::Save(const std::string& path, bool withAlpha) const {
    std::vector<uint8_t> colours;
    if (!withAlpha) {
        colours.reserve(texels.size() / 4 * 3);
        for (size_t i = 0; i + 3 < texels.size(); i += 4)
            colours.insert(colours.end(), &texels[i], &texels[i] + 3);
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = withAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    const uint8_t* source = withAlpha ? texels.data() : colours.data();
    if (png_image_write_to_file(&image, path.c_str(), 0, source, 0, nullptr)) return true;
    LogWarning("{}: {}", path, image.message);
    return false;
}

} // namespace engine
