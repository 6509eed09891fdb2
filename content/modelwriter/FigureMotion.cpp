/*
 * Reads a text of poses, moves and figures and works out where each part of a figure is in each
 * frame. FigureReader collects named poses, strings them into moves and spreads a move over a
 * range of frames, with ProgressOf setting the pace and At blending between steps. Once all lines
 * are read, Place turns each blended pose into one matrix for each part. These matrices carry
 * points of the standing model to their posed places, so joints are written in standing
 * coordinates throughout. Poses, moves and figures must come before the lines that name them.
 */
#include "modelwriter/FigureMotion.h"

#include "entities/KindTable.h"
#include "foundation/AnimationMove.h"
#include "modelwriter/HandShape.h"
#include "sourcetext/SourceLine.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <span>
#include <string_view>

namespace {

// In the order of Joint, since AddPose uses the position of a name as the joint. Holding has no
// name here because it is derived from held.
constexpr std::string_view JointNames[] = {"body",     "chest",     "head",    "leftarm",  "rightarm",
                                           "lefthand", "righthand", "leftleg", "rightleg", "held",
                                           "aimed",    "grip",      "face"};
// clang-format off
enum Joint {
    // Three numbers each. Limbs: swing forwards, swing sideways, bend of elbow or knee. Hands:
    // closing of the fingers, inward turn of the forearm, turn at the wrist. Held is a place
    // before the chest and Aimed its angles. Grip: share of the reach, distance along the weapon,
    // and above 0 for a hand below it. Face: shut eyes above 0 or drawn brows below, open mouth,
    // speech.
    Body, Chest, Head, LeftArm, RightArm, LeftHand, RightHand, LeftLeg, RightLeg, Held, Aimed, Grip, Face,
    Holding, // 1 with a place for what is held
    JointCount
};
// clang-format on

using FigurePose = std::array<Vector3, JointCount>;
using PartialPose = std::array<std::optional<Vector3>, JointCount>;

// Joints that the partial pose leaves out keep what they had, so poses can be laid over one
// another.
void Merge(FigurePose& pose, const PartialPose& with) {
    for (size_t i = 0; i < JointCount; ++i)
        pose[i] = with[i].value_or(pose[i]);
}

// The place itself stays where it is: it goes to the origin, turns there and comes back.
Matrix4x4 TurnAbout(Vector3 place, const Matrix4x4& turn) {
    return Matrix4x4::Translate(place) * turn * Matrix4x4::Translate(-place);
}

// Points by which somebody can stand or lie on the ground.
struct Support {
    FigureMotion::Part part;
    // Where the point is on the standing model; the matrix of its part carries it along.
    Vector3 place;
};

// Where somebody's joints are when he stands; of each pair the left one.
struct Build {
    Vector3 middle, waist, neck, hip, knee, shoulder, elbow;
    float armsBend; // -1: forwards, 1: backwards, as legs do
    std::span<const Support> supports;
};

// Of a person who stands; the left ones.
constexpr Vector3 Shoulder{0, 8.6f, 32}, Elbow{0, 8.6f, 20}, Ankle{-0.3f, 4.5f, -19.5f};

constexpr Support PersonSupports[] = {
    {FigureMotion::LeftFoot, {-3, 4.5f, -24}},   {FigureMotion::LeftFoot, {7, 4.5f, -24}},
    {FigureMotion::RightFoot, {-3, -4.5f, -24}}, {FigureMotion::RightFoot, {7, -4.5f, -24}},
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

// Turns a limb that hangs down so that it points along `way` and bends about `hinge`.
Matrix4x4 Hang(Vector3 from, Vector3 to, Vector3 way, Vector3 hinge) {
    // Standing down along -z becomes way, y becomes hinge and x becomes their cross product. Way
    // (0, 0, -1) with hinge (0, 1, 0) turns nothing. Both must have length 1 and be at right
    // angles, or the limb would be distorted.
    const Vector3 ahead = Cross(way, hinge);
    const auto column = [](Vector3 v) { return Vector4{v.x, v.y, v.z, 0}; };
    return Matrix4x4::Translate(to) * Matrix4x4::FromColumns(column(ahead), column(hinge), column(-way), {0, 0, 0, 1}) *
           Matrix4x4::Translate(-from);
}

struct Arm {
    float side; // 1: left, -1: right
    // The forearm must follow the upper arm in FigureMotion::Part, because Place writes both with
    // one copy.
    Joint limb, hand;
    FigureMotion::Part upper, forearm, palm, fingers, fingertips, thumb;

    // A place of the left arm on this one.
    Vector3 At(Vector3 place) const { return {place.x, place.y * side, place.z}; }
};
constexpr Arm Left{1,
                   Joint::LeftArm,
                   Joint::LeftHand,
                   FigureMotion::LeftArm,
                   FigureMotion::LeftForearm,
                   FigureMotion::LeftHand,
                   FigureMotion::LeftFingers,
                   FigureMotion::LeftFingertips,
                   FigureMotion::LeftThumb};
constexpr Arm Right{-1,
                    Joint::RightArm,
                    Joint::RightHand,
                    FigureMotion::RightArm,
                    FigureMotion::RightForearm,
                    FigureMotion::RightHand,
                    FigureMotion::RightFingers,
                    FigureMotion::RightFingertips,
                    FigureMotion::RightThumb};

// Bends an arm so that its hand is held like this, wholly (1) or on its way there. The elbow stays low and outside.
void Reach(FigureMotion::Frame& parts, const Arm& arm, const Matrix4x4& wanted, float share) {
    const Vector3 shoulder = arm.At(Shoulder), elbow = arm.At(Elbow), wrist = arm.At(HandShape::Wrist);
    constexpr float upper = Shoulder.z - Elbow.z, lower = Elbow.z - HandShape::Wrist.z;
    const Matrix4x4& chest = parts[FigureMotion::Chest];
    Matrix4x4 &forearm = parts[arm.forearm], &hand = parts[arm.palm];

    // The wrist goes in a straight line from where the arm's own pose puts it to where it is
    // wanted. This needs the forearm as it was, so it has to be read before the arm is written
    // anew.
    const Vector3 from = chest.TransformPoint(shoulder), free = forearm.TransformPoint(wrist),
                  way = free + (wanted.TransformPoint(wrist) - free) * share - from, ahead = Normalized(way);
    // Stopping 0.1 short of the full length keeps the elbow a little bent, and a hand wanted too
    // far away is simply not reached.
    const float distance = std::clamp(Length(way), 4.0f, upper + lower - 0.1f);
    // By the law of cosines, how far along the line from shoulder to wrist the elbow lies. With
    // both halves of the arm equally long it would be half the distance.
    const float along = (upper * upper - lower * lower + distance * distance) / (2 * distance);
    // Backwards, outwards and down from the chest, less whatever points along the arm, which
    // leaves the direction in which the elbow sticks out.
    const Vector3 outward = chest.TransformDirection({-0.3f, 0.7f * arm.side, -1}),
                  aside = Normalized(outward - ahead * Dot(outward, ahead));
    // The rest of the upper arm's length goes sideways, by Pythagoras. The max guards the root
    // when the distance is too short for both halves to form a triangle.
    const Vector3 bend = from + ahead * along + aside * std::sqrt(std::max(upper * upper - along * along, 0.0f));
    const Vector3 hinge = Normalized(Cross(ahead, aside));
    parts[arm.upper] = Hang(shoulder, from, Normalized(bend - from), hinge);
    forearm = Hang(elbow, bend, Normalized(from + ahead * distance - bend), hinge);
    // The hand takes its turn from the forearm for the first half of the way and from the goal
    // after that. The next line then moves its wrist to the end of the forearm, so that they stay
    // joined even when the goal is out of reach.
    hand = share < 0.5f ? forearm : wanted;
    hand = Matrix4x4::Translate(forearm.TransformPoint(wrist) - hand.TransformPoint(wrist)) * hand;
}

// The right hand holds a weapon before the chest or lets it hang, the left one supports it.
void HoldWeapon(FigureMotion::Frame& parts, const FigurePose& pose) {
    const Vector3 palm = Right.At(HandShape::Palm), held = pose[Held], aimed = pose[Aimed], grip = pose[Grip];
    const Matrix4x4& chest = parts[FigureMotion::Chest];
    if (pose[Holding].x > 0) {
        constexpr float raised = -90; // or it would point at the ground, as the arm hangs
        // Read from the right: the palm goes to the origin, is turned as the weapon aims, and
        // lands at the held place before the chest.
        Reach(parts, Right,
              chest * Matrix4x4::Translate(held) * TurnMatrix(aimed.x, aimed.y, aimed.z) * TurnMatrix(0, raised, 0) *
                  Matrix4x4::Translate(-palm),
              pose[Holding].x);
    }
    if (grip.x <= 0) return;
    // Around the fingers of the right one, or under the barrel.
    constexpr Vector3 beside{-0.6f, 3.9f, -0.8f}, below{-0.5f, 1.5f, 0};
    const Matrix4x4 across = TurnMatrix(90, 50, 0);
    const bool isBelow = grip.z > 0;
    // The goal hangs on the right hand, so that one must have its final place first. Taking grip.y
    // off z slides the left hand along the weapon, away from the right palm.
    Reach(parts, Left,
          parts[FigureMotion::RightHand] *
              Matrix4x4::Translate(palm + (isBelow ? below : beside) - Vector3{0, 0, grip.y}) *
              (isBelow ? across : Matrix4x4()) * Matrix4x4::Translate(-HandShape::Palm),
          grip.x);
}

void CloseFingers(FigureMotion::Frame& parts, const Arm& arm, float angle) {
    const auto turn = [&](Vector3 joint, float yaw, float roll) {
        return TurnAbout(arm.At(joint), TurnMatrix(-yaw * arm.side, 0, -roll * arm.side));
    };
    const Matrix4x4& hand = parts[arm.palm];
    // The fingertips build on the turned fingers, so their angles add up: at 50 the fingers turn
    // by 50 and the tips by 60 more, 110 from the palm.
    parts[arm.fingers] = hand * turn(HandShape::Knuckles, 0, angle);
    parts[arm.fingertips] = parts[arm.fingers] * turn(HandShape::FingerJoints, 0, 1.2f * angle);
    parts[arm.thumb] = hand * turn(HandShape::ThumbRoot, 0.7f * angle, 0.4f * angle);
}

// Keeps the sole level under a leg held like this, as far as an ankle bends.
Matrix4x4 FlatFoot(Vector3 leg, Vector3 ankle) {
    constexpr float up = 28, down = 12;
    // The hip turns the leg by -x and the knee by +z, so x - z undoes both: a swing of 20 and a
    // bend of 30 need -10. Level means level with the hips, since the body's own turn isn't
    // counted.
    return TurnAbout(ankle, TurnMatrix(0, std::clamp(leg.x - leg.z, -up, down), 0));
}

// The order matters: a part starts from the matrix of the one it hangs on, weapons move the hands
// after the arms have their own pose, and fingers close once the hands are final.
FigureMotion::Frame Place(const FigurePose& pose, const Build& build) {
    constexpr float ground = -24;
    const auto turn = [&](Joint joint) { return TurnMatrix(pose[joint].x, pose[joint].y, pose[joint].z); };
    const auto limb = [&](const Matrix4x4& body, Joint joint, Vector3 root, Vector3 bend, float side, float way,
                          float inward = 0) {
        const Vector3 angles = pose[joint];
        root.y *= side;
        bend.y *= side;
        // Side mirrors places and sideways angles, so equal numbers give mirrored limbs. The lower
        // half starts from the turned upper one and bends about its own joint.
        const Matrix4x4 upper = body * TurnAbout(root, TurnMatrix(0, -angles.x, 0) * TurnMatrix(0, 0, angles.y * side));
        return std::array{upper, upper * TurnAbout(bend, TurnMatrix(-inward * side, angles.z * way, 0))};
    };
    FigureMotion::Frame parts;
    parts[FigureMotion::Hips] = TurnAbout(build.middle, turn(Body));
    parts[FigureMotion::Chest] = parts[FigureMotion::Hips] * TurnAbout(build.waist, turn(Joint::Chest));
    parts[FigureMotion::Head] = parts[FigureMotion::Chest] * TurnAbout(build.neck, turn(Joint::Head));
    // Eyes and brows share one number with opposite signs, so they are not shown together. A mask
    // is either in or out: beyond 0.5 it comes forward by its depth and 0.14 more, before the
    // face.
    for (const auto& [mask, shown] : {std::pair{FigureMotion::ShutEyes, pose[Face].x},
                                      {FigureMotion::DrawnBrows, -pose[Face].x},
                                      {FigureMotion::OpenMouth, pose[Face].y}}) {
        constexpr float forward = FigureMotion::MaskDepth + 0.14f;
        parts[mask] = parts[FigureMotion::Head] * Matrix4x4::Translate({shown > 0.5f ? forward : 0, 0, 0});
    }
    const Matrix4x4 &hips = parts[FigureMotion::Hips], &chest = parts[FigureMotion::Chest];
    const auto put = [&](FigureMotion::Part first, const std::array<Matrix4x4, 2>& places) {
        // Fills two parts that follow one another in FigureMotion::Part, as arm and forearm or
        // thigh and shin do.
        std::ranges::copy(places, parts.begin() + first);
    };
    for (const Arm& arm : {Left, Right}) {
        const Vector3 hand = pose[arm.hand];
        put(arm.upper, limb(chest, arm.limb, build.shoulder, build.elbow, arm.side, build.armsBend, hand.y));
        parts[arm.palm] = parts[arm.forearm] * TurnAbout(arm.At(HandShape::Wrist), TurnMatrix(hand.z * arm.side, 0, 0));
    }
    // Has to come before the fingers, which take their places from the hands, and after the arms,
    // since Reach starts from the forearm as posed.
    HoldWeapon(parts, pose);
    for (const Arm& arm : {Left, Right})
        CloseFingers(parts, arm, pose[arm.hand].x);
    put(FigureMotion::LeftThigh, limb(hips, LeftLeg, build.hip, build.knee, 1, 1));
    put(FigureMotion::RightThigh, limb(hips, RightLeg, build.hip, build.knee, -1, 1));
    parts[FigureMotion::LeftFoot] = parts[FigureMotion::LeftShin] * FlatFoot(pose[LeftLeg], Ankle);
    parts[FigureMotion::RightFoot] =
        parts[FigureMotion::RightShin] * FlatFoot(pose[RightLeg], {Ankle.x, -Ankle.y, Ankle.z});

    float lowest = 1000;
    for (const Support& support : build.supports)
        lowest = std::min(lowest, parts[support.part].TransformPoint(support.place).z);
    // All parts move up or down together until the lowest support is at -24. Standing upright that
    // changes nothing; a lowest point at -5 brings the figure down by 19.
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
    const KindRow* row = FindKindByName(kind);
    if (!row || !row->makers.moves) return {};
    for (const AnimationMove& move : row->makers.moves()) {
        // Only a move with exactly these frames counts. It needs a distance for each of them, as
        // ProgressOf takes them by the same index.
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
        // An open move reaches its last step on its last frame: 5 frames give 0, 0.25, 0.5, 0.75
        // and 1. A closed one stops a frame short, since its end is its beginning: 4 frames give
        // 0, 0.25, 0.5 and 0.75.
        if (!move.isClosed) progress.push_back(static_cast<float>(i) / static_cast<float>(std::max(count - 1, 1)));
        else if (way < 1) progress.push_back(static_cast<float>(i) / static_cast<float>(count));
        else progress.push_back(std::min((gone += distances[i]) / way, 1.0f));
    }
    return progress;
}

// From one value to the next on a smooth way through all of them that never goes beyond any.
float Smoothed(float before, float from, float to, float after, float share) {
    // The slope at a step is the harmonic mean of the changes on both sides, and 0 where the
    // direction turns, which also keeps the divisor from being 0. From 10 to 20, after 0 and
    // before 20, the slopes are 10 and 0, and halfway gives 16.25.
    const auto slope = [](float in, float out) { return in * out <= 0 ? 0 : 2 * in * out / (in + out); };
    const float left = 1 - share;
    return from * (1 + 2 * share) * left * left + to * (3 - 2 * share) * share * share +
           slope(from - before, to - from) * share * left * left - slope(to - from, after - to) * share * share * left;
}

// Eyes blink now and then in a move of so many frames, and lips that speak go by syllables.
void Enliven(Vector3& face, size_t frame, size_t frameCount) {
    constexpr size_t shortest = 19, betweenBlinks = 31, firstBlink = 9, blink = 2;
    constexpr std::string_view syllables = "oo.oo..ooo.oo.oo...";
    // Blinks fall on frames 9 and 10, then 40 and 41 and so on. Adding betweenBlinks first keeps
    // the unsigned difference from wrapping on early frames. Drawn brows, below 0, are left alone.
    if (face.x >= 0 && frameCount >= shortest && (frame + betweenBlinks - firstBlink) % betweenBlinks < blink)
        face.x = 1;
    if (face.z > 0.1f && syllables[frame % syllables.size()] == 'o') face.y = 1;
}

class FigureReader {
public:
    void Read(const SourceLine& line) {
        const std::string& command = line.Word(0);
        if (command == "pose") AddPose(line);
        else if (command == "move") ReadMove(line);
        else if (command == "idle") ReadIdlePose(line);
        else if (command == "figure" || command == "beast" || command == "scenery") {
            // Stays set for the frame lines that follow. Copying another figure comes next,
            // because it replaces the whole entry, and whether it stands about is set after that.
            kind = line.Word(1);
            if (line.WordCount() > 2) MoveLike(line);
            figures[kind].standsAbout = command == "figure";
            if (command == "beast") figures[kind].build = &Beast;
        } else ReadFrames(line);
    }

    Figures TakeFigures() const {
        Figures result;
        // Done at the end so that idle lines count wherever they stand in the text. Idle poses
        // follow a figure's own frames, so their numbers begin at its frame count.
        for (const auto& [name, figure] : figures) {
            std::vector<FigureMotion::Frame> places;
            for (const FigurePose& pose : figure.poses)
                places.push_back(Place(pose, *figure.build));
            if (figure.standsAbout)
                for (const FigurePose& pose : idlePoses)
                    places.push_back(Place(pose, *figure.build));
            result.emplace(name, FigureMotion(std::move(places)));
        }
        return result;
    }

private:
    struct DrawnFigure {
        const Build* build = &Person;
        std::vector<FigurePose> poses; // by frame
        bool standsAbout = false;      // and has the idle poses behind them
    };

    void AddPose(const SourceLine& line) {
        // A second line with the same name adds to the pose or changes it.
        PartialPose& pose = poses[line.Word(1)];
        // Four words for each joint: its name and three numbers.
        for (size_t i = 2; i < line.WordCount(); i += 4) {
            const auto* name = std::ranges::find(JointNames, line.Word(i));
            if (name == std::end(JointNames)) line.Fail("a figure has no " + line.Word(i));
            pose[name - JointNames] = line.Point(i + 1);
        }
        // A place other than 0 0 0 means something is held there, and 0 0 0 lets go of it. Without
        // held in the pose, Holding is left out too, and Merge keeps the earlier state.
        if (pose[Held]) pose[Holding] = {SqrLength(*pose[Held]) > 0 ? 1.0f : 0.0f, 0, 0};
        // While there is just one pose, it also fills first, the base for steps, idle poses and
        // gaps between frames.
        if (poses.size() == 1) Merge(first, pose);
    }

    const PartialPose& FindPose(const SourceLine& line, size_t word) const {
        const auto found = poses.find(line.Word(word));
        if (found == poses.end()) line.Fail("there is no pose " + line.Word(word));
        return found->second;
    }

    // And what follows it does in its own way.
    void MoveLike(const SourceLine& line) {
        const auto other = figures.find(line.Word(2));
        if (other == figures.end()) line.Fail("there is no figure " + line.Word(2));
        // A full copy of frames and build, so later frame lines change this figure and not the
        // other.
        figures[kind] = other->second;
    }

    void ReadMove(const SourceLine& line) {
        DrawnMove& move = moves[line.Word(1)];
        for (size_t i = 2; i < line.WordCount(); ++i) {
            // Steps start from the first pose, not from the step before, so a joint changed in one
            // step doesn't linger in the next.
            FigurePose& step = move.steps.emplace_back(first);
            Merge(step, FindPose(line, i));
        }
        move.isClosed = line.Word(2) == line.Word(line.WordCount() - 1);
    }

    void ReadIdlePose(const SourceLine& line) {
        for (size_t i = 1; i < line.WordCount(); ++i) {
            FigurePose& pose = idlePoses.emplace_back(first);
            // The first name is the base for the others: idle a b c gives a, then a with b, then a
            // with c.
            Merge(pose, FindPose(line, 1));
            Merge(pose, FindPose(line, i));
        }
    }

    void ReadFrames(const SourceLine& line) {
        if (kind.empty()) line.Fail("whose frames are these?");
        const int from = static_cast<int>(line.Number(0)), to = static_cast<int>(line.Number(1));
        const auto move = moves.find(line.Word(2));
        if (move == moves.end()) line.Fail("there is no move " + line.Word(2));
        std::vector<FigurePose>& frames = figures[kind].poses;
        // Grows but never shrinks, so ranges may come in any order. Frames that no line covers
        // show the first pose.
        frames.resize(std::max(frames.size(), static_cast<size_t>(to) + 1), first);
        const std::vector<float> progress = ProgressOf(kind, move->second, from, to);
        for (size_t i = 0; i < progress.size(); ++i) {
            FigurePose& pose = frames[from + i];
            pose = At(move->second, progress[i]);
            // A pose named after the move is laid over all its frames and holds its joints still.
            if (line.WordCount() > 3) Merge(pose, FindPose(line, 3));
            Enliven(pose[Face], i, progress.size());
        }
    }

    // Legs go evenly, as the ground passes below who walks.
    static FigurePose At(const DrawnMove& move, float progress) {
        const auto last = static_cast<int>(move.steps.size()) - 1;
        // With 5 steps, progress 0.3 is at 1.2: a share of 0.2 from step 1 to step 2. At progress
        // 1 both steps are the last one.
        const float place = progress * static_cast<float>(last);
        const int index = static_cast<int>(place), next = std::min(index + 1, last);
        const float share = place - std::floor(place);
        const auto stepAt = [&](int step) -> const FigurePose& {
            // A closed move has the same pose first and last, so it repeats after last steps: in a
            // b c a, before the first a comes c, and after the last one b. A single step is its
            // own neighbour.
            return move.steps[move.isClosed && last > 0 ? (step + last) % last : std::clamp(step, 0, last)];
        };
        const FigurePose &from = move.steps[index], &to = move.steps[next];
        FigurePose pose;
        for (int joint = 0; joint < JointCount; ++joint) {
            const bool isEven = joint == LeftLeg || joint == RightLeg;
            for (int i = 0; i < 3; ++i)
                pose[joint][i] = isEven ? std::lerp(from[joint][i], to[joint][i], share)
                                        : Smoothed(stepAt(index - 1)[joint][i], from[joint][i], to[joint][i],
                                                   stepAt(next + 1)[joint][i], share);
        }
        // What only one of both poses holds is held there from the beginning.
        const FigurePose& holding = from[Holding].x > 0 ? from : to;
        if (from[Holding].x != to[Holding].x) pose[Held] = holding[Held], pose[Aimed] = holding[Aimed];
        const FigurePose& gripping = from[Grip].x > 0 ? from : to;
        // The share of the reach still blends, so the hand moves over gradually, but its goal is
        // fixed. A blended z would lose the choice between beside and below.
        if (from[Grip].x != to[Grip].x) pose[Grip] = {pose[Grip].x, gripping[Grip].y, gripping[Grip].z};
        return pose;
    }

    std::map<std::string, PartialPose> poses;
    std::map<std::string, DrawnMove> moves;
    std::vector<FigurePose> idlePoses;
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
