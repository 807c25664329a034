#pragma once

#include <istream>
#include <string>

namespace web {

/// A file on an FTP server. Any other kind of address than "ftp://" and "ftps://" is an error.
struct FtpFile {
  std::string url, user, password;
};

// Both wait for the end of the transfer, and throw std::runtime_error when it fails.
std::string FtpGet(const FtpFile& file);
void FtpPut(const FtpFile& file, std::istream& bytes);

}  // namespace web
