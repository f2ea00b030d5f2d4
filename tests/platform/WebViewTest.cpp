/*
 * Drives a WebView on the test stage against a small web server and checks what the app hears,
 * what shows on the stage and what is turned away. The fixture's constructor puts the view on the
 * stage and writes its changes, arrivals and failures in order into one list, which tests compare
 * with the sequence they expect. Pages come asynchronously, so a test waits for a text or a
 * condition before it taps or types further. Without the WebEngine program the tests are skipped.
 */
#include "platform/WebView.h"

#include "platform/Application.h"
#include "platform/Settings.h"
#include "platform/TextField.h"
#include "programs.h"
#include "support/LocalServer.h"
#include "support/PageServer.h"
#include "support/StageTest.h"

#include <QFile>

#include <unistd.h>

namespace {
QString openedOutside;

class WebViewTest : public StageTest {
protected:
    WebViewTest()
    {
        // GoogleTest can't skip from a constructor, so this just leaves the view off the stage;
        // SetUp then skips before the test's body runs.
        if (!QFile::exists(WEB_PROGRAM))
            return;
        pose("android");
        Settings::set("WEB_PROGRAM", WEB_PROGRAM);
        view->setBox({0, 200, 720, 1000});
        view->onChanging().add(bound(view.get(), [this](WebView::Change& change) {
            heard += "to " + change.url.section('/', 3);
            if (refusing)
                change.refuse();
        }));
        view->onChanged().add(bound(view.get(), [this] { heard += "at " + view->location().section('/', 3); }));
        view->onFailed().add(bound(view.get(), [this](const QString& reason) { heard += "failed " + reason; }));
        stage().addChild(view);
    }
    // A page that is busy may miss a finger.
    bool tapUntil(const QString& text, const std::function<bool()>& done)
    {
        // The condition is asked before a tap, so one that already holds costs no tap. Otherwise
        // it makes up to five tries and waits up to three seconds after each.
        for (int i = 0; i < 5 && !done(); ++i) {
            tap(text);
            untilTrue(done, 3);
        }
        return done();
    }
    bool isKeyboardWanted() { return stage().focus() && stage().focus()->takesKeyboard(); }
    void SetUp() override
    {
        if (!QFile::exists(WEB_PROGRAM))
            GTEST_SKIP() << "there is no Qt WebEngine";
    }

    std::shared_ptr<WebView> view = make<WebView>();
    PageServer web {};
    QStringList heard {};
    bool refusing = false;
};

#ifdef __SANITIZE_ADDRESS__
constexpr bool keepsFreedMemory = true; // for a while, to notice who still uses it
#else
constexpr bool keepsFreedMemory = false;
#endif

// Resident memory of this process: the second number in statm counts pages, so 2000 pages of 4096
// bytes are 8'192'000 bytes.
qint64 memoryInUse()
{
    QFile file("/proc/self/statm");
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    return file.readAll().split(' ').value(1).toLongLong() * sysconf(_SC_PAGESIZE);
}
}

TEST_F(WebViewTest, aFormIsFilledInAndTheAppHearsWhereItLeads)
{
    // The script fills the hidden field, so "close=2" in the address below shows that scripts ran
    // before the form was sent.
    web.pages["/card"] = "<h1>New card</h1><form action='/done'><input name='number' placeholder='Card number'>"
                         "<input type='hidden' name='close' id='close'><button>Add</button></form>"
                         "<script>document.getElementById('close').value = 1 + 1</script>";
    web.pages["/done"] = "/end?add_card&close=1";
    web.pages["/end"] = "<p>Thank you</p>";
    EXPECT_FALSE(sees("New card"));
    // Taken before anything is loaded, so the difference at the end is what the view still holds
    // after close().
    const qint64 before = memoryInUse();
    view->load(web.address("/card"));
    ASSERT_TRUE(until("Card number", 30)) << heard.join('\n').toStdString();
    EXPECT_TRUE(sees("New card"));
    tap("Card number");
    type("4111");
    ASSERT_TRUE(until("4111"));
    tap("Add");
    ASSERT_TRUE(until("Thank you"));
    EXPECT_EQ(web.visits.join(' '), "/card /done?number=4111&close=2 /end?add_card&close=1");
    // The first load was the app's own wish and is not announced with a "to". The page at /done
    // leads straight on, so it has a "to" but no "at".
    EXPECT_EQ(heard.join(' '), "at card to done?number=4111&close=2 to end?add_card&close=1 at end?add_card&close=1");
    view->close();
    frames(4);
    EXPECT_FALSE(stage().focus());
    EXPECT_FALSE(sees("Thank you"));
    EXPECT_TRUE(keepsFreedMemory || memoryInUse() - before < 5'000'000) << memoryInUse() - before;
}

TEST_F(WebViewTest, aRefusedLinkLeavesTheTextOnShow)
{
    refusing = true;
    view->loadText("<p>News</p><a href='" + web.address("/more") + "'>Read more</a>");
    ASSERT_TRUE(until("Read more", 30));
    // The first entry is the "at " of the text itself; the second is the link asking to be
    // followed.
    ASSERT_TRUE(tapUntil("Read more", [this] { return heard.size() > 1; }));
    // Leaves time for a visit that must not happen; without it the checks below could pass too
    // early.
    seconds(0.2);
    EXPECT_EQ(heard.join(' '), "at  to more");
    EXPECT_EQ(view->location(), "about:blank");
    EXPECT_TRUE(web.visits.isEmpty());
    EXPECT_TRUE(sees("News"));
}

TEST_F(WebViewTest, onlyWebAddressesOpenAndPhoneNumbersOutside)
{
    Application::provideOpener([](const QString& url) {
        openedOutside += url + ' ';
        return true;
    });
    view->load("file:///etc/hostname");
    EXPECT_TRUE(until("This is no web address"));
    view->loadText("<a href='tel:+41791234567'>Call us</a><p><a href='file:///etc/hostname'>Secret</a></p>");
    ASSERT_TRUE(until("Secret", 30));
    // The file link is tapped first, so its opening would normally stand before the phone number
    // in the list.
    tap("Secret");
    tap("Call us");
    EXPECT_TRUE(untilTrue([] { return !openedOutside.isEmpty(); }));
    seconds(0.2);
    EXPECT_EQ(openedOutside, "tel:+41791234567 ");
    EXPECT_TRUE(sees("Secret"));
    // The opener belongs to the application, not to this test, and would stay for the tests after
    // it.
    Application::provideOpener(nullptr);
}

TEST_F(WebViewTest, pagesAndTheAppTrustTheSameServers)
{
    LocalServer server;
    server.tell("expect No such file");
    view->load("https://localhost:" + QString::number(server.port()) + "/?method=files.get&key=web&uid=a&type=image");
    ASSERT_TRUE(untilTrue([this] { return !heard.isEmpty(); }, 30));
    bool loaded = false;
    view->onLoaded().add(bound(view.get(), [&] { loaded = true; }));
    EXPECT_TRUE(untilTrue([&] { return loaded; })) << heard.join('\n').toStdString();
    view->close();
    heard.clear();

    // The same server has to fail once this setting has changed, so the view must go by the app's
    // setting and not by a list of its own.
    Settings::set("CA_FILE", "");
    stage().addChild(view);
    view->load("https://localhost:" + QString::number(server.port()) + "/");
    ASSERT_TRUE(untilTrue([this] { return heard.join(' ').contains("failed"); }, 30));
}

TEST_F(WebViewTest, aCertificateOfAPersonIsNoServers)
{
    // This server shows a certificate made for clients. The request is built as in the test above,
    // so the certificate makes the difference.
    const LocalServer impostor({"--purpose", "clientAuth"});
    view->load("https://localhost:" + QString::number(impostor.port()) + "/?method=files.get&key=web&uid=a&type=image");
    EXPECT_TRUE(untilTrue([this] { return heard.join(' ').contains("failed"); }, 30)) << heard.join('\n').toStdString();
}

TEST_F(WebViewTest, withoutItsProgramItSaysSo)
{
    // The view was made before this, so the program has to be looked up when something is loaded.
    Settings::set("WEB_PROGRAM", "/nowhere/webpage");
    view->load(web.address("/card"));
    EXPECT_TRUE(until("Web pages can't be shown here"));
    EXPECT_EQ(heard.join(' '), "failed Web pages can't be shown here");
}

TEST_F(WebViewTest, whatIsCutAndPastedGoesToAndFromOtherWindows)
{
    view->loadText("<input placeholder='Card number'>");
    ASSERT_TRUE(until("Card number", 30));
    ASSERT_TRUE(tapUntil("Card number", [this] { return isKeyboardWanted(); }));
    Application::copyToClipboard("4111");
    pressKey("shift+insert");
    ASSERT_TRUE(until("4111"));
    // Keys arrive with the text a keyboard gives them: Ctrl+A is control character 1, and Ctrl+X
    // below is 24, or 0x18.
    stage().type(Qt::Key_A, Qt::ControlModifier, "\x01");
    // Overwrites the number copied above, so that finding "4111" again proves the cut put it
    // there.
    Application::copyToClipboard("something else");
    stage().type(Qt::Key_X, Qt::ControlModifier, "\x18");
    EXPECT_TRUE(untilTrue([] { return Application::clipboardText() == "4111"; }));
    // The placeholder comes back when the field is empty, so the text was cut and not just copied.
    EXPECT_TRUE(until("Card number"));
}

TEST_F(WebViewTest, fingersWriteScrollAndAnswer)
{
    view->loadText("<input placeholder='Name'><button onclick='this.textContent = confirm(`Sure?`)'>Remove</button>"
                   "<p>Top</p><p style='margin-top: 2000px'>Bottom</p>");
    ASSERT_TRUE(until("Name", 30));
    EXPECT_TRUE(tapUntil("Name", [this] { return isKeyboardWanted(); }));
    // Plain text takes no input, so a tap on it has to take the focus from the field.
    EXPECT_TRUE(tapUntil("Top", [&] { return !isKeyboardWanted(); }));

    tap("Remove");
    ASSERT_TRUE(until("Sure?"));
    tap("OK");
    // The button writes the answer of confirm() on itself, so "true" shows that OK reached the
    // page.
    EXPECT_TRUE(until("true"));

    EXPECT_FALSE(sees("Bottom"));
    // One round is a swipe of 800 upwards, and the text starts more than 2000 pixels down, so
    // several are needed. The limit of 20 ends the loop if the page doesn't scroll.
    for (int i = 0; i < 20 && !sees("Bottom"); ++i) {
        press(300, 1100);
        for (int y = 1100; y > 300; y -= 100) {
            move(300, y);
            // Serves as a short pause that lets the page follow the finger; the result doesn't
            // matter here.
            until("Bottom", 0.02);
        }
        release(300, 300);
    }
    EXPECT_TRUE(until("Bottom"));
}
