/*
 * Counts the entries that wait for a publish and warns, by name and moment, of acts that the
 * published line-up would still announce too early.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { isToCome } from "../event-clock";
import type { LineupReview } from "./lineup";

/** What waits to be published, and above all whom the public would still hear of too early. */
export function PendingChanges({ review, children }: { review: LineupReview; children?: ReactNode }) {
  const { t } = useTranslation("eventLineup");
  const format = useFormat();
  const { timezone } = useOpenEvent();
  const { entries } = review.changes;
  // Applies while the published announcement is still ahead. An act counts if it was hidden or its
  // moment was put later: published for 1 January and now set to 1 February, it is named. The
  // moments are compared as text, so both need the same format, and an empty one sorts first and
  // doesn't count as later.
  const tooEarly = entries.filter(
    ({ change, announceAt, wasAnnouncedAt }) =>
      isToCome(wasAnnouncedAt) && (change === "hidden" || (announceAt ?? "") > (wasAnnouncedAt ?? "")),
  );
  return (
    <Callout iconName={tooEarly.length ? "warning" : "info"}>
      <p>{t("pending.changes", { count: entries.length })}</p>
      {tooEarly.map(({ key, name, wasAnnouncedAt }) => (
        <p key={key} className="tw:font-medium">
          {t("pending.stillAnnounced", { name, when: format.moment(wasAnnouncedAt, { timeZone: timezone }) })}
        </p>
      ))}
      {children}
    </Callout>
  );
}
