#pragma once

// `to` takes over those members in which `chosen` differs from what was shown.
template <class T, class... Member>
void PassOnChanges(T& to, const T& chosen, const T& shown, Member T::*... members) {
    ((to.*members = chosen.*members != shown.*members ? chosen.*members : to.*members), ...);
}
