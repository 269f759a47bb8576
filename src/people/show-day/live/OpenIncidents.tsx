/*
 * Draws a card of the event's open incidents, one row for each, with the time it was reported, its
 * summary as a link to that incident, and its status. The rows come from a single query for the
 * event that is open, and LoadState gets that query together with the text for an empty list.
 * Clock times are worked out at the event, not where the viewer sits, as long as the event has a
 * timezone.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { timeOf } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { useNow } from "@/kit/status/useNow";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import { sectionAddress } from "@/workspace/sections";
import { openIncidentsQuery } from "../../incidents/incidents";
import { useShowDayLabels } from "../useShowDayLabels";

/** What was written down later than this says when it happened. */
const SOON_MS = 10 * 60_000;

/** What needs handling right now. */
export function OpenIncidents() {
  const { t } = useShowDayLabels();
  const { t: staffingT } = useTranslation("eventStaffing");
  const format = useFormat();
  const { id: eventId, timezone } = useOpenEvent();
  const open = useQuery(openIncidentsQuery(eventId));
  // A timezone that is null or empty goes on as undefined, so the formatter is never handed an
  // empty zone name.
  const atEvent = { timeZone: timezone || undefined };
  const today = format.day(new Date(useNow(60_000)), atEvent);
  // Both days are taken at the event. A report from 23:50 there is written by momentClock until
  // midnight and by shortMoment afterwards, whatever the viewer's own date is.
  const timeText = (moment: string) =>
    (format.day(moment, atEvent) === today ? format.momentClock : format.shortMoment)(moment, atEvent);
  // The note on when it happened needs a gap of more than ten minutes: an incident of 14:00 that
  // was reported at 14:10 has none, and one reported at 14:11 has it.
  return (
    <Card icon="warning" title={t("showDay.incidents")} subtitle={t("showDay.incidentsSubtitle")}>
      <LoadState of={open} empty={<p className="tw:text-ink-soft">{t("showDay.noIncidents")}</p>}>
        {(incidents) => (
          <ul className="tw:divide-y tw:divide-line">
            {incidents.map(({ id, occurredAt, reportedAt, summary, location, assignedToName, status }) => (
              <li key={id} className="tw:flex tw:items-start tw:gap-3 tw:py-2.5">
                <span className="tw:min-w-12 tw:shrink-0 tw:whitespace-nowrap tw:font-medium tw:tabular-nums">
                  {timeText(reportedAt)}
                </span>
                <div className="tw:min-w-0 tw:grow">
                  <NotedCell
                    notes={[
                      location,
                      assignedToName,
                      timeOf(reportedAt) - timeOf(occurredAt) > SOON_MS &&
                        labelled(staffingT("incidents.columns.occurred"), timeText(occurredAt)),
                    ]}
                  >
                    <Link
                      to={sectionAddress(eventId, "incidents", { incident: id })}
                      className="tw:text-inherit tw:hover:underline"
                    >
                      {summary}
                    </Link>
                  </NotedCell>
                </div>
                <StatusBadge status={status} texts="eventStaffing:incidentStatuses" />
              </li>
            ))}
          </ul>
        )}
      </LoadState>
    </Card>
  );
}
