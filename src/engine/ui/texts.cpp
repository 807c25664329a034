#include "engine/ui/texts.hpp"

namespace engine {
namespace {

Texts::Source source;
int version = 0;

}  // namespace

void Texts::SetSource(Source next) {
  source = std::move(next);
  ++version;
}

bool Texts::HasSource() { return static_cast<bool>(source); }
bool Texts::Has(std::string_view key) { return source && source(key); }

std::string Texts::Get(std::string_view key) {
  auto text = source ? source(key) : std::nullopt;
  return text ? *std::move(text) : std::string(key);
}

int Texts::Version() { return version; }

}  // namespace engine
