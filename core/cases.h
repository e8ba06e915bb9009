#pragma once

namespace Qor {

// One function for each kind of value: std::visit(Cases{[](const Fire&) { … }, [](const Water&) { … }}, element)
template<class... Functions> struct Cases : Functions... { using Functions::operator()...; };
template<class... Functions> Cases(Functions...) -> Cases<Functions...>;

}
