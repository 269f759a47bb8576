import type { TFunction } from "i18next";

export const styleName = (key: string, t: TFunction): string =>
  t(`prizes:rewardsPage.shareCards.styles.${key}.name`, { defaultValue: key });

/** The share cards' looks as choices, after the one that stands for "none of its own". */
export const styleOptions = (none: string, styles: { key: string }[], t: TFunction) => [
  { value: "", label: none },
  ...styles.map(({ key }) => ({
    value: key,
    label: styleName(key, t),
    description: t(`prizes:rewardsPage.shareCards.styles.${key}.description`, { defaultValue: "" }),
  })),
];
