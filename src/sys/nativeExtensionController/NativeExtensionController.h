#pragma once

// The phone's own far side: made once, for the platform that the app runs on.
class NativeExtensionController {
public:
    static void init();
    // The iOS views of the far side show texts of the app: they take the new wording.
    static void updateLanguageData();
};
