/*
 * Follows each hint and piece of news in a level from its beginning to its end and shows its text
 * to the player. LabelUsed compares a used label with the words of the hints and calls Begin or
 * End, which move startTime, readTime and isOver. Touch asks IsSo whether the text holds now and
 * hands over to Tell, which shows it and stamps readTime. The lists of tasks are gathered anew
 * from the entities at every call, so these three fields are the whole state.
 */
#include "world/Hint.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <sstream>
#include <utility>

namespace {

// Splits at white space. An empty text gives an empty list, which for `from` means that the hint
// waits for no label.
std::vector<std::string> WordsOf(std::string_view text) {
    // The braces matter: with parentheses this would declare a function.
    std::istringstream words{std::string(text)};
    return {std::istream_iterator<std::string>(words), {}};
}

bool Contains(const std::vector<std::string>& labels, std::string_view label) {
    return std::ranges::find(labels, label) != labels.end();
}

// True as soon as the boxes touch: one axis on which they lie apart is enough to rule it out.
bool IsInside(const Character& player, const Entity& volume) {
    for (int axis = 0; axis < 3; ++axis)
        if (player.absBoundsMin[axis] > volume.absBoundsMax[axis] ||
            player.absBoundsMax[axis] < volume.absBoundsMin[axis])
            return false;
    return true;
}

} // namespace

// Takes over the delay that Entity has read and leaves 0 there, so that it counts from the
// beginning of the hint.
Hint::Hint(int32_t kind, const MapKeys& keys)
    : Entity(keys), beginnings(WordsOf(keys.Text("from"))), endings(WordsOf(keys.Text("until"))),
      otherEndings(WordsOf(keys.Text("unless"))), lesson(keys.Text("lesson")),
      delayOfBeginning(std::exchange(delay, 0.0f)) {
    constexpr float everywhere = 16000;
    kindId = kind;
    // With a delay of 3 it holds from level time 3. With labels in `from`, startTime stays Never
    // until Begin.
    if (beginnings.empty()) startTime = delayOfBeginning;
    worldFlags |= WorldFlag::Hidden;
    collisionKind = CollisionKind::Trigger;
    answersTouch = true;
    if (model.name.empty()) {
        // Without a model the box reaches so far to all sides that the player touches it wherever
        // he is.
        boundsMax = {everywhere, everywhere, everywhere};
        boundsMin = -boundsMax;
        Collision().LinkEntity(*this);
    } else {
        SetBrushModel(*this, model.name);
    }
}

std::vector<Hint*> Hint::All() {
    std::vector<Hint*> hints;
    // The cast below relies on entities of these two kinds being made as Hint.
    for (int32_t kind : {Kinds::Hint, Kinds::News})
        for (Entity* hint : EntitiesOfKind(kind))
            hints.push_back(static_cast<Hint*>(hint));
    return hints;
}

bool Hint::IsTask() const {
    return kindId == Kinds::Hint && IsRead() && IsSo();
}

bool Hint::IsSo() const {
    constexpr float timeOfNews = 20;
    const float now = Level().levelTime;
    if (isOver || startTime == Never || now < startTime) return false;
    // News that a label began at 100 hold until 120. Hints, and news without `from`, hold until
    // End.
    return kindId == Kinds::Hint || beginnings.empty() || now < startTime + timeOfNews;
}

void Hint::Touch(Entity* other, const Contact&) {
    const float now = Level().levelTime;
    const PlayerCharacter* player = other->AsPlayer();
    // Once read, it is told again only after a positive waitTime: read at 100 with 30, it is
    // silent until 130.
    if (!player || !IsSo() || (IsRead() && (waitTime <= 0 || now < readTime + waitTime))) return;
    if ((spawnOptions & HintOption::ArmedPlayerOnly) && !player->Record().carried.weapon) return;
    // Whatever is held back here leaves readTime alone, so a later touch tries again.
    if (!IsOldNews() || !IsUnderFire(*player)) Tell();
}

// What nobody reads while shots fall.
bool Hint::IsOldNews() const {
    constexpr float justNow = 5;
    const bool hasJustHappened = !beginnings.empty() && Level().levelTime < startTime + justNow;
    return kindId == Kinds::News && !hasJustHappened;
}

void Hint::Tell() const {
    // Copies that haven't begun are stamped too; Begin clears that.
    for (Hint* hint : All()) // it may be written in several places
        if (hint->message == message) hint->readTime = Level().levelTime;
    ShowInHud(News::Hint{message, lesson, (spawnOptions & HintOption::BeforeDanger) != 0});
}

void Hint::LabelUsed(std::string_view label) {
    if (label.empty()) return;
    for (Hint* hint : All())
        if (Contains(hint->endings, label)) hint->End(true);
        else if (Contains(hint->otherEndings, label)) hint->End(false);
        else if (Contains(hint->beginnings, label)) hint->Begin();
}

void Hint::Begin() {
    const bool isAgain = (spawnOptions & HintOption::Again) != 0;
    // A start that is still delayed counts as begun, so a second label doesn't put it off unless
    // Again is set.
    if (isOver || (startTime != Never && !isAgain)) return;
    startTime = Level().levelTime + delayOfBeginning;
    readTime = Never;
}

void Hint::End(bool isDone) {
    if (IsRead()) ShowInHud(News::HintOver{message, isDone});
    startTime = Never;
    // This holds even if it had not begun yet: without Again, no later label can begin it.
    isOver = !(spawnOptions & HintOption::Again);
}

void Hint::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::Hint, startTime, readTime, isOver);
}

std::vector<Hint*> Hint::AllOpen() {
    std::vector<Hint*> open = All();
    std::erase_if(open, [](const Hint* hint) { return !hint->IsTask(); });
    // Copies of one message share their readTime; the stable sort leaves them in the order of All.
    std::ranges::stable_sort(open, std::greater(), &Hint::readTime);
    return open;
}

std::vector<std::string_view> Hint::OpenTasks() {
    std::vector<std::string_view> tasks;
    for (const Hint* hint : AllOpen())
        if (std::ranges::find(tasks, hint->message) == tasks.end()) tasks.push_back(hint->message);
    return tasks;
}

bool Hint::NeedsWeapon() {
    constexpr float inMind = 20;
    const std::vector<std::string_view> tasks = OpenTasks();
    return std::ranges::any_of(All(), [&](const Hint* hint) {
        if (!(hint->spawnOptions & HintOption::NeedsWeapon) || !hint->IsRead() || !hint->IsSo()) return false;
        // Read at 100, it counts until 120, and after that while its message is the latest task.
        return Level().levelTime < hint->readTime + inMind || (!tasks.empty() && tasks.front() == hint->message);
    });
}

void Hint::TellAgain(const Character& player) {
    std::vector<Hint*> ofUse;
    for (Hint* hint : All()) {
        // What has no model is written everywhere, and so not here in particular.
        const bool isWrittenHere = !hint->model.name.empty() && IsInside(player, *hint);
        const bool isStillOfUse = hint->IsTask() || (hint->IsRead() && hint->IsSo() && hint->waitTime > 0);
        if (isWrittenHere && isStillOfUse) ofUse.push_back(hint);
    }
    if (const std::vector<Hint*> tasks = AllOpen(); ofUse.empty() && !tasks.empty()) ofUse.push_back(tasks.front());
    constexpr float stillInMind = 10;
    // Tell stamps the copies as well, so a message that is in the list twice is shown once.
    for (const Hint* hint : ofUse)
        if (Level().levelTime >= hint->readTime + stillInMind) hint->Tell();
}
