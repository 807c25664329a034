/*
 * Moves whole files over FTP with libcurl while the caller waits. PrepareFtp sets what both
 * directions share, FtpGet and FtpPut add their callback and its data, and Transfer runs it and
 * turns a failure into an exception. Each call has its own handle, which is freed on exceptions
 * too.
 */
#include "web/ftp.hpp"

#include <curl/curl.h>

#include <memory>
#include <stdexcept>

namespace web {
namespace {

using FtpHandle = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;

FtpHandle PrepareFtp(const FtpFile& file) {
  constexpr long PATIENCE = 30;  // seconds of silence
  FtpHandle curl(curl_easy_init(), curl_easy_cleanup);
  if (!curl) throw std::runtime_error("no FTP");
  curl_easy_setopt(curl.get(), CURLOPT_URL, file.url.c_str());
  curl_easy_setopt(curl.get(), CURLOPT_PROTOCOLS_STR, "ftp,ftps");
  curl_easy_setopt(curl.get(), CURLOPT_USERNAME, file.user.c_str());
  curl_easy_setopt(curl.get(), CURLOPT_PASSWORD, file.password.c_str());
  curl_easy_setopt(curl.get(), CURLOPT_PROXY, "");
  curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_CONNECTTIMEOUT, PATIENCE);
  // Less than one byte a second for 30 seconds ends the transfer; its whole length has no limit.
  curl_easy_setopt(curl.get(), CURLOPT_LOW_SPEED_LIMIT, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_LOW_SPEED_TIME, PATIENCE);
  return curl;
}

void Transfer(const FtpHandle& curl) {
  const CURLcode result = curl_easy_perform(curl.get());
  if (result != CURLE_OK) throw std::runtime_error(curl_easy_strerror(result));
}

// The unnamed size is 1 in libcurl, so count is the number of bytes. Returning another number
// would end the transfer with an error.
size_t AppendFtpBytes(char* bytes, size_t, size_t count, void* to) {
  static_cast<std::string*>(to)->append(bytes, count);
  return count;
}

size_t ReadFtpBytes(char* bytes, size_t, size_t count, void* from) {
  auto& stream = *static_cast<std::istream*>(from);
  stream.read(bytes, static_cast<std::streamsize>(count));
  // The end of the stream is no failure: with 5 bytes left and room for 16 this returns 5, then 0,
  // which ends the upload.
  return stream.bad() ? CURL_READFUNC_ABORT : static_cast<size_t>(stream.gcount());
}

}  // namespace

std::string FtpGet(const FtpFile& file) {
  const FtpHandle curl = PrepareFtp(file);
  std::string bytes;
  curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, AppendFtpBytes);
  curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &bytes);
  Transfer(curl);
  return bytes;
}

void FtpPut(const FtpFile& file, std::istream& bytes) {
  const FtpHandle curl = PrepareFtp(file);
  curl_easy_setopt(curl.get(), CURLOPT_UPLOAD, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_READFUNCTION, ReadFtpBytes);
  curl_easy_setopt(curl.get(), CURLOPT_READDATA, &bytes);
  Transfer(curl);
}

}  // namespace web
