#pragma once

#include <atomic>

namespace base {

/// How much is on its way in this program, to another of its threads or to the other end of a connection: what was sent
/// or ordered, and not handled yet. At 0 nothing more comes until somebody acts or time passes. Only tests read it:
/// they let time pass at 0 alone.
class UnderWay {
 public:
  /// Less than 0 for what has arrived, or is held back.
  static void Add(int count) { _count += count; }
  static int Count() { return _count; }

 private:
  static inline std::atomic<int> _count = 0;
};

}  // namespace base
