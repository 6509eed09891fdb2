#pragma once

#include "engine/drawing/Picture.h"

#include <map>
#include <string>
#include <vector>

struct ModelSource;

// Draws models without the game's renderer: for icons, and to see what a text of models has become.
struct ModelPicture {
    int size = 128;
    float yaw = 125, pitch = 25; // how the models are turned; from 0 they look at the viewer
    int frame = 0;
    int fittedFrame = -1; // the pose that fills the picture, so that several ones fit together; -1: the drawn one

    using Skins = std::map<std::string, engine::Picture>; // by name

    // All in one picture, as large as fits, before nothing. Of what somebody wears only that is seen: he himself, the
    // `wearer`, is as large as fits then, and hides what is behind him.
    engine::Picture Draw(const std::vector<const ModelSource*>& models, const Skins& skins,
                         const std::vector<const ModelSource*>& wearer = {}) const;
};
