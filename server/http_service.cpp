#include "server/http_service.hpp"

#include <httplib.h>

#include <stdexcept>

#include "base/log.hpp"

namespace server {

constexpr const char* HOST = "127.0.0.1";
/// Longer than any client waits.
constexpr std::chrono::seconds SILENCE{60};
/// Unanswered requests hold a thread each.
constexpr size_t THREADS = 16;

HttpService::HttpService(uint16_t port) : _server(std::make_unique<httplib::Server>()) {
  _server->new_task_queue = [] { return new httplib::ThreadPool(THREADS); };
  // The library would also let a second server listen on a port that is taken.
  _server->set_socket_options([](socket_t socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  _server->set_keep_alive_max_count(1);
  _server->set_tcp_nodelay(true);
  _server->set_exception_handler([](const httplib::Request&, httplib::Response& response, std::exception_ptr error) {
    base::Guard("practice server", [&] { std::rethrow_exception(error); });
    response.status = 400;
  });
  const int bound = port == 0 ? _server->bind_to_any_port(HOST) : _server->bind_to_port(HOST, port) ? port : -1;
  if (bound <= 0) throw std::runtime_error("port " + std::to_string(port) + " is taken");
  _port = static_cast<uint16_t>(bound);
}

HttpService::~HttpService() { Stop(); }

void HttpService::OnPost(const std::string& path, Answer answer) {
  _server->Post(path, [this, answer](const httplib::Request& request, httplib::Response& response) {
    Request ask{request.body, [&](const std::string& name) { return request.get_param_value(name); }};
    for (const auto& [field, part] : request.files) {
      if (!part.filename.empty()) ask.files.push_back({part.filename, part.content});
    }
    const Reply reply = answer(ask);
    Wait(reply.trouble.isSilent ? SILENCE : reply.trouble.delay);
    const char* type = reply.isText ? "text/plain; charset=utf-8" : "application/octet-stream";
    const bool isCut = reply.trouble.isCut || reply.trouble.loss != Trouble::Loss::None;
    if (!isCut && !reply.trouble.isSilent) return response.set_content(reply.body, type);
    response.set_content_provider(reply.body.size() + 1, type,
                                  [half = reply.body.substr(0, reply.trouble.isSilent ? 0 : reply.body.size() / 2)](
                                      size_t, size_t, httplib::DataSink& sink) {
                                    sink.write(half.data(), half.size());
                                    return false;  // ends the connection
                                  });
  });
}

void HttpService::OnGet(const std::string& path, std::function<std::optional<std::string>(const std::string&)> find) {
  _server->Get(path + "(.+)", [find](const httplib::Request& request, httplib::Response& response) {
    const auto found = find(request.matches[1]);
    if (found) response.set_content(*found, "text/plain; charset=utf-8");
    response.status = found ? 200 : 404;
  });
}

void HttpService::OnPage(const std::string& path, std::function<std::string()> html) {
  _server->Get(path, [html](const httplib::Request&, httplib::Response& response) {
    response.set_content(html(), "text/html; charset=utf-8");
  });
}

void HttpService::ServeFolder(const std::string& path, const std::string& folder) {
  _server->set_mount_point(path, folder);
}

void HttpService::Start() {
  _thread = std::thread([this] { _server->listen_after_bind(); });
}

void HttpService::Stop() {
  if (!_thread.joinable()) return;
  {
    std::lock_guard hold(_lock);
    _isOver = true;
  }
  _end.notify_all();
  // Stopping does nothing before the thread has begun to listen.
  while (!_server->is_running()) std::this_thread::yield();
  _server->stop();
  _thread.join();
}

void HttpService::Wait(std::chrono::milliseconds time) {
  std::unique_lock hold(_lock);
  _end.wait_for(hold, time, [this] { return _isOver; });
}

}  // namespace server
