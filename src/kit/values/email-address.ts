export const isValidEmail = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);
/** The address of a link that starts an email to somebody. */
export const mailTo = (email: string): string => `mailto:${email.split("@").map(encodeURIComponent).join("@")}`;
