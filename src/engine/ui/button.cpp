/*
 * Draws buttons according to their state and passes clicks to their handlers. Changes of press,
 * hover and visibility set flags and then call Repaint, which derives the look from State. A
 * toggle adds an on state: a click goes through Set, which switches off others of its group, shows
 * the page and tells the change before the plain click is called.
 */
#include "engine/ui/button.hpp"

#include "engine/ui/meaning.hpp"
#include "engine/ui/pictures.hpp"

namespace engine {

COMPONENT(Button) {
  type.Field("skin", &Self::_skin);
  type.Field("click", &Self::onClick);
  Bind<&Self::normalSprite, &Self::hoverSprite, &Self::pressedSprite, &Self::disabledSprite, &Self::normalColor,
       &Self::disabledColor>(type);
}

void Button::SetSkin(std::string name) {
  _skin = std::move(name);
  Repaint();
}

SkinState Button::State() const {
  if (!IsEnabled()) return SkinState::Disabled;
  return _isDown ? SkinState::Pressed : _isOver ? SkinState::Hover : SkinState::Normal;
}

void Button::Repaint() {
  const SkinState state = State();
  const auto picture = GetObject().Get<SpriteWidget>();
  const std::string skin = SkinNow();
  // A skin takes precedence: the button's own sprites and colors are not looked at then.
  if (!skin.empty()) {
    const Skin& looks = Style::GetSkin(skin);
    if (picture) {
      picture->SetSkin(skin);
      picture->SetState(state);
    }
    const Vec2 shift = looks[state].shift;
    const auto dress = [&](const auto& self, Object& object) -> void {
      object.EachChild([&](Object& child) {
        // A nested button dresses what is below it by its own state, so the walk stops there.
        if (child.Get<Button>()) return;
        if (const auto widget = child.Get<Widget>()) widget->Wear(looks[state].text, shift);
        self(self, child);
      });
    };
    dress(dress, GetObject());
    return;
  }
  // The order must match the values of SkinState, which index this array.
  const std::string* const sprites[] = {&normalSprite, &hoverSprite, &pressedSprite, &disabledSprite};
  const std::string& own = *sprites[static_cast<int>(state)];
  const std::string& sprite = own.empty() ? normalSprite : own;
  if (picture && !sprite.empty()) picture->SetSprite(sprite);
  // An unset normal color leaves the widget's color alone, except while disabled and once
  // afterwards, when _isFaded makes sure that the disabled color is taken back. Alpha is kept
  // throughout.
  if (const auto widget = GetObject().Get<Widget>();
      widget && (normalColor != Color() || state == SkinState::Disabled || _isFaded)) {
    const Color& color = state == SkinState::Disabled ? disabledColor : normalColor;
    widget->SetColor({color.r, color.g, color.b, widget->Alpha()});
    _isFaded = state == SkinState::Disabled;
  }
}

void Button::Hidden() {
  _isDown = _isOver = false;
  Repaint();
}

void Button::OnPress(bool isDown) {
  _isDown = isDown;
  Repaint();
}

void Button::OnHover(bool isOver) {
  _isOver = isOver;
  Repaint();
}

void Button::OnClick() {
  if (!IsEnabled()) return;
  if (OnAnyClick) OnAnyClick();
  onClick.Call(GetObject());
}

namespace {

Ref<Toggle>& TellingToggle() {
  static Ref<Toggle> toggle;
  return toggle;
}

/// Who may belong to a group.
struct Toggles {
  explicit Toggles(World&) {}
  std::vector<Ref<Toggle>> all;
};

}  // namespace

COMPONENT(Toggle) {
  type.Extends<Button>();
  Bind<&Self::group>(type);
  type.Field("on", &Self::isStartingOn);
  type.Field("change", &Self::onChange);
  BindOptional<&Self::page>(type);
}

Ref<Toggle> Toggle::Current() { return TellingToggle(); }

void Toggle::Shown() {
  auto& all = World::Current().Service<Toggles>().all;
  // Taking itself out first keeps a toggle that is shown again from being listed twice.
  std::erase_if(all, [&](auto& toggle) { return !toggle || toggle == this; });
  all.push_back(this);
  Show();
}

void Toggle::Start() {
  // This must come before Set, which otherwise would only note the starting value and tell nobody.
  _hasStarted = true;
  if (isStartingOn && !_isOn) {
    Set(true);
  } else {
    Show();
  }
}

void Toggle::OnClick() {
  if (!IsEnabled()) return;
  // In a group, a click on the toggle that is on leaves it on; with group 0 each click flips it.
  if (group == 0 || !_isOn) Set(!_isOn);
  Button::OnClick();
}

void Toggle::Set(bool isOn) {
  if (_hasStarted && isOn == _isOn) return;
  if (isOn && group != 0) {
    // The list is copied because the handlers called by Set(false) may show toggles, and Shown
    // changes the list.
    const auto all = World::Current().Service<Toggles>().all;
    for (auto& other : all) {
      if (other && other != this && other->group == group && other->IsRunning()) other->Set(false);
    }
  }
  if (!_hasStarted) {
    isStartingOn = isOn;
    return Show();
  }
  _isOn = isStartingOn = isOn;           // a copy starts as it is now
  if (group == 0) ActOnce(GetObject());  // a second click would take the first one back
  Show();
  Tell();
}

void Toggle::Show() {
  Repaint();
  if (page) page->SetActive(IsOn());
}

void Toggle::Tell() {
  // Handlers may set further toggles, so the previous one is put back for the outer call instead
  // of null.
  const Ref<Toggle> before = std::exchange(TellingToggle(), Ref<Toggle>(this));
  onChange.Call(GetObject(), _isOn);
  TellingToggle() = before;
}

}  // namespace engine
