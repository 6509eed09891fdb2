#include "modelwriter/FigureMotion.h"

#include "modelwriter/ModelShape.h"
#include "modelwriter/SourceLine.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>

namespace {

constexpr std::string_view JointNames[] = {"body", "chest", "head", "leftarm", "rightarm", "leftleg", "rightleg"};
enum Joint { Body, Chest, Head, LeftArm, RightArm, LeftLeg, RightLeg, JointCount };

using FigurePose = std::array<Vector3, JointCount>;
using PartialPose = std::array<std::optional<Vector3>, JointCount>;

void Merge(FigurePose& pose, const PartialPose& with) {
    for (size_t i = 0; i < JointCount; ++i) pose[i] = with[i].value_or(pose[i]);
}

Matrix4x4 TurnAbout(Vector3 place, const Matrix4x4& turn) {
    return Matrix4x4::Translate(place) * turn * Matrix4x4::Translate(-place);
}

// Points by which a figure can lie on the ground.
struct Support {
    FigureMotion::Part part;
    Vector3 place;
};
constexpr Support Supports[] = {
    {FigureMotion::LeftShin, {-3, 4.5f, -24}},   {FigureMotion::LeftShin, {7, 4.5f, -24}},
    {FigureMotion::RightShin, {-3, -4.5f, -24}}, {FigureMotion::RightShin, {7, -4.5f, -24}},
    {FigureMotion::LeftShin, {4, 4.5f, -6}},     {FigureMotion::RightShin, {4, -4.5f, -6}},
    {FigureMotion::Hips, {-5, 0, 12}},           {FigureMotion::Hips, {5, 0, 12}},
    {FigureMotion::Chest, {-5, 0, 29}},          {FigureMotion::Chest, {6, 0, 29}},
    {FigureMotion::Chest, {0, 10, 29}},          {FigureMotion::Chest, {0, -10, 29}},
    {FigureMotion::Head, {-5, 0, 41}},           {FigureMotion::Head, {5, 0, 41}},
};

FigureMotion::Frame Place(const FigurePose& pose) {
    constexpr Vector3 hip{0, 4.5f, 12}, knee{0, 4.5f, -6}, shoulder{0, 9.5f, 32}, elbow{0, 9.5f, 20};
    constexpr Vector3 middle{0, 0, 12}, waist{0, 0, 15}, neck{0, 0, 35};
    constexpr float Ground = -24;
    const auto turn = [&](Joint joint) { return TurnMatrix(pose[joint].x, pose[joint].y, pose[joint].z); };
    // Arms bend forward, legs backward.
    const auto limb = [&](const Matrix4x4& body, Joint joint, Vector3 root, Vector3 bend, float side, float way) {
        const Vector3 angles = pose[joint];
        root.y *= side;
        bend.y *= side;
        const Matrix4x4 upper = body * TurnAbout(root, TurnMatrix(0, -angles.x, 0) * TurnMatrix(0, 0, angles.y * side));
        return std::array{upper, upper * TurnAbout(bend, TurnMatrix(0, angles.z * way, 0))};
    };
    FigureMotion::Frame parts;
    using enum FigureMotion::Part;
    parts[FigureMotion::Hips] = TurnAbout(middle, turn(Body));
    parts[FigureMotion::Chest] = parts[FigureMotion::Hips] * TurnAbout(waist, turn(Joint::Chest));
    parts[FigureMotion::Head] = parts[FigureMotion::Chest] * TurnAbout(neck, turn(Joint::Head));
    const Matrix4x4 &hips = parts[FigureMotion::Hips], &chest = parts[FigureMotion::Chest];
    const auto put = [&](FigureMotion::Part first, const std::array<Matrix4x4, 2>& places) {
        std::ranges::copy(places, parts.begin() + first);
    };
    put(FigureMotion::LeftArm, limb(chest, Joint::LeftArm, shoulder, elbow, 1, -1));
    put(FigureMotion::RightArm, limb(chest, Joint::RightArm, shoulder, elbow, -1, -1));
    put(FigureMotion::LeftThigh, limb(hips, LeftLeg, hip, knee, 1, 1));
    put(FigureMotion::RightThigh, limb(hips, RightLeg, hip, knee, -1, 1));

    float lowest = 1000;
    for (const Support& support : Supports)
        lowest = std::min(lowest, parts[support.part].TransformPoint(support.place).z);
    for (Matrix4x4& part : parts) part = Matrix4x4::Translate({0, 0, Ground - lowest}) * part;
    return parts;
}

class FigureReader {
public:
    void Read(const SourceLine& line) {
        const std::string& command = line.Word(0);
        if (command == "pose") AddPose(line);
        else if (command == "move") ReadMove(line);
        else if (command == "figure") frames = &figures[static_cast<int>(line.Number(1))];
        else ReadFrames(line);
    }

    Figures TakeFigures() const {
        Figures result;
        for (const auto& [number, poseOfFrame] : figures) {
            std::vector<FigureMotion::Frame> places;
            for (const FigurePose& pose : poseOfFrame) places.push_back(Place(pose));
            result.emplace(number, FigureMotion(std::move(places)));
        }
        return result;
    }

private:
    void AddPose(const SourceLine& line) {
        PartialPose& pose = poses[line.Word(1)];
        for (size_t i = 2; i < line.WordCount(); i += 4) {
            const auto* name = std::ranges::find(JointNames, line.Word(i));
            if (name == std::end(JointNames)) line.Fail("a figure has no " + line.Word(i));
            pose[name - JointNames] = line.Point(i + 1);
        }
        if (poses.size() == 1) Merge(first, pose);
    }

    const PartialPose& FindPose(const SourceLine& line, size_t word) const {
        const auto found = poses.find(line.Word(word));
        if (found == poses.end()) line.Fail("there is no pose " + line.Word(word));
        return found->second;
    }

    void ReadMove(const SourceLine& line) {
        std::vector<FigurePose>& steps = moves[line.Word(1)];
        for (size_t i = 2; i < line.WordCount(); ++i) {
            FigurePose& step = steps.emplace_back(first);
            Merge(step, FindPose(line, i));
        }
    }

    void ReadFrames(const SourceLine& line) {
        if (!frames) line.Fail("whose frames are these?");
        const auto from = static_cast<size_t>(line.Number(0)), to = static_cast<size_t>(line.Number(1));
        const auto move = moves.find(line.Word(2));
        if (move == moves.end()) line.Fail("there is no move " + line.Word(2));
        if (frames->size() <= to) frames->resize(to + 1, first);
        for (size_t frame = from; frame <= to; ++frame) {
            FigurePose& pose = (*frames)[frame];
            pose = At(move->second, static_cast<float>(frame - from) / static_cast<float>(std::max<size_t>(to - from, 1)));
            if (line.WordCount() > 3) Merge(pose, FindPose(line, 3));
        }
    }

    static FigurePose At(const std::vector<FigurePose>& steps, float progress) {
        const float place = progress * static_cast<float>(steps.size() - 1);
        const auto before = static_cast<size_t>(place), after = std::min(before + 1, steps.size() - 1);
        const float share = place - std::floor(place);
        FigurePose pose;
        for (size_t i = 0; i < JointCount; ++i)
            pose[i] = steps[before][i] + (steps[after][i] - steps[before][i]) * share;
        return pose;
    }

    std::map<std::string, PartialPose> poses;
    std::map<std::string, std::vector<FigurePose>> moves;
    std::map<int, std::vector<FigurePose>> figures;
    std::vector<FigurePose>* frames = nullptr;
    FigurePose first{};
};

} // namespace

Figures ReadFigures(const std::filesystem::path& file) {
    FigureReader reader;
    for (const SourceLine& line : SourceLine::ReadAll(file)) reader.Read(line);
    return reader.TakeFigures();
}
