/*
 * Lays out the body that the delete and sold-out dialogs share, with the error as an alert below
 * the question so that screen readers announce it.
 */
import type { ReactNode } from "react";
import { useLocale } from "@/kernel/format/useLocale";
import { Callout } from "@/kit/status/Callout";
import { slotDayLabel, slotTimeLabel } from "../slot-groups";
import type { TicketType } from "../ticket-type";

/** A question about one type: its name, what will happen, and why the last attempt failed. */
export function QuestionBody({ type, error, children }: { type: TicketType; error?: string; children: ReactNode }) {
  const locale = useLocale();
  // A type with a start is shown as name, day and time, which tells slots of one name apart;
  // others show the name alone.
  const { displayName, slotStartDate: start } = type;
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <p className="tw:font-medium tw:wrap-anywhere tw:text-ink">
        {start ? `${displayName}, ${slotDayLabel(start, locale)}, ${slotTimeLabel(start, locale)}` : displayName}
      </p>
      <p className="tw:text-ink-soft">{children}</p>
      {error && (
        <Callout iconName="error-circle" role="alert" className="tw:mt-1 tw:text-ink">
          {error}
        </Callout>
      )}
    </div>
  );
}
