// The chart of accounts in the books for benchmarks: 300 accounts with the mask "#-##-##-###".
#pragma once

#include <QString>
#include <vector>

struct ChartAccount {
  QString code;  // eight digits, such as 10102001
  QString name;
  QString type;  // key in tipos_de_cuenta
  int level;     // 1 to 4; only 4 takes entries

  bool takes_entries() const { return level == 4; }
};

const std::vector<ChartAccount>& chart();
