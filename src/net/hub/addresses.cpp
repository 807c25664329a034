/*
 * Turns a host and port into the endpoints to try, in order of preference. FindAddresses splits
 * the text and passes a name to LookUp, while a numeric address becomes an endpoint directly. For
 * a numeric one it may also look up the neighbour, and if that resolves to IPv6, BehindTranslator
 * builds a further endpoint from the result.
 */
#include "net/hub/addresses.hpp"

#include <cstdint>
#include <stdexcept>

#include <boost/asio/io_context.hpp>

#include "base/log.hpp"
#include "base/numbers.hpp"

namespace kxio {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;

bool IsAddress(const std::string& host) {
  boost::system::error_code error;
  asio::ip::make_address(host, error);
  return !error;
}

// Blocks until the resolver answers; a failed look-up throws boost's system_error from resolve.
std::vector<tcp::endpoint> LookUp(const std::string& host, uint16_t port) {
  asio::io_context context;
  tcp::resolver resolver(context);
  std::vector<tcp::endpoint> found;
  for (const auto& entry : resolver.resolve(host, std::to_string(port), tcp::resolver::numeric_service)) {
    found.push_back(entry.endpoint());
  }
  if (found.empty()) throw std::runtime_error("Can't get host address");
  base::Log::Info(" testAddress:{},dnsGetIp:{}, family:{},", host, found[0].address().to_string(),
                  found[0].address().is_v6() ? "IPv6" : "IPv4");
  return found;
}

}  // namespace

std::vector<tcp::endpoint> FindAddresses(const std::string& address, const std::string& neighbour) {
  // The first colon ends the host, so the host can't contain one itself, as an IPv6 literal would.
  const size_t colon = address.find(':');
  if (colon == address.npos || colon == 0) throw std::invalid_argument("an address is a host, a colon and a port");
  const std::string host = address.substr(0, colon);
  // The fallback 0 lies outside the range accepted below.
  const int32_t port = base::ParseOr(address.substr(colon + 1), 0);
  if (port <= 0 || port > 0xFFFF) throw std::invalid_argument("the address has no port");
  if (!IsAddress(host)) return LookUp(host, port);

  std::vector<tcp::endpoint> found = {{asio::ip::make_address(host), static_cast<uint16_t>(port)}};
  if (neighbour.empty() || IsAddress(neighbour)) return found;
  // A network without IPv4 reaches such a host only through its translator, under the prefix of all that it translates.
  try {
    const asio::ip::address seen = LookUp(neighbour, port)[0].address();
    if (!seen.is_v6()) return found;
    const std::string behind = BehindTranslator(seen.to_string(), host);
    base::Log::Info("local is ipv6 and battle address is ip! reconstruct ipv6:{}", behind);
    // Goes in front to be tried first; the plain IPv4 endpoint stays as the second choice.
    found.insert(found.begin(), {asio::ip::make_address(behind), static_cast<uint16_t>(port)});
  } catch (const boost::system::system_error& error) {
    // A failed look-up of the neighbour costs only the extra endpoint.
    base::Log::Warning("no address of {}: {}", neighbour, error.code().message());
  }
  return found;
}

std::string BehindTranslator(const std::string& ipv6, const std::string& ipv4) {
  auto bytes = asio::ip::make_address_v6(ipv6).to_bytes();
  const auto own = asio::ip::make_address_v4(ipv4).to_bytes();
  std::copy(own.begin(), own.end(), bytes.end() - own.size());
  return asio::ip::address_v6(bytes).to_string();
}

}  // namespace kxio
