#include "characters/decisions/MonsterAi.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "entities/MapDescriptor.h"
#include "support/KindLevel.h"
#include "world/EntityPairTable.h"

#include <gtest/gtest.h>

// Some remarks get an answer and some end the chat, or the same two would never be silent.
TEST(TalkTest, ChatsComeToAnEnd) {
    KindLevel level({{.kind = Kinds::Thug, .origin = {0, 0, 30}},
                     {.kind = Kinds::Thug, .keys = {{"angle", "180"}}, .origin = {100, 0, 30}}});
    Entity &listener = *level.Find(Kinds::Thug), &speaker = *level.Find(Kinds::Thug, &listener);
    Pairs().CreateRecord(listener, speaker);
    int answers = 0;
    constexpr int32_t chat = 4, remarks = 20;
    for (int32_t remark = 0; remark < remarks; ++remark) {
        const float now = Level().levelTime += 20;
        speaker.lastLine = {chat, remark, 0, {}};
        speaker.speechEndTime = now - 2;
        speaker.actorState.talkPartner = &listener;
        listener.speechEndTime = now - 4;
        listener.actorState.talkPartner = &speaker;
        listener.actorState.flags |= ActorFlag::Talks;
        Decisions().FrameVoiceLine(listener, true);
        answers += listener.speechEndTime >= now;
    }
    EXPECT_EQ(answers, remarks / 2);
}
