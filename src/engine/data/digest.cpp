/*
 * Wraps OpenSSL and zlib for checksums, Base64 and AES on strings of raw bytes. Encrypt and
 * Decrypt share RunAes and differ only in its direction flag. Input that does not fit, such as a
 * key of the wrong length or malformed Base64, is answered with std::invalid_argument.
 */
#include "engine/data/digest.hpp"

#include <array>
#include <memory>
#include <stdexcept>

#include <fmt/format.h>
#include <openssl/evp.h>
#include <zlib.h>

namespace engine {
namespace {

const unsigned char* Bytes(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* Bytes(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

std::string RunAes(std::string_view bytes, std::string_view key, bool encrypts) {
  if (key.size() != 32) throw std::invalid_argument(fmt::format("an AES key has 32 bytes, not {}", key.size()));
  using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
  const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Padding always adds 1 to 16 bytes when encrypting: 5 bytes become 16, and 16 become 32. The
  // spare block covers that, and the string is cut to the true length afterwards.
  std::string result(bytes.size() + 16, '\0');
  int length = 0, rest = 0;
  // This mode takes no initialization vector, hence the second nullptr. The final step writes
  // behind what the update wrote; when decrypting it also checks the padding, which is where a
  // wrong key usually shows.
  if (!cipher || !EVP_CipherInit_ex(cipher.get(), EVP_aes_256_ecb(), nullptr, Bytes(key), nullptr, encrypts) ||
      !EVP_CipherUpdate(cipher.get(), Bytes(result), &length, Bytes(bytes), static_cast<int>(bytes.size())) ||
      !EVP_CipherFinal_ex(cipher.get(), Bytes(result) + length, &rest)) {
    throw std::invalid_argument("these bytes were not encrypted with this key");
  }
  result.resize(length + rest);
  return result;
}

}  // namespace

std::string Md5(std::string_view bytes) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
  unsigned int length = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), &length, EVP_md5(), nullptr)) {
    throw std::runtime_error("this machine's OpenSSL does not offer MD5");
  }
  std::string text;
  // Two digits a byte, with leading zeros, so the 16 bytes of an MD5 give 32 lowercase characters.
  for (unsigned int i = 0; i < length; ++i) text += fmt::format("{:02x}", digest[i]);
  return text;
}

uint32_t Crc32(std::string_view bytes) { return static_cast<uint32_t>(crc32_z(0, Bytes(bytes), bytes.size())); }

std::string ToBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // one more for the zero that the library adds
  // The library returns the length without its closing zero, so this cuts that off: 5 bytes
  // reserve 9 characters and leave 8.
  text.resize(EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size())));
  return text;
}

std::string FromBase64(std::string_view text) {
  std::string bytes(text.size() / 4 * 3, '\0');
  const size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  // The first "=" may stand only where the padding begins: "TQ==" passes, "T=Q=" does not. Without
  // any "=", find returns npos, which passes as well.
  const bool isFull = text.size() % 4 == 0 && text.find('=') >= text.size() - padding;
  if (!isFull || EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size())) < 0) {
    throw std::invalid_argument("this text is not Base64");
  }
  // The library counts padding as zero bytes: "TQ==" decodes to 3 bytes, of which only the first
  // is real.
  return bytes.substr(0, bytes.size() - padding);
}

std::string Encrypt(std::string_view bytes, std::string_view key) { return RunAes(bytes, key, true); }
std::string Decrypt(std::string_view bytes, std::string_view key) { return RunAes(bytes, key, false); }

}  // namespace engine
