#include "support/RunFolder.h"
#include "support/WrittenPlay.h"

#include <cstdio>
#include <cstdlib>
#include <string_view>

// Plays a written play and tells how it goes: play_script FILE [SEED [loads]], from the project's folder. With `loads`
// he saves and loads the game after each order. tests/walks/README.md has the orders.
int main(int count, char** arguments) {
    if (count < 2) return std::fputs("play_script FILE [SEED [loads]]\n", stderr), 2;
    std::setvbuf(stdout, nullptr, _IOLBF, 0); // or nobody can look on
    const RunFolder folder;
    PlaySettings settings{.reloads = 999, .tells = true};
    if (count > 2) settings.seed = static_cast<uint32_t>(std::strtoul(arguments[2], nullptr, 10));
    settings.loadsOften = count > 3 && std::string_view(arguments[3]) == "loads";
    const std::string mistake = RunWrittenPlay(arguments[1], settings);
    std::printf("%s\n", mistake.empty() ? "He has done it all." : mistake.c_str());
    return mistake.empty() ? 0 : 1;
}
