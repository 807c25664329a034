#include "net/hub/connection.hpp"

#include <netinet/tcp.h>

#include <atomic>
#include <future>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>

#include "base/log.hpp"
#include "base/under_way.hpp"
#include "net/hub/addresses.hpp"

namespace kxio {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;

/// How long a closed connection waits for the other side to read what was sent last. Closing at once could reset the
/// connection before that.
constexpr std::chrono::seconds LINGER{3};
/// Memory that a waiting frame takes besides its bytes on the wire: many short ones take more than a few long ones.
constexpr size_t FRAME_COST = 100;
constexpr std::chrono::milliseconds PAUSE_AFTER_FAILED_ACCEPT{100};

/// The network thread's work. Neither ever ends: what lives until the program's end may still use them.
asio::io_context& Network() {
  static asio::io_context& network = [&]() -> asio::io_context& {
    auto* made = new asio::io_context(1);
    std::thread([made] {
      const auto work = asio::make_work_guard(*made);
      while (!base::Guard("network", [&] { made->run(); })) continue;
    }).detach();
    return *made;
  }();
  return network;
}

/// Does `work` on the network thread and waits for it.
void RunOnNetwork(const std::function<void()>& work) {
  if (Network().get_executor().running_in_this_thread()) return work();
  std::promise<void> done;
  asio::post(Network(), [&] {
    work();
    done.set_value();
  });
  done.get_future().wait();
}

int32_t CodeOf(const error_code& error) {
  static const std::pair<error_code, int32_t> CODES[] = {
      {asio::error::access_denied, 10013},
      {asio::error::no_descriptors, 10024},
      {asio::error::network_down, 10050},
      {asio::error::network_unreachable, 10051},
      {asio::error::network_reset, 10052},
      {asio::error::connection_aborted, 10053},
      {asio::error::connection_reset, CONNECTION_LOST},
      {asio::error::no_buffer_space, 10055},
      {asio::error::not_connected, NOT_CONNECTED},
      {asio::error::broken_pipe, 10058},
      {asio::error::timed_out, 10060},
      {asio::error::connection_refused, 10061},
      {asio::error::host_unreachable, 10065},
      {asio::error::eof, CLOSED_BY_PEER},
      {asio::error::host_not_found, 11001},
      {asio::error::host_not_found_try_again, 11002},
      {asio::error::no_recovery, 11003},
      {asio::error::no_data, 11004},
  };
  for (const auto& [known, code] : CODES) {
    if (error == known) return code;
  }
  return -1;
}

NetError Describe(const error_code& error) {
  return {error == asio::error::eof ? "the other side has closed the connection" : error.message(), CodeOf(error)};
}

/// A connection whose other side is gone without a word is noticed within half a minute.
void NoticeSilence(tcp::socket& socket) {
  const std::pair<int, int> options[] = {
      {TCP_KEEPIDLE, 15}, {TCP_KEEPINTVL, 5}, {TCP_KEEPCNT, 3}, {TCP_USER_TIMEOUT, 30'000}};
  error_code ignored;
  socket.set_option(asio::socket_base::keep_alive(true), ignored);
  for (const auto& [name, value] : options)
    setsockopt(socket.native_handle(), IPPROTO_TCP, name, &value, sizeof(value));
}

/// What is under way between the two ends of a connection, for the tests that wait until it has arrived: frames that
/// the other end hasn't handled, and a beginning or an end that it hasn't heard of. Both ends share it, and once both
/// are over nothing is under way. With another program all counts until the connection is over.
struct Traffic {
  Traffic() = default;
  Traffic(const Traffic&) = delete;
  ~Traffic() { base::UnderWay::Add(-count); }

  void Count(int change) {
    count += change;
    base::UnderWay::Add(change);
  }

  std::atomic<int> count = 0;
  bool hasBothEnds = false;  ///< in this program
};

/// Where the other end finds the traffic of who connected from this program: by his own address and the one he wanted.
/// Belongs to the network thread, and never ends either.
auto& Guests() {
  static auto& guests = *new std::map<std::pair<tcp::endpoint, tcp::endpoint>, std::weak_ptr<Traffic>>;
  return guests;
}

}  // namespace

struct Connection::Core : std::enable_shared_from_this<Core> {
  enum State { Connecting, Open, Over };

  explicit Core(tcp::socket socket = tcp::socket(Network()), int32_t maxBody = MAX_FRAME_BODY)
      : socket(std::move(socket)), reader(maxBody) {}

  // Called by everybody.

  bool Send(Frame frame) {
    std::lock_guard hold(lock);
    if (state == Over || isClosing || isUnread) return false;
    if (waitingBytes.size() + waiting.size() * FRAME_COST > MOST_UNREAD) {
      isUnread = true;
      asio::post(Network(), [self = shared_from_this()] {
        self->End(Trouble::Lost, {"the other side does not read", CodeOf(asio::error::no_buffer_space)});
      });
      return false;
    }
    AppendFrame(waitingBytes, frame.id, frame.body);
    waiting.push_back(std::move(frame));
    Count(1);
    if (!std::exchange(isWriteAsked, true)) asio::post(Network(), [self = shared_from_this()] { self->Write(); });
    return true;
  }

  void Close() {
    {
      std::lock_guard hold(lock);
      if (isClosing.exchange(true) || state == Over) return;
      Count(1);
    }
    asio::post(Network(), [self = shared_from_this()] { self->BeginClosing(); });
  }

  void Connect(const std::string& address) {
    traffic = std::make_shared<Traffic>();
    Count(2);  // both ends have yet to hear of the beginning
    // A look-up of names can take long and can't be interrupted.
    std::thread([self = shared_from_this(), address] {
      std::vector<tcp::endpoint> found;
      NetError error;
      try {
        found = FindAddresses(address, self->options.neighbour);
      } catch (const boost::system::system_error& failure) {
        error = Describe(failure.code());
      } catch (const std::exception& failure) {
        error.reason = failure.what();
      }
      asio::post(Network(), [self, found, error] {
        if (found.empty()) return self->End(Trouble::Address, error);
        self->addresses = found;
        self->TryNext();
      });
    }).detach();
  }

  // All that follows belongs to the network thread.

  void TryNext() {
    if (IsUnwanted()) return End(Trouble::Connect, {"closed"});
    if (nextAddress == addresses.size()) return End(Trouble::Connect, Describe(lastError));
    const tcp::endpoint& address = addresses[nextAddress++];
    base::Log::Info("so,connect to {}", address.address().to_string());
    CloseSocket();
    WakeAfter(options.connectTimeout, &Core::StopConnecting);
    lastError.clear();
    socket.async_connect(address, [self = shared_from_this()](const error_code& error) {
      self->StopWaiting();
      if (!error && !self->lastError) return self->Begin();
      if (!self->lastError) self->lastError = error;
      self->TryNext();
    });
    error_code none;
    std::erase_if(Guests(), [](auto& guest) { return guest.second.expired(); });
    Guests()[{socket.local_endpoint(none), address}] = traffic;
  }

  void StopConnecting() {
    lastError = asio::error::timed_out;
    CloseSocket();
  }

  /// Closed before it stood, with nothing to bring over.
  bool IsUnwanted() {
    std::lock_guard hold(lock);
    return isClosing && waiting.empty();
  }

  void Begin() {
    error_code ignored;
    socket.set_option(tcp::no_delay(true), ignored);
    NoticeSilence(socket);
    state = Open;
    if (!isClosing) Tell(events.onOpen);
    Count(-1);
    if (isClosing) BeginClosing();
    Read();
    Write();
  }

  void Read() {
    const auto space = reader.Space();
    const auto received = [self = shared_from_this()](const error_code& error, size_t count) {
      if (error) return self->EndReading(error);
      if (self->isClosing) return self->Read();  // nobody wants it any more
      try {
        self->reader.Take(count, [&](Frame frame) {
          self->Tell(self->events.onFrame, std::move(frame));
          if (self->traffic && self->traffic->hasBothEnds) self->Count(-1);
        });
      } catch (const FrameError& wrong) {
        return self->End(Trouble::Lost, {wrong.what()});
      }
      self->Read();
    };
    socket.async_read_some(asio::buffer(space.data(), space.size()), received);
  }

  void EndReading(const error_code& error) {
    if (isWriting && isClosing) {  // the last frames may still get out
      hasReadAll = true;
      return;
    }
    // A failed write says more than the end that follows it.
    End(Trouble::Lost, Describe(error == asio::error::eof && lastError ? lastError : error));
  }

  void Write() {
    if (state != Open || isWriting) return;
    {
      std::lock_guard hold(lock);
      isWriteAsked = false;
      writing.swap(waiting);
      writingBytes.swap(waitingBytes);
    }
    if (writing.empty()) {
      if (isClosing) EndWriting();
      return;
    }
    isWriting = true;
    asio::async_write(socket, asio::buffer(writingBytes),
                      [self = shared_from_this()](const error_code& error, size_t count) {
                        self->isWriting = false;
                        if (self->state == Over) return;
                        self->TellFate(count, error);
                        if (error) {
                          // What the other side sent before it went can still be read, up to the end.
                          self->lastError = error;
                          return self->hasReadAll ? self->GiveUp() : self->WakeAfter(LINGER, &Core::GiveUp);
                        }
                        self->Write();
                      });
  }

  void TellFate(size_t bytesSent, const error_code& error) {
    size_t end = 0;
    for (Frame& frame : writing) {
      end += FRAME_HEADER + frame.body.size();
      if (end <= bytesSent) {
        Tell(events.onSent, std::move(frame));
      } else {
        Tell(events.onUnsent, frame.id, Describe(error));
      }
    }
    writing.clear();
    writingBytes.clear();
  }

  void BeginClosing() {
    if (state == Over) return;
    if (state == Open) {
      WakeAfter(LINGER, &Core::GiveUp);
      Write();
    } else if (IsUnwanted()) {
      CloseSocket();  // ends the connecting
    }
  }

  void EndWriting() {
    if (hasReadAll) return End(Trouble::Lost, {"closed"});
    error_code ignored;
    socket.shutdown(tcp::socket::shutdown_send, ignored);
  }

  void GiveUp() { End(Trouble::Lost, Describe(lastError ? lastError : asio::error::timed_out)); }

  void End(Trouble trouble, const NetError& error) {
    if (state == Over) return;
    {
      std::lock_guard hold(lock);
      state = Over;
      std::move(waiting.begin(), waiting.end(), std::back_inserter(writing));
      waiting.clear();
      waitingBytes = {};
    }
    StopWaiting();
    CloseSocket();
    for (const Frame& frame : writing) Tell(events.onUnsent, frame.id, error);
    writing.clear();
    if (!isClosing) Tell(events.onTrouble, trouble, error);
    events = {};
    Count(1);  // until the other end has heard of it, too
    traffic = nullptr;
  }

  void Count(int change) {
    if (traffic) traffic->Count(change);
  }

  /// Whoever connected from this program shares his traffic.
  void MeetGuest() {
    error_code none;
    const auto guest = Guests().find({socket.remote_endpoint(none), socket.local_endpoint(none)});
    if (guest != Guests().end()) traffic = guest->second.lock();
    if (traffic) traffic->hasBothEnds = true;
  }

  void CloseSocket() {
    error_code ignored;
    socket.close(ignored);
  }

  void WakeAfter(std::chrono::milliseconds time, void (Core::*wake)()) {
    timer.expires_after(time);
    timer.async_wait([self = shared_from_this(), wake, mine = ++timerUses](const error_code& error) {
      if (!error && mine == self->timerUses) (self.get()->*wake)();
    });
  }
  void StopWaiting() {
    ++timerUses;
    timer.cancel();
  }

  template <class Event, class... Args>
  void Tell(const Event& event, Args&&... args) {
    if (event) base::Guard("connection", [&] { event(std::forward<Args>(args)...); });
  }

  Options options;
  Events events;
  std::atomic<State> state = Connecting;
  std::atomic<bool> isClosing = false;

  std::mutex lock;  // guards what waits to be written
  std::vector<Frame> waiting;
  std::string waitingBytes;
  bool isWriteAsked = false;
  bool isUnread = false;  // by the other side: so much waits that the connection ends

  tcp::socket socket;
  asio::steady_timer timer{Network()};
  uint32_t timerUses = 0;
  std::vector<tcp::endpoint> addresses;
  size_t nextAddress = 0;
  error_code lastError;
  FrameReader reader;
  bool hasReadAll = false;
  std::vector<Frame> writing;
  std::string writingBytes;
  bool isWriting = false;

  std::shared_ptr<Traffic> traffic;  // none with a guest from another program, and when it is over
};

Connection::Connection(const std::string& address, Events events, Options options) : _core(std::make_shared<Core>()) {
  _core->events = std::move(events);
  _core->options = std::move(options);
  _core->Connect(address);
}

Connection::~Connection() { Close(); }

bool Connection::Send(Frame frame) { return _core->Send(std::move(frame)); }
void Connection::Close() { _core->Close(); }
bool Connection::IsOpen() const { return _core->state == Core::Open && !_core->isClosing; }
bool Connection::IsOver() const { return _core->state == Core::Over; }

struct Listener::Core : std::enable_shared_from_this<Core> {
  Core(Accept accept, uint16_t port, int32_t maxBody)
      : accept(std::move(accept)), maxBody(maxBody), acceptor(Network(), {asio::ip::address_v4::loopback(), port}) {}

  void Next() {
    acceptor.async_accept([self = shared_from_this()](const error_code& error, tcp::socket socket) {
      if (!self->acceptor.is_open()) return;
      if (!error) {
        base::Guard("listener", [&] { self->Take(std::move(socket)); });
        return self->Next();
      }
      base::Log::Warning("a connection could not be taken: {}", error.message());
      self->timer.expires_after(PAUSE_AFTER_FAILED_ACCEPT);
      self->timer.async_wait([self](const error_code& stopped) {
        if (!stopped) self->Next();
      });
    });
  }

  void Take(tcp::socket socket) {
    auto core = std::make_shared<Connection::Core>(std::move(socket), maxBody);
    std::erase_if(connections, [](auto& connection) { return connection.expired(); });
    connections.push_back(core);
    core->MeetGuest();
    core->events = accept(std::shared_ptr<Connection>(new Connection(core)));
    core->Begin();
  }

  void Stop() {
    error_code ignored;
    acceptor.close(ignored);
    timer.cancel();
    for (auto& connection : connections) {
      const auto core = connection.lock();
      if (!core) continue;
      core->events = {};
      core->End(Connection::Trouble::Lost, {"closed"});
    }
    accept = {};
  }

  Accept accept;
  const int32_t maxBody;
  tcp::acceptor acceptor;
  asio::steady_timer timer{Network()};
  std::vector<std::weak_ptr<Connection::Core>> connections;
};

Listener::Listener(Accept accept, uint16_t port, int32_t maxBody)
    : _core(std::make_shared<Core>(std::move(accept), port, maxBody)) {
  asio::post(Network(), [core = _core] { core->Next(); });
}

Listener::~Listener() {
  RunOnNetwork([&] { _core->Stop(); });
}

uint16_t Listener::Port() const { return _core->acceptor.local_endpoint().port(); }

}  // namespace kxio
