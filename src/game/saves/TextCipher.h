#pragma once

#include <string>
#include <string_view>

// Keeps saves and the profile from being read or changed by hand. Key and vector are settings of the game, and every
// file written with them needs them again.
class TextCipher {
public:
    // 16, 24 or 32 bytes of key and 16 of vector, else std::invalid_argument.
    TextCipher(std::string key, std::string vector);
    // As `config/saves.json` says.
    static const TextCipher& OfTheGame();

    // Answers Base64 text.
    std::string Encrypt(std::string_view text) const;
    // Throws a SaveError for what wasn't written with this key.
    std::string Decrypt(std::string_view text) const;

private:
    std::string key, vector;
};
