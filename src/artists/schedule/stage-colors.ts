/** The colours that stages are offered: far enough apart to be told from each other as thin bars and tints. */
export const STAGE_PALETTE = [
  "#bbbff4",
  "#38b6a8",
  "#e8b931",
  "#f0894b",
  "#5b9bf3",
  "#e86a8a",
  "#6cbf5f",
  "#b06ae0",
  "#8b8ff0",
  "#8a94a6",
];

/** What remains of a typed colour: "#", digits and the letters a to f, at most seven of them. */
export const cleanTypedColor = (text: string): string => text.replaceAll(/[^#\da-f]/gi, "").slice(0, 7);

/** "#1a2b3c", also for a colour that was typed without its "#"; undefined for what is no whole colour. */
export function normalizeStageColor(text: string): string | undefined {
  const [, digits] = /^#?([\da-f]{6})$/i.exec(text.trim()) ?? [];
  return digits && `#${digits.toLowerCase()}`;
}
