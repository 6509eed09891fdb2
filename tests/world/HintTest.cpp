/*
 * Follows hints and news from the moment they are told until they are done, over or too old.
 * HintLevel places a player and notes the texts that arrive as HUD events. The tests move things
 * along with Fire, which sets off a label, and Read, which lets time pass; both begin with an
 * empty list and return what has come since. Keys such as "from" and "until" name the labels that
 * start and end a hint.
 */
#include "world/Hint.h"

#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/EntityWorld.h"

#include <gtest/gtest.h>

namespace {

using Keys = std::vector<std::pair<std::string, std::string>>;
using Texts = std::vector<std::string>;

// Size and origin keep their defaults; a hint that belongs to a place gets them afterwards.
PlacedKind Told(int32_t kind, const char* message, Keys keys, std::vector<std::string_view> options = {}) {
    keys.emplace_back("message", message);
    return {.kind = kind, .options = std::move(options), .keys = std::move(keys)};
}

// With a player in its middle, who reads what he is told.
class HintLevel : public KindLevel {
public:
    explicit HintLevel(const std::vector<PlacedKind>& kinds) : KindLevel(kinds) {
        PlacePlayer({0, 0, 30});
        // A hint that goes away is noted too, as "done" or "over", so one list shows the order of
        // it all. The listener holds this, so a HintLevel must not be copied or moved.
        Game().hudEvents.Add([this](const HudEvent& event) {
            if (const auto* hint = std::get_if<News::Hint>(&event)) read.emplace_back(hint->text);
            if (const auto* hint = std::get_if<News::HintOver>(&event))
                read.push_back((hint->isDone ? "done " : "over ") + std::string(hint->text));
        });
    }

    // After each tenth of a second the player touches the triggers where he stands, which lets a
    // hint with a place of its own notice him. Without an argument this happens once.
    Texts Read(float seconds = 0.1f) {
        read.clear();
        for (float time = 0; time < seconds; time += 0.1f) {
            RunSeconds(0.1f);
            World().TouchTriggers(Player());
        }
        return read;
    }

    // A relay made for the moment stands in for a lever or an alarm. No entity needs to have the
    // label, as the hints listen for it themselves. What comes with a delay isn't in the answer
    // but in that of a later Read.
    Texts Fire(const char* label) {
        read.clear();
        Entity& relay = *Spawn({.kind = Kinds::Relay, .keys = {{"target", label}}});
        relay.BeUsed(nullptr, &Player());
        World().Free(relay);
        return read;
    }

    static Texts Tasks() {
        const auto tasks = Hint::OpenTasks();
        return {tasks.begin(), tasks.end()};
    }

private:
    Texts read;
};

} // namespace

TEST(Hints, WhatOneHasToDoIsATaskUntilItIsDone) {
    // "until" can hold several labels with a space between them; here the lever alone is enough.
    HintLevel level({Told(Kinds::Hint, "HINT_GATE", {{"until", "lever gate_broken"}}),
                     Told(Kinds::Hint, "HINT_WINCH", {{"from", "lever"}, {"until", "winch"}, {"delay", "2"}})});
    EXPECT_EQ(level.Tasks(), Texts{}) << "he hasn't read it yet";
    EXPECT_EQ(level.Read(), Texts{"HINT_GATE"});
    EXPECT_EQ(level.Read(60), Texts{}) << "once is enough";
    KindLevel::SaveAndLoad();
    EXPECT_EQ(level.Tasks(), Texts{"HINT_GATE"});
    EXPECT_EQ(level.Fire("lever"), Texts{"done HINT_GATE"}) << "it doesn't stay on the screen";
    EXPECT_EQ(level.Read(), Texts{}) << "first he looks";
    // Saved while the two seconds of delay are running, so what is still to be told has to survive
    // a load as well.
    KindLevel::SaveAndLoad();
    EXPECT_EQ(level.Read(3), Texts{"HINT_WINCH"});
    level.Fire("winch");
    // The lever comes again after the winch is done, and must not bring the hint back.
    level.Fire("lever");
    EXPECT_EQ(level.Read(3), Texts{});
    EXPECT_EQ(level.Tasks(), Texts{});
}

TEST(Hints, WhatIsDoneBeforeIsNeverAsked) {
    HintLevel level({Told(Kinds::Hint, "HINT_GATE", {{"from", "alarm"}, {"until", "lever"}}),
                     Told(Kinds::Hint, "HINT_WINCH", {{"from", "stopped"}, {"unless", "turned"}}, {"again"})});
    // The lever comes before the alarm, so the first hint is done before it could begin, and the
    // alarm tells nothing.
    level.Fire("lever");
    level.Fire("alarm");
    level.Fire("turned"); // the first time it began to turn
    for (int time = 0; time < 2; ++time) {
        level.Fire("stopped");
        EXPECT_EQ(level.Read(), Texts{"HINT_WINCH"});
        EXPECT_EQ(level.Fire("turned"), Texts{"over HINT_WINCH"}) << "he hasn't done it";
        EXPECT_EQ(level.Tasks(), Texts{});
    }
}

TEST(Hints, NewsGrowOld) {
    HintLevel level({Told(Kinds::News, "HINT_ALARM", {{"from", "alarm"}}),
                     Told(Kinds::News, "HINT_HOLSTER", {}, {"if_armed"}),
                     Told(Kinds::News, "HINT_NOTE", {{"wait", "60"}})});
    EXPECT_EQ(level.Read(), Texts{"HINT_NOTE"});
    // The note has a wait of 60 seconds, so within 70 it comes exactly once more.
    EXPECT_EQ(level.Read(70), Texts{"HINT_NOTE"});
    level.PlacePlayer({0, 0, 30}, ItemIndex::Pistol);
    EXPECT_EQ(level.Read(), Texts{"HINT_HOLSTER"});
    level.Fire("alarm");
    // The touching of triggers that Read does is left out here. After 21 seconds the alarm is no
    // news any more.
    level.RunSeconds(21); // he is in a film
    EXPECT_EQ(level.Read(), Texts{});
    EXPECT_EQ(level.Tasks(), Texts{});
}

TEST(Hints, OldNewsWaitWhileHeIsFiredAt) {
    HintLevel level({Told(Kinds::Hint, "HINT_GATE", {{"until", "lever"}}),
                     Told(Kinds::News, "HINT_NOTE", {}),
                     Told(Kinds::News, "HINT_ALARM", {{"from", "alarm"}}),
                     {.kind = Kinds::Thug, .keys = {{"side", "2"}}, .origin = {300, 0, 30}}});
    Character& gunman = *level.FindCharacter(Kinds::Thug);
    // With the player as his enemy and the noise of a shot that lasts another second, he counts as
    // firing at him.
    gunman.enemy = &level.Player();
    gunman.noise.kind = NoiseOf::Shot;
    gunman.noise.until = Level().levelTime + 1;
    level.Fire("alarm");
    EXPECT_EQ(level.Read(), (Texts{"HINT_GATE", "HINT_ALARM"})) << "what he has to do, and what has just happened";
    // The noise would still last, so it is his death that lets the note through.
    gunman.health = 0;
    EXPECT_EQ(level.Read(), Texts{"HINT_NOTE"});
}

TEST(Hints, AreToldWhereTheyAreOfUse) {
    PlacedKind gate = Told(Kinds::Hint, "HINT_GATE", {{"until", "lever"}});
    gate.size = {64, 64, 64};
    gate.origin = {200, 0, 0};
    HintLevel level({gate});
    EXPECT_EQ(level.Read(), Texts{});
    level.PlacePlayer({200, 0, 30});
    EXPECT_EQ(level.Read(), Texts{"HINT_GATE"});
    Texts again;
    // Takes each event for a Hint, and std::get throws on any other kind, so no hint may end from
    // here on.
    Game().hudEvents.Add([&](const HudEvent& event) { again.emplace_back(std::get<News::Hint>(event).text); });
    Hint::TellAgain(level.Player());
    EXPECT_EQ(again, Texts{}) << "he has only just read it";
    // After 11 seconds he may be told again, but the two calls that follow have to give the text
    // only once.
    level.RunSeconds(11);
    Hint::TellAgain(level.Player());
    Hint::TellAgain(level.Player());
    EXPECT_EQ(again, Texts{"HINT_GATE"});
}
