#pragma once

#include <QByteArray>
#include <QMap>
#include <QStringList>
#include <vector>

// What the server keeps. `fields` lists what is stored of each record, once for reading and for writing.

struct User {
    QString uid {}, login {}, name {}, type = "user";
    qint64 phone = 0;
    qint64 created = 0; // seconds, as all times here
    QString avatar {}; // file uid
    QString firstName {}, lastName {};
    QString manner {}; // how somebody who lives on the server answers: "echo", "bot", "support" or not at all
    QStringList contacts {}, memo {}, blocks {};
    bool present = false; // lives on the server and counts as online
    bool push = true;
    int showRating = 1;
    int payRating = 0; // as a payer of tips
    int communityId = 0; // in the trading community
    QString referralCode {}, invitedBy {};
    QString banReason {}; // why an administrator has banned him
    QString visits {}; // the chat that somebody who lives on the server has open now
    int busy = 0; // answers that he is about to give

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("login", self.login);
        visit("name", self.name);
        visit("type", self.type);
        visit("phone", self.phone);
        visit("created", self.created);
        visit("avatar", self.avatar);
        visit("firstName", self.firstName);
        visit("lastName", self.lastName);
        visit("manner", self.manner);
        visit("contacts", self.contacts);
        visit("memo", self.memo);
        visit("blocks", self.blocks);
        visit("present", self.present);
        visit("push", self.push);
        visit("showRating", self.showRating);
        visit("payRating", self.payRating);
        visit("communityId", self.communityId);
        visit("referralCode", self.referralCode);
        visit("invitedBy", self.invitedBy);
        visit("banReason", self.banReason);
    }
};

struct Member {
    QString uid {};
    QString role = "user"; // "owner", "moderator" or "user"
    qint64 lastRead = 0; // message id
    bool push = true;
    bool hidden = false; // left a private chat, which comes back with the next message
    bool secret = false; // the others never see the name

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("role", self.role);
        visit("lastRead", self.lastRead);
        visit("push", self.push);
        visit("hidden", self.hidden);
        visit("secret", self.secret);
    }
};

struct Ban {
    qint64 created = 0;
    qint64 end = 0; // 0 lasts for ever
    QString reason {}, moderator {};

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("created", self.created);
        visit("end", self.end);
        visit("reason", self.reason);
        visit("moderator", self.moderator);
    }
};

struct Message {
    static constexpr auto invoiceMark = "#07INVOICE"; // begins a text that who pays may change

    qint64 id = 0;
    int num = 0;
    QString chat {}, author {};
    QString to {}; // the only reader besides the author
    qint64 created = 0;
    qint64 mid = 0;
    QString text {}; // as it travels
    bool anonymous = false; // its author hides his name
    bool removed = false;
    QStringList likes {};

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("id", self.id);
        visit("num", self.num);
        visit("chat", self.chat);
        visit("author", self.author);
        visit("to", self.to);
        visit("created", self.created);
        visit("mid", self.mid);
        visit("text", self.text);
        visit("removed", self.removed);
        visit("likes", self.likes);
        visit("anonymous", self.anonymous);
    }

    bool readableBy(const QString& user) const { return !removed && (to.isEmpty() || to == user || author == user); }
};

struct Chat {
    QString uid {};
    QString type = "private"; // "private", "group", "company", "public" or "que"
    QString title {}, avatar {}, owner {}, key {};
    qint64 created = 0;
    int entryPoint = 0;
    QString question {}; // which is answered here
    QString verdict {}; // on the answer: "accepted", "rejected" or "removed"
    QString complaint {};
    std::vector<Member> members {};
    QMap<QString, QString> settings {}; // of channels: mode, info, back, cover, categories, languages
    QMap<QString, Ban> bans {};
    std::vector<Message> messages {}; // oldest first; stored one by one

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("type", self.type);
        visit("title", self.title);
        visit("avatar", self.avatar);
        visit("owner", self.owner);
        visit("key", self.key);
        visit("created", self.created);
        visit("entryPoint", self.entryPoint);
        visit("members", self.members);
        visit("question", self.question);
        visit("verdict", self.verdict);
        visit("complaint", self.complaint);
        visit("settings", self.settings);
        visit("bans", self.bans);
    }

    QString textKey() const { return key.left(32); }
    Member* member(const QString& user);
    const Member* member(const QString& user) const { return const_cast<Chat*>(this)->member(user); }
    Message* message(qint64 id);
    const Message* lastFor(const QString& user) const;
    int unreadFor(const QString& user) const;
    bool admits(const QString& user) const { return type == "public" || member(user); }
    bool isModerator(const QString& user) const;
    bool isBanned(const QString& user, qint64 now) const;
    void remove(const QString& user);
};

struct Session {
    QString uid {}; // the digest of the key, which itself is not kept
    QString user {};

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("digest", self.uid);
        visit("user", self.user);
    }
};

struct StoredFile {
    QString uid {}, name {}, owner {};
    QString chat {}; // its members may read it; anybody when empty
    QString sample {}; // what is made up for it when there are no bytes

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("name", self.name);
        visit("owner", self.owner);
        visit("chat", self.chat);
        visit("sample", self.sample);
    }
};
