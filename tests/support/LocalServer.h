#pragma once

#include <QProcess>
#include <QTemporaryDir>

// The bank's servers, in a process of their own, with the app's settings pointing at them. Ends with the object.
class LocalServer {
public:
    // Fails the running test when the server does not start. More arguments enlarge its world and the like; one
    // that is to find the data of an earlier one gets a folder.
    explicit LocalServer(const QStringList& arguments = {}, const QString& dataFolder = {});
    ~LocalServer();

    static constexpr const char* code = "123456"; // signs everybody in
    static constexpr const char* demoPhone = "791234567";

    int port() const { return m_port; }
    const QString& dataFolder() const { return m_dataFolder; }
    // Control lines such as "say hello"; the server's "help" lists them. It has done them when this returns.
    void tell(const QString& lines);
    // The same, and what it answers, all of it or what comes after the given word.
    QString order(const QString& line);
    QString ask(const QString& line, const QString& word);
    int callsOf(const QString& method) { return ask("count " + method, "count ").toInt(); }
    // Everything it has printed so far: what it received and what a real server would have refused.
    QString log();

private:
    QTemporaryDir m_ownFolder {};
    QString m_dataFolder;
    QProcess m_process {};
    QString m_log {};
    int m_port = 0;
};
