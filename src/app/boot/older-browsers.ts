// What the pages use and browsers from before 2024 lack: people open their links on whatever phone they have.

URL.canParse ??= (address, base) => {
  try {
    return !!new URL(address, base);
  } catch {
    return false;
  }
};

URL.parse ??= (address, base) => (URL.canParse(address, base) ? new URL(address, base) : null);

AbortSignal.any ??= (signals) => {
  const either = new AbortController();
  for (const signal of signals) {
    const follow = () => either.abort(signal.reason);
    if (signal.aborted) follow();
    else signal.addEventListener("abort", follow, { once: true, signal: either.signal });
  }
  return either.signal;
};

Element.prototype.checkVisibility ??= function isVisible(this: Element) {
  return this.getClientRects().length > 0 && getComputedStyle(this).visibility === "visible";
};
