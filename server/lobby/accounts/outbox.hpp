#pragma once

#include <string>

#include "server/world.hpp"

/// Verification codes. No text or mail leaves this machine: whoever sits at it reads them on a page.
namespace server {

enum class CodePurpose { Validate = 1, Recover = 2 };

/// Between two codes for one address.
constexpr int64_t CODE_PAUSE = MINUTE;

/// Takes the place of the address's former code. Refuses who asks too often.
void SendCode(World& world, const std::string& address, CodePurpose purpose);
/// Uses the code up, and tells what it was sent for. Refuses a wrong or an old one; a few wrong ones end the right one.
CodePurpose RedeemCode(World& world, const std::string& address, const std::string& code);

/// The latest messages, as HTML.
std::string OutboxPage(const World& world);

}  // namespace server
