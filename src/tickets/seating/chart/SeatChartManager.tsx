/*
 * Runs an event's seat chart from the choice of a chart to its upkeep. One query decides the view:
 * without a chart the user can create one or link an existing one, and with a chart they get its
 * card and tabs. SeatChartManager holds the single dialog state, and the views below it only ask
 * for a dialog to be opened. Publishing from the designer refreshes the chart's path, which brings
 * the new state back through the same query.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { readAnswer, record, text } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { ENQUEUE_TASK_ID } from "@/kernel/frame/tasks/watched-tasks";
import { notifySuccess } from "@/kernel/store/notices";
import { useAppDispatch } from "@/kernel/store/store";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { labelled } from "@/kit/values/labelled";
import { sentences } from "@/kit/values/sentences";
import { SeatChartNotice } from "../../SeatChartNotice";
import { chartPath, deleteFromChart, postToChart, seatChartQuery } from "./chart-service";
import { venueChartsQuery, type ChartProps } from "./chart-service";
import { SeatChartCreateForm, SeatChartEventLinkForm } from "./ChartForms";
import { PlxValidation } from "./PlxValidation";
import { ProviderDesigner } from "./ProviderChart";
import { SeasonEvents } from "./SeasonEvents";
import { SeatChartPublishPanel } from "./SeatChartPublishPanel";
import { SeatStatuses } from "./SeatStatuses";
import { TicketLinks } from "./TicketLinks";

/**
 * A link dialog carries a chart when it was opened from a row of the venue's charts, and none when
 * it was opened from the general button.
 */
type Dialog = { name: "create" | "design" } | { name: "link"; chart?: { id: string; name: string } };

/** An event's chart at the seat chart provider, from its making to its seats. */
export function SeatChartManager({ event }: { event: Event }) {
  // Zero stale time makes a cached chart count as outdated, so mounting this page asks for it
  // again while the cached one can already be shown.
  const linked = useQuery({ ...seatChartQuery(event.id), staleTime: 0 });
  // Closing clears the dialog only if it is still the one that the closing form was rendered for.
  // After a creation, onCreated sets "design" first; the form's onClose then finds a different
  // object and leaves it, where a plain reset would shut the designer at once.
  const [dialog, setDialog] = useState<Dialog>();
  // A new chart's designer opens as its form closes.
  const close = () => setDialog((open) => (open === dialog ? undefined : open));
  const design = () => setDialog({ name: "design" });
  // The designer dialog needs this as well as its name in the state. After a creation it therefore
  // waits until the query has delivered the new chart.
  const chart = linked.data?.chart;
  return (
    <>
      <SeatChartNotice event={event} />
      <LoadState of={linked}>
        {() =>
          chart ? <LinkedChart {...{ event, chart }} onEdit={design} /> : <NoChart event={event} open={setDialog} />
        }
      </LoadState>
      {dialog?.name === "create" && <SeatChartCreateForm event={event} onCreated={design} onClose={close} />}
      {dialog?.name === "link" && <SeatChartEventLinkForm event={event} chart={dialog.chart} onClose={close} />}
      {dialog?.name === "design" && chart && <DesignerDialog {...{ event, chart }} onClose={close} />}
    </>
  );
}

/**
 * Offers three ways to a chart: create one, link one through an empty form, or pick one of the
 * venue's, which opens the link form with that chart. The two buttons don't depend on the list, so
 * they work while it loads or when it is empty.
 */
function NoChart({ event, open }: { event: Event; open: (dialog: Dialog) => void }) {
  const { t } = useTranslation("events");
  const charts = useQuery(venueChartsQuery(event.id));
  return (
    <>
      <EmptyState
        iconName="all"
        title={t("seatsIo.configureSeatMap")}
        description={t("seatMap.noChartText")}
        actions={
          <>
            <Button onClick={() => open({ name: "create" })}>{t("seatsIo.createMap")}</Button>
            <Button variant="tertiary" onClick={() => open({ name: "link" })}>
              {t("seatsIo.attachExistingMap")}
            </Button>
          </>
        }
      />
      <Card title={t("seatsIo.selectAvailableMapsByVenue")}>
        <LoadState of={charts} empty={<p className="tw:text-ink-soft">{t("seatMap.noVenueCharts")}</p>}>
          {(rows) => (
            <DataTable
              aria-label={t("seatsIo.selectAvailableMapsByVenue")}
              data={rows}
              getRowId={({ id }) => id}
              columns={[
                { key: "name", title: t("seatsIo.columnName") },
                { key: "id", title: t("seatsIo.columnId") },
              ]}
              rowMenu={(chart) => [{ label: t("seatsIo.useMap"), onClick: () => open({ name: "link", chart }) }]}
              onRowClick={(chart) => open({ name: "link", chart })}
            />
          )}
        </LoadState>
      </Card>
    </>
  );
}

function LinkedChart({ event, chart, onEdit }: ChartProps & { onEdit: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "seatsIo" });
  // The other `t` is bound to the "seatsIo" prefix and can't reach the "seatMap" texts, hence a
  // second one without a prefix.
  const { t: translate } = useTranslation("events");
  const dispatch = useAppDispatch();
  // The empty path addresses the chart itself. Besides the chart, the list of available charts and
  // the event's reserved seats are refreshed, since both can change with it.
  const remove = useWrite({
    write: () => deleteFromChart(event.id, ""),
    confirm: {
      title: t("confirmDelete"),
      message: sentences(t("deleteSeatMapFromEventConfirm"), t("chartTakesAlong")),
      confirmLabel: t("deleteSeatMap"),
      tone: "danger",
    },
    refreshes: {
      queryKey: seatChartQuery(event.id).queryKey,
      path: [chartPath(event.id, "/available"), `event/${event.id}/reserved-seat`],
    },
    success: t("mapDeletedSuccess"),
  });
  // The request only starts a task. Its id is read from the answer, which must hold it as text,
  // and is put among the watched tasks; this component doesn't follow the task any further.
  const sync = useWrite({
    write: async (_: void, attempt) =>
      readAnswer(record({ taskId: text }), await postToChart(event.id, "/plx-sync", {}, attempt)),
    onSuccess: ({ taskId }) => dispatch(ENQUEUE_TASK_ID(taskId, { eventId: event.id })),
  });
  const { seasonData } = chart;
  // The chart's own answer wins even when it is false; the event's flag is used only if the chart
  // says nothing. A chart with false on an event with true gives false. The result locks the
  // deletion here and decides in SeasonEvents whether buyers are told of a moved day.
  const hasSales = chart.hasSales ?? !!event.hasSales;

  // The tabs depend on the data: the season tab needs season data, and the PLX tab, like the sync
  // action, needs a PLX event. A chart without ticket types is taken as not yet published and gets
  // a callout.
  return (
    <>
      <Card
        title={chart.chartName}
        subtitle={labelled(t("chartKey"), chart.chartKey)}
        rightAction={
          <div className="tw:flex tw:items-center tw:gap-2">
            <Button variant="tertiary" size="sm" onClick={onEdit}>
              {t("editSeatMap")}
            </Button>
            <RowMenu
              name={chart.chartName}
              actions={[
                event.isPlxEvent && { label: t("syncPlxSeatStatus"), onClick: () => sync.start() },
                {
                  label: t("deleteSeatMap"),
                  variant: "danger",
                  disabled: hasSales,
                  tooltip: hasSales && t("deleteSeatMapAfterSalesTooltip"),
                  onClick: () => remove.start(),
                },
              ]}
            />
          </div>
        }
      />
      {!chart.ticketTypes.length && <Callout>{translate("seatMap.notPublished")}</Callout>}
      <PageTabs
        label={translate("seatMap.title")}
        tabs={[
          { value: "seats", label: t("manageSeats"), content: <SeatStatuses {...{ event, chart }} /> },
          { value: "ticket-types", label: t("linkedTicketTypes"), content: <TicketLinks {...{ event, chart }} /> },
          seasonData && {
            value: "events",
            label: t("manageSeatMapEvents"),
            content: <SeasonEvents event={event} season={seasonData} hasSales={hasSales} />,
          },
          !!event.isPlxEvent && { value: "plx", label: t("plx.title"), content: <PlxValidation eventId={event.id} /> },
        ]}
      />
      {remove.dialog}
    </>
  );
}

/**
 * The designer in a modal. Escape and clicks outside don't close it, so a stray key or click can't
 * throw away a drawing, and the remaining way to close is ignored while publishing runs.
 */
function DesignerDialog({ event, chart, onClose }: ChartProps & { onClose: () => void }) {
  const { t } = useTranslation("events");
  // Set by the publish panel, which also reports false when it unmounts.
  const [isBusy, setBusy] = useState(false);
  // Called by the panel once publishing has succeeded, and awaited there, so the panel stays busy
  // during the refresh. Refreshing comes before closing so that the page behind already has the
  // new chart when the modal goes.
  async function finish(): Promise<void> {
    await refresh({ path: chartPath(event.id) });
    notifySuccess(t("eventTickets.seatMapUpdated"));
    onClose();
  }
  return (
    <BaseModal
      isOpen
      size="xl"
      title={t("seatsIo.editSeatMap")}
      shouldCloseOnEsc={false}
      shouldCloseOnOverlayClick={false}
      onClose={() => !isBusy && onClose()}
    >
      <p className="tw:text-ink-soft">{t("seatMap.othersChange")}</p>
      <SeatChartPublishPanel
        publish={() => postToChart(event.id, "/publish")}
        onPublished={finish}
        onBusyChange={setBusy}
        renderDesigner={(options) => <ProviderDesigner {...options} eventId={event.id} chartKey={chart.chartKey} />}
      />
    </BaseModal>
  );
}
