/**
 * Raises the first character by the runtime's locale; empty text stays empty.
 */
export const capitalised = (text: string): string => text.charAt(0).toLocaleUpperCase() + text.slice(1);
