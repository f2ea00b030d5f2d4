#pragma once

#include "platform/NativeBridge.h"

// What the bridges to both phones share. Without the phone's code calls do nothing and give nothing.
class NativeExtension : public Object {
public:
    bool isConnected() const { return m_bridge != nullptr; }
    // Subscribers hear an event in the order of their subscription until one stops it.
    Listeners<StatusEvent&>& onStatus() { return m_status; }

protected:
    explicit NativeExtension(const char* id)
        : m_id(id)
    {
    }
    void construct() override;

    NativeValue call(const char* name, const NativeArguments& arguments = {}) const;
    bool ask(const char* name, const NativeArguments& arguments = {}) const;
    double number(const char* name) const;
    QString text(const char* name) const; // null = none
    std::shared_ptr<Pixels> picture(const char* name, const NativeArguments& arguments = {}) const;

private:
    void pass(StatusEvent& event);

    const char* m_id;
    std::shared_ptr<NativeBridge> m_bridge {};
    Listeners<StatusEvent&> m_status {};
};
