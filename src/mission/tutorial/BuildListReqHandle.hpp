#pragma once

namespace kx {

/// Forms troops in the tutorial's battle, in place of a server. So far nothing can be ordered there.
struct BuildListReqHandle {
  /// Finishes all that is in the queue, and tells the base's window.
  static void diamondSpend() {}
};

}  // namespace kx
