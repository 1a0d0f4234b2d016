#pragma once
#include <cmath>
#include <cstdint>

/// Prices in credits, by the curves of the table. With their fraction, unless it says otherwise: whoever adds them up
/// rounds the sum.
namespace prices {

constexpr int mostAtOnce = 99999;  // pieces of an item that are bought or used together

double ofTime(double seconds);  // to skip it
double ofResource(int resource, double amount);
int64_t ofMaterial(int item, int64_t count);  // whole: upgrade materials are cheaper by the dozen
/// Whole credits. What a fraction of a millionth would add is an error of floating point.
inline int64_t roundUp(double price) { return int64_t(std::ceil(price - 1e-6)); }

inline int64_t toSkip(double seconds) { return roundUp(ofTime(seconds)); }

}  // namespace prices
