#pragma once

#include "gui/progress/CheckPoint.h"

class Box;

// A track with a numbered point for each step, filled up to the current one.
class ProgressNavigator : public Sprite {
public:
    void setStepsCount(int count); // at least 2
    // -1 = none yet; a step past the end fills the whole track.
    void selectStep(int index);
    int currentStep() const { return m_currentStep; }

    void setSize(int width, int height);
    // Room to keep at both ends.
    static int selectedCircleRadius() { return int(CheckPoint::SIZE() * 1.5); }
    void dispose();

protected:
    void construct() override;

private:
    void placePoints();
    void updateStates();
    double fillWidth() const;

    int m_currentStep = -1;
    int m_steps = 2;
    int m_viewWidth = 400;
    int m_viewHeight = 50;
    std::shared_ptr<Box> m_track {};
    std::shared_ptr<Box> m_fill {};
    std::vector<std::shared_ptr<CheckPoint>> m_points {};
};
