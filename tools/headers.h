// The headers that nearly every source includes, compiled once for all of them.
#pragma once

#include <QAbstractScrollArea>
#include <QAction>
#include <QDateTime>
#include <QLabel>
#include <QMenu>
#include <QPainter>
#include <QPushButton>
#include <QString>
#include <any>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <variant>
#include <vector>
