/*
 * Puts the game under strain in one of five ways, chosen on the command line. A random player
 * presses, saves and travels in the shipped game; damaged maps and models go to their readers;
 * saves are altered and loaded; and a forked player is killed again and again, each successor
 * having to find the saves that were reported before. The choices made here go back to one printed
 * seed. A check that doesn't hold ends the process through Fail with exit code 1.
 */
#include "engine/input/InputSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/SaveNames.h"
#include "game/saves/SaveFiles.h"
#include "game/saves/TextCipher.h"
#include "menus/UiRoot.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/DamagedFiles.h"
#include "support/FullMap.h"
#include "support/RunFolder.h"
#include "support/RunningGame.h"
#include "support/ShippedGame.h"
#include "support/TestGame.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <random>
#include <string>
#include <string_view>
#include <sys/wait.h>
#include <unistd.h>

// Attacks the game for as long as one likes, best with the sanitizers. What can go wrong ends the program with a crash
// or with a line that says what was lost.

namespace {

using engine::InputSystem;

// Flushes by hand, as _Exit neither flushes streams nor runs destructors. In a forked player exit
// code 1 also makes the parent fail, since it expects death by SIGKILL.
[[noreturn]] void Fail(const std::string& what) {
    fmt::print("FAILED: {}\n", what);
    std::fflush(stdout);
    std::_Exit(1);
}

// The second number in statm is resident memory in pages. With pages of 4 KB, 256 make a megabyte,
// so 51200 pages give 200. Without the file the answer is 0.
int MemoryInUse() { // megabytes
    long size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return static_cast<int>(resident / 256);
}

// Somebody who presses whatever he finds, at any frame rate, and saves, loads and travels at any moment.
class RandomPlayer {
public:
    explicit RandomPlayer(uint32_t seed) : random(seed), maps(MapGroupTable::Shipped().MapNames()) {
        std::erase_if(maps, [](const std::string& map) { return map.starts_with("end"); });
    }

    // Time is the game's own, added up from frame lengths. A round plays about two seconds at one
    // frame rate, then calls DoSomething once. The first report follows the first round, later
    // ones come every 600 seconds.
    void Play(double seconds) {
        double played = 0, nextReport = 0;
        while (played < seconds) {
            const double frame = 1.0 / (Chance(50) ? 1000 : std::array{5, 20, 30, 60, 60, 60, 60, 144}[random() % 8]);
            for (double part = 0; part < 2; part += frame) {
                if (random() % 4 == 0) PressSomething();
                game.host.Frame(frame);
            }
            played += 2;
            DoSomething();
            if (played < nextReport) continue;
            nextReport = played + 600;
            fmt::print("{:.0f} min played, {} journeys, {} saves, {} loads, {} deaths, {} MB, in {}\n", played / 60,
                       journeys, saves, loads, deaths, MemoryInUse(), IsPlaying() ? Level().mapName : "the menu");
            std::fflush(stdout);
        }
    }

private:
    bool Chance(int in) { return random() % static_cast<uint32_t>(in) == 0; }

    void PressSomething() {
        engine::InputDevice& device = Chance(4) ? InputSystem::Mouse() : InputSystem::Keyboard();
        const auto& controls = device.Controls();
        engine::InputControl& control = *controls[random() % controls.size()];
        if (control.Name() == "escape" && !Chance(4)) return; // else he would spend his life in menus
        // Flips the control, so a key stays down over many frames until it is drawn again or
        // NewGame releases everything.
        InputSystem::Feed(control, control.IsPressed() ? 0 : 1);
        InputSystem::MoveMouse({static_cast<float>(random() % 400) - 200, static_cast<float>(random() % 100) - 50});
        if (Chance(4))
            InputSystem::PlacePointer({static_cast<float>(random() % 1280), static_cast<float>(random() % 720)});
    }

    // Without a player it only starts a new game, and while no level is in play it does nothing.
    // Otherwise each action is drawn on its own, so one call may teleport, travel, save and load
    // with no frame in between.
    void DoSomething() {
        if (!Game().player) return NewGame();
        if (!IsPlaying()) return;
        PlayerEntity& player = *LocalPlayer();
        // Counts the rounds that end with him dead, so one death that lasts three rounds adds
        // three.
        deaths += !player.IsAlive();
        if (Chance(6)) MoveElsewhere(player);
        if (Chance(10)) Order(player, "grant everything");
        if (Chance(15)) Travel();
        if (Chance(12)) Save();
        if (Chance(20)) loads += Flow().LoadFromSlot(Chance(2) ? SaveNames::Quick : SaveNames::MapChange);
    }

    void NewGame() {
        InputSystem::ReleaseAll();
        Game().saveSlot = static_cast<int32_t>(random() % 3) + 1;
        Game().SetSkill(static_cast<int32_t>(random() % (GameState::HighestSkill + 1)));
        Flow().StartNewGame(maps[random() % maps.size()]);
    }
    void Travel() { journeys += Flow().GoToMap(maps[random() % maps.size()]); }

    // What is reported as saved has to be there, whole.
    void Save() {
        if (!Flow().SaveToSlot(SaveNames::Quick)) return;
        ++saves;
        if (SaveFiles::FindNewest(Game().saveSlot) != SaveNames::Quick) Fail("the newest save isn't the last one");
        if (!SaveFiles::Read(Game().saveSlot, SaveNames::Quick)) Fail("a save can't be read");
    }

    static void Order(PlayerEntity& player, const std::string& line) {
        UserCommand command;
        Commands().Execute(player, command, line);
    }
    void MoveElsewhere(PlayerEntity& player) {
        const NavNodeSet* nodes = Navigation().GetNodes();
        if (!nodes || nodes->Count() == 0) return;
        const Vector3 place = nodes->At(static_cast<int32_t>(random() % nodes->Count()))->position;
        Order(player, fmt::format("teleport {} {} {}", place.x, place.y, place.z));
    }

    std::mt19937 random;
    std::vector<std::string> maps;
    ShippedGame game{"opening_0"};
    int journeys = 0, saves = 0, loads = 0, deaths = 0;
};

void OpenTwoMaps(RunningGame& game) {
    std::vector<MapGroup> groups(2);
    groups[1].maps = {{.name = "first"}, {.name = "second"}};
    for (const MapEntry& map : groups[1].maps)
        RunningGame::AddMap(map.name, FullMap(60));
    game.Open(MapGroupTable(std::move(groups)));
}

// Goes on where the last one was killed, and saves, loads and travels without end. Tells the number of each save that
// the game called saved.
[[noreturn]] void LiveUntilKilled(int32_t lastSaved, std::mt19937 random, int teller) {
    RunningGame game(RunningGame::Data::Kept);
    OpenTwoMaps(game);
    const std::string newest = SaveFiles::FindNewest(0);
    if (lastSaved > 0) {
        for (const std::string& name : SaveFiles::ListNewestFirst(0)) {
            const auto save = SaveFiles::Read(0, name);
            if (!save) Fail("a save can't be read: " + name);
            if (save->summary.number != SaveFiles::ReadSummary(0, name)->number)
                Fail("a save has a stranger's summary");
        }
        const auto summary = SaveFiles::ReadSummary(0, newest);
        // The newest may be higher than the last one reported, since the kill can fall after a
        // save is done and before its number is told. With 41 reported, 41 and 42 pass and 40
        // fails.
        if (!summary || summary->number < lastSaved) Fail("the newest save is gone");
        if (!Flow().LoadFromSlot(newest)) Fail("the newest save doesn't load");
        game.Travel();
    }
    if (!IsPlaying()) game.Start("first");
    for (;;) {
        if (random() % 3 == 0) Flow().GoToMap(random() % 2 ? "first" : "second");
        if (random() % 4 == 0) Flow().LoadFromSlot(SaveNames::Quick);
        game.Frames(static_cast<int>(random() % 8));
        if (!Flow().SaveToSlot(SaveNames::Quick)) continue;
        // Told only after SaveToSlot has said yes, since the next player is held to this number.
        // So few bytes enter a pipe whole or not at all, so a kill leaves no half number.
        const int32_t number = SaveFiles::ReadSummary(0, SaveNames::Quick)->number;
        if (write(teller, &number, sizeof number) < 0) std::exit(1);
    }
}

void KillAndGoOn(int kills, std::mt19937& random) {
    int32_t last = 0;
    std::filesystem::remove_all(testing::TempDir() + "running-game");
    for (int kill = 0; kill < kills; ++kill) {
        int told[2];
        if (pipe(told) != 0) Fail("no pipe");
        const pid_t player = fork();
        if (player == 0) LiveUntilKilled(last, std::mt19937(random()), told[1]);
        // If the parent kept this writing end open, the reading loop below would never see the
        // pipe's end and would wait forever.
        close(told[1]);
        // The child drew its seed from its own copy of the generator. Dropping the same number
        // here keeps the delay below from being made of that seed.
        random();
        // Waits for the first number. If the child ends before telling one, the read gives 0, last
        // stays as it was, and the status below shows how he ended.
        if (read(told[0], &last, sizeof last) < 0) Fail("no pipe"); // by now he saves and travels
        usleep(random() % 300000);
        ::kill(player, SIGKILL);
        int status = 0;
        waitpid(player, &status, 0);
        // Only SIGKILL is an expected end. A crash comes with another signal, and a child that
        // went through Fail has exited without one.
        if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL) Fail(fmt::format("after {} kills", kill));
        while (read(told[0], &last, sizeof last) > 0) {
        }
        close(told[0]);
    }
    fmt::print("{} kills, {} saves, none lost\n", kills, last);
}

// Changes a save after its deciphering, as damage to the file itself is found out by the cipher. Whatever is accepted
// has to be playable.
void AttackSaves(int rounds, std::mt19937& random) {
    RunningGame game;
    OpenTwoMaps(game);
    game.Start("first");
    game.Frames(5);
    Flow().SaveToSlot("whole");
    SaveFiles::WaitUntilWritten();
    const std::string path = game.dataFolder + "/slot0/";
    std::ifstream file(path + "whole.save", std::ios::binary);
    const std::string secret(std::istreambuf_iterator<char>(file), {}), text = TextCipher::OfTheGame().Decrypt(secret);
    int taken = 0;
    for (int round = 0; round < rounds; ++round) {
        // One round in ten damages the ciphered bytes, the others the plain text. The two are told
        // apart by length, so the cipher has to change the length.
        std::string damaged = random() % 10 ? text : secret;
        const bool isText = damaged.size() == text.size();
        for (size_t changes = random() % 3 + 1; changes > 0; --changes) {
            // A digit for a digit keeps the text readable, so that the game has to judge the numbers.
            size_t place = random() % damaged.size();
            // Moves on to the next digit. Where none follows, the minimum turns the failed search
            // into the last character: in "a=85;" place 0 becomes 2, while place 4 stays 4 and the
            // semicolon is replaced.
            if (isText) place = std::min(damaged.find_first_of("0123456789", place), damaged.size() - 1);
            damaged[place] = isText ? "0123456789-"[random() % 11] : static_cast<char>(random());
        }
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete before it is loaded.
        std::ofstream(path + "damaged.save", std::ios::binary)
            << (isText ? TextCipher::OfTheGame().Encrypt(damaged) : damaged);
        if (Flow().LoadFromSlot("damaged")) {
            ++taken;
            game.Travel();
            game.Frames(30);
        }
        // A game that still runs is kept for the next round, altered numbers and all. The whole
        // save is fetched only when nothing is in play.
        if (!IsPlaying()) {
            Flow().LoadFromSlot("whole");
            game.Travel();
        }
        if (!IsPlaying()) Fail("after a damaged save the whole one doesn't load");
    }
    fmt::print("{} damaged saves, {} of them playable\n", rounds, taken);
}

void AttackReader(const char* what, bool (*takes)(std::mt19937&), int rounds, std::mt19937& random) {
    constexpr int roundsInARun = 10000; // the game remembers whatever damaged models name
    int taken = 0;
    // Each run has a new host and game. With 25000 rounds the runs begin at 0, 10000 and 20000,
    // and the last stops at 25000.
    for (int done = 0; done < rounds; done += roundsInARun) {
        const LogCapture log;
        const engine::Host host;
        const TestGame game;
        for (int round = done; round < std::min(done + roundsInARun, rounds); ++round)
            taken += takes(random);
    }
    fmt::print("{} damaged {}, {} of them usable\n", rounds, what, taken);
}

} // namespace

// A target needs its amount: with fewer than two arguments it stays empty, and the usage is
// printed with exit code 2.
int main(int count, char** arguments) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0); // whoever ends it early reads how far it came
    const RunFolder folder;
    const std::string_view target = count > 2 ? arguments[1] : "";
    const int amount = count > 2 ? std::atoi(arguments[2]) : 0;
    const uint32_t seed = count > 3 ? static_cast<uint32_t>(std::atoi(arguments[3])) : std::random_device()();
    std::mt19937 random(seed);
    fmt::print("seed {}\n", seed);
    if (target == "play") RandomPlayer(seed).Play(amount * 60.0);
    else if (target == "maps") AttackReader("maps", TakesDamagedMap, amount, random);
    else if (target == "models") AttackReader("models", TakesDamagedModel, amount, random);
    else if (target == "saves") AttackSaves(amount, random);
    else if (target == "kills") KillAndGoOn(amount, random);
    else {
        fmt::print("attack play MINUTES | maps COUNT | models COUNT | saves COUNT | kills COUNT   and perhaps a seed,\n"
                   "from the project's folder; the minutes are the game's own\n");
        return 2;
    }
    return 0;
}
