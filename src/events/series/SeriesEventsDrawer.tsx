/*
 * Lists the events of one series and lets the user add or remove them. The picker and the rows'
 * buttons go through the same write, which sets an event's series to this one or to none. Each
 * change is saved at once, so closing the drawer discards nothing.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { EventSeriesService, seriesEventsQuery, seriesPath, type EventSeries } from "../event-series-service";

interface Props {
  brandId: string;
  series: EventSeries;
  onClose: () => void;
}

/** The events of a series, to add to and remove from. */
export function SeriesEventsDrawer({ brandId, series, onClose }: Props) {
  const { t } = useTranslation("socialSeries", { keyPrefix: "events" });
  const format = useFormat();
  // The list also decides what the picker offers, so the query is kept here and not within the
  // list's own part.
  const events = useQuery(seriesEventsQuery(brandId, series.id));
  const move = useWrite({
    // An event's series is a single value: the series' id puts the event in, null takes it out.
    write: ({ eventId, to }: { eventId: string; to: string | null }) =>
      EventSeriesService.setEventSeries(brandId, eventId, to),
    refreshes: { path: seriesPath(brandId) },
    // The message depends on the input, not on the answer: a null target means the event was
    // removed.
    success: (_, { to }) => t(to ? "added" : "removed"),
  });

  // The picker's value stays "" so that it is ready for the next event after each choice, and an
  // empty choice is ignored. Events already in the series are filtered out; until the list has
  // loaded there is nothing to compare with, so none is. A row's button shows as loading only if
  // the pending write names that row's event.
  return (
    <Drawer open title={series.name} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-3">
        <EventPicker
          brandId={brandId}
          ariaLabel={t("add")}
          placeholder={t("add")}
          value=""
          filter={({ value }) => !events.data?.some(({ id }) => id === value)}
          onChange={(eventId: string) => eventId && move.start({ eventId, to: series.id })}
        />
        <p className="tw:text-sm tw:text-ink-soft">{t("hint")}</p>
        <LoadState of={events} empty={<EmptyState iconName="events" title={t("empty")} />}>
          {(rows) => (
            <RecordList>
              {rows.map(({ id, displayName, startDate }) => (
                <RecordRow
                  key={id}
                  title={
                    <Link to={`/event/${id}`} className="tw:link">
                      {displayName}
                    </Link>
                  }
                  notes={format.venueTime(startDate)}
                >
                  <Button
                    variant="tertiary"
                    size="xs"
                    data-confirms
                    aria-label={t("removeNamed", { name: displayName })}
                    isLoading={move.pendingInput?.eventId === id}
                    onClick={() => move.start({ eventId: id, to: null })}
                  >
                    {t("remove")}
                  </Button>
                </RecordRow>
              ))}
            </RecordList>
          )}
        </LoadState>
      </div>
    </Drawer>
  );
}
