/*
 * Reads what has happened to one pass and shows it as a timeline, with the actor, the time and the
 * reason of each entry. Entries are drawn in the order in which they arrive.
 */
import { useQuery } from "@tanstack/react-query";
import { anything } from "@/kernel/api/fallback-fields";
import { dictionary, record, text } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import { useWorkspace } from "@/workspace/useWorkspace";
import { usePassesLabels } from "../usePassesLabels";

/**
 * The shape each entry is read with. The values inside changes are left open, and there is no id
 * among the fields, which is why the timeline uses an entry's place as its key.
 */
const PassHistoryEntry = record({
  kind: text,
  toStatus: text,
  changes: dictionary(anything),
  reason: text,
  createdAt: text,
  actorName: text,
});

export function PassHistory({ passId }: { passId: string }) {
  const { t, dateTimeLabel, passHistoryLabel } = usePassesLabels();
  const { eventId } = useWorkspace();
  // Both ids are part of the path, so another pass or event is read from another address.
  const read = listQuery({ path: `event/${eventId}/passes/${passId}/history`, of: PassHistoryEntry });
  const history = useQuery({ ...read, meta: { follows: ["pass"] } });
  return (
    <Part title={t("drawer.history")}>
      <LoadState of={history}>
        {(entries) => (
          <Timeline>
            {entries.map((entry, place) => (
              <TimelineItem
                key={place}
                spacing="compact"
                title={passHistoryLabel(entry)}
                meta={entry.actorName}
                timestamp={dateTimeLabel(entry.createdAt)}
              >
                {entry.reason}
              </TimelineItem>
            ))}
          </Timeline>
        )}
      </LoadState>
    </Part>
  );
}
