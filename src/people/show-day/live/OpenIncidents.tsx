import { Link } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { useNow } from "@/kit/status/useNow";
import { NotedCell } from "@/kit/table/NotedCell";
import { sectionAddress } from "@/workspace/sections";
import { useCollection } from "@/workspace/useCollection";
import { incidents, isOpen } from "../../incidents/incidents";
import { useShowDayLabels } from "../useShowDayLabels";

/** The section has them all. */
const SHOWN = 20;

/** What needs handling right now. */
export function OpenIncidents() {
  const { t } = useShowDayLabels();
  const format = useFormat();
  const { id: eventId, timezone } = useOpenEvent();
  const list = useCollection(incidents);
  const open = list.rows.filter(isOpen).slice(0, SHOWN);
  const atEvent = { timeZone: timezone || undefined };
  const today = format.day(new Date(useNow(60_000)), atEvent);
  return (
    <Card icon="warning" title={t("showDay.incidents")} subtitle={t("showDay.incidentsSubtitle")}>
      <LoadState
        of={list}
        isEmpty={() => !open.length}
        empty={<p className="tw:text-ink-soft">{t("showDay.noIncidents")}</p>}
      >
        {() => (
          <ul className="tw:divide-y tw:divide-line">
            {open.map(({ id, reportedAt, summary, location, assignedToName, status }) => (
              <li key={id} className="tw:flex tw:items-start tw:gap-3 tw:py-2.5">
                <span className="tw:min-w-12 tw:shrink-0 tw:whitespace-nowrap tw:font-medium tw:tabular-nums">
                  {(format.day(reportedAt, atEvent) === today ? format.momentClock : format.shortMoment)(
                    reportedAt,
                    atEvent,
                  )}
                </span>
                <div className="tw:min-w-0 tw:grow">
                  <NotedCell notes={[location, assignedToName]}>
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
