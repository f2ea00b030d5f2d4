/*
 * Declares a running camera: it delivers pictures from its construction until it is destroyed.
 */
#pragma once

#include "platform/media/MediaDevices.h"
#include "platform/media/module/PictureScaler.h"

#include <QCamera>
#include <QMediaCaptureSession>
#include <QVideoSink>

class QVideoFrame;

class QtCamera : public MediaDevices::Input {
public:
    static std::unique_ptr<QtCamera> open(
        const MediaDevices::CameraOrder& order, const MediaDevices::OnPicture& onPicture);

    /* Needs a device that is not null; open() checks this. */
    QtCamera(
        const QCameraDevice& device, const MediaDevices::CameraOrder& order, const MediaDevices::OnPicture& onPicture);

private:
    void take(QVideoFrame frame);

    const MediaDevices::CameraOrder m_order;
    const MediaDevices::OnPicture m_onPicture;
    PictureScaler m_scaler {};
    QCamera m_camera;
    QVideoSink m_sink {};
    /* Declared last and so destroyed first, while the camera and the sink it refers to still
       exist. */
    QMediaCaptureSession m_session {};
};
