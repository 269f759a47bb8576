/*
 * Lists a season's days under a row for the season's main chart, and lets the user create, edit,
 * enable, disable and delete them. Creating and editing share one form dialog, which is open while
 * a draft exists; the draft's empty id marks a new day. Times are held with a "T" in the form and
 * with a space in request bodies, so drafts are converted on the way in and out. All three writes
 * refresh the same two paths, the chart's and the reserved seats'.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useTellBuyers } from "@/events/useTellBuyers";
import type { Event } from "@/kernel/events/event";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { daysMoved } from "@/kernel/format/wall-clock";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { DateField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { DataTable } from "@/kit/table/DataTable";
import { sentences } from "@/kit/values/sentences";
import { reservedSeatsPath } from "../invitations/reserved-seat-service";
import { chartPath, deleteFromChart, MAIN, patchOfChart, postToChart, seatChartQuery } from "./chart-service";
import type { SeasonData, SeasonEvent, SeatChart } from "./chart-service";
import { useStartText } from "./SeatsIoSeasonEventPicker";

/**
 * An empty id stands for a day that doesn't exist yet; the save, its message and the dialog's
 * title all branch on it.
 */
type Draft = Pick<SeasonEvent, "id" | "name" | "eventStartsAt">;

/** A wall clock's time as the platform takes it: "2027-05-01 18:30:00". */
const formatSeatMapDateTime = (wallClock: string): string => wallClock.replace("T", " ").slice(0, 19);

/**
 * Both the saved and the edited draft go through here before they are compared, so differences
 * that the body wouldn't carry don't count: "Friday " and "Friday" give the same name.
 */
const toBody = ({ name, eventStartsAt }: Draft) => ({
  name: name.trim(),
  eventStartsAt: formatSeatMapDateTime(eventStartsAt),
});

/** The days of a season, each with seats of its own. */
export function SeasonEvents({ event, season, hasSales }: { event: Event; season: SeasonData; hasSales: boolean }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { id: eventId, salesEndDate } = event;
  // Enabled days that start later than the day on which sales end, named in the warning above the
  // table. Disabled days are left out.
  const unsold = season.season_events.filter(
    ({ isEnabled, eventStartsAt }) => isEnabled && daysMoved(salesEndDate, eventStartsAt) > 0,
  );
  const startText = useStartText();
  const tellBuyers = useTellBuyers(eventId, "seasonDay");
  const [draft, setDraft] = useState<Draft>();
  // Invitations name the night that they are for.
  const refreshes = { path: [chartPath(eventId), reservedSeatsPath(eventId)] };
  const save = useWrite({
    // A new day is posted whole. For an existing one only the changed fields are patched, and if
    // nothing changed no request is made, yet the write still succeeds. A draft that only moves
    // from 18:30 to 19:00 sends eventStartsAt without the name.
    async write({ values, saved }: Record<"values" | "saved", Draft>, attempt) {
      if (!values.id) return postToChart(eventId, "/events", toBody(values), attempt);
      const changes = changesOf(toBody(saved), toBody(values));
      return Object.keys(changes).length ? patchOfChart(eventId, `/events/${values.id}`, changes) : undefined;
    },
    refreshes,
    // Buyers matter only for a day that existed before and only once there are sales. The old and
    // the new start are both passed on.
    onSuccess(_, { values, saved }) {
      if (values.id && hasSales) tellBuyers(saved.eventStartsAt, values.eventStartsAt);
    },
    success: (_, { values }) =>
      values.id ? t("seatsIo.seatMapEventUpdatedSuccess") : t("seatsIo.seatMapEventCreatedSuccess"),
  });
  const toggle = useWrite({
    // Sends the opposite of the state in the row that was clicked, not of the state on the server
    // at that moment.
    write: ({ id, isEnabled }: SeasonEvent) => patchOfChart(eventId, `/events/${id}`, { isEnabled: !isEnabled }),
    refreshes,
    // `day` is the row as it was before the write, so an enabled day here means that it has just
    // been disabled.
    success: (_, day) =>
      day.isEnabled ? t("seatsIo.seatMapEventDisabledSuccess") : t("seatsIo.seatMapEventEnabledSuccess"),
  });
  const remove = useWrite({
    write: ({ id }: SeasonEvent) => deleteFromChart(eventId, `/events/${id}`),
    confirm: {
      title: t("seatsIo.confirmDelete"),
      message: sentences(t("seatsIo.deleteSeatMapConfirm"), t("seatsIo.nightTakesAlong")),
      confirmLabel: t("common:delete"),
      tone: "danger",
    },
    refreshes,
    success: t("seatsIo.seatMapEventDeletedSuccess"),
  });
  // A row made up here, as the main chart isn't among the season's events. Its empty start shows
  // as a dash. The row menu recognises it by identity, so the table must be given this very object
  // and not a copy; it gets no actions.
  const main = {
    id: MAIN,
    name: season.name + t("seatsIo.mainSeatMapSuffix"),
    eventStartsAt: "",
    isEnabled: true,
    chartEventId: "",
  };
  // Undoes the body's format for the date field: "2027-05-01 18:30:00" becomes
  // "2027-05-01T18:30:00", and characters after the seconds are cut off. An empty start stays
  // empty. It also picks just the three draft fields, so a whole table row can be passed in.
  const draftOf = ({ id, name, eventStartsAt }: Draft): Draft => ({
    id,
    name,
    eventStartsAt: eventStartsAt.replace(" ", "T").slice(0, 19),
  });
  const edit = (day: Draft) => setDraft(draftOf(day));
  // The chart query narrowed to its list of days, from which the open form gets the day's current
  // values. Without a chart or season data it gives an empty list rather than undefined.
  const days = {
    ...seatChartQuery(eventId),
    select: ({ chart }: { chart: SeatChart | null }) => chart?.seasonData?.season_events ?? [],
  };

  return (
    <Card
      title={season.name}
      rightAction={
        <Button size="sm" onClick={() => edit({ id: "", name: "", eventStartsAt: "" })}>
          {t("seatsIo.createNewSeatMap")}
        </Button>
      }
    >
      {unsold.length > 0 && (
        <Callout iconName="warning" className="tw:mb-3">
          {t("seatsIo.laterThanSales", {
            date: format.venueDay(salesEndDate),
            days: format.and(unsold.map(({ name }) => name)),
          })}
        </Callout>
      )}
      <DataTable<SeasonEvent>
        aria-label={t("seatsIo.manageSeatMapEvents")}
        data={[main, ...season.season_events]}
        getRowId={({ id }) => id}
        columns={[
          { key: "name", title: t("seatsIo.seatMapName") },
          {
            key: "eventStartsAt",
            title: t("seatsIo.seatMapDateTime"),
            isMobileSummary: true,
            render: (day) => startText(day.eventStartsAt) || "—",
          },
          {
            key: "isEnabled",
            title: t("seatMap.label.status"),
            render: ({ isEnabled }) => (
              <Badge
                text={isEnabled ? t("seatMap.enabled") : t("seatMap.disabled")}
                variant={isEnabled ? "success" : "silver"}
              />
            ),
          },
        ]}
        rowMenu={(day) =>
          day === main
            ? []
            : [
                { label: t("common:edit"), onClick: () => edit(day) },
                { label: day.isEnabled ? t("seatMap.disable") : t("seatMap.enable"), onClick: () => toggle.start(day) },
                { label: t("common:delete"), variant: "danger", onClick: () => remove.start(day) },
              ]
        }
      />
      {draft && (
        <FormDialog
          title={draft.id ? t("seatsIo.editSeatMapEvent") : t("seatsIo.createNewSeatMapEvent")}
          initialValues={draft}
          now={asListed(days, draft, draftOf)}
          onSubmit={(values, { saved }) => save({ values, saved })}
          onClose={() => setDraft(undefined)}
        >
          <TextField name="name" label={t("seatsIo.seatMapName")} required isFirst />
          <DateField
            name="eventStartsAt"
            label={t("seatsIo.seatMapDateTime")}
            hint={t("seatsIo.seatMapCalendarHint")}
            placeholder={t("seatsIo.selectDateTime")}
            withTime
          />
        </FormDialog>
      )}
      {remove.dialog}
    </Card>
  );
}
