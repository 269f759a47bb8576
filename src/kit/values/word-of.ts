/** Servers write the same word as "on_hold", "ON_HOLD", "onHold" or "on hold". */
export const wordOf = (text: string): string =>
  text
    .trim()
    .replaceAll(/([a-z\d])([A-Z])/g, "$1_$2")
    .replaceAll(/[\s-]+/g, "_")
    .toLowerCase();
