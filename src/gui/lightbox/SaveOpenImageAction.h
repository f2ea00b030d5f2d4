#pragma once

#include "data/screenAction/ScreenAction.h"

class IBitmapProvider;

// Saves the picture that a view shows to the phone's gallery; once it is there, opens the gallery.
class SaveOpenImageAction : public ScreenAction {
public:
    SaveOpenImageAction(const QString& url, const std::shared_ptr<IBitmapProvider>& source);
    std::optional<IconId> getIconClass() const override;
    bool isPossible() const override;
    void execute() override;
    void dispose() override;

private:
    void save();
    void onSaved();

    const QString m_url;
    std::shared_ptr<IBitmapProvider> m_source;
};
