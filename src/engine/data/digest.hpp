#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// 32 hexadecimal digits in lower case.
std::string Md5(std::string_view bytes);

uint32_t Crc32(std::string_view bytes);

std::string ToBase64(std::string_view bytes);
/// Throws std::invalid_argument when the text is not Base64.
std::string FromBase64(std::string_view text);

// AES-256 in ECB mode with PKCS7 padding: the form of stored sign-ins. The key has 32 bytes.
std::string Encrypt(std::string_view bytes, std::string_view key);
/// Throws std::invalid_argument when the bytes were not encrypted with this key.
std::string Decrypt(std::string_view bytes, std::string_view key);

}  // namespace engine
