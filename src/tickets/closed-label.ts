import { getI18n } from "react-i18next";

/** Whoever chooses one reads that it is off sale: its day may have been called off, or be a school's own. */
export const labelWithState = (label: string, { active }: { active?: boolean }): string =>
  active === false ? `${label} · ${getI18n().t("common:inactive")}` : label;
