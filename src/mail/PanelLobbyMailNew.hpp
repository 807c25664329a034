#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelFriendsToSelect;

/// Where the player writes a mail, to one role or to his alliance. What the lobby refuses stays there to be corrected.
class PanelLobbyMailNew : public Component {
  COMPONENT_CLASS(PanelLobbyMailNew);

 public:
  static constexpr int CHAR_NUM_LIMIT = 350;  ///< wide characters; two narrow ones count as one

  static Ref<PanelLobbyMailNew> Open();
  /// `sendType` is `LobbyMail::PersionalMail` or `GangMail`. A receiver that is given can't be changed.
  void SetData(int32_t sendType, const std::string& receiverName = {});

 private:
  struct Letter {
    int64_t writerId = 0;
    bool isToGang = false, isToAll = true;
    std::string receiver, title, content;

    bool operator==(const Letter&) const = default;
  };

  void Wake() override;
  void FixReceiver(const std::string& name);
  Letter Written() const;
  void Keep();
  void GoOnWriting(const std::string& receiverName);
  void OnContentChange();
  void OnSelFriendClick();
  void OnSend();
  void SendPersonal();
  void SendGang();
  template <class Req, class Res>
  void Send(typename Req::Data data);
  void OnRefused();
  void OnCancel();

  static inline auto& _interrupted = PerWorld<std::vector<Letter>>();  ///< by a battle, or a new start after a sleep

  Ref<TextInput> _iputReciver, _iputTitle, _iputContent;
  Ref<Object> _objSelFriend;
  Ref<Label> _lbReciver;  ///< in place of the field, for a receiver that is given
  Ref<Label> _lbCharLeft;
  Ref<Button> _objSend;
  Ref<Object> m_DataPushObj;  ///< the option "to all members"

  bool _isToGang = false;
  Ref<PanelFriendsToSelect> pfs;
};

}  // namespace kx
