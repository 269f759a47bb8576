import type { SiteSuggestion } from "../sites/site-records";

/** The user's words for an idea, by the key of the preview. */
export type IdeaDraft = Record<string, string>;

export const textAt = (preview: SiteSuggestion["previewAfter"], key: string): string =>
  typeof preview[key] === "string" ? preview[key] : "";

/** The texts that the user may rewrite. A picture can't be typed. */
export const editableKeys = ({ previewAfter, editable }: SiteSuggestion): string[] =>
  Object.keys(previewAfter).filter((key) => editable.includes(key) && key !== "image_url");

/** The texts that an idea will be applied with: Orin's, or the user's in their place. */
export const draftOf = (idea: SiteSuggestion, own: IdeaDraft = {}): IdeaDraft =>
  Object.fromEntries(editableKeys(idea).map((key) => [key, own[key] ?? textAt(idea.previewAfter, key)]));

export const isRewritten = (idea: SiteSuggestion, own: IdeaDraft): boolean =>
  editableKeys(idea).some((key) => draftOf(idea, own)[key] !== textAt(idea.previewAfter, key));
