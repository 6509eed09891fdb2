/*
 * Makes entities out of the statements that no form claims, and writes the level's own keys into
 * the world. Add creates the entity, then TakeKeys hands each word to the place, the story or the
 * options and keys until none is left. Names are checked against the game's tables on the way, so
 * a wrong one stops the build. The words that the story asks for are gathered at the start and
 * struck off as entities say them; CheckStory therefore makes sense only after the last statement.
 */
#include "levelreader/LevelEntities.h"

#include "combat/items/ItemTable.h"
#include "entities/CharacterNames.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "kinds/OptionWords.h"
#include "objects/triggers/HurtVolumes.h"
#include "sourcetext/SourceError.h"
#include "story/StoryThings.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include <fmt/format.h>

namespace {

// Maps can hold it, and not only the game make it.
bool IsPlaced(std::string_view kindName) {
    const KindRow* kind = FindKindByName(kindName);
    // The row's own name has to match exactly; a row found by any other name is refused.
    return kind && kind->name == kindName && kind->makers.fromBlock;
}

// A key may name something that the game has to know.
void CheckName(const KindRow& kind, std::string_view key, const std::string& name) {
    // An empty name passes, and so does the value of any key that isn't tested below.
    if (name.empty()) return;
    if (key == "item" && !ItemTable::Find(name)) throw std::invalid_argument("no item is named " + name);
    if (key == "cause" && !CauseNamed(name)) throw std::invalid_argument("nobody is hurt by " + name);
    const bool isPerson =
        key == "name" && kind.makers.classes & KindClass::Actor && name != "none"; // one of the locals
    if (isPerson && CharacterNames::Find(name) == Person::Stranger)
        throw std::invalid_argument("src/entities/People.inc knows no " + name);
}

// Leaves one of the words of `grey|red|blue`: who stands elsewhere gets another.
void ChooseWords(std::string& text, Vector3 place) {
    // Depends on the place alone, so each build chooses the same. At 100 20 0 it is (700 + 260) /
    // 16 = 60, and 60 % 3 = 0 leaves `grey` of the three.
    auto dice = static_cast<ptrdiff_t>(std::abs(place.x * 7 + place.y * 13 + place.z * 3) / 16);
    // The number goes up with each group of words, so that a second `grey|red|blue` in the same
    // text gets 61 % 3 = 1, `red`.
    for (size_t bar; (bar = text.find('|')) != text.npos; ++dice) {
        // Without a space in front, rfind gives npos, and adding 1 wraps it to 0, the start of the
        // text. Without one behind, the word ends with the text.
        const size_t start = text.rfind(' ', bar) + 1, end = std::min(text.find(' ', bar), text.size());
        std::string word = text.substr(start, end - start);
        for (auto left = dice % (std::ranges::count(word, '|') + 1); left > 0; --left)
            word.erase(0, word.find('|') + 1);
        text.replace(start, end - start, word.substr(0, word.find('|')));
    }
}

// Unlike in TakeKey, each word has to be an option here; a key with a value is refused.
void TakeOptionsOfPrefab(SourceEntity& entity, const KindRow& kind, const std::string& options) {
    std::istringstream words("none " + options);
    for (std::string word; words >> word;)
        if (!AddOption(entity.keys, kind.kind, word)) throw std::invalid_argument("there is no option named " + word);
}

} // namespace

const LevelForm<LevelEntities> LevelEntities::forms[] = {
    {"world", &LevelEntities::SetWorldKeys},
    {"ways_from", &LevelEntities::AddWayStart},
    {"sky_wall", &LevelEntities::AddSkyWall},
};

LevelEntities::LevelEntities(LevelScene& scene, std::string_view mapName) : scene(scene) {
    // The set holds views and no copies, so the rows' texts have to outlive this object.
    for (const StoryThingRow& thing : StoryThings())
        if (thing.map == mapName) storyWords.insert(thing.word);
}

bool LevelEntities::Read(const LevelStatement& statement, LevelArguments& arguments) {
    return ReadForm<LevelEntities>(*this, forms, statement, arguments);
}

void LevelEntities::CheckStory(const std::string& file) const {
    if (storyWords.empty()) return;
    throw SourceError({file}, fmt::format("one thing has to say `story {}`: src/story/StoryThings.inc asks for it here",
                                          *storyWords.begin()));
}

void LevelEntities::Add(const LevelStatement& statement, LevelArguments& arguments) {
    const std::string kind = arguments.Form();
    if (!IsPlaced(kind)) throw std::invalid_argument("neither a form nor an entity is named " + kind);
    if (scene.target != 0) throw std::invalid_argument("an entity can't stand inside another one");
    // Without an `at` it stays at the origin of the prefab or group around it.
    SourceEntity& entity = scene.map.AddEntity(kind, scene.placement.offset);
    entity.place = scene.SiteOf(statement);
    entity.aboveGround = scene.placement.aboveGround;
    // These begin with their message, which has no key in front.
    if (kind == "hint" || kind == "news") entity.keys.push_back({"message", arguments.Text()});
    TakeKeys(entity, arguments);
    // Has to wait until all keys are read, since an `at` may come last and the choice depends on
    // the final place.
    for (auto& [key, text] : entity.keys)
        ChooseWords(text, entity.origin);
}

void LevelEntities::TakeKeys(SourceEntity& entity, LevelArguments& arguments) {
    while (!arguments.IsEmpty()) {
        if (arguments.Take("at")) TakePlace(entity, arguments);
        else if (arguments.Take("story")) TakeStoryWord(entity, arguments);
        else TakeKey(entity, arguments);
    }
}

void LevelEntities::TakePlace(SourceEntity& entity, LevelArguments& arguments) const {
    // Counts from the scene's placement and not from where the entity stands, so a second `at`
    // replaces the first.
    const Placement place = scene.placement.Inner(arguments.PointOrGround());
    entity.origin = place.offset;
    entity.aboveGround = place.aboveGround;
}

void LevelEntities::TakeStoryWord(SourceEntity& entity, LevelArguments& arguments) {
    const std::string word = arguments.Text();
    if (word == "none") return; // most of what prefabs make means nothing to the story
    // Erasing makes sure that each word is said only once: the second time it is no longer in the
    // set.
    if (storyWords.erase(word) == 0)
        throw std::invalid_argument(fmt::format(
            "src/story/StoryThings.inc doesn't ask for `story {}` here, or something has said it already", word));
    entity.keys.push_back({"story", word});
}

// An option, or a key and its value.
void LevelEntities::TakeKey(SourceEntity& entity, LevelArguments& arguments) const {
    // Relies on each entity, the world too, having a `classname` that names a known kind.
    const KindRow& kind = *FindKindByName(*entity.Find("classname"));
    const std::string key = arguments.Word();
    // The word is still unresolved here. `<options>` may stand for several words, which have to be
    // split after resolving and not be taken for one key.
    if (key.starts_with('<')) return TakeOptionsOfPrefab(entity, kind, arguments.Resolved(key));
    // Options are tried first, so an option wins over a key of the same name.
    if (AddOption(entity.keys, kind.kind, key)) return;
    if (!key.starts_with('_') && !IsMapKey(key)) // those are for the compiler alone
        throw std::invalid_argument(fmt::format("a {} has neither an option nor a key named {}", kind.name, key));
    if (key == "angle") {
        const float angle = arguments.Number();
        const bool isVertical = angle == -1 || angle == -2; // up and down
        // An angle turns along with the placement: 90 in a group turned by 45 becomes 135. The two
        // vertical ones are marks and no degrees, so adding to them would spoil them.
        entity.keys.push_back({key, fmt::format("{:g}", isVertical ? angle : angle + scene.placement.turn)});
    } else {
        const std::string text = arguments.Text();
        CheckName(kind, key, text);
        entity.keys.push_back({key, text});
    }
}

void LevelEntities::SetWorldKeys(const LevelStatement& statement, LevelArguments& arguments) {
    scene.map.World().place = scene.SiteOf(statement);
    TakeKeys(scene.map.World(), arguments);
}

void LevelEntities::AddWayStart(const LevelStatement&, LevelArguments& arguments) {
    scene.map.wayStarts.push_back(scene.placement.Apply(arguments.Point()));
}

void LevelEntities::AddSkyWall(const LevelStatement&, LevelArguments& arguments) {
    // All sky walls of a level share this one text, six numbers each: corners at 0 0 0 and 64 0
    // 128 add `0 0 0 64 0 128 `.
    std::string& walls = scene.map.World().ValueOf("sky_walls");
    for (int corner = 0; corner < 2; ++corner) {
        const Vector3 place = scene.placement.Apply(arguments.Point());
        walls += fmt::format("{:g} {:g} {:g} ", place.x, place.y, place.z);
    }
}
