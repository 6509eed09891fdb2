#include "modelwriter/FigureMotion.h"

#include "modelwriter/ModelShape.h"
#include "modelwriter/SourceLine.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <span>
#include <string_view>

namespace {

constexpr std::string_view JointNames[] = {"body", "chest", "head", "leftarm", "rightarm", "leftleg", "rightleg"};
enum Joint { Body, Chest, Head, LeftArm, RightArm, LeftLeg, RightLeg, JointCount };

using FigurePose = std::array<Vector3, JointCount>;
using PartialPose = std::array<std::optional<Vector3>, JointCount>;

void Merge(FigurePose& pose, const PartialPose& with) {
    for (size_t i = 0; i < JointCount; ++i)
        pose[i] = with[i].value_or(pose[i]);
}

Matrix4x4 TurnAbout(Vector3 place, const Matrix4x4& turn) {
    return Matrix4x4::Translate(place) * turn * Matrix4x4::Translate(-place);
}

// Points by which somebody can stand or lie on the ground.
struct Support {
    FigureMotion::Part part;
    Vector3 place;
};

// Where somebody's joints are when he stands; of each pair the left one.
struct Build {
    Vector3 middle, waist, neck, hip, knee, shoulder, elbow;
    float armsBend; // -1: forwards, 1: backwards, as legs do
    std::span<const Support> supports;
};

constexpr Support PersonSupports[] = {
    {FigureMotion::LeftShin, {-3, 4.5f, -24}},   {FigureMotion::LeftShin, {7, 4.5f, -24}},
    {FigureMotion::RightShin, {-3, -4.5f, -24}}, {FigureMotion::RightShin, {7, -4.5f, -24}},
    {FigureMotion::LeftShin, {4, 4.5f, -6}},     {FigureMotion::RightShin, {4, -4.5f, -6}},
    {FigureMotion::Hips, {-5, 0, 12}},           {FigureMotion::Hips, {5, 0, 12}},
    {FigureMotion::Chest, {-5, 0, 29}},          {FigureMotion::Chest, {6, 0, 29}},
    {FigureMotion::Chest, {0, 10, 29}},          {FigureMotion::Chest, {0, -10, 29}},
    {FigureMotion::Head, {-5, 0, 41}},           {FigureMotion::Head, {5, 0, 41}},
};
constexpr Build Person{{0, 0, 12},    {0, 0, 15},    {0, 0, 35}, {0, 4.5f, 12}, {0, 4.5f, -6},
                       {0, 9.5f, 32}, {0, 9.5f, 20}, -1,         PersonSupports};

constexpr Support BeastSupports[] = {
    {FigureMotion::LeftShin, {-13, 4.5f, -24}},
    {FigureMotion::RightShin, {-13, -4.5f, -24}},
    {FigureMotion::LeftForearm, {12, 4.5f, -24}},
    {FigureMotion::RightForearm, {12, -4.5f, -24}},
    {FigureMotion::Hips, {-12, 0, -6}},
    {FigureMotion::Hips, {-12, 5.5f, 0}},
    {FigureMotion::Hips, {-12, -5.5f, 0}},
    {FigureMotion::Chest, {8, 0, -7}},
    {FigureMotion::Chest, {8, 6, 0}},
    {FigureMotion::Chest, {8, -6, 0}},
    {FigureMotion::Head, {20, 0, 7}},
};
constexpr Build Beast{{-10, 0, 0},    {-3, 0, 1},         {14, 0, 5}, {-13, 4.5f, -2}, {-14, 4.5f, -12},
                      {11, 4.5f, -2}, {10.5f, 4.5f, -12}, 1,          BeastSupports};

FigureMotion::Frame Place(const FigurePose& pose, const Build& build) {
    constexpr float Ground = -24;
    const auto turn = [&](Joint joint) { return TurnMatrix(pose[joint].x, pose[joint].y, pose[joint].z); };
    const auto limb = [&](const Matrix4x4& body, Joint joint, Vector3 root, Vector3 bend, float side, float way) {
        const Vector3 angles = pose[joint];
        root.y *= side;
        bend.y *= side;
        const Matrix4x4 upper = body * TurnAbout(root, TurnMatrix(0, -angles.x, 0) * TurnMatrix(0, 0, angles.y * side));
        return std::array{upper, upper * TurnAbout(bend, TurnMatrix(0, angles.z * way, 0))};
    };
    FigureMotion::Frame parts;
    parts[FigureMotion::Hips] = TurnAbout(build.middle, turn(Body));
    parts[FigureMotion::Chest] = parts[FigureMotion::Hips] * TurnAbout(build.waist, turn(Joint::Chest));
    parts[FigureMotion::Head] = parts[FigureMotion::Chest] * TurnAbout(build.neck, turn(Joint::Head));
    const Matrix4x4 &hips = parts[FigureMotion::Hips], &chest = parts[FigureMotion::Chest];
    const auto put = [&](FigureMotion::Part first, const std::array<Matrix4x4, 2>& places) {
        std::ranges::copy(places, parts.begin() + first);
    };
    put(FigureMotion::LeftArm, limb(chest, Joint::LeftArm, build.shoulder, build.elbow, 1, build.armsBend));
    put(FigureMotion::RightArm, limb(chest, Joint::RightArm, build.shoulder, build.elbow, -1, build.armsBend));
    put(FigureMotion::LeftThigh, limb(hips, LeftLeg, build.hip, build.knee, 1, 1));
    put(FigureMotion::RightThigh, limb(hips, RightLeg, build.hip, build.knee, -1, 1));

    float lowest = 1000;
    for (const Support& support : build.supports)
        lowest = std::min(lowest, parts[support.part].TransformPoint(support.place).z);
    for (Matrix4x4& part : parts)
        part = Matrix4x4::Translate({0, 0, Ground - lowest}) * part;
    return parts;
}

class FigureReader {
public:
    void Read(const SourceLine& line) {
        const std::string& command = line.Word(0);
        if (command == "pose") AddPose(line);
        else if (command == "move") ReadMove(line);
        else if (command == "figure" || command == "beast") {
            DrawnFigure& figure = figures[static_cast<int>(line.Number(1))];
            if (command == "beast") figure.build = &Beast;
            frames = &figure.poses;
        } else ReadFrames(line);
    }

    Figures TakeFigures() const {
        Figures result;
        for (const auto& [number, figure] : figures) {
            std::vector<FigureMotion::Frame> places;
            for (const FigurePose& pose : figure.poses)
                places.push_back(Place(pose, *figure.build));
            result.emplace(number, FigureMotion(std::move(places)));
        }
        return result;
    }

private:
    struct DrawnFigure {
        const Build* build = &Person;
        std::vector<FigurePose> poses; // by frame
    };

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
            pose =
                At(move->second, static_cast<float>(frame - from) / static_cast<float>(std::max<size_t>(to - from, 1)));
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
    std::map<int, DrawnFigure> figures;
    std::vector<FigurePose>* frames = nullptr;
    FigurePose first{};
};

} // namespace

Figures ReadFigures(const std::filesystem::path& file) {
    FigureReader reader;
    for (const SourceLine& line : SourceLine::ReadAll(file))
        reader.Read(line);
    return reader.TakeFigures();
}
