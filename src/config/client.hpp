#pragma once

#include "config/table.hpp"

namespace kx::path {

/// A named setting of the client.
struct ClientConfig {
  Text enumName;  ///< the key, matched exactly
  Text value = "0";

  const Text& key() const { return enumName; }
};
struct TClientConfig : Table<ClientConfig> {};

/// A device model that the client was not made for. Only kept, not read.
struct DeviceUnsupported {
  int32_t id = 0;
  Text deviceName;
};
struct TDeviceUnsupported : Table<DeviceUnsupported> {};

/// A phrase that names and chat must not contain.
struct ForbiddenPhrase {
  int32_t id = 0;
  Text phrase = "0";
  int32_t type = 0;
};
struct TForbiddenPhrase : Table<ForbiddenPhrase> {};

/// From which level on a function is open.
struct FunctionOpenLimit {
  int32_t id = 0;
  Text enumName;
  Text value;  ///< the level, in decimal
  Text description;
};
struct TFunctionOpenLimit : Table<FunctionOpenLimit> {
  /// The rows.
  static constexpr int32_t TRAINING = 1, TRANSPORT = 2, SUPPLYING = 3, STUDYING_LEADERSHIP = 4;

  /// `usual` where the table names none.
  int32_t LevelFor(int32_t function, int32_t usual = 0) const;
};

/// A tip for the loading screen.
struct InputLoadingtip {
  int32_t id = 0;
  Text content;
};
struct TInputLoadingtip : Table<InputLoadingtip> {};

/// The layout of one kind of event log entry.
struct LogTemplate {
  int32_t id = 0;
  int32_t type = 0;
  Text template_;  ///< XML
  Text description;
};

struct TLogTemplate {
  Map<int32_t, LogTemplate> logTemplateMap;
};

/// A kind of push message.
struct PushSwitch {
  int32_t id = 0;  ///< the message's type
  int32_t open = 0;
  int32_t sysMail = 0;      ///< the group it is listed under
  int32_t editDisplay = 0;  ///< whether players may switch it
  Text description;         ///< the title; empty: the client's own for this type
  int32_t isOutPush = 0;
  Text icon;  ///< sprite
};
struct TPushSwitch : Table<PushSwitch> {};

}  // namespace kx::path
