#pragma once

#include "gui/button/DDAccountButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/input/Input.h"
#include "langs/LangText.h"
#include "screens/payments/ButtonSpinner.h"
#include "screens/payments/PaymentsTab.h"

#include <functional>
#include <vector>

class DDFieldButton;
class PayRecord;
class PayWait;
class TabsPay;

// The base of the tabs in which a form is filled in and sent: send money, internal transfer, deposit, withdrawal.
//
//     void DepositScreen::createView()
//     {
//         PaymentsFormScreen::createView();
//         m_amountLabel = addLabel(Lang::textAmount);
//         m_amount = make<Input>();
//         addField(m_amount);
//         setMainButton(Lang::textProceed, bind<&DepositScreen::onProceed>(this));
//     }
//
//     void DepositScreen::layOut()
//     {
//         int y = put(m_amountLabel, wholeRow(), Config::DOUBLE_MARGIN());
//         y = put(m_amount, wholeRow(), y);
//         put(mainButton(), wholeRow(), y + Config::DOUBLE_MARGIN());
//     }
//
// What layOut() does not put is neither on show nor takes input. What decides about it changed: call drawView().
class PaymentsFormScreen : public PaymentsTab {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override; // each override renews its own texts and calls it
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    virtual void layOut() = 0;
    virtual int formTop() const { return 0; } // what stands above it belongs to the screen

    // --- What the form is made of ---
    // A widget: a button, a drop-down field, an input, tabs. It takes input while the form does, and ends with it.
    template <class Field> void addField(const std::shared_ptr<Field>& field);
    // The small text above a field, in the user's language. It wraps at the width of its place.
    std::shared_ptr<TextField> addLabel(LangText text);
    // One whose text the form sets itself.
    std::shared_ptr<TextField> addLabel();
    // The kinds of what the form does.
    std::shared_ptr<TabsPay> addTabs();
    // Amount and currency side by side, each with its label.
    void addAmountRow(const std::shared_ptr<DDFieldButton>& currency);
    const std::shared_ptr<Input>& amountField() const { return m_amount; }
    QString typedAmount() const; // "" also when it is none, as "." and "1.234"
    QString missingAmount() const; // to complain of such a one
    void setMainButton(LangText text, const Callback<QString>& onTap, bool inCapitals = false);
    const std::shared_ptr<BitmapButton>& mainButton() const { return m_mainButton; }

    // --- Where things stand ---
    struct Span {
        int x = 0;
        int width = 0;
    };
    Span wholeRow() const;
    Span leftHalf() const;
    Span rightHalf() const;
    // Makes it as wide as that, and gives where it ends.
    template <class Field> int put(const std::shared_ptr<Field>& field, const Span& span, int y);
    int putAmountRow(int y);
    int putTabs(const std::shared_ptr<TabsPay>& tabs, int y);
    static int fieldHeight(); // of drop-down fields

    // --- Input ---
    // While busy the fields take no input, whatever dialogs come and go, and the main button shows a spinner. Meant for
    // the changes of a PayWait: setBusy(m_transfer->isRunning()).
    void setBusy(bool busy);
    bool isBusy() const { return m_isBusy; }
    // That of the money itself. What else a form waits for, a commission or cards, pays nothing.
    virtual std::shared_ptr<PayWait> payment() const { return nullptr; }
    virtual std::shared_ptr<BitmapButton> busyButton() const { return m_mainButton; } // where it shows
    // Off, it is pale.
    void setMainButtonEnabled(bool enabled);
    // The operation that the opener wants repeated; null without one.
    std::shared_ptr<PayRecord> repeated() const;
    static QString amountOf(const PayRecord& operation); // without the sign of money that went out
    void fillAmount(const PayRecord& operation);
    // The account was read anew; the chosen wallets show their balances.
    virtual void onAccount();
    static void complain(const QString& text); // what is missing, in an alert

private:
    struct Part {
        std::shared_ptr<Node> node {};
        std::function<void(bool)> setActive {};
        std::function<void()> dispose {};
        std::function<void()> drawLang {};
        bool isPlaced = false;
        bool isActive = false;
    };
    struct Label {
        std::shared_ptr<TextField> field {};
        LangText text;
    };

    void addPart(Part part);
    void place(const Node& node, int x, int y);
    void onUnanswered(const QString& callID);
    void updateInput();
    void drawMainButton(int width);
    void drawSpinner() { m_spinner.showIn(m_isBusy ? busyButton() : nullptr); }

    static void fit(TextField& label, int width);
    static void fit(DropDownField& field, int width) { field.setSize(width, fieldHeight()); }
    static void fit(Input& input, int width) { input.setWidth(width); }
    static void fit(Node&, int) {}
    static void fit(MobileClip&, int) {}

    std::shared_ptr<ScrollPanel> m_panel {};
    std::vector<Part> m_parts {};
    std::vector<Label> m_labels {};
    std::vector<std::shared_ptr<DDAccountButton>> m_wallets {};
    std::shared_ptr<TextField> m_amountLabel {};
    std::shared_ptr<Input> m_amount {};
    std::shared_ptr<TextField> m_currencyLabel {};
    std::shared_ptr<DDFieldButton> m_currency {};
    std::shared_ptr<BitmapButton> m_mainButton {};
    ButtonSpinner m_spinner {};
    std::optional<LangText> m_mainText {};
    bool m_isMainInCapitals = false;
    int m_mainWidth = 0;
    bool m_isMainEnabled = true;
    bool m_isBusy = false;
};

// A widget is a node, or has one.
template <class Field> std::shared_ptr<Node> nodeOf(const std::shared_ptr<Field>& field)
{
    if constexpr (std::is_base_of_v<Node, Field>)
        return field;
    else
        return field->view();
}

template <class Field> void PaymentsFormScreen::addField(const std::shared_ptr<Field>& field)
{
    Part part {
        .node = nodeOf(field),
        .setActive = [field](bool active) { setActive(active, field); },
        .dispose = [field] { field->dispose(); },
    };
    if constexpr (std::is_base_of_v<DropDownField, Field>)
        part.drawLang = [field] { field->updateDefaultLabel(); };
    if constexpr (std::is_same_v<DDAccountButton, Field>)
        m_wallets.push_back(field);
    addPart(std::move(part));
}

template <class Field> int PaymentsFormScreen::put(const std::shared_ptr<Field>& field, const Span& span, int y)
{
    if (nodeOf(field) == m_mainButton)
        drawMainButton(span.width);
    else
        fit(*field, span.width);
    place(*nodeOf(field), span.x, y);
    return y + int(std::ceil(field->height()));
}
