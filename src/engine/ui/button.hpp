#pragma once

#include "engine/draw/style.hpp"
#include "engine/ui/touch_area.hpp"
#include "engine/ui/widget.hpp"

namespace engine {

/// Something to press. Disabled, it still keeps touches from what is behind it. Its skin, or four sprites of its own,
/// show how it stands.
class Button : public Component, public TouchListener {
  COMPONENT_CLASS(Button);

 public:
  Signal onClick;
  /// Called for every button that is clicked, before its own handlers.
  static inline auto& OnAnyClick = PerWorld<std::function<void()>>();

  /// A skin of the style, such as "button.primary".
  void SetSkin(std::string name);
  const std::string& SkinName() const { return _skin; }

  // In place of a skin, for pictures that are buttons. Change them, then `Repaint`.
  std::string normalSprite, hoverSprite, pressedSprite, disabledSprite;
  Color normalColor, disabledColor{0.5f, 0.5f, 0.5f, 1};
  void Repaint();

  void OnPress(bool isDown) override;
  void OnHover(bool isOver) override;
  void OnClick() override;

 protected:
  virtual std::string SkinNow() const { return _skin; }
  void Wake() override { Repaint(); }
  void Shown() override { Repaint(); }
  void Hidden() override;

 private:
  SkinState State() const;

  std::string _skin;
  bool _isDown = false, _isOver = false, _isFaded = false;
};

/// A button that is on or off. Of a group only one is on. On, it wears the skin with ".on" at its end.
class Toggle : public Button {
  COMPONENT_CLASS(Toggle);

 public:
  int group = 0;              ///< 0 for none
  bool isStartingOn = false;  ///< told as a change when it starts
  Signal onChange;            ///< brings the value, also when code sets it
  Ref<Object> page;           ///< shown while it is on

  bool IsOn() const { return _hasStarted ? _isOn : isStartingOn; }
  void Set(bool isOn);

  void OnClick() override;
  /// The toggle whose change is being told.
  static Ref<Toggle> Current();

 private:
  std::string SkinNow() const override { return SkinName().empty() || !IsOn() ? SkinName() : SkinName() + ".on"; }
  void Shown() override;
  void Start() override;
  void Show();
  void Tell();

  bool _isOn = false;
  bool _hasStarted = false;
};

}  // namespace engine
