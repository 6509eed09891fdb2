/*
 * Turns text into AES-encrypted Base64 and back. Encrypt runs the text through the cipher and
 * encodes the bytes; Decrypt takes the same two steps in reverse, and both share one helper for
 * the cipher. The key's length picks the AES variant, and the constructor checks both lengths so
 * that a wrong configuration fails before any text is handled.
 */
#include "game/saves/TextCipher.h"

#include "engine/Resources.h"
#include "entities/SaveRecords.h"

#include <memory>
#include <nlohmann/json.hpp>
#include <openssl/evp.h>
#include <stdexcept>

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

static const EVP_CIPHER* CipherFor(size_t keyLength) {
    switch (keyLength) {
    case 16: return EVP_aes_128_cbc();
    case 24: return EVP_aes_192_cbc();
    case 32: return EVP_aes_256_cbc();
    default: throw std::invalid_argument("the key for saves must have 16, 24 or 32 bytes");
    }
}

static const unsigned char* Bytes(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
static unsigned char* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

TextCipher::TextCipher(std::string keyText, std::string vectorText)
    : key(std::move(keyText)), vector(std::move(vectorText)) {
    // Called only for its exception when the length is wrong; the cipher itself is looked up again
    // for each text.
    CipherFor(key.size());
    if (vector.size() != 16) throw std::invalid_argument("the vector for saves must have 16 bytes");
}

const TextCipher& TextCipher::OfTheGame() {
    // Built on the first call and kept from then on. If the file is missing or wrong, the
    // exception leaves it unbuilt, and the next call tries again.
    static const TextCipher cipher = [] {
        const auto file = engine::Resources::ReadFile("config/saves.json");
        if (!file) throw std::runtime_error("The game's files are incomplete: config/saves.json is missing.");
        const nlohmann::json config = nlohmann::json::parse(*file);
        return TextCipher(config.at("key"), config.at("vector"));
    }();
    return cipher;
}

// Runs the text through the cipher in one direction; none when the last block isn't right.
static std::optional<std::string> Transform(const std::string& key, const std::string& vector, const std::string& text,
                                            bool encrypts) {
    Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Encrypting adds 1 to 16 bytes of padding, so 32 bytes become 48. The extra length leaves
    // room for that, and the resize below cuts off what wasn't used.
    std::string result(text.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    int length = 0, rest = 0;
    // The steps must run in this order, and the first failure stops the chain. The final one
    // writes behind what the update wrote: it adds the padding when encrypting, and checks and
    // removes it when decrypting.
    const bool good =
        EVP_CipherInit_ex(context.get(), CipherFor(key.size()), nullptr, Bytes(key), Bytes(vector), encrypts) &&
        EVP_CipherUpdate(context.get(), Bytes(result), &length, Bytes(text), static_cast<int>(text.size())) &&
        EVP_CipherFinal_ex(context.get(), Bytes(result) + length, &rest);
    if (!good) return {};
    result.resize(length + rest);
    return result;
}

std::string TextCipher::Encrypt(std::string_view text) const {
    const std::string secret = Transform(key, vector, std::string(text), true).value();
    // Base64 makes 4 characters of every 3 bytes begun: 32 bytes give 4 * 11 = 44, and one more
    // for the zero. The encoder's answer doesn't count that zero, so the resize drops it.
    std::string base64(4 * ((secret.size() + 2) / 3) + 1, '\0'); // the encoder ends it with a zero
    base64.resize(EVP_EncodeBlock(Bytes(base64), Bytes(secret), static_cast<int>(secret.size())));
    return base64;
}

std::string TextCipher::Decrypt(std::string_view text) const {
    const std::string base64(text);
    // For 44 characters this is 33 bytes. A single = at the end means one of them is padding,
    // which leaves the 32 that were encoded.
    std::string secret(base64.size() / 4 * 3, '\0');
    const int length = EVP_DecodeBlock(Bytes(secret), Bytes(base64), static_cast<int>(base64.size()));
    if (length < 0) throw SaveError("it isn't Base64 text");
    // The decoder counts the padding as bytes.
    secret.resize(length - (base64.ends_with("==") ? 2 : base64.ends_with("=") ? 1 : 0));
    // Empty text gets this far as well, but has no last block and so counts as damaged.
    const auto plain = Transform(key, vector, secret, false);
    if (!plain) throw SaveError("it is damaged, or was written with another key");
    return *plain;
}
