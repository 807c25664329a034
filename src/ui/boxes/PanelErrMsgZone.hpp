#pragma once

#include <deque>
#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Short messages in the middle of the screen, the latest one lowest. Each goes by itself, long ones later, and the
/// others move up.
/// `UIManager::ShowErrorMessage` shows one.
class PanelErrMsgZone : public SceneSingleton<PanelErrMsgZone> {
  COMPONENT_CLASS(PanelErrMsgZone);

 public:
  /// Made when the scene's first message comes.
  static Ref<PanelErrMsgZone> Instance();

  /// Whether the player still has something to read.
  static bool IsShowing() { return Current() && !Current()->_items.empty(); }
  /// The latest message again only makes it stay longer.
  void AddMessage(const std::string& msg, bool success);

 private:
  struct MessageItem {
    double _hideTime;
    std::string _msg;
    bool _sccess;
    Ref<Object> _obj;
  };

  void Start() override;
  void Frame() override;
  bool IsFull() const;
  void KeepOffTitle();
  void Show(MessageItem& item);
  void Place(const Ref<Object>& toast);
  void Fade(const Ref<Object>& toast);
  float RoomOf(const Ref<Object>& toast) const { return toast->Get<Widget>()->Height() + 2 * _padding; }

  float _showTime = 2, _fadeTime = 0.3f;
  float _padding = 2;
  Ref<Object> _itemPrototype, _listRoot;
  std::deque<MessageItem> _items;
  float _bottomY = 0;
  Ref<Object> _window;  ///< the topmost one when the messages got their places
  double _fadingEnd = 0;
};

}  // namespace kx
