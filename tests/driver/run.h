// Runs the tests of a suite that opens windows, on the screen that the environment names.
#pragma once

int run_tests(int argc, char** argv);
