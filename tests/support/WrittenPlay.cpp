#include "support/WrittenPlay.h"

#include "combat/items/ItemTable.h"
#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "engine/ScreenCapture.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "foundation/GameMath.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

constexpr float Patience = 90; // seconds for a way or a fight

constexpr struct Tone {
    std::string_view name, command;
} Tones[] = {
    {"kindly", CommandWord::TalkFirst}, {"rudely", CommandWord::TalkSecond}, {"orders", CommandWord::TalkThird}};

class WrittenPlay {
public:
    WrittenPlay(const std::string& map, uint32_t seed) : game(map), player(game, seed) {
        Require(game.WaitFor(map), "this level doesn't load");
        Random() = GameMath(seed);
    }

    void Do(const std::string& line);

private:
    using Words = std::istringstream;
    struct Order {
        std::string_view word;
        void (WrittenPlay::*run)(Words&);
    };
    static const Order Orders[];

    static void Require(bool holds, const char* what) {
        if (!holds) throw std::runtime_error(what);
    }
    template <class T> static T Take(Words& words) {
        T value{};
        Require(static_cast<bool>(words >> value), "a word is missing or no number");
        return value;
    }
    static Vector3 TakePlace(Words& words) {
        const float x = Take<float>(words), y = Take<float>(words), z = Take<float>(words);
        return {x, y, z};
    }
    static std::string TakeRest(Words& words) {
        std::string rest;
        std::getline(words >> std::ws, rest);
        return rest;
    }

    void Go(Words& words) { Require(player.GoTo(TakePlace(words), Patience), "he doesn't get there"); }
    void Leap(Words& words) { Require(player.LeapTo(TakePlace(words), 20), "he falls short"); }
    void Swim(Words& words) { Require(player.SwimTo(TakePlace(words), 20), "he doesn't get there"); }
    void Crawl(Words& words) { Require(player.CrawlTo(TakePlace(words), 20), "he doesn't get through"); }
    void Travel(Words& words) {
        Require(player.TravelTo(Take<std::string>(words), Patience), "he doesn't get to that map");
    }
    void Use(Words& words) { player.Use(TakePlace(words)); }
    void Strike(Words& words) { player.Strike(TakePlace(words)); }
    void Talk(Words& words) {
        const auto tone = Take<std::string>(words);
        const auto word = std::ranges::find(Tones, tone, &Tone::name);
        Require(word != std::end(Tones), "one talks kindly, rudely or gives orders");
        Require(player.Talk(TakeRest(words), word->command), "he can't get to that person");
    }
    void Fight(Words&) { Require(player.FightOn(Patience), "he doesn't live through this fight"); }
    void Watch(Words&) { Require(player.SitThroughFilms(Patience, false), "the film doesn't end"); }
    void Skip(Words&) { Require(player.SitThroughFilms(Patience, true), "the film can't be skipped"); }
    void Wait(Words& words) { player.Wait(Take<float>(words)); }
    void Look(Words& words) {
        const float pitch = Take<float>(words);
        player.Look(pitch, Take<float>(words));
    }
    void Shoot(Words& words) { player.Shoot(Take<float>(words)); }
    void Say(Words& words) {
        player.Order(TakeRest(words));
        player.Wait(0.2f);
    }
    void Peaceful(Words&) { player.fights = false; }
    void Invulnerable(Words&) { player.isInvulnerable = true; }
    void PutAt(Words& words) { player.PutAt(TakePlace(words)); }
    void Fire(Words& words) {
        const auto label = Take<std::string>(words);
        for (int32_t slot = 2; slot < World().GetEntityCount(); ++slot) {
            Entity* entity = World().GetEntity(slot);
            if (entity && entity->isActive && entity->label == label)
                entity->DispatchUse(&ScriptedPlayer::Body(), &ScriptedPlayer::Body());
        }
    }
    static const ItemDef& TakeItem(Words& words) {
        auto name = Take<std::string>(words);
        std::ranges::replace(name, '_', ' ');
        const ItemDef* item = ItemTable::FindByPickupName(name);
        Require(item, "there is no such item");
        return *item;
    }
    void Give(Words& words) {
        const ItemDef& item = TakeItem(words);
        int32_t count = 0;
        words >> count;
        item.Pickup(ScriptedPlayer::Body(), false, count);
    }
    void Carries(Words& words) {
        Require(ScriptedPlayer::Body().Client().persistent.inventory[TakeItem(words).index] > 0,
                "he doesn't carry that");
    }
    // The eye is on a pole of its own: whoever looks on doesn't move the player.
    void Picture(Words& words) {
        const Vector3 eye = TakePlace(words);
        const float pitch = Take<float>(words), yaw = Take<float>(words);
        if (!hasDisplay) game.host.SetDisplay(engine::OpenDisplay(nullptr));
        hasDisplay = true;
        const Vector3 before = ScriptedPlayer::Body().position;
        const Vector3 body = eye - (EyesOf(ScriptedPlayer::Body()) - before);
        player.PutAt(body);
        player.Look(pitch, yaw);
        game.Frames(2);
        player.PutAt(body);
        engine::ScreenCapture::CaptureScreenshot(Take<std::string>(words) + ".png");
        game.Frames(1);
        player.PutAt(before);
    }

    ShippedGame game;
    ScriptedPlayer player;
    bool hasDisplay = false;
};

const WrittenPlay::Order WrittenPlay::Orders[] = {
    {"go", &WrittenPlay::Go},
    {"leap", &WrittenPlay::Leap},
    {"swim", &WrittenPlay::Swim},
    {"crawl", &WrittenPlay::Crawl},
    {"travel", &WrittenPlay::Travel},
    {"use", &WrittenPlay::Use},
    {"strike", &WrittenPlay::Strike},
    {"talk", &WrittenPlay::Talk},
    {"fight", &WrittenPlay::Fight},
    {"watch", &WrittenPlay::Watch},
    {"skip", &WrittenPlay::Skip},
    {"wait", &WrittenPlay::Wait},
    {"look", &WrittenPlay::Look},
    {"shoot", &WrittenPlay::Shoot},
    {"do", &WrittenPlay::Say},
    {"peaceful", &WrittenPlay::Peaceful},
    {"invulnerable", &WrittenPlay::Invulnerable},
    {"at", &WrittenPlay::PutAt},
    {"fire", &WrittenPlay::Fire},
    {"give", &WrittenPlay::Give},
    {"carries", &WrittenPlay::Carries},
    {"eye", &WrittenPlay::Picture},
};

void WrittenPlay::Do(const std::string& line) {
    std::istringstream words(line);
    std::string word;
    words >> word;
    for (const Order& order : Orders) {
        if (order.word == word) return (this->*order.run)(words);
    }
    throw std::runtime_error("there is no such order");
}

std::string TellPlayer() {
    if (!ScriptedPlayer::IsPlaying()) return "not playing";
    const PlayerEntity& body = ScriptedPlayer::Body();
    return fmt::format("at ({:.0f}, {:.0f}, {:.0f}), health {:.0f}", body.position.x, body.position.y, body.position.z,
                       body.health);
}

} // namespace

std::string RunWrittenPlay(const std::string& path, uint32_t seed, bool tells, const std::function<void()>& begins) {
    std::ifstream file(path);
    std::string line, map;
    if (!(file >> line >> map) || line != "map") return path + ":1: a play begins with `map` and a level's name";
    int number = 1;
    try {
        WrittenPlay play(map, seed);
        if (begins) begins();
        for (std::getline(file, line); std::getline(file, line);) {
            ++number;
            if (line.find_first_not_of(' ') == std::string::npos || line.starts_with('#')) continue;
            try {
                play.Do(line);
            } catch (const std::runtime_error& mistake) {
                return fmt::format("{}:{}: {}: {} ({})", path, number, line, mistake.what(), TellPlayer());
            }
            if (tells) fmt::print("{:6.1f}  {}: {}\n", Level().levelTime, line, TellPlayer());
        }
    } catch (const std::runtime_error& mistake) {
        return fmt::format("{}:{}: {}: {}", path, number, line, mistake.what());
    }
    return {};
}
