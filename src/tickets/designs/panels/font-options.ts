import type { TFunction } from "i18next";
import type { BrandKit } from "../../ticket-design-service";

export const BODY_FONTS = ["helvetica", "times", "courier"];
export const HEADING_FONTS = [...BODY_FONTS, "timesItalic"];

/** The built-in fonts, the brand's usable ones, and the current font even if it is neither any more. */
export function fontOptions(builtIn: string[], fonts: BrandKit["fonts"], current: string, t: TFunction) {
  const labels = new Map(builtIn.map((key) => [key, t(`fonts.${key}`)]));
  for (const { key, name, usable } of fonts)
    if (usable && !labels.has(key)) labels.set(key, t("fonts.brandKit", { name }));
  const name = fonts.find(({ key }) => key === current)?.name;
  if (!labels.has(current))
    labels.set(current, name === undefined ? t("fonts.removed") : t("fonts.unusable", { name }));
  return [...labels].map(([value, label]) => ({ value, label }));
}
