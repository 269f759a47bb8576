import { getI18n } from "react-i18next";

/** One sentence after the other; Japanese sets no space between them. */
export function sentences(...texts: (string | false | null | undefined)[]): string {
  return texts.filter(Boolean).join(getI18n()?.language?.startsWith("ja") ? "" : " ");
}
