/*
 * Checks how delegates compare, how lists of them add, remove and call, and what happens once a
 * listener's object is destroyed. All hearers write into one string, so its letters show who was
 * called, how often and in which order.
 */
#include "base/delegate.hpp"

#include <gmock/gmock.h>

#include <memory>
#include <stdexcept>
#include <string>

namespace base {
namespace {

struct Hearer : Referable {
  explicit Hearer(std::string& heard, char sign = 'a') : heard(heard), sign(sign) {}
  void OnCall(int times) { heard.append(times, sign); }
  void OnOther(int) { heard += '!'; }
  void OnBroken(int) { throw std::runtime_error("broken"); }

  std::string& heard;
  char sign;
};

struct DelegateTest : testing::Test {
  // Declared before the hearers, which keep a reference to it.
  std::string heard;
  std::unique_ptr<Hearer> a = std::make_unique<Hearer>(heard, 'a');
  std::unique_ptr<Hearer> b = std::make_unique<Hearer>(heard, 'b');
};

TEST_F(DelegateTest, IsEqualByObjectAndMethod) {
  using D = Delegate<int>;
  EXPECT_EQ(D(a.get(), &Hearer::OnCall), D(a.get(), &Hearer::OnCall));
  EXPECT_NE(D(a.get(), &Hearer::OnCall), D(b.get(), &Hearer::OnCall));
  EXPECT_NE(D(a.get(), &Hearer::OnCall), D(a.get(), &Hearer::OnOther));
}

// Of a, b, a the last one goes, which leaves "aabb"; removing the first would give "bbaa".
TEST_F(DelegateTest, RemovingTakesTheLatestEqualListener) {
  Listeners<int> listeners;
  listeners.Add(a.get(), &Hearer::OnCall);
  listeners.Add(b.get(), &Hearer::OnCall);
  listeners.Add(a.get(), &Hearer::OnCall);
  listeners.Remove(a.get(), &Hearer::OnCall);
  listeners.Call(2);
  EXPECT_EQ(heard, "aabb");
}

TEST_F(DelegateTest, SkipsAListenerWhoseObjectIsGone) {
  Event<int> event;
  event.Add(a.get(), &Hearer::OnCall);
  event.Add(b.get(), &Hearer::OnCall);
  a.reset();
  event(1);
  EXPECT_EQ(heard, "b");
  b.reset();
  // Both hearers are gone though neither was removed, and the event counts as empty.
  EXPECT_TRUE(event.IsEmpty());
}

TEST_F(DelegateTest, AnExceptionEndsACallButNotAnEvent) {
  Event<int> event;
  event.Add(a.get(), &Hearer::OnBroken);
  event.Add(b.get(), &Hearer::OnCall);
  // Call lets the exception out before b has its turn, while the event's own call operator goes on
  // to b.
  EXPECT_THROW(event.Call(1), std::runtime_error);
  EXPECT_EQ(heard, "");
  event(1);
  EXPECT_EQ(heard, "b");
}

TEST_F(DelegateTest, ARefReadsNoneOnceItsTargetIsGone) {
  Ref<Hearer> ref = a.get();
  EXPECT_TRUE(ref);
  a.reset();
  a = std::make_unique<Hearer>(heard);  // may take the same place again
  // A new object, even at the old address, must not pass for the old one.
  EXPECT_FALSE(ref);
  EXPECT_THROW(ref->OnCall(1), NullReference);
}

}  // namespace
}  // namespace base
