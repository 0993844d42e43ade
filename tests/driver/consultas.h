// While a company is open, no query of the program may see another one's rows. Each test that opens a window
// fails when one could, whatever it was written for and whether there is another company or not. What tests
// themselves read and write goes through another connection.
#pragma once

void revisar_las_consultas();  // from now on
