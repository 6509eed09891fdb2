#include "game/Scenes.h"

#include "foundation/Unbuilt.h"

void RegisterScenes() {
    Unbuilt("RegisterScenes");
}

void LoadFirstScene(const engine::LaunchOptions&) {
    Unbuilt("LoadFirstScene");
}

RunFigures GetRunFigures() {
    return Unbuilt<RunFigures>("GetRunFigures");
}
