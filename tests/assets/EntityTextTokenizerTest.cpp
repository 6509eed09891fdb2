/*
 * Checks how the text of a map's entities is split into blocks of keys and values. BlocksOf
 * flattens the blocks into strings, which one test compares for readable text and the other for
 * broken text, together with the warning in the log.
 */
#include "assets/map/EntityTextTokenizer.h"
#include "foundation/Log.h"

#include <gtest/gtest.h>

namespace {

using Blocks = std::vector<std::string>;

// All blocks of a text, each as `key=value key=value`.
Blocks BlocksOf(std::string_view text) {
    EntityTextTokenizer tokenizer(std::as_bytes(std::span(text)));
    Blocks blocks;
    KeyValuePairs pairs;
    // The pairs aren't emptied between blocks, so the empty second block expected below also shows
    // that ReadBlock starts afresh.
    while (tokenizer.ReadBlock(pairs)) {
        std::string& block = blocks.emplace_back();
        for (const auto& [key, value] : pairs)
            block += (block.empty() ? "" : " ") + key + "=" + value;
    }
    return blocks;
}

} // namespace

TEST(EntityTextTokenizer, ReadsBlocksOfPairs) {
    // Keys lose their outer blanks and capitals, while values keep theirs.
    EXPECT_EQ(BlocksOf("{ \"ClassName\" \"World\"\n\" Sky \" \" Dusk \" }\n{}\n { \"a\" \"1\" }\n"),
              (Blocks{"classname=World sky= Dusk ", "", "a=1"}));
    EXPECT_EQ(BlocksOf("{ \"a\" \"1\" \"b\" \"2\" \"A\" \"3\" }\n"), Blocks{"b=2 a=3"}) << "the later value wins";
    EXPECT_EQ(BlocksOf("{ \"_note\" \"x\" \"colour\" \"1 1 1\" }\n"), Blocks{"colour=1 1 1"});
    EXPECT_EQ(BlocksOf("{ \"a\" \"say \\\" }\n"), Blocks{"a=say \\"}) << "nothing protects a quote";
    EXPECT_EQ(BlocksOf(""), Blocks{});
}

TEST(EntityTextTokenizer, SaysWhereTheTextCannotBeRead) {
    struct Case {
        std::string text;
        Blocks blocks;
        std::string_view warning;
    };
    std::string longest(1023, 'x');
    // The first block fills bytes 0 to 10, so the carriage return at byte 11 is where reading
    // stops. A value of 1023 characters still fits, one of 1024 is dropped with a warning. An
    // empty warning means that the log must stay empty.
    const Case cases[] = {
        {"{ \"a\" \"1\" }\r\n{ \"b\" \"2\" }\n", {"a=1"}, "from byte 11 on"},
        {"{ \"a\" \"1\" \"b\" \"2\"", {"a=1"}, "ends inside a block"},
        {"{ \"a\" }\n{ \"b\" \"2\" }\n", {"", "b=2"}, ""},
        {"{ \"a\" \"" + longest + "\" }\n", {"a=" + longest}, ""},
        {"{ \"a\" \"" + longest + "x\" }\n", {""}, "overlong"},
    };
    for (const Case& wanted : cases) {
        LogCapture log;
        EXPECT_EQ(BlocksOf(wanted.text), wanted.blocks);
        if (wanted.warning.empty()) {
            EXPECT_TRUE(log.Lines().empty()) << wanted.text;
        } else {
            EXPECT_TRUE(log.Contains(wanted.warning)) << wanted.text;
        }
    }
}
