/*
 * Queues short messages and shows them as a column that grows downwards. AddMessage only records
 * text and time; Frame later makes the objects, places them and removes the oldest one when its
 * time is over or the column gets too long. _bottomY is the lower end of the column in the
 * coordinates of _listRoot, and each placement moves it down. While a message fades, _listRoot
 * glides upwards, so _fadingEnd holds back the next removal and any shift of the column.
 */
#include "ui/boxes/PanelErrMsgZone.hpp"

#include "app/device/AudioManager.hpp"
#include "engine/draw/style.hpp"
#include "engine/motion/motions.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

constexpr float WIDEST = 860;
constexpr Color GOOD{0, 1, 0}, BAD{1, 0, 0};

/// Seconds that a long text takes on top of the usual time. A Chinese character has three bytes, and takes longer, too.
double TimeToReadOn(const std::string& text) {
  // A text of 100 bytes is 40 over the limit and gets 40 * 0.06 = 2.4 seconds more.
  constexpr size_t SHORT = 60;
  constexpr double FOR_A_BYTE = 0.06;
  return text.size() > SHORT ? FOR_A_BYTE * static_cast<double>(text.size() - SHORT) : 0;
}

}  // namespace

COMPONENT(PanelErrMsgZone) {
  Bind<&Self::_showTime, &Self::_fadeTime, &Self::_padding, &Self::_itemPrototype, &Self::_listRoot>(type);
}

Ref<PanelErrMsgZone> PanelErrMsgZone::Instance() {
  if (!Current()) Open("panelErrMsgZone", UIManager::Instance()->_anchorCenter);
  return Current();
}

void UIManager::ShowErrorMessage(const std::string& msg, bool success) {
  PanelErrMsgZone::Instance()->AddMessage(msg, success);
  AudioManager::Play("menu_warning");
}

void PanelErrMsgZone::Start() {
  _itemPrototype->SetActive(false);
  GetObject().Get<Panel>()->depth = UIManager::TOAST_DEPTH;
}

void PanelErrMsgZone::AddMessage(const std::string& msg, bool success) {
  const double hideTime = World::Current().GameTime() + _showTime + TimeToReadOn(msg);
  // Only the latest message is compared, so an equal one further up does not stop a new entry.
  if (!_items.empty() && _items.back()._msg == msg) {
    _items.back()._hideTime = hideTime;
  } else {
    _items.push_back({hideTime, msg, success, {}});
  }
}

void PanelErrMsgZone::Frame() {
  const double now = World::Current().GameTime();
  // KeepOffTitle sets the position of _listRoot, which would clash with the glide of a running
  // fade.
  if (!_items.empty() && now > _fadingEnd) KeepOffTitle();
  for (MessageItem& item : _items) {
    if (!item._obj) Show(item);
  }
  if (now <= _fadingEnd) return;
  if (_items.empty()) {
    // With the column empty, the next message starts at the origin again. Forgetting the window
    // makes KeepOffTitle look at it afresh.
    _listRoot->SetPosition({});
    _bottomY = 0;
    // Only the front is checked, so a long message at the top also keeps the later ones waiting,
    // even if their time is over.
    _window = nullptr;
  } else if (_items.front()._hideTime < now || IsFull()) {
    Fade(_items.front()._obj);
    _items.pop_front();
    _fadingEnd = now + _fadeTime + 0.2;
  }
}

/// The oldest one makes room for what would lie below the screen.
bool PanelErrMsgZone::IsFull() const {
  return _items.size() > 1 && _listRoot->ToWorld({0, _bottomY, 0}).y < -Screen::HEIGHT / 2;
}

/// Messages that would lie on the title of the topmost window go below that window, or at least below its title.
void PanelErrMsgZone::KeepOffTitle() {
  constexpr float ROOM = 120, GAP = 8;  // for two messages
  const auto window = UIManager::TopPopup();
  // The places are worked out anew only when another window has come to the top.
  if (std::exchange(_window, window) == window) return;
  const auto title = window ? window->FindDeep("Title") : nullptr;
  const auto bar = title ? BoundsOf(*title, *_listRoot->Parent(), false) : std::nullopt;
  if (!bar) return;
  // With the list back at its origin, heights measured in its parent can serve as _bottomY.
  _listRoot->SetPosition({});
  _bottomY = 0;
  // The title is in the way if it reaches into the strip from 0 down to -120. One from -50 to -10
  // does; one from -200 to -160 does not.
  if (bar->y <= 0 && bar->y + bar->height >= -ROOM) {
    const auto frame = title->Parent();
    const float bottom = frame->ToWorld({0, frame->Get<Widget>()->Box().y, 0}).y;
    const bool hasRoomBelow = bottom - ROOM > -Screen::HEIGHT / 2;
    _bottomY = (hasRoomBelow ? _listRoot->Parent()->ToLocal({0, bottom, 0}).y : bar->y) - GAP;
  }
  for (const MessageItem& item : _items) {
    if (item._obj) Place(item._obj);
  }
}

void PanelErrMsgZone::Show(MessageItem& item) {
  item._obj = UtilityTools::AddChild(_listRoot, _itemPrototype);
  item._obj->SetActive(true);
  const auto label = item._obj->Below<Label>();
  label->SetText(item._msg);
  label->SetColor(item._sccess ? GOOD : BAD);
  const auto widget = item._obj->Get<Widget>();
  widget->SetSize(widget->Measure({WIDEST, Unlimited}));
  Place(item._obj);
}

// The position is the middle of the message, hence half the room. With a room of 40, the first one
// stands at -20 and leaves _bottomY at -40, and the next stands at -60.
void PanelErrMsgZone::Place(const Ref<Object>& toast) {
  const float room = RoomOf(toast);
  toast->SetPosition({0, _bottomY - room / 2, 0});
  _bottomY -= room;
}

void PanelErrMsgZone::Fade(const Ref<Object>& toast) {
  Glide(toast, 1, 0,
        [toast](float alpha) {
          for (auto& widget : toast->AllBelow<Widget>()) widget->SetAlpha(alpha);
        },
        {.seconds = _fadeTime});
  toast->DestroyAfter(_fadeTime + 0.5f);
  // Moving the list by the room of the faded message closes the gap. The others keep their places
  // within the list, so _bottomY stays valid.
  MoveTo(_listRoot, _listRoot->Position() + Vec3{0, RoomOf(toast), 0}, {.seconds = _fadeTime});
}

}  // namespace kx
