/*
 * Shows a booking's history as a timeline, the first eight entries at once and the rest after a
 * click. Each entry's title comes from its reason, or from its status where the reason gives none,
 * and its colour comes from the status.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { statusVariant } from "@/kit/badges/StatusBadge";
import type { BadgeVariant } from "@/kit/badges/Badge";
import { Timeline, TimelineItem, type TimelineTone } from "@/kit/display/Timeline";
import { useFormat } from "@/kernel/format/useFormat";
import { STATUS_LOOKS } from "./booking-status";
import type { TravelHistoryEntry } from "./travel-client";

/**
 * Badge variants that aren't listed give no tone, and the timeline item then gets `undefined`.
 */
const TONES: Partial<Record<BadgeVariant, TimelineTone>> = {
  success: "success",
  pending: "warning",
  danger: "danger",
  orin: "accent",
};

/**
 * With 8 entries or fewer there is no button; with 9 the button appears and reveals the last one.
 */
const FIRST = 8;

/** What has happened to a booking, and by whom. */
export function BookingHistory({ history }: { history: TravelHistoryEntry[] }) {
  const { t } = useTranslation("organisationTravel");
  const format = useFormat();
  const [isWhole, setWhole] = useState(false);
  if (!history.length) return <p className="tw:text-ink-soft">{t("historyEmpty")}</p>;
  return (
    <>
      <Timeline ariaLabel={t("history")}>
        {history.slice(0, isWhole ? undefined : FIRST).map(({ id, at, to, reason, actorName, actorId }) => {
          // A status without a text of its own is shown as unknown instead of as a raw key.
          const status = t(`statusShort.${to}`, { defaultValue: t("statusShort.unknown") });
          // Only lower-case letters, digits and underscores count as a code, so "price_changed" is
          // looked up while "Price changed." is shown as written. An empty reason fails the test
          // too and falls back to the status.
          const isCode = /^[a-z\d_]+$/.test(reason);
          // A sentence is no name of a text: its full stops would lead elsewhere.
          const title = isCode ? t(`historyReasons.${reason}`, { defaultValue: status }) : reason || status;
          // The id stands in for a missing name; with neither, the entry is put down to the
          // system.
          const person = actorName || actorId;
          const actor = person ? t("actor", { actor: person }) : t("system");
          return (
            <TimelineItem
              key={id || at}
              title={title}
              timestamp={format.moment(at, { fallback: at })}
              meta={[title !== status && status, actor].filter(Boolean).join(" · ")}
              tone={TONES[statusVariant(to, STATUS_LOOKS)]}
            />
          );
        })}
      </Timeline>
      {!isWhole && history.length > FIRST && (
        <Button size="sm" variant="tertiary" onClick={() => setWhole(true)}>
          {t("moreHistory")}
        </Button>
      )}
    </>
  );
}
