#pragma once

class Stage;

// Banners above all screens.
class InnerNotificationManager {
public:
    static void init(Stage* stage);
    static void setWidth(int width);
};
