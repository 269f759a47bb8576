/** Servers write the same word as "on_hold", "ON_HOLD", "onHold" or "on hold". */
export const wordOf = (text: string): string =>
  text
    .trim()
    .replaceAll(/([a-z\d])([A-Z])/g, "$1_$2")
    .replaceAll(/[\s-]+/g, "_")
    .toLowerCase();

/** Servers give a reason as a code, "not_found", in some places and as a sentence in others. */
export const isCode = (text: string): boolean => /^[a-z\d]+([_.][a-z\d]+)+$|^[a-z]+$|^[A-Z]+(_[A-Z]+)+$/.test(text);
