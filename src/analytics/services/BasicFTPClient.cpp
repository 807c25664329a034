/*
 * Moves files and strings to and from an FTP server, each call with its own address and the stored
 * login. Downloads to a file go through `DownloadData`, and `UploadFile` wraps
 * `UploadFileByWebClient` to turn its exceptions into a result.
 */
#include "analytics/services/BasicFTPClient.hpp"

#include <fstream>
#include <sstream>

#include "app/CommonConfig.hpp"
#include "base/log.hpp"
#include "web/ftp.hpp"

namespace kx {

BasicFTPClient::BasicFTPClient()
    : BasicFTPClient(CommonConfig::Instance().FtpUser(), CommonConfig::Instance().FtpPassword(),
                     CommonConfig::Instance().FtpHost()) {}

BasicFTPClient::BasicFTPClient(std::string theUser, std::string thePassword, std::string theHost)
    : Username(std::move(theUser)), Password(std::move(thePassword)), Host(std::move(theHost)) {}

std::string BasicFTPClient::BuildServerUri(const std::string& path) const {
  return Host + (Host.ends_with('/') || path.starts_with('/') ? "" : "/") + path;
}

std::string BasicFTPClient::DownloadData(const std::string& path) const {
  return web::FtpGet({BuildServerUri(path), Username, Password});
}

void BasicFTPClient::DownloadFile(const std::string& ftppath, const std::string& destfile) const {
  // Fetched before the file is opened, so a failed download leaves an existing file as it was.
  const std::string bytes = DownloadData(ftppath);
  std::ofstream file(destfile, std::ios::binary);
  // Flushing brings out write errors here; the stream's destructor would swallow them.
  if (!(file << bytes).flush()) throw std::runtime_error("can't write " + destfile);
}

void BasicFTPClient::UploadData(const std::string& path, const std::string& data) const {
  std::istringstream bytes(data);
  web::FtpPut({BuildServerUri(path), Username, Password}, bytes);
}

void BasicFTPClient::UploadFileByWebClient(const std::string& ftppath, const std::string& srcfile) const {
  std::ifstream file(srcfile, std::ios::binary);
  if (!file) throw std::runtime_error("can't read " + srcfile);
  web::FtpPut({BuildServerUri(ftppath), Username, Password}, file);
}

bool BasicFTPClient::UploadFile(const std::string& ftppath, const std::string& srcfile) const {
  try {
    UploadFileByWebClient(ftppath, srcfile);
    return true;
  } catch (const std::runtime_error& error) {
    base::Log::Error("file:{},error:{},", srcfile, error.what());
    return false;
  }
}

}  // namespace kx
