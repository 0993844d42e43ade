// While a company is open, no query of the program may read another company's rows. Every test that opens a
// window fails if a query could read such rows, even if the database has only one company. The tests' own
// queries use another connection and aren't checked.
#pragma once

void revisar_las_consultas();  // checks every query from here on
