const COLOURS = ["#b9c7f7", "#f6c9a3", "#a9dcc0", "#f3b9d0", "#cfc2f5", "#ecd98f", "#a8d5e4", "#d3d7de"];

/** The same light colour for the same name, everywhere. */
export function colourOfName(name: string): string {
  let hash = 0;
  for (const letter of name.trim().toLowerCase()) hash = (hash * 31 + letter.charCodeAt(0)) % 9973;
  return COLOURS[hash % COLOURS.length]!;
}

/** "Mara de Vries" as "MV"; an e-mail address by what stands before its at sign. */
export function initialsOf(name: string): string {
  const [first = "?", ...others] = name
    .replace(/(?<=\S)@.*/, "")
    .split(/[\s._]+/)
    .flatMap((word) => word.match(/[\p{L}\p{N}]/u) ?? []);
  return (first + (others.at(-1) ?? "")).toUpperCase();
}

/** Any colour at an opacity from 0 to 100. */
export const withOpacity = (colour: string, percent: number): string =>
  `color-mix(in srgb, ${colour} ${percent}%, transparent)`;

/** A dark shade of any colour, readable as text on a tint of it. */
export const inkOf = (colour: string): string => `oklch(from ${colour} 0.42 calc(c * 1.3) h)`;
