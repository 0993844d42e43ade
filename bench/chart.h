// The chart of accounts of the books for measures: 300 accounts under the mask "#-##-##-###".
#pragma once

#include <QString>
#include <vector>

struct ChartAccount {
  QString code;  // eight digits
  QString name;
  QString type;  // of tipos_de_cuenta
  int level;     // 1 to 4; 4 takes entries

  bool takes_entries() const { return level == 4; }
};

const std::vector<ChartAccount>& chart();
