/**
 * A mark that divides or encloses addresses belongs to none: one copied out of a list may end in it, and out of a link
 * begin with "mailto:".
 */
export const isValidEmail = (text: string): boolean => /^[^\s@,:;<>]+@[^\s@,:;<>]+\.[^\s@,:;<>]+$/.test(text);
/** The address of a link that starts an email to somebody. */
export const mailTo = (email: string): string => `mailto:${email.split("@").map(encodeURIComponent).join("@")}`;

/** A mail program copies people as "Berg, Anna <anna@berg.example>". Here the addresses stand alone. */
export const withoutNames = (text: string): string =>
  text.replaceAll(/(?<![^\s,;])(?:[^\s@<>;]+[ \t]+){0,6}<([^\s<>]+@[^\s<>]+)>/g, "$1");

/** The addresses of a typed or pasted text, whatever stands between them, with the words that are none. */
export const addressWords = (text: string): string[] =>
  withoutNames(text)
    .split(/[\s,;]+/)
    // Some programs copy an email link whole, with its subject.
    .map((word) => word.replace(/^mailto:([^%@]+@[^?@]+)(\?.*)?$/i, "$1"))
    .filter(Boolean);
