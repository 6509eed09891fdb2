#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <string_view>
#include <vector>

// What content builders have made on this machine, so that one checkout takes what another one has made. Each piece
// lies under a digest of all that it was made from: nothing here is ever out of date, and any of it may be deleted.
class ContentCache {
public:
    explicit ContentCache(std::filesystem::path folder);
    // In the user's folder for such things.
    static std::filesystem::path UsualFolder();

    // Answers what `make` does, and calls it only when nobody has done so for the same inputs. While somebody else is
    // at it, in whatever process, this waits for him.
    std::vector<std::byte> Get(std::string_view inputs, const std::function<std::vector<std::byte>()>& make) const;

    // Drops what nobody has asked for longest, until the rest takes no more than so many bytes.
    void Trim(uintmax_t limit) const;

private:
    std::filesystem::path folder;
};
