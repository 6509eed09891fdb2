/*
 * Runs the tests while a RunFolder lives around them.
 */
#include "support/RunFolder.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    const RunFolder folder;
    return RUN_ALL_TESTS();
}
