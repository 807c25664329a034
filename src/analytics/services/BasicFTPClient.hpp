#pragma once

#include <string>

namespace kx {

/// Fetches and stores files by FTP. Each call waits for its end; all but `UploadFile` throw when they fail.
class BasicFTPClient {
 public:
  /// With the build's settings "ftpUser", "ftpPassword" and "ftpHost".
  BasicFTPClient();
  BasicFTPClient(std::string theUser, std::string thePassword, std::string theHost);

  std::string Username, Password;
  std::string Host;  ///< "ftp://host:port"

  /// No path leads to another host.
  std::string BuildServerUri(const std::string& path) const;
  std::string DownloadData(const std::string& path) const;
  void DownloadFile(const std::string& ftppath, const std::string& destfile) const;
  void UploadData(const std::string& path, const std::string& data) const;
  /// Logs why it failed.
  bool UploadFile(const std::string& ftppath, const std::string& srcfile) const;
  void UploadFileByWebClient(const std::string& ftppath, const std::string& srcfile) const;
};

}  // namespace kx
