import { plainLetters } from "./slug";

/** A text as searches compare it: "O’Neill, Zoë" as "oneill zoe". Other signs stay, since codes and emails need them. */
export const searchable = (text: string): string => plainLetters(text.replace(/[’‘ʼ`´',]/g, ""));

export const searchWords = (typed: string): string[] => searchable(typed).split(/\s+/).filter(Boolean);

/** Whether a text begins as typed, as "India" does for "ind", and "British Indian Ocean Territory" doesn't. */
export function beginsWith(typed: string) {
  const start = searchable(typed.trim());
  return (text: string): boolean => searchable(text).startsWith(start);
}

/** Whether one of the texts has every typed word, in any order and way of writing. Nothing typed finds everything. */
export function searchFor(typed: string) {
  const words = searchWords(typed);
  return (...texts: readonly (string | null | undefined)[]): boolean =>
    !words.length ||
    texts.some((text) => {
      const searched = searchable(text ?? "");
      return words.every((word) => searched.includes(word));
    });
}
