// Modified Bessel functions by the polynomials of Abramowitz and Stegun, 9.8.1 to 9.8.8 (relative error below 2e-6).
#pragma once

double DBESS_I0(double x);
double DBESS_I1(double x);
double DBESS_K0(double x); // x > 0
double DBESS_K1(double x);
