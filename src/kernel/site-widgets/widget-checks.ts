import { toWebAddress } from "@/kit/values/web-address";

/** The entries that hold a message, or nothing where none does. */
export function failing(entries: object): object | undefined {
  const found = Object.entries(entries).filter(([, problem]) => problem);
  return found.length ? Object.assign(Array.isArray(entries) ? [] : {}, Object.fromEntries(found)) : undefined;
}

/** An empty address passes: it isn't saved. */
export const isSiteAddress = (typed: string): boolean =>
  !typed.trim() || (/^https?:\/\//i.test(typed.trim()) && !!toWebAddress(typed));

/** The problems of a widget's colours and of its corners' size. */
export function themeProblems(
  theme: Record<string, unknown>,
  colors: string[],
  texts: { hexColor: string; borderRadius: string },
) {
  const isHex = (value: unknown) => /^#([\da-f]{3}|[\da-f]{6})$/i.test(String(value));
  const isRadius = !theme.border_radius || /^\d+(\.\d+)?(px|r?em|%)$/.test(String(theme.border_radius));
  return {
    ...Object.fromEntries(colors.map((key) => [key, !isHex(theme[key]) && texts.hexColor])),
    border_radius: !isRadius && texts.borderRadius,
  };
}
