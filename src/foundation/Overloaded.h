#pragma once

// Lambdas as one function that takes what each of them does, for `std::visit`.
template <class... Functions> struct Overloaded : Functions... { using Functions::operator()...; };
template <class... Functions> Overloaded(Functions...) -> Overloaded<Functions...>;
