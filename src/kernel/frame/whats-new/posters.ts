// A release note's screenshots are whats-new/posters/<key>.<language>.<desktop or phone>.webp.
const FOLDER = "../../../../whats-new/posters";
const pictures = import.meta.glob<string>("../../../../whats-new/posters/*.webp", { eager: true, query: "?no-inline", import: "default" });

/** The pictures that exist for a poster, the best fitting first. */
export function posterSources(key: string, language: string, isPhone: boolean): string[] {
  const forms = isPhone ? ["phone", "desktop"] : ["desktop"];
  return [...new Set([language, "en-GB"])].flatMap((each) => forms.flatMap((form) => pictures[`${FOLDER}/${key}.${each}.${form}.webp`] ?? []));
}
