/*
 * Puts a request into the lines that the screens show: its title, how it stands and what was
 * decided. `standing` uses stepLine while the request is pending and decisionLine for its last
 * decision afterwards.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { Approval } from "./approvals";

/** The words of a request. */
export function useApprovalLabels() {
  const { t } = useTranslation("eventApprovals");
  const format = useFormat();

  // Of several steps, the line tells the number instead of the names. A single step shows its
  // label or, without one, whom it waits for.
  function stepLine({ step, steps, stepLabel: label, waitingFor }: Approval): string {
    if (steps > 1) return t(label ? "row.stepLabel" : "row.step", { label, step, steps });
    return label || format.or(waitingFor);
  }

  function decisionLine({ decision, by, insteadOf }: Approval["decisions"][number]): string {
    const kind = { approve: "approved", decline: "declined" }[decision] ?? "other";
    // The context picks the wording that also names those in whose place it was decided.
    return t(`history.${kind}`, {
      who: by.name,
      names: format.and(insteadOf),
      context: insteadOf.length ? "instead" : undefined,
    });
  }

  return {
    t,
    format,
    decisionLine,
    titleOf: ({ subjectKind, subject }: Approval): string =>
      t(`subjectTitle.${subjectKind}`, { name: subject.name, defaultValue: subject.name }),
    /** Whom it waits for or who had the last word, and when it was asked. */
    standing(approval: Approval): string {
      const { status, decisions, requestedAt } = approval;
      const last = decisions.at(-1);
      // A request that was withdrawn before any decision gives undefined here, and the filter
      // below drops it together with its separator.
      const said = status === "pending" ? stepLine(approval) : last && decisionLine(last);
      const when = format.relative(requestedAt, "");
      return [said, when && t("row.asked", { when })].filter(Boolean).join(" · ");
    },
  };
}
