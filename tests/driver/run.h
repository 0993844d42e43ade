// Runs the tests of a suite that opens windows. QT_QPA_PLATFORM decides whether they are visible.
#pragma once

int run_tests(int argc, char** argv);
