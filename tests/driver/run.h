// Runs the tests of a suite that opens windows. The environment decides on which screen.
#pragma once

int run_tests(int argc, char** argv);
