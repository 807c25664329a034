#pragma once

#include <string>
#include <vector>

#include <boost/asio/ip/tcp.hpp>

namespace kxio {

/// What "host:port" stands for, in the order in which to try it. `neighbour` is a server of the same network whose name
/// may tell of a way to IPv4 addresses through IPv6; empty: none is known. Looks names up, which can take long. Throws
/// when there is no such address.
std::vector<boost::asio::ip::tcp::endpoint> FindAddresses(const std::string& address, const std::string& neighbour);

/// The address of `ipv4` behind the translator that `ipv6`, the translated address of another server, tells of.
std::string BehindTranslator(const std::string& ipv6, const std::string& ipv4);

}  // namespace kxio
