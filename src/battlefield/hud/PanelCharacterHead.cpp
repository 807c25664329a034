/*
 * Fills and moves the frame around a battle's map. Waking arranges what depends on the screen, the
 * tutorial and the battlefield's settings; starting subscribes to the events that drive the rest.
 * Each sync of the main player rewrites the figures, while a lobby reply touches only gold,
 * diamonds and crystals. Changes of selection and ended commands both lead to one check that
 * slides the top and bottom bars, and the left column slides on its own switch.
 */
#include "battlefield/hud/PanelCharacterHead.hpp"

#include "alliance/membership.hpp"
#include "app/GameUtils.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/hud/slide.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/battlefield.hpp"
#include "engine/input/input.hpp"
#include "engine/space/camera.hpp"
#include "engine/ui/meaning.hpp"
#include "events/SeenMarks.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelPolicyGuideRoot.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/battle/PanelDailyRewardEntry.hpp"
#include "store/vip/VipBonus.hpp"
#include "tech/casting/panelpolicy.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

// Space for the home bar plus 30, so a home bar of 34 gives 64. The layout and the slide both use
// it, so the buttons come to rest where they began.
float HeightOfSelectButtons() { return SystemInfoConfig::GetiPhoneXHomeSize().y + 30; }

/// A limit that the role's VIP level has raised is green.
std::string CountAndLimit(int32_t count, int32_t limit, int32_t vipBonus) {
  return Format(vipBonus >= 1 ? "{0}/[66CC00]{1}[-]" : "{0}/{1}", count, limit);
}

}  // namespace

// What doesn't apply to this player or battle is switched off here, before the side panels are
// added.
void PanelCharacterHead::Wake() {
  _logicGiftRedState.Set(PanelEvents::GiftStore, !SeenMarks::GetAllLobbyGiftReaded());
  panelpolicy::OnPolicyAcceptStateChange.Add(this, &Self::OnPolicyAccStateChange);
  _leftBtnTween->onFinished.Add(this, &Self::OnFinishTween);
  UIManager::SetDepth(&GetObject(), PanelDepths::DP_BAR_CHARACTOR);

  ShowAccountBtn(GameLobbyManager::IsShowBindAccount);
  _vip->SetActive(!GameLobbyManager::IsHideVip());
  if (!PlayerManager::GetOfficerIsOpen()) _btOfficer->SetActive(false);
  if (GameLobbyManager::IsTeachBattle) PrepareTutorial();
  PrepareVoteBtn();
  InitScreen(UIManager::IsMinScreen());
  AddOtherPanels();

  GameUtils::SynPlayerGem(false);
  FreshRandomShopRed();
  FreshAffarisBuildPad();
}

// A panel without a template is skipped. The tutorial gets the mission flag alone, so _policyPanel
// isn't set there.
void PanelCharacterHead::AddOtherPanels() {
  const auto add = [](const Ref<Object>& place, std::string_view panel) {
    if (UIManager::GetPanelTemplate("Panels", panel)) UIManager::AddFlatPanel(place, "Panels", panel);
  };
  add(_missionPlace, "panelMissionFlag");
  if (GameLobbyManager::IsTeachBattle) return;
  add(_progressPlace, "panelBattleProgress");
  _policyPanel = panelpolicy::CreatePanelPolicy();
}

// Clears away what the lesson doesn't use and brings up the skip button. _left is hidden as a
// whole, so whatever lies under it goes too.
void PanelCharacterHead::PrepareTutorial() {
  _boxInfo->SetActive(false);
  for (const auto& object : TeachBattleDeleteObjs) object->SetActive(false);
  _left->SetActive(false);
  _skipBtn->SetActive(true);
  _leftBottom->SetActive(true);
}

/// It stays hidden: players vote by the button on the strip that tells how the battle stands.
void PanelCharacterHead::PrepareVoteBtn() {
  _voteBtn->SetActive(false);
  const auto* battlefield =
      ResourceLoader::ConfigSets().GetConfig<path::TBattlefield>().Get(GameLobbyManager::CurrentBattlefield());
  // With no settings for the battlefield, the two faces of the button stay as the template has
  // them.
  if (!battlefield) return;
  const bool isFirstVoteType = battlefield->voteType == 1;
  _voteBtn->Find("champion")->SetActive(isFirstVoteType);
  _voteBtn->Find("other")->SetActive(!isFirstVoteType);
}

// Small screens enlarge the listed objects by 12 percent. Side groups move inwards by the notch's
// width, the right ones with a negative x.
void PanelCharacterHead::InitScreen(bool isMin) {
  constexpr float FOR_FINGERS = 1.12f;
  GetObject().Get<Widget>()->Arrange();
  _selectBtnTween->GetObject().SetPosition({0, HeightOfSelectButtons(), 0});
  for (const auto& object : _scaleObjs) object->SetScale(Vec3{1, 1, 1} * (isMin ? FOR_FINGERS : 1));
  const float notch = SystemInfoConfig::GetiPhoneXBangsSize().x;
  const float corner = UIManager::isWideScreen() ? notch : 0;  // the upper bar is full, and a notch is halfway down
  _left->SetPosition({notch, 0, 0});
  // The parent takes the notch's offset because the slide writes x = 0 into the buttons' own
  // position and would wipe it out there.
  _selectBtnTween->GetObject().Parent()->SetPosition({notch, 0, 0});
  _right->SetPosition({-notch, 0, 0});
  _topLeft->SetPosition({corner, 0, 0});
  _topRight->SetPosition({-corner, 0, 0});
}

// OnSynMainPlayer is called once by hand after subscribing, so the figures are filled without
// waiting for the next sync.
void PanelCharacterHead::Start() {
  PlayerManager::Instance()->OnSynMainPlayer.Add(this, &Self::OnSynMainPlayer);
  Selector::Instance()->OnSelectionChange.Add(this, &Self::OnSelectionChange);
  CommandManager::Instance()->OnCommandEnd.Add(this, &Self::ShowBarsIfFree);
  SocketWorker::AddProtListener<lobby::protocol::login::LobbySynRoleInfoRep>(this, &Self::OnLobbySynRoleInfoRep);
  AskForNews();
  OnSynMainPlayer();
  UIManager::DiamondPos = _diamod->WorldPosition();
  FreshTechAndPolicyBlueTishi();
}

/// The way out of the tutorial stays within reach over a guide, until the result is shown. Otherwise it lies on the bar
/// at the top.
void PanelCharacterHead::Frame() {
  // Chosen anew in each frame, since guides and the result window come and go without telling this
  // panel.
  constexpr int OVER_GUIDES = 51;
  if (!GameLobbyManager::IsTeachBattle) return;
  const bool isOver = static_cast<bool>(UIManager::Instance()->_anchorCenter->Find("panelNewBattlefieldResult(Clone)"));
  const bool isGuided = PanelGuide::Instance() || (PanelPolicyGuideRoot::isInit && !UIManager::Popuping());
  _skipBtn->Get<Panel>()->depth = isGuided && !isOver ? OVER_GUIDES : PanelDepths::DP_BAR_CHARACTOR;
}

/// The world isn't drawn behind a window that darkens it, so a staff map lies there meanwhile.
void PanelCharacterHead::Late() { _backdrop->SetActive(!TerrainCamera::Instance()->RawCamera()->IsEnabled()); }

// The reward entry may be missing, and then there is no button to switch.
void PanelCharacterHead::ShowAccountBtn(bool isShow) {
  if (_rewardEntry) _rewardEntry->SetAccountBtn(isShow);
}

// Figures.

void PanelCharacterHead::OnSynMainPlayer() {
  // Experience fills only three quarters of a circle: a share of 0.5 gives a fill of 0.375, and a
  // full share 0.75.
  constexpr float ARC = 0.75f;  // of the ring around the head
  const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  const GameLobbyManager::Role& role = GameLobbyManager::RoleData;
  const path::VipLevel& vip = VipPrivileges();

  _lbRank->SetText(std::to_string(player._level));
  // Two sources meet here: level, experience, troops and _money come from the battle's player,
  // while the VIP level and the gold come from the lobby's role.
  _spExpValue->fillAmount = ShareOf(player._curXp, player._maxXp) * ARC;
  _lbTroops->SetText(CountAndLimit(player._curArmyNum, player._maxArmyNum, vip.armyPlusNum));
  _lbLeadPoint->SetText(CountAndLimit(player._curLeaderPower, player._maxLeaderPower, vip.leadershipPlusNum));
  _lbVipLevel->SetText(std::to_string(role.vipLevel));
  _lbMoney->SetText(UIManager::ChangeNumToFormatText(player._money));
  ShowGoldAndDiamonds(role.money, player._diamond());
  ShowCrystals(player._crystal);
  ShowAvater();
  FollowFieldGang();
}

void PanelCharacterHead::OnLobbySynRoleInfoRep(const lobby::protocol::login::LobbySynRoleInfoRep::Data& role) {
  // A failed reply carries a code other than 0, and the figures shown before it stay.
  if (role.retCode != 0) return;
  ShowGoldAndDiamonds(role.money, role.gem);
  ShowCrystals(role.crystal);
}

void PanelCharacterHead::ShowGoldAndDiamonds(int32_t gold, int32_t diamonds) {
  // The tutorial shows 0 gold whatever the role owns; diamonds are shown as they are.
  _lbGold->SetText(UIManager::ChangeNumToFormatText(GameLobbyManager::IsTeachBattle ? 0 : gold));
  _lbDiamond->SetText(UIManager::ChangeNumToFormatText(diamonds));
}

void PanelCharacterHead::ShowCrystals(int32_t crystals) {
  constexpr Color FULL{124 / 255.0f, 43 / 255.0f, 224 / 255.0f, 1};
  _lbCrystal->SetText(std::to_string(crystals));
  // In the tutorial only the number is written; the bar and its colour are left alone.
  if (GameLobbyManager::IsTeachBattle) return;
  const float share = ShareOf(crystals, GameLobbyManager::RoleData.maxCrystal);
  _crystalProcess->SetValue(share);
  // Below the maximum the label borrows the diamond label's colour, which also undoes FULL once
  // crystals are spent.
  _lbCrystal->SetColor(share >= 1 ? FULL : _lbDiamond->GetColor());
}

void PanelCharacterHead::ShowAvater() {
  const std::string& head = GameLobbyManager::Avater.Stored();
  // The object's name remembers which head is shown. The exchange stores the new one and returns
  // the old, so textures are fetched only when the head changes, not at each sync.
  if (std::exchange(_avater->GetObject().name, head) == head) return;
  _avater->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, head));
  _avater->mask = IconBundleManager::Get(IconBundleType::icon_hero, "hero_mask");
}

// What slides.

void PanelCharacterHead::OnSelectionChange() {
  PanelActorHead::isSelectAll = false;
  ShowBarsIfFree();
}

/// The bars make room for a selected object, and for a command that runs.
void PanelCharacterHead::ShowBarsIfFree() {
  // No pick at all leaves the bars as they are. A pick without an _id means that no object is
  // selected, and a command id below 1 that none is running.
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  if (!pick) return;
  const bool isShow = !pick->_id && CommandManager::Instance()->RunningCommandId() < 1;
  // Starts a slide only when the answer changes; repeated events would otherwise restart it and
  // its delay.
  if (std::exchange(_isShowBtn, isShow) != isShow) PlayTopAndBottomTween(isShow);
}

/// The strip at the top lies over the map, and leaves the player's next tap there to what he sees.
void PanelCharacterHead::PlayTopAndBottomTween(bool isShow) {
  constexpr float UNTIL_NEXT_TAP = 2;
  // Each slide starts from where the object is now, so one that is interrupted turns back without
  // a jump.
  const auto slide = [isShow](TweenPosition& tween, float shown, float hidden) {
    SetTween(tween, tween.GetObject().Position(), {0, isShow ? shown : hidden, 0});
  };
  // Only the strip's return waits 2 seconds; it leaves at once, and the buttons below never wait.
  _topTween->delay = isShow ? UNTIL_NEXT_TAP : 0;
  slide(*_selectBtnTween, HeightOfSelectButtons(), -100);
  slide(*_topTween, 0, 150);
}

// The flag flips first, so from here on it tells where the column is going. A column 80 wide and
// 300 high is shown at (40, -150); with a notch of 20 it hides at x = 40 - 92 - 20 = -72.
void PanelCharacterHead::ShowMapAndPos() {
  constexpr float leftBtnPos = -92;
  _isShowMapAndPos = !_isShowMapAndPos;
  ActOnce(*_moreBtnBg->Parent());
  // The column fills a box whose place is its top left corner.
  const Vec2 size = _leftBtnTween->GetObject().Get<Widget>()->Size();
  const Vec3 shown{size.x / 2, -size.y / 2, 0};
  const Vec3 hidden = shown + Vec3{leftBtnPos - SystemInfoConfig::GetiPhoneXBangsSize().x, 0, 0};
  SetTween(*_leftBtnTween, _isShowMapAndPos ? hidden : shown, _isShowMapAndPos ? shown : hidden);
}

// The arrow turns only when the slide has ended, by the flag that ShowMapAndPos set at its start.
void PanelCharacterHead::OnFinishTween() { PointArrow(*_moreBtnBg, !_isShowMapAndPos); }

void PanelCharacterHead::AutoHidePanel(const Object& panel, const Callback<>& callback) {
  World& world = World::Current();
  const auto& touches = world.Service<Input>().Touches();
  // Only the first touch counts, and only in the frame in which it goes down, so holding or
  // dragging doesn't call back again. While a popup is open, presses are left to it.
  if (touches.empty() || !touches.front().wentDown || UIManager::Popuping()) return;
  // Measured against the centre anchor, so x = 0 is the middle and the sign of the box's centre
  // tells its side.
  const auto box = BoundsOf(panel, *UIManager::Instance()->_anchorCenter, false);
  if (!box) return;

  // All between the panel and its edge of the screen counts as the panel.
  const float x = world.Service<Screen>().ToUnits(touches.front().start).x;
  const bool isAtRight = box->x + box->width / 2 > 0;
  // A panel from x = 200 to 300 is at the right: a press at 150 calls back, one at 350 doesn't.
  // For one from -300 to -200, a press at -150 does and one at -350 doesn't.
  if (isAtRight ? x < box->x : x > box->x + box->width) callback();
}

}  // namespace kx
