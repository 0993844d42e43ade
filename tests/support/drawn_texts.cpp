// A paint engine that keeps texts and ignores everything else.
#include "tests/support/drawn_texts.h"

// Receives what a QPainter draws on a DrawnTexts and keeps only the texts. The painter reports
// changes of its state first, and drawTextItem then adds each text, with the transform and pen
// colour last reported, to the vector that the device owns.
class DrawnTexts::Engine : public QPaintEngine {
 public:
  explicit Engine(std::vector<DrawnText>& texts) : QPaintEngine(AllFeatures), texts_(texts) {}

  bool begin(QPaintDevice*) override { return true; }
  bool end() override { return true; }
  Type type() const override { return User; }
  void updateState(const QPaintEngineState& state) override {
    if (state.state() & DirtyTransform) transform_ = state.transform();
    if (state.state() & DirtyPen) colour_ = state.pen().color();
  }
  // Maps the place to device coordinates: after a translation by (10, 20), a text at (5, 5) is
  // kept at (15, 25).
  void drawTextItem(const QPointF& place, const QTextItem& item) override {
    texts_.push_back({transform_.map(place), item.text(), item.font(), colour_});
  }
  void drawPixmap(const QRectF&, const QPixmap&, const QRectF&) override {}
  void drawPolygon(const QPointF*, int, PolygonDrawMode) override {}
  void drawPath(const QPainterPath&) override {}

 private:
  std::vector<DrawnText>& texts_;
  QTransform transform_;
  QColor colour_ = Qt::black;  // a new painter draws in black
};

// The engine is created before texts_, following the order of the members, so its constructor may
// only bind the reference.
DrawnTexts::DrawnTexts(QSize size) : size_(size), engine_(std::make_unique<Engine>(texts_)) {}
DrawnTexts::~DrawnTexts() = default;

QPaintEngine* DrawnTexts::paintEngine() const { return engine_.get(); }

int DrawnTexts::metric(PaintDeviceMetric metric) const {
  switch (metric) {
    case PdmWidth: return size_.width();
    case PdmHeight: return size_.height();
    case PdmNumColors: return 1 << 24;
    case PdmDepth: return 32;
    case PdmDevicePixelRatio: return 1;
    case PdmDevicePixelRatioScaled: return int(devicePixelRatioFScale());
    default: return 96;
  }
}
