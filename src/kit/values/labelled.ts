import { getI18n } from "react-i18next";

/** "Total: 12", with a space before the colon where the interface's language has one. */
export function labelled(label: string, value: string | number): string {
  const space = getI18n()?.language?.startsWith("fr") ? "\u00a0" : "";
  return `${label}${space}: ${value}`;
}
