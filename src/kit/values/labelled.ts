import { getI18n } from "react-i18next";

const colon = (): string => (getI18n()?.language?.startsWith("fr") ? "\u00a0: " : ": ");

/** "Total: ", before a value with a look of its own. */
export const labelBefore = (label: string): string => label + colon();

/**
 * "Total: 12", with a space before the colon where the interface's language has one. Where one of the two is missing,
 * the other stands alone.
 */
export function labelled(
  label: string | false | null | undefined,
  value: string | number | false | null | undefined,
): string {
  if (!label || (!value && value !== 0)) return String(label || value || "");
  return `${label}${colon()}${value}`;
}
