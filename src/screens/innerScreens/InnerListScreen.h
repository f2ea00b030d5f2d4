#pragma once

#include "gui/list/ListUpdater.h"
#include "gui/tabs/FilterTabs.h"
#include "langs/LangText.h"
#include "screens/base/BaseScreen.h"
#include "sys/signals/follow.h"

class ChatVO;
class EmptyClip;
class HidableButton;
class ListWait;

// A tab of the home screen: a strip of filters above a list. It lives as long as the home screen, and so
// keeps its filter and its place in the list.
class InnerListScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    QString getAdditionalDebugInfo() const override;

protected:
    struct Filter {
        const char* id;
        LangText name;
    };
    // The first filter is the one chosen at the start.
    InnerListScreen(const ScreenClass& kind, const char* listName, std::vector<Filter> filters);

    void createView() override;
    void drawView() override;

    virtual void fill() = 0;
    void fillWhenStill() { m_updater->refill(); }
    virtual void onFilter() { fill(); }
    virtual void onItemTap(const std::shared_ptr<Object>& record, int index) = 0;

    // Keeps the place in the list unless the filter has changed.
    void show(const List::Rows& rows, RendererClass renderer, const QStringList& imageFields = {});
    // What is shown for a list that stays without rows.
    void setEmptyClip(const std::shared_ptr<EmptyClip>& clip) { m_emptyClip = clip; }
    // Until then the tab shows that it waits, and tells nobody that he has nothing.
    virtual bool isLoaded() const = 0;
    void checkEmpty();
    void hideEmptyClip();
    // Floats in the lower right corner, above list and empty clip.
    void addButton(const Callback<>& onTap);
    const std::shared_ptr<HidableButton>& button() const { return m_button; }
    void putButtonOnTop();

    // Over the home screen, to which the back key returns.
    static void openScreen(const ScreenClass& screen, const std::shared_ptr<Object>& additionalData = nullptr);
    static void openChat(const std::shared_ptr<ChatVO>& chat);

    const std::shared_ptr<List>& list() const { return m_list; }
    const std::shared_ptr<FilterTabs>& tabs() const { return m_tabs; }
    const QString& filter() const { return m_filter; }

private:
    void onFilterTab(const QString& id);
    void showEmptyClip();

    const ScreenClass& m_kind;
    const char* m_listName;
    std::vector<Filter> m_filters;
    QString m_filter;
    QString m_filterOfRows {};
    std::shared_ptr<List> m_list {};
    std::shared_ptr<ListUpdater> m_updater {};
    std::shared_ptr<FilterTabs> m_tabs {};
    std::shared_ptr<EmptyClip> m_emptyClip {};
    std::shared_ptr<ListWait> m_wait {};
    std::shared_ptr<HidableButton> m_button {};
};
