#pragma once

#include "net/record.hpp"

namespace kx::protocol::auth {

// An account's `wid` is the channel's prefix and the channel's own id: "D@" a device, "QV@" the game's own accounts.

/// Signs an account in.
struct AuthReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1000);
  struct Data {
    Text username;  ///< phone number or mail address; empty for guests and the accounts of other channels
    Text password;  ///< a mail account's password; for a phone account the code or the token that stands for it
    Text wid;
    int32_t type = 0;     ///< the account's channel
    bool isQuick = true;  ///< with the account that the device remembers
  };
};

/// Who signed in.
struct AuthRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1001);
  struct Data {
    Text username;
    int32_t authCode = 0;  ///< 0, or an error code
    int32_t userId = 0;
    bool isNew = true;  ///< this sign-in made the account
    Text aliId;         ///< the account's id at the store channel, if it has one
  };
};

/// Unused.
struct AccountCheckReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1098);
  struct Data {
    Text ticket;
    Text lang;
    Text wid;
    Text iosPlatform;
    Text androidPlatform;
    Text service;
  };
};

/// Unused.
struct AccountCheckRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1099);
  struct Data {
    int32_t retCode = 0;
    bool isRoleName = true;
    int32_t userId = 0;
  };
};

/// Confirms that an outside account belongs to the user.
struct AccountBindAuthConfireReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1100);
  struct Data {
    int32_t userId = 0;
    int32_t type = 0;  ///< 1 to 3, the kind of outside account
    Text accountName;  ///< the outside account's id
    Text wid;          ///< the device's account
  };
};

/// Whether it does now.
struct AccountBindAuthConfireRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1101);
  struct Data {
    int32_t statusCode = 0;  ///< 0, or an error code
  };
};

/// Asks whether somebody has an outside account already.
struct AccountBindAuthCheckReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1102);
  struct Data {
    int32_t userId = 0;
    int32_t type = 0;  ///< 1 to 3, the kind of outside account
    Text accountName;  ///< the outside account's id
  };
};

/// Who has the outside account.
struct AccountBindAuthCheckRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1103);
  struct Data {
    int32_t statusCode = 0;  ///< that user's id, or 0 for nobody
  };
};

/// Makes a mail account.
struct AccountRegisteredReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1104);
  struct Data {
    Text account;  ///< sent empty
    Text password;
    Text mail;
    Text code;  ///< the verification code from the mail
    Text wid;
    int32_t userId = 0;  ///< the user who gets the address bound, or 0
  };
};

/// Has a verification code sent.
struct SendVerificationCodeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1105);
  struct Data {
    int32_t type = 0;          ///< 1 to a phone, 2 by mail
    int32_t functionType = 0;  ///< 1 to prove the address, 2 to get a password back
    Text account;              ///< phone number or mail address
  };
};

/// Unused.
struct VerificationCodeTimeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1106);
  struct Data {
    Text account;
  };
};

/// Answers SendVerificationCodeReq.
struct VerificationCodeTimeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1107);
  struct Data {
    int64_t time = 0;  ///< milliseconds until the next code may be asked for
    int32_t errorCode = 0;
  };
};

/// Whether the mail account was made.
struct AccountRegisteredRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1108);
  struct Data {
    int32_t code = 0;  ///< 0, or an error code
  };
};

/// Asks what is bound to the device's own account.
struct CheckBindReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1109);
  struct Data {
    Text wid;
  };
};

/// What is bound to it; empty for nothing.
struct CheckBindRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1110);
  struct Data {
    Text iphone;  ///< phone number
    Text mail;
  };
};

/// Asks for a token that signs a phone account in without another code.
struct QuickLoginTokenReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1111);
  struct Data {
    Text iphone;  ///< phone number
  };
};

/// The token.
struct QuickLoginTokenRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1112);
  struct Data {
    Text token;
  };
};

/// Binds a phone number to the user.
struct PhoneBindReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1113);
  struct Data {
    Text wid;
    int32_t userId = 0;
    Text phone;
    Text code;  ///< the verification code sent to it
  };
};

/// Whether it is bound.
struct PhoneBindRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1114);
  struct Data {
    int32_t errorCode = 0;
    Text token;  ///< signs the phone account in without another code
  };
};

/// Unused.
struct GmAccountReplaceReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1115);
  struct Data {
    int32_t userId = 0;
    int32_t toUserId = 0;
    int32_t type = 0;
  };
};

/// Unused.
struct GmAccountReplaceRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1116);
  struct Data {
    int32_t code = 0;
    Map<Text, Text> userInfo;
    Map<Text, Text> toUserInfo;
  };
};

/// Asks what is bound to the user.
struct BindInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1117);
  struct Data {
    int32_t userId = 0;
  };
};

/// What is bound to the user; empty for nothing.
struct BindInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1118);
  struct Data {
    Text phone;
    Text mail;
  };
};

/// Asks whether a guest may go on with a phone number.
struct PhoneBindLoginReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1119);
  struct Data {
    Text wid;  ///< the guest's account
    Text phone;
  };
};

/// Whether he may.
struct PhoneBindLoginRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(10, 1120);
  struct Data {
    int32_t errorCode = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::protocol::auth
