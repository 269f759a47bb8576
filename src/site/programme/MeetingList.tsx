/*
 * Shows the meetings of an event in a searchable table, sorted by time, and lets open ones be
 * cancelled. A meeting either has a fixed time or still carries the times on offer, and both the
 * cell and its sorting handle the two cases. Choosing to cancel stores the meeting, which opens a
 * dialog; its confirmation sends the id and the reason.
 */
import { useState } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { MeetingPersonLine } from "../MeetingPersonLine";
import { useNetworkingLabels } from "../useNetworkingLabels";
import type { Meeting } from "./networking";
import { useNetworkingActions } from "./useNetworkingActions";

/** Who meets whom, and who still waits for an answer. */
export function MeetingList({ eventId, meetings }: { eventId: string; meetings: Meeting[] }) {
  // Handed to the labels so that times are written for the event's timezone, not left to that of
  // the viewer's device.
  const { timezone } = useOpenEvent();
  const { t, format, whenLabel, countLabel } = useNetworkingLabels(timezone);
  const { cancelMeeting } = useNetworkingActions(eventId);
  // The chosen meeting also keeps the dialog open. Its confirm button already says "cancel", so
  // the other button gets the text for closing instead. The reason may stay empty.
  const [cancelled, setCancelled] = useState<Meeting>();
  // Either side of a meeting can be missing, and then a text for someone who left stands in for
  // the name.
  const nameOf = (person: Meeting["from"]) => person?.name ?? t("people.someoneLeft");

  // Draws the cell for both the table and the phone layout. With a fixed time the place is the
  // note; without one the main text says so and the offered times become the note, parted by
  // semicolons.
  function whenOf({ time, offeredTimes, place, withExhibitor }: Meeting) {
    // With an exhibitor the place is worded as a booth; otherwise it is shown as it stands.
    const where = place && withExhibitor ? t("exhibitors.booth", { booth: place }) : place;
    if (time) return <NotedCell notes={where}>{whenLabel(time.startsAt, time.endsAt)}</NotedCell>;
    const offers = offeredTimes.map(({ startsAt, endsAt }) => whenLabel(startsAt, endsAt));
    return <NotedCell notes={offers.join("; ")}>{t("meetings.noTime")}</NotedCell>;
  }

  if (!meetings.length)
    return <EmptyState iconName="calendar-2" title={t("meetings.emptyTitle")} description={t("meetings.emptyBody")} />;
  // Counts accepted meetings only, so the line above can show a smaller number than the table has
  // rows: 5 meetings with 2 accepted give 2.
  const count = meetings.filter(({ status }) => status === "accepted").length;
  return (
    <>
      <p className="tw:text-ink-soft">{t("counts.meetings", { count, formatted: countLabel(count) })}</p>
      <DataTable
        aria-label={t("views.meetings")}
        data={meetings}
        getRowId={({ id }) => id}
        isSearchable
        isPaginationEnabled
        initialSort={{ key: "when", direction: "asc" }}
        emptyViewProps={{ emptyDataTitle: t("meetings.filtered") }}
        columns={[
          {
            key: "when",
            title: t("meetings.when"),
            sortable: true,
            width: "minmax(190px, 2fr)",
            // Sorts by the fixed start, or else by the first time on offer. Offers of 14:00 and
            // 10:00, in that order, sort at 14:00, since the first in the list is taken and not
            // the earliest. With neither, the value is undefined.
            value: ({ time, offeredTimes }) => time?.startsAt ?? offeredTimes[0]?.startsAt,
            render: whenOf,
            // On a phone the people stand below, folded.
            renderMobile: (meeting) => (
              <>
                {format.and([nameOf(meeting.from), nameOf(meeting.to)])}
                <div className="tw:text-sm tw:font-normal tw:text-ink-soft">{whenOf(meeting)}</div>
              </>
            ),
          },
          {
            key: "from",
            title: t("meetings.from"),
            width: "minmax(160px, 3fr)",
            // Gives the name as text, because the cell itself renders a component. The fallback
            // for a missing person is included.
            value: ({ from }) => nameOf(from),
            render: ({ from }) => <MeetingPersonLine person={from} />,
          },
          {
            key: "to",
            title: t("meetings.with"),
            width: "minmax(160px, 3fr)",
            value: ({ to }) => nameOf(to),
            // Only this side gets the exhibitor, as it is the one the meeting is asked with.
            render: ({ to, withExhibitor }) => <MeetingPersonLine person={to} exhibitor={withExhibitor} />,
          },
          {
            key: "status",
            title: t("meetings.state"),
            sortable: true,
            isMobileSummary: true,
            width: "minmax(150px, 1fr)",
            render: ({ status, reason }) => (
              <NotedCell notes={reason}>
                <StatusBadge status={status} texts="eventNetworking:meetings.status" />
              </NotedCell>
            ),
          },
        ]}
        rowMenu={(meeting) => [
          /^(requested|accepted)$/.test(meeting.status) && {
            label: t("meetings.cancel"),
            variant: "danger",
            // Reached only for requested or accepted meetings. The pattern is anchored at both
            // ends, so a status that merely contains one of these words doesn't match, and the
            // menu gets `false` in place of the entry.
            onClick: () => setCancelled(meeting),
          },
        ]}
      />
      {cancelled && (
        <ReasonDialog
          title={t("meetings.cancelTitle")}
          body={t("meetings.cancelBody", { from: nameOf(cancelled.from), to: nameOf(cancelled.to) })}
          confirmLabel={t("meetings.cancel")}
          cancelLabel={t("actions.close")}
          tone="danger"
          label={t("meetings.reason")}
          maxLength={255}
          required={false}
          onConfirm={(reason) => cancelMeeting({ meetingId: cancelled.id, reason })}
          onClose={() => setCancelled(undefined)}
        />
      )}
    </>
  );
}
