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

// Reads them from a text like this:
//
//     pose rest  leftarm 4 8 12  leftleg 0 3 0    how far limbs point forward and outward, and bend, in degrees
//                lefthand 20 30 0                 how far its fingers close, the forearm turns inward, the palm upward
//     pose lying body 0 -90 0                     body, chest and head: turned left, bowed and leant to the right
//     pose aim   held 10 -2 30  aimed 35 0 0      where the right hand holds a weapon, before the chest of somebody
//                grip 1 13 1                      upright, and how that is turned; the left hand is wholly (1) on it,
//                                                 so far before the right one, and below it (1) or beside it (0)
//     pose cry   face 1 1 0                       eyes shut (-1: brows drawn), mouth open, and lips that speak; in long
//                                                 moves all blink who don't frown
//     move fall  rest lying                       poses evenly spread over the frames of a move
//     figure thug
//     0 47 fall                                   what these frames show
//     48 60 rest aim                              and a pose that other limbs keep meanwhile
//     figure poacher thug                         moves like a thug, but for what these frames show
//     930 945 rest aim
//     idle folded sway glance                     all figures end with a frame of this pose, and one for each of the
//                                                 others with it; scenery cook: a figure without them
//     beast rat                                   the same for somebody on four legs; the arms are the front ones
//
// A pose takes what it doesn't say from the first one.
Figures ReadFigures(const std::filesystem::path& file);
