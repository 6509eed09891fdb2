#include "modelwriter/FigureMotion.h"

#include "characters/gunners/GunnerKind.h"
#include "characters/sidearm/SidearmKind.h"
#include "entities/KindTable.h"
#include "modelwriter/ModelShape.h"
#include "sourcetext/SourceLine.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <span>
#include <string_view>

namespace {

constexpr std::string_view JointNames[] = {"body",    "chest",    "head", "leftarm", "rightarm",
                                           "leftleg", "rightleg", "held", "aimed",   "grip"};
enum Joint { Body, Chest, Head, LeftArm, RightArm, LeftLeg, RightLeg, Held, Aimed, Grip, JointCount };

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

// Of a person who stands; the left ones.
constexpr Vector3 Shoulder{0, 9.5f, 32}, Elbow{0, 9.5f, 20}, Palm{0.5f, 9.5f, 8.6f};

constexpr Support PersonSupports[] = {
    {FigureMotion::LeftShin, {-3, 4.5f, -24}},   {FigureMotion::LeftShin, {7, 4.5f, -24}},
    {FigureMotion::RightShin, {-3, -4.5f, -24}}, {FigureMotion::RightShin, {7, -4.5f, -24}},
    {FigureMotion::LeftShin, {4, 4.5f, -6}},     {FigureMotion::RightShin, {4, -4.5f, -6}},
    {FigureMotion::Hips, {-5, 0, 12}},           {FigureMotion::Hips, {5, 0, 12}},
    {FigureMotion::Chest, {-5, 0, 29}},          {FigureMotion::Chest, {6, 0, 29}},
    {FigureMotion::Chest, {0, 10, 29}},          {FigureMotion::Chest, {0, -10, 29}},
    {FigureMotion::Head, {-5, 0, 41}},           {FigureMotion::Head, {5, 0, 41}},
};
constexpr Build Person{{0, 0, 12}, {0, 0, 15}, {0, 0, 35}, {0, 4.5f, 12}, {0, 4.5f, -6},
                       Shoulder,   Elbow,      -1,         PersonSupports};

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

Vector3 OnTheRight(Vector3 place) {
    return {place.x, -place.y, place.z};
}

// Turns a limb that hangs down so that it points along `way` and bends about `hinge`.
Matrix4x4 Hang(Vector3 from, Vector3 to, Vector3 way, Vector3 hinge) {
    const Vector3 ahead = Cross(way, hinge);
    const auto column = [](Vector3 v) { return Vector4{v.x, v.y, v.z, 0}; };
    return Matrix4x4::Translate(to) * Matrix4x4::FromColumns(column(ahead), column(hinge), column(-way), {0, 0, 0, 1}) *
           Matrix4x4::Translate(-from);
}

// Bends an arm so that its palm comes to a place, wholly (1) or on its way there. The elbow stays low and outside.
void Reach(FigureMotion::Frame& parts, bool isLeft, Vector3 place, float share) {
    const Vector3 shoulder = isLeft ? Shoulder : OnTheRight(Shoulder), elbow = isLeft ? Elbow : OnTheRight(Elbow),
                  palm = isLeft ? Palm : OnTheRight(Palm);
    constexpr float upper = Shoulder.z - Elbow.z, lower = Elbow.z - Palm.z;
    Matrix4x4 &arm = parts[isLeft ? FigureMotion::LeftArm : FigureMotion::RightArm],
              &forearm = parts[isLeft ? FigureMotion::LeftForearm : FigureMotion::RightForearm];
    const Matrix4x4& chest = parts[FigureMotion::Chest];

    const Vector3 from = chest.TransformPoint(shoulder), free = forearm.TransformPoint(palm),
                  way = free + (place - free) * share - from, ahead = Normalized(way);
    const float distance = std::clamp(Length(way), 2.0f, upper + lower - 0.1f);
    const float along = (upper * upper - lower * lower + distance * distance) / (2 * distance);
    const Vector3 outward = chest.TransformDirection({-0.3f, isLeft ? 0.7f : -0.7f, -1}),
                  aside = Normalized(outward - ahead * Dot(outward, ahead));
    const Vector3 bend = from + ahead * along + aside * std::sqrt(std::max(upper * upper - along * along, 0.0f));
    const Vector3 hinge = Normalized(Cross(ahead, aside));
    arm = Hang(shoulder, from, Normalized(bend - from), hinge);
    forearm = Hang(elbow, bend, Normalized(from + ahead * distance - bend), hinge);
}

// The right hand holds a weapon before the chest or lets it hang, the left one supports it.
void HoldWeapon(FigureMotion::Frame& parts, const FigurePose& pose) {
    const Vector3 palm = OnTheRight(Palm), held = pose[Held], aimed = pose[Aimed], grip = pose[Grip];
    const Matrix4x4 &chest = parts[FigureMotion::Chest], &forearm = parts[FigureMotion::RightForearm];
    Matrix4x4& hand = parts[FigureMotion::RightHand];
    if (SqrLength(held) > 0) {
        Reach(parts, false, chest.TransformPoint(held), 1);
        constexpr float raised = -90; // or it would point at the ground, as the arm hangs
        hand = chest * TurnMatrix(aimed.x, aimed.y, aimed.z) * TurnMatrix(0, raised, 0);
        hand = Matrix4x4::Translate(forearm.TransformPoint(palm) - hand.TransformPoint(palm)) * hand;
    } else hand = forearm;
    if (grip.x > 0) Reach(parts, true, hand.TransformPoint(palm + Vector3{1, 0, -grip.y}), grip.x);
}

FigureMotion::Frame Place(const FigurePose& pose, const Build& build) {
    constexpr float ground = -24;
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
    HoldWeapon(parts, pose);
    put(FigureMotion::LeftThigh, limb(hips, LeftLeg, build.hip, build.knee, 1, 1));
    put(FigureMotion::RightThigh, limb(hips, RightLeg, build.hip, build.knee, -1, 1));

    float lowest = 1000;
    for (const Support& support : build.supports)
        lowest = std::min(lowest, parts[support.part].TransformPoint(support.place).z);
    for (Matrix4x4& part : parts)
        part = Matrix4x4::Translate({0, 0, ground - lowest}) * part;
    return parts;
}

struct DrawnMove {
    std::vector<FigurePose> steps;
    bool isClosed = false; // ends as it begins, and can go on
};

// How far the character of that kind goes on each frame of a move; empty when it stays where it is.
std::vector<float> DistancesOf(const std::string& kind, int firstFrame, int lastFrame) {
    const CharacterKind* const armed[] = {&ThugKind.character,    &GuardKind.character, &BruiserKind.character,
                                          &SoldierKind.character, &ScoutKind.character, &TrooperKind.character};
    const auto found =
        std::ranges::find(armed, kind, [](const CharacterKind* row) { return FindKind(row->kind)->name; });
    if (found == std::end(armed)) return {};
    for (const AnimationMove& move : (*found)->moves.Moves()) {
        if (move.firstFrame != firstFrame || move.lastFrame != lastFrame) continue;
        std::vector<float> distances;
        for (const AnimationFrame& frame : move.frames)
            distances.push_back(std::fabs(frame.distance));
        return distances;
    }
    return {};
}

// How far through a move its frames are. Who walks has come as far with the feet as the ground has passed below, so
// that they don't slide.
std::vector<float> ProgressOf(const std::string& kind, const DrawnMove& move, int firstFrame, int lastFrame) {
    const int count = lastFrame - firstFrame + 1;
    std::vector<float> progress, distances = DistancesOf(kind, firstFrame, lastFrame);
    const float way = std::accumulate(distances.begin(), distances.end(), 0.0f);
    float gone = 0;
    for (int i = 0; i < count; ++i) {
        if (!move.isClosed) progress.push_back(static_cast<float>(i) / static_cast<float>(std::max(count - 1, 1)));
        else if (way < 1) progress.push_back(static_cast<float>(i) / static_cast<float>(count));
        else progress.push_back(std::min((gone += distances[i]) / way, 1.0f));
    }
    return progress;
}

class FigureReader {
public:
    void Read(const SourceLine& line) {
        const std::string& command = line.Word(0);
        if (command == "pose") AddPose(line);
        else if (command == "move") ReadMove(line);
        else if (command == "figure" || command == "beast") {
            kind = line.Word(1);
            if (command == "beast") figures[kind].build = &Beast;
        } else ReadFrames(line);
    }

    Figures TakeFigures() const {
        Figures result;
        for (const auto& [name, figure] : figures) {
            std::vector<FigureMotion::Frame> places;
            for (const FigurePose& pose : figure.poses)
                places.push_back(Place(pose, *figure.build));
            result.emplace(name, FigureMotion(std::move(places)));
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
        DrawnMove& move = moves[line.Word(1)];
        for (size_t i = 2; i < line.WordCount(); ++i) {
            FigurePose& step = move.steps.emplace_back(first);
            Merge(step, FindPose(line, i));
        }
        move.isClosed = line.Word(2) == line.Word(line.WordCount() - 1);
    }

    void ReadFrames(const SourceLine& line) {
        if (kind.empty()) line.Fail("whose frames are these?");
        const int from = static_cast<int>(line.Number(0)), to = static_cast<int>(line.Number(1));
        const auto move = moves.find(line.Word(2));
        if (move == moves.end()) line.Fail("there is no move " + line.Word(2));
        std::vector<FigurePose>& frames = figures[kind].poses;
        frames.resize(std::max(frames.size(), static_cast<size_t>(to) + 1), first);
        const std::vector<float> progress = ProgressOf(kind, move->second, from, to);
        for (size_t i = 0; i < progress.size(); ++i) {
            FigurePose& pose = frames[from + i];
            pose = At(move->second.steps, progress[i]);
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
    std::map<std::string, DrawnMove> moves;
    std::map<std::string, DrawnFigure> figures;
    std::string kind; // whose frames are being read
    FigurePose first{};
};

} // namespace

Figures ReadFigures(const std::filesystem::path& file) {
    FigureReader reader;
    for (const SourceLine& line : SourceLine::ReadAll(file))
        reader.Read(line);
    return reader.TakeFigures();
}
