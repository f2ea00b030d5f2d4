/*
 * Serves small HTML pages, some fixed and some made for one purpose. PayServer::address files a
 * page under a random id and gives out its link; showPage finds it by that id, lets in only a
 * session of the page's user where it has one, and runs the page's work when the link for done
 * comes back. The fixed kinds are answered before the look-up and need neither id nor session.
 */
#include "Bank.h"
#include "Log.h"
#include "pay/PayServer.h"

// The pages that the app opens inside itself.
namespace {
constexpr auto closing = "&close-webview=1"; // tells the app that the page has ended

struct Link {
    QString text {}, address {};
};

// Heading, text and link addresses are escaped here, but the label of a link goes in as it is and
// must be ready HTML.
HttpReply pageOf(const QString& heading, const QString& text, const std::vector<Link>& links = {}, int status = 200)
{
    QString body = "<h1>" + heading.toHtmlEscaped() + "</h1><p>" + text.toHtmlEscaped() + "</p>";
    for (const Link& link : links)
        body += "<p><a href=\"" + link.address.toHtmlEscaped() + "\">" + link.text + "</a></p>";
    const QString page = "<!doctype html><html><head><meta charset=\"utf-8\"><title>" + heading.toHtmlEscaped()
        + "</title><meta name=\"viewport\" "
          "content=\"width=device-width\"><style>body{font-family:sans-serif;margin:1em}"
          "a{font-size:1.2em;color:#cd3f43}</style></head><body>"
        + body + "</body></html>";
    return {.body = page.toUtf8(), .type = "text/html; charset=utf-8", .status = status};
}
}

QString PayServer::address(const PayPage& page)
{
    const QString id = World::random(16);
    m_pages[id] = page;
    return m_bank.wire.address + books.house.name + "/pages/" + page.kind + "?id=" + id;
}

HttpReply PayServer::showPage(const HttpRequest& request, const QString& kind)
{
    if (kind == "faq")
        return pageOf("Questions and answers", "How do I send money? Open the payments and choose \"Send money\".");
    if (kind == "terms")
        return pageOf("Terms and conditions", "These terms hold for all accounts of this bank.");
    if (kind == "open")
        return pageOf("Open an account", "Please come to one of our branches with your passport.");

    const QString id = request.query["id"];
    const auto found = m_pages.find(id);
    if (found == m_pages.end() || found->second.kind != kind)
        return pageOf("Not found", "This page has ended.", {}, 404);
    // A copy, as the entry may be erased below while the page's work is still to run.
    const PayPage page = found->second;
    const PaySession* reader = session(request.query["sid"]);
    if (!page.user.isEmpty() && !(reader && reader->user == page.user)) {
        Log::refused("page " + kind, "wrong session");
        return pageOf("Not allowed", "Please sign in again.", {}, 403);
    }

    if (request.query.contains("done")) {
        // The page goes before its work runs, so asking for done once more gets 404. A lasting
        // page stays and can do its work again.
        if (!page.lasting)
            m_pages.erase(found);
        page.work();
        return pageOf("Thank you", "You can close this page.");
    }
    // A relative link replaces the last part of the path, so it begins with the kind. Session ids
    // hold symbols such as + and must be encoded anew.
    QString own = kind + "?id=" + id;
    if (reader)
        own += "&sid=" + QString::fromLatin1(QUrl::toPercentEncoding(request.query["sid"]));
    const bool more = request.query.contains("more");
    return pageOf(page.heading, more ? page.text + " All of this is free of charge." : page.text,
        {{"Done", own + "&done=1" + page.mark + closing}, {"Refuse", own + "&refused=1" + closing},
            {"More", own + "&more=1"}});
}
