/*
 * Turns the values of an advance plan into translated text, choosing the words by an allowance's
 * kind, by which of its counts are known, or by where an answer came from. Section, field and date
 * labels pass through unchanged from useAdvancingLabels, so a screen can take both sets from one
 * hook.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { DIETARY_NEEDS, type AdvanceSource, type AllowanceItem } from "./advancing";
import { useAdvancingLabels } from "./useAdvancingLabels";

/** The texts of allowances, the travel party and suggested answers, also on the page that the act's team opens. */
export function useAdvancePlanLabels() {
  const { t } = useTranslation("eventAdvancePlan");
  const { number, inSentence } = useFormat();
  const { sectionLabel, fieldLabel, formatDate, formatInstant } = useAdvancingLabels();
  return {
    t,
    kindLabel: (kind: string) => t(`kinds.${kind}.label`),
    /** What somebody asks more of, within a sentence. Meals and drinks count for each person and day. */
    askedLabel(kind: string, items: readonly AllowanceItem[]): string {
      const isEach = items.some((item) => item.kind === kind && item.perPersonPerDay);
      // i18next takes the first key that has a text, so a kind without wording for "each" falls
      // back to its label.
      return inSentence(t([...(isEach ? [`kinds.${kind}.each`] : []), `kinds.${kind}.label`]));
    },
    allowanceLine({ kind, quantity, perPersonPerDay, used, remaining, over }: AllowanceItem): string {
      // The order matters: without a limit there is no quantity to show, and remaining and over
      // are read only once used is known.
      if (quantity === null) return t("allowances.noLimit");
      if (perPersonPerDay) return t(`kinds.${kind}.perDay`, { count: quantity });
      if (used === null) return t(`kinds.${kind}.count`, { count: quantity });
      return over ? t("allowances.over", { used, quantity }) : t("allowances.left", { remaining, quantity });
    },
    sourceTitle({ kind, label, filename, eventName, fromName, fromEmail }: AdvanceSource): string {
      if (kind === "email") return t("sources.email", { name: fromName || fromEmail });
      if (kind === "last_time") return t("sources.lastTime", { event: eventName || label });
      return kind === "file" || kind === "rider" ? t(`sources.${kind}`, { name: filename || label }) : label;
    },
    // A need outside the list has no key, so it shows as it was written.
    needLabel: (need: string) => (DIETARY_NEEDS.includes(need) ? t(`needs.${need}`) : need),
    formatNumber: (value: number) => number(value),
    sectionLabel,
    fieldLabel,
    formatDate,
    formatInstant,
  };
}
