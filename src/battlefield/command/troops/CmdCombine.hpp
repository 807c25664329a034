#pragma once

#include "battlefield/command/TargetCommand.hpp"
#include "protocol/client.hpp"

namespace kx {

/// Merges the selected troops into another of the player's with the same weapon.
class CmdCombine : public TargetCommand {
 public:
  /// Whether it waits for that troop; `StatuChange` tells every change.
  static bool GetIsActive() { return _IsActive; }
  static inline auto& StatuChange = PerWorld<Event<bool>>();

  bool CanRun() override;
  void Run() override;
  void Stop() override;

 private:
  using MergeObjectRes = client::protocol::MergeObjectRes;

  void Start() override;
  void OnMergeObjectRes(const MergeObjectRes::Data& reply);
  void Gone() override { _IsActive = false; }  // the player may leave the battle in the midst of it
  void Take(const Picks& pis) override;
  static void Sortor(Picks& selectList);

  static inline auto& _IsActive = PerWorld<bool>();
};

}  // namespace kx
