#pragma once

#include "tech/CardHeading.hpp"
#include "tech/steps/CardNeeds.hpp"

namespace kx {

/// Asks before a card is unlocked or raised, and tells the diamonds that make up for what is missing. It closes with
/// the lobby's answer, which `TechAndPolicyManager` takes up and explains.
class CardStepDialog : public Component {
  COMPONENT_CLASS(CardStepDialog);

 public:
  void SetData(const CardState& info);

 protected:
  virtual void Fresh() {}
  /// The request is about to go out.
  virtual void OnConfirmed() {}
  virtual void OnAnswered(bool /*isDone*/) {}

  /// `titles` is the stem of four keys: for technologies and policies with diamonds, then for both without.
  void ShowStep(std::string_view titles);
  /// Tells analytics which cards and money the diamonds have bought, at this share of their worth.
  static void ReportBought(std::string_view pattern, const CardState& step, double share);

  CardState _info;
  Ref<Object> _commonPriceObj;

 private:
  void Wake() override;
  template <class Reply>
  void OnReply(const Reply& reply);
  void OnUnlockCliced();
  void OnCloseClicked();

  Ref<Label> _title, _desc, _buildingNeeds, _commonPriceLabel;
  Ref<CardHeading> _heading;
  Ref<CardNeeds> _needs;
  Ref<Object> _freeNow, _bottomDesc;
  Ref<Button> _bottomBtn;
};

}  // namespace kx
