/*
 * Shows a sponsor's deliverables in two ways: as a count with a bar for the narrow table cell, and
 * as a row of chips for the opened record. Both work from the same array and keep no state, so
 * they change only with what they are handed.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { ProgressBar } from "@/kit/status/ProgressBar";
import type { SponsorRecord } from "../sponsors";

interface Deliverables {
  of: SponsorRecord["activationDeliverables"];
}

/** How much of what a sponsor was promised is done. */
export function DeliverablesProgress({ of }: Deliverables) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists.sponsors" });
  const format = useFormat();
  const done = of.filter(({ status }) => status === "fulfilled").length;
  // Without `done > 0` an empty list would count as finished, since 0 equals 0.
  const isDone = done === of.length && done > 0;
  // With 2 of 5 fulfilled the bar stands at 40; an empty list is divided by 1, which gives 0
  // instead of NaN.
  return (
    <span className="tw:flex tw:items-center tw:gap-2 tw:whitespace-nowrap tw:tabular-nums">
      {format.number(done)}/{format.number(of.length)}
      <ProgressBar
        size="thin"
        hasDotAtZero={false}
        tone={isDone ? "success" : "violet"}
        value={(done / (of.length || 1)) * 100}
        ariaLabel={t("deliverables")}
        className="tw:w-20 tw:shrink"
      />
    </span>
  );
}

const CHIP = "tw:inline-flex tw:items-center tw:gap-2 tw:rounded-control tw:border tw:border-line tw:px-2.5 tw:py-1";

/** Each with its state; its notes show on hover and focus. */
export function DeliverablesList({ of }: Deliverables) {
  return (
    <ul className="tw:flex tw:flex-wrap tw:gap-2">
      {of.map(({ id, label, status, notes }, place) => {
        const chip = (
          <>
            {label}
            <StatusBadge size="small" status={status} texts="eventManagement:sponsors.deliverableStatuses" />
          </>
        );
        // A chip with notes is a button because a plain span takes no keyboard focus. The place
        // serves as key only where the id is empty.
        return (
          <li key={id || place}>
            {notes ? (
              <OverlayTrigger tooltip={notes}>
                <button type="button" className={CHIP}>
                  {chip}
                </button>
              </OverlayTrigger>
            ) : (
              <span className={CHIP}>{chip}</span>
            )}
          </li>
        );
      })}
    </ul>
  );
}
