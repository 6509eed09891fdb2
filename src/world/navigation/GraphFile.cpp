/*
 * Turns a navigation graph into bytes and back. After a header and the number of nodes comes one
 * record for each node, ending in a table that names the neighbour to take toward each goal.
 * Nothing in the file marks the fields, so WriteNavGraph and ReadNode must agree on their order
 * and sizes. A node's index isn't stored but follows from its place. Values that can't be right
 * end the reading with DamagedFile.
 */
#include "world/navigation/GraphFile.h"

#include "foundation/ByteReader.h"

#include <algorithm>

namespace {

constexpr int32_t Header = 1;

// The type of the value decides how many bytes are written, which is why some callers cast first.
template <class T> void Append(std::vector<std::byte>& file, T value) {
    auto bytes = std::as_bytes(std::span(&value, 1));
    file.insert(file.end(), bytes.begin(), bytes.end());
}

void AppendVector(std::vector<std::byte>& file, Vector3 v) {
    for (int axis = 0; axis < 3; ++axis)
        Append(file, v[axis]);
}

Vector3 ReadVector(ByteReader& reader) {
    auto x = reader.Read<float>(), y = reader.Read<float>(), z = reader.Read<float>();
    if (!std::isfinite(x) || !std::isfinite(y) || !std::isfinite(z)) throw DamagedFile("a node lies nowhere");
    return {x, y, z};
}

// The neighbour to go to, counted from 1; 0: none.
uint8_t CodeOf(const NavNode& node, size_t goal) {
    // With an odd number of nodes the writer asks for one goal past the end, and that half byte
    // becomes 0.
    if (goal >= node.nextHop.size() || node.nextHop[goal].nextNode < 0) return 0;
    auto end = node.neighbours.begin() + node.neighbourCount;
    auto place = std::find(node.neighbours.begin(), end, node.nextHop[goal].nextNode);
    // The code has to fit into four bits, so it must not pass 15.
    return place == end ? 0 : static_cast<uint8_t>(place - node.neighbours.begin() + 1);
}

NavNode ReadNode(ByteReader& reader, int16_t index, int32_t count) {
    NavNode node;
    node.index = index;
    reader.Read<float>(); // a value that nobody asks for
    node.position = ReadVector(reader);
    node.leapVelocity = ReadVector(reader);
    node.flags = reader.Read<int16_t>();
    node.leapNode = reader.Read<int16_t>();
    node.liquidLevel = reader.Read<uint8_t>();
    node.leapYaw = reader.Read<int16_t>();
    node.side = reader.Read<uint8_t>();
    // Unused slots are in the file too, so all must be read to reach the count behind them.
    for (int16_t& neighbour : node.neighbours)
        neighbour = reader.Read<int16_t>();
    node.neighbourCount = reader.Read<int16_t>();
    if (node.neighbourCount < 0 || node.neighbourCount > NavNode::NeighbourLimit)
        throw DamagedFile("a node has an impossible number of neighbours");

    auto neighbourAt = [&](int32_t slot) {
        int16_t neighbour = node.neighbours[slot];
        if (neighbour < 0 || neighbour >= count) throw DamagedFile("a node has a neighbour that isn't there");
        return neighbour;
    };
    // Called only for its check: a used slot must name a node of this graph.
    for (int32_t slot = 0; slot < node.neighbourCount; ++slot)
        neighbourAt(slot);
    node.nextHop.resize(count);
    for (int32_t goal = 0; goal < count; goal += 2) {
        // Two goals share a byte, the even one in the upper half: 0x31 means the third neighbour
        // for it and the first for the next goal. 0 leaves the hop as it was.
        auto codes = reader.Read<uint8_t>();
        if (codes >> 4) node.nextHop[goal].nextNode = neighbourAt((codes >> 4) - 1);
        if (goal + 1 < count && (codes & 15)) node.nextHop[goal + 1].nextNode = neighbourAt((codes & 15) - 1);
    }
    return node;
}

} // namespace

std::vector<std::byte> WriteNavGraph(std::span<const NavNode> nodes) {
    std::vector<std::byte> file;
    Append(file, Header);
    Append(file, static_cast<int16_t>(nodes.size()));
    for (const NavNode& node : nodes) {
        // Fills the place of the number that ReadNode throws away.
        Append(file, 0.0f);
        AppendVector(file, node.position);
        AppendVector(file, node.leapVelocity);
        Append(file, node.flags);
        Append(file, node.leapNode);
        Append(file, static_cast<uint8_t>(node.liquidLevel));
        Append(file, node.leapYaw);
        Append(file, static_cast<uint8_t>(node.side));
        for (int16_t neighbour : node.neighbours)
            Append(file, neighbour);
        Append(file, node.neighbourCount);
        for (size_t goal = 0; goal < nodes.size(); goal += 2)
            Append(file, static_cast<uint8_t>(CodeOf(node, goal) << 4 | CodeOf(node, goal + 1)));
    }
    return file;
}

std::vector<NavNode> ReadNavGraph(std::span<const std::byte> file) {
    ByteReader reader(file);
    reader.Read<int32_t>();
    int32_t count = reader.Read<int16_t>();
    // Has to come before the nodes, as the count sizes each hop table and limits the neighbours.
    if (count < 0 || count > NavNodeSet::Limit) throw DamagedFile("a graph can't have that many nodes");
    std::vector<NavNode> nodes;
    for (int32_t index = 0; index < count; ++index)
        nodes.push_back(ReadNode(reader, static_cast<int16_t>(index), count));
    return nodes;
}
