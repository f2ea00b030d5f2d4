#pragma once

// Whether an iPhone's user lets the app see and keep pictures.
enum class E_IosImagesAccesState {
    notDetermined, // the user has not been asked yet
    restricted,
    denied,
    authorized,
};
