#pragma once

#include "app/session/SocketWorker.hpp"

namespace kx {

/// For a list that is asked for again and again. The lobby's answers come in any order, and a late one would bring back
/// what has been removed since.
///
///     _order.Outdate();                                   // where something has changed
///     if (_order.IsLate()) return RequestFriendList();    // where the list comes
class AnswerOrder {
 public:
  /// What has been asked up to now may be answered without the change.
  void Outdate() {
    _oldest = SocketWorker::Posted() + 1;
    _isOutdated = true;
  }

  /// Whether the list whose listeners are being called is older than a change, or than one that has come before it.
  bool IsLate() {
    const uint32_t question = SocketWorker::Answered();
    if (question == 0) return false;
    if (question < _oldest) return true;
    _oldest = question;
    _isOutdated = false;
    return false;
  }

  /// Whether no list has come since the latest change. If one has, a late one needn't be asked for again.
  bool IsOutdated() const { return _isOutdated; }

 private:
  uint32_t _oldest = 0;  ///< the number of the first question whose answer counts
  bool _isOutdated = false;
};

}  // namespace kx
