/*
 * Puts the problems of a running order, their fixes and its timing into words. Codes and kinds
 * from the data become translation keys, with the message that came along as the fallback for
 * issues and fixes without a text.
 */
import { useTranslation } from "react-i18next";
import type { OrderFix, OrderIssue } from "./running-order";

const WORDS = ["late", "onTime", "early"] as const;

/** A minute either way is nobody's delay. */
export const latenessOf = (minutes: number): (typeof WORDS)[number] =>
  Math.abs(minutes) <= 1 ? "onTime" : minutes > 0 ? "late" : "early";

/** The words for what is wrong with a running order, and for how it is kept. */
export function useRunningOrderLabels() {
  const { t } = useTranslation("eventRunningOrder");
  // The sign picks the word and the count drops it: -5 minutes under "lateness" gives
  // `lateness.early` with a count of 5.
  const timing = (group: string) => (minutes: number) =>
    t(`${group}.${latenessOf(minutes)}`, { count: Math.abs(minutes) });
  return {
    t,
    issueText({ code, params, message }: OrderIssue) {
      const { kind, what, source } = params;
      // `what` and `source` must follow the spread, since they replace the raw params of the same
      // names.
      return t(`issues.${code}`, {
        ...params,
        what: typeof kind === "string" ? t(`what.${kind}`, String(what ?? t("what.other"))) : what,
        source: source ? t(`sources.${source}`) : "",
        defaultValue: message,
      });
    },
    fixText({ kind, params, message }: OrderFix) {
      const direction = params.direction === "earlier" ? "earlier" : "later";
      // Fixes that shift something have a text per direction; others use their kind alone.
      const key = kind.startsWith("shift") ? `${kind}_${direction}` : kind;
      return t(`fixes.${key}`, { ...params, defaultValue: message });
    },
    severityLabel: (severity: string) => t(`severity.${severity}`),
    // The first key that has a text is used, so an unknown code gets the general hint.
    hintFor: ({ code }: OrderIssue) => t([`hints.${code}`, "hints.other"]),
    latenessText: timing("lateness"),
    varianceText: timing("variance"),
  };
}
