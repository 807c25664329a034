/*
 * Makes the compiler emit TypeOf, the reflection entry point, for each messaging struct that has
 * an ID. Message and Ban are not listed, as they travel only as fields inside others, such as
 * Delivery and Forbidden. No row is added to a ProtocolRows table here.
 */
#include "protocol/messaging.hpp"

#include "net/reflection.hpp"

namespace kxio {

// The language wants an explicit instantiation in a namespace that encloses the template, hence
// kxio here and the full names of the types. A new message needs its own line if its users see
// only the declaration of TypeOf; otherwise linking fails.
template const Type& TypeOf<kx::protocol::messaging::SignIn>();
template const Type& TypeOf<kx::protocol::messaging::Join>();
template const Type& TypeOf<kx::protocol::messaging::Leave>();
template const Type& TypeOf<kx::protocol::messaging::Post>();
template const Type& TypeOf<kx::protocol::messaging::AskConversation>();
template const Type& TypeOf<kx::protocol::messaging::AskRoomHistory>();
template const Type& TypeOf<kx::protocol::messaging::AskContacts>();
template const Type& TypeOf<kx::protocol::messaging::KeepHistory>();
template const Type& TypeOf<kx::protocol::messaging::DeleteHistory>();
template const Type& TypeOf<kx::protocol::messaging::DeleteConversation>();
template const Type& TypeOf<kx::protocol::messaging::AskProfile>();
template const Type& TypeOf<kx::protocol::messaging::AskForbidden>();
template const Type& TypeOf<kx::protocol::messaging::Profile>();
template const Type& TypeOf<kx::protocol::messaging::SignedIn>();
template const Type& TypeOf<kx::protocol::messaging::Joined>();
template const Type& TypeOf<kx::protocol::messaging::Left>();
template const Type& TypeOf<kx::protocol::messaging::PostStatus>();
template const Type& TypeOf<kx::protocol::messaging::Conversation>();
template const Type& TypeOf<kx::protocol::messaging::RoomHistory>();
template const Type& TypeOf<kx::protocol::messaging::Contacts>();
template const Type& TypeOf<kx::protocol::messaging::Forbidden>();
template const Type& TypeOf<kx::protocol::messaging::Delivery>();

}  // namespace kxio
