// A paint device that records the texts drawn on it instead of showing them.
#pragma once

#include <QColor>
#include <QFont>
#include <QPaintDevice>
#include <QPaintEngine>
#include <memory>
#include <vector>

struct DrawnText {
  QPointF base;  // where the text's base line begins
  QString text;
  QFont font;
  QColor colour;
};

class DrawnTexts : public QPaintDevice {
 public:
  explicit DrawnTexts(QSize size);
  ~DrawnTexts() override;

  const std::vector<DrawnText>& all() const { return texts_; }
  QPaintEngine* paintEngine() const override;

 protected:
  int metric(PaintDeviceMetric metric) const override;

 private:
  class Engine;
  QSize size_;
  std::unique_ptr<Engine> engine_;
  std::vector<DrawnText> texts_;
};
