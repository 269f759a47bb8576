import { getI18n } from "react-i18next";

const isJapanese = () => getI18n()?.language?.startsWith("ja");

/** What stands between two sentences, or a sentence and the link after it: Japanese sets no space there. */
export const sentenceGap = (): string => (isJapanese() ? "" : " ");

/** One sentence after the other. */
export function sentences(...texts: (string | false | null | undefined)[]): string {
  return texts.filter(Boolean).join(sentenceGap());
}

/** Ends a sentence whose last word is a link. */
export const fullStop = (): string => (isJapanese() ? "。" : ".");

/** "Staff only. Organisers don't see this": a title, which has no full stop of its own, before a text. */
export const titled = (title: string, text: string): string => sentences(title + fullStop(), text);

/** "Active (4)". */
export const noted = (text: string, note: string | number): string =>
  isJapanese() ? `${text}（${note}）` : `${text} (${note})`;

/** What stands between the items of a list without "and". */
export const comma = (): string => (isJapanese() ? "、" : ", ");
