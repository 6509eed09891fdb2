/*
 * Plays a film as a chain of camera points, with the player's entity carried along as the camera.
 * Start saves where he stood, EnterPoint shows a point, Think advances it until its time is up,
 * and GoToNextPoint follows the labels until none leads on. ReleasePlayer then gives him back his
 * place, view and weapon. A scheduled Think is what makes a film count as running, and the
 * player's record names the film that holds him.
 */
#include "story/films/Film.h"

#include "assets/ModelCache.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/EntityTable.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "objects/triggers/MapMarkers.h"
#include "story/films/CameraPoint.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/VoiceLineBank.h"

#include <array>
#include <set>
#include <span>
#include <sstream>
#include <utility>

namespace {

// So that nothing is loaded in the middle of a film.
void PreloadModels(const std::string& names) {
    // The names stand in one text, parted by white space; words without a model's ending are
    // passed over.
    std::istringstream words(names);
    for (std::string name; words >> name;)
        if (name.ends_with(".tri") || name.ends_with(".trx")) Models().Load(name);
}

// The player's place was free to walk through meanwhile; who stands in it would be stuck in him for good.
void MakeRoomFor(const PlayerCharacter& player) {
    std::array<Entity*, 16> found{};
    const int32_t count =
        Collision().QueryEntitiesInBox(player.absBoundsMin, player.absBoundsMax, found, SectorListKind::Solid);
    for (Entity* entity : std::span(found).first(static_cast<size_t>(count)))
        if (entity->IsActor() && entity->IsAlive()) FreeFromSolid(*entity);
}

// Where he stood before the film, with his own view.
void PutBack(PlayerCharacter& player) {
    PlayerRecord& record = player.Record();
    const LevelRecord& level = Level();
    record.oldVelocity = {};
    record.viewState.fieldOfView = DisplayOptions().fieldOfView;
    ShowEffect(Effect::Zoom{record.viewState.fieldOfView});

    player.position = record.viewState.moveState.origin = level.positionBeforeFilm;
    record.prevMoveState.origin = player.renderSnapshot.origin = player.position; // or the picture slides there
    player.renderSnapshot.viewOffset = {0, 0, static_cast<float>(player.eyeHeight)};
    player.eulerAngles = level.anglesBeforeFilm;
    // The view comes from lookAngles, which the film's camera never writes. MoveTo changes them
    // when he is to look elsewhere.
    record.viewState.viewAngles = record.lookAngles;
    Collision().LinkEntity(player);
    // Comes last, since it searches the box around the player and he must already stand where he
    // belongs.
    MakeRoomFor(player);
}

// The film ends elsewhere, and so does he.
void MoveTo(const PlayerStart& start) {
    LevelRecord& level = Level();
    // Only the saved place is changed here. ReleasePlayer does the moving, so this has to run
    // before it.
    level.positionBeforeFilm = start.position;
    level.anglesBeforeFilm = Player()->Record().lookAngles = start.eulerAngles;
}

// Wherever he looked before the film, he sees what has happened meanwhile.
void TurnTo(PlayerCharacter& player, const Entity& view) {
    PlayerRecord& record = player.Record();
    // Turns him level, without pitch or roll. It has to follow ReleasePlayer: until then his
    // position is the camera's, and PutBack would overwrite the view.
    record.lookAngles = record.viewState.viewAngles = {0, GameMath::YawToward(player.position, view.position), 0};
}

void RaiseWeapon(PlayerCharacter& player) {
    PlayerBelongings& carried = player.Record().carried;
    if (carried.holsteredWeapon) carried.requestedWeapon = nullptr; // it was on its way down as the film began
    else if (carried.weapon) carried.requestedWeapon = carried.weapon;
    HoldRequestedWeapon(player);
}

} // namespace

Film::Film(int32_t kind, const MapKeys& keys)
    : Entity(keys), fadeSeconds(keys.Float("duration")), storyStep(keys.Text("story_step")) {
    constexpr float opening = 3; // most begin within it, and have a fade of their own
    kindId = kind;
    worldFlags |= WorldFlag::Hidden;
    // A film without a label starts when the player touches its volume. One with a label, or of
    // another kind, waits to be used.
    if (kind == Kinds::Film && label.empty()) {
        collisionKind = CollisionKind::Trigger;
        answersTouch = true;
        SetBrushModel(*this, model.name);
    } else {
        answersUse = true;
    }
    // Applies only to films created in the first second of a level, so that it opens in black.
    if (fadeSeconds != 0 && Level().levelTime < 1) FadeFromBlack(opening);
    PreloadModels(givenName);
}

void Film::FadeFromBlack(float seconds) {
    LevelRecord& level = Level();
    level.fadesToBlack = false;
    level.fadeDuration = seconds;
    level.fadeEndTime = level.levelTime + seconds;
}

void Film::Touch(Entity* other, const Contact&) {
    if (other->isPlayer) Start();
}

void Film::Use(Entity*, Entity*) {
    Start();
}

bool Film::IsRunning() const {
    // Clearing think is therefore enough to stop the film, and restoring it from a save makes the
    // film run again.
    return WillRun<&Film::Think>();
}

CameraPoint* Film::Point() const {
    // The unchecked cast holds because shownPoint is only ever set from a CameraPoint. It gives
    // null while no point has been shown.
    return static_cast<CameraPoint*>(shownPoint.Get());
}

CameraPoint* Film::FindPoint(std::string_view pointLabel) const {
    // A label that leads nowhere or to another kind of entity gives null, which ends the chain.
    return dynamic_cast<CameraPoint*>(World().FindByLabel(pointLabel));
}

void Film::Start() {
    constexpr float firstPointSeconds = 2.5f;
    if (!Player()->IsAlive()) return; // whoever is dead can try again at once
    // Each film starts once. The test for a living player comes first, so that a dead one does not
    // use it up.
    if (std::exchange(hasBegun, true)) return;
    // The other film is run through to its end, so that its story steps still happen and the
    // player is back in his place before TakePlayer saves it.
    if (auto* running = static_cast<Film*>(Player()->Record().film.Get())) running->PlayToEnd();
    if (fadeSeconds != 0) FadeFromBlack(fadeSeconds);
    CameraPoint* first = FindPoint(labels.target);
    if (!first) return;
    ShowInHud(News::FilmBegun{CanBeSkipped()});
    TakePlayer();
    EnterPoint(*first, firstPointSeconds);
}

void Film::TakePlayer() {
    PlayerCharacter& player = *Player();
    LevelRecord& level = Level();
    player.Record().film = this;
    // Has to be saved before EnterPoint, which moves his entity to the camera.
    level.positionBeforeFilm = player.position;
    level.anglesBeforeFilm = player.eulerAngles;
    const bool beginsBlack = fadeSeconds != 0;
    player.Record().viewState.blend = {0, 0, 0, beginsBlack ? 1.0f : 0.0f}; // until the next step works out the fade
    Sound().SetIndoors(false);
    ShowInHud(News::HudShown{false});
    ShowInHud(News::SubtitlesCut{}); // of the fight before it
}

// The order matters: shownPoint is set first because the view and the sound read it, and Enter
// fills the level's film view before it is copied to the player. The story step comes last, when
// the film is already running.
void Film::EnterPoint(CameraPoint& point, float usualSeconds) {
    shownPoint = &point;
    point.Enter();
    // The usual time, 2.5 for the first point and 5 for later ones, counts only if the point has
    // no waitTime of its own.
    pointEndTime = Level().levelTime + point.SecondsShown(usualSeconds);
    ShowPlayerTheView(true);
    StartPointSound();
    ScheduleThink<&Film::Think>(StepSeconds);
    if (!point.storyStep.empty()) Story().Now().PlayStep(*Player(), point.storyStep);
}

void Film::StartPointSound() {
    mustRestartSound = false;
    if (Point()->givenName.empty()) return;
    pointSound =
        Sound().Play(SoundEventCatalogue::FindEvent(Point()->givenName), Point(), {.distance = SoundReach::AtListener});
    VoiceLines().cuePlayer.Start(*Point());
}

void Film::StopPointSound() {
    if (!pointSound) return;
    pointSound->Stop();
    pointSound = nullptr;
    // Reached only when a sound was held, so subtitles from elsewhere are left alone.
    VoiceLines().cuePlayer.Reset(); // nobody reads on what was cut off
}

// His entity stands where the camera is, and sees with its eyes.
void Film::ShowPlayerTheView(bool jumps) const {
    PlayerCharacter& player = *Player();
    PlayerRecord& record = player.Record();
    PlayerViewState& view = record.viewState;
    const LevelRecord& level = Level();
    view.fieldOfView = static_cast<float>(Point()->fieldOfView);
    ShowEffect(Effect::Zoom{view.fieldOfView});

    player.renderSnapshot.origin = player.position;
    player.renderSnapshot.angles = view.viewAngles;
    // After a jump the previous place equals the new one, so the picture does not glide across the
    // level. Otherwise it is the place of the last step, and must be read before the next line
    // overwrites it.
    record.prevMoveState.origin = jumps ? level.filmViewPosition : view.moveState.origin;
    player.position = view.moveState.origin = level.filmViewPosition;
    view.viewAngles = level.filmViewAngles;
    view.viewOffset = CameraPoint::Eye;
    view.kickAngles = {};
    // Set anew at every step, so that neither input nor leftover speed moves him away from the
    // camera.
    view.moveState.moveType = PlayerMoveType::Frozen;
    view.moveState.velocity = player.velocity = {};
    view.heldModel = nullptr;
    player.burning.time = 0;
    if (jumps) ShowEffect(Effect::ViewCut{});
}

void Film::Think() {
    if (mustRestartSound) StartPointSound();
    // Returns without scheduling: GoToNextPoint either enters a point, which schedules the next
    // step itself, or ends the film.
    if (Level().levelTime >= pointEndTime && !MustBeHeardOut()) return GoToNextPoint();
    Point()->Advance();
    ShowPlayerTheView(false);
    ScheduleThink<&Film::Think>(StepSeconds);
}

bool Film::MustBeHeardOut() const {
    // Only the last point waits for its sound to finish. Where another follows, the time alone
    // decides and may cut the sound off.
    const bool speaks =
        pointSound && pointSound->lengthSeconds > 0 && pointSound->GetPlaybackState() == SoundPlaybackState::Playing;
    return speaks && !FindPoint(Point()->labels.target);
}

void Film::EndSoon(float seconds) {
    // Shortens or extends the current point only. Later points still follow, and a sound at the
    // last one can still hold it.
    if (IsRunning()) pointEndTime = Level().levelTime + seconds;
}

void Film::GoToNextPoint() {
    constexpr float laterPointSeconds = 5;
    // Put back before the next point is entered. If a point names itself, it would otherwise save
    // its travelled place as the one to return to.
    Point()->PutBack();
    if (CameraPoint* next = FindPoint(Point()->labels.target)) return EnterPoint(*next, laterPointSeconds);
    // Cleared before the player is released and the last story step is played, so the film no
    // longer counts as running by then.
    think = nullptr;
    thinkDueTime = 0;
    const Entity* view = World().FindByLabel(labels.second);
    const auto* start = dynamic_cast<const PlayerStart*>(view);
    if (start) MoveTo(*start);
    ReleasePlayer();
    // A PlayerStart has already set his angles, so only another kind of entity is turned to.
    if (view && !start) TurnTo(*Player(), *view);
    if (!storyStep.empty()) Story().Now().PlayStep(*Player(), storyStep);
}

void Film::ReleasePlayer() {
    PlayerCharacter& player = *Player();
    PlayerRecord& record = player.Record();
    LevelRecord& level = Level();
    record.film = nullptr;
    record.latchedButtons = 0;
    record.viewState.moveState.flags |= PlayerMoveFlag::JumpLatched; // the key that skips is the one that jumps
    PutBack(player);
    level.fadeEndTime = level.fadeDuration = 0;
    // Use may still reach the film, but hasBegun keeps it from starting again.
    answersTouch = false;

    ShowInHud(News::HudShown{true});
    RaiseWeapon(player);
    ShowInHud(News::FilmEnded{});
}

// Points may form a ring: it ends when one comes again.
void Film::PlayToEnd() {
    std::set<const Entity*> seen;
    while (IsRunning()) {
        StopPointSound();
        // In a ring of A, B, C the second A is not inserted, and the film is aborted there.
        // Without this the loop would not end.
        if (!seen.insert(Point()).second) return Abort();
        GoToNextPoint();
    }
    StopPointSound();
}

bool Film::CanBeSkipped() const {
    return !(spawnOptions & FilmOption::Unskippable);
}

// Ends the film without entering further points, without its final story step and without moving
// to a PlayerStart. It does nothing unless this film holds the player.
void Film::Abort() {
    if (Player()->Record().film != this) return;
    if (Point()) Point()->PutBack();
    StopPointSound();
    think = nullptr;
    thinkDueTime = 0;
    ReleasePlayer();
}

// --- Saves

void Film::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    const CameraPoint* point = Point();
    EntitySaveRecord record{
        .id = SavedRecord::Film,
        .ints = {!hasBegun, NumberOfThink(think), answersTouch, answersUse, Entities().SlotForSave(shownPoint)},
        .floats = {pointEndTime, thinkDueTime}};
    // The point's changing state is kept in the film's record and exists only if a point was
    // shown, so these places must not be read before one is found.
    if (point) {
        record.ints.push_back(Entities().SlotForSave(point->lookTarget));
        record.floats.insert(record.floats.end(), {point->enterTime, point->pace, point->endTime, point->fadeSeconds});
        record.vectors = {point->anglesBefore, point->positionBefore};
    }
    group.AddRecord(std::move(record));
}

// Restores only the film's own values. The point is left to RestoreLinks, which looks up entities
// by their saved slots.
void Film::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord& record = group.FindRecord(SavedRecord::Film);
    hasBegun = record.Int(0) == 0;
    think = ThinkOfNumber(record.Int(1));
    answersTouch = record.Int(2) != 0;
    answersUse = record.Int(3) != 0;
    pointEndTime = record.Float(0);
    thinkDueTime = record.Float(1);
}

void Film::RestoreLinks(const SaveRecordGroup& group) {
    Entity::RestoreLinks(group);
    if (!IsRunning()) return;
    const EntitySaveRecord& record = group.FindRecord(SavedRecord::Film);
    // Set before the point is looked up, because Abort returns at once when the player's record
    // names another film.
    Player()->Record().film = this;
    auto* point = dynamic_cast<CameraPoint*>(World().GetEntity(record.Int(4)));
    if (!point) return Abort();
    shownPoint = point;
    point->lookTarget = World().GetEntity(record.Int(5));
    // The values are written one by one instead of calling Enter, which would reset the pace and
    // the times and save the present place as the one to return to.
    point->enterTime = record.Float(2);
    point->pace = record.Float(3);
    point->endTime = record.Float(4);
    point->fadeSeconds = record.Float(5);
    point->anglesBefore = record.Vector(0);
    point->positionBefore = record.Vector(1);
    // The sound is not started here but by the first Think after loading.
    mustRestartSound = true;
    ShowInHud(News::FilmBegun{CanBeSkipped()});
}
