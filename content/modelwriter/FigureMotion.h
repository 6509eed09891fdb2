#pragma once

#include "foundation/Matrix4x4.h"

#include <array>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

// How a figure holds its limbs in each frame. Upright, its feet stand at -24, its hips are at 12 and its shoulders at
// 32, and its arms hang down; a beast stands along x. Whatever they do, they rest on the ground.
class FigureMotion {
public:
    // The parts of its models.
    enum Part {
        Hips,
        Chest,
        Head,
        LeftArm,
        LeftForearm,
        RightArm,
        RightForearm,
        LeftThigh,
        LeftShin,
        RightThigh,
        RightShin,
        RightHand, // with what it holds
        LeftHand,
        RightFingers,
        LeftFingers,
        RightFingertips,
        LeftFingertips,
        RightThumb,
        LeftThumb,
        LeftFoot,
        RightFoot,
        ShutEyes, // masks, which lie within the head unless they are shown
        OpenMouth,
        DrawnBrows,
        PartCount
    };
    static constexpr float MaskDepth = 0.45f;
    using Frame = std::array<Matrix4x4, PartCount>;

    explicit FigureMotion(std::vector<Frame> frames) : frames(std::move(frames)) {}

    int FrameCount() const { return static_cast<int>(frames.size()); }
    const Matrix4x4& Pose(int part, int frame) const { return frames.at(frame).at(part); }

private:
    std::vector<Frame> frames;
};

using Figures = std::map<std::string, FigureMotion>; // by the kind of character

// From a text that content/sources/models/README.md explains.
Figures ReadFigures(const std::filesystem::path& file);
