#pragma once

#include "platform/NativeBridge.h"

#include <QHash>

class Sound;

// The phone's own code, played: what both phones do. A call that is not in the table does nothing, like the many
// that only set the phone up.
class PhoneSide : public NativeBridge {
public:
    // The one that the app has connected to; null on a desktop.
    static std::shared_ptr<PhoneSide> current();
    // Puts the phone's code behind the bridge, or takes it away.
    static void take(const QString& platform);

    NativeValue call(const QString& name, const NativeArguments& arguments) override;
    // An event reaches the app at once; what a call leads to comes in the next frame.
    void report(const QString& code, const QString& level);
    void reportSoon(const QString& code, const QString& level);

    // False when the phone does not show the app the user's messages.
    virtual bool receiveSms(const QString&) { return false; }
    // A chat message, as JSON, came as a notification.
    virtual void keepMessage(const QString&) {}

protected:
    class Arguments {
    public:
        explicit Arguments(const NativeArguments& all)
            : m_all(all)
        {
        }
        QString text(std::size_t index) const { return value<QString>(index); }
        template <class T> T value(std::size_t index) const
        {
            const T* found = index < m_all.size() ? std::get_if<T>(&m_all[index]) : nullptr;
            return found ? *found : T();
        }

    private:
        const NativeArguments& m_all;
    };

    // The function may leave out the arguments and the answer.
    template <class Function> void on(const char* name, Function function)
    {
        m_commands.insert(QString::fromLatin1(name), [function](const Arguments& arguments) -> NativeValue {
            const auto run = [&] {
                if constexpr (std::is_invocable_v<Function>)
                    return function();
                else
                    return function(arguments);
            };
            if constexpr (std::is_void_v<decltype(run())>) {
                run();
                return {};
            } else {
                return run();
            }
        });
    }

    void keepContact(const Arguments& arguments); // first name, last name, phone
    void share(const QString& text);
    // Tells afterwards whether the file lies in the gallery.
    void download(const QString& url, const QString& name, const Answer<bool>& answer);

    // Voice messages; the same one again goes on where it was paused.
    void play(const QString& url);
    void pause();
    void stop();

private:
    void tellPlayer(const char* event);
    void onLoaded(const QByteArray& file);
    void onPlayed();
    void onUnplayable();

    QHash<QString, std::function<NativeValue(const Arguments&)>> m_commands {};
    QString m_voice {};
    std::shared_ptr<Sound> m_sound {};
};
