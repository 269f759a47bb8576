/*
 * Loads the event's chart and offers two ways to invite: to one seat picked on it, or to a
 * channel, which is a named set of seats. Both end in the same InvitationDialog, which opens as
 * soon as a target is set and gets the name and the place from it. Channels are listed, edited and
 * deleted in a card of their own, which hands the chosen one up through onSend. Without a chart
 * there is only a link to the page where one is set up.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { queryClient } from "@/kernel/cache/query-client";
import { withEdits } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { sentences } from "@/kit/values/sentences";
import {
  channelsQuery,
  chartPath,
  deleteFromChart,
  patchOfChart,
  postToChart,
  seatChartQuery,
} from "../chart/chart-service";
import { typesOfCategory, type Channel, type ChartProps } from "../chart/chart-service";
import { ProviderChart } from "../chart/ProviderChart";
import { SeatPicker, useSeatPick } from "../chart/SeatPicker";
import { useForNight } from "../chart/SeatsIoSeasonEventPicker";
import { SEAT_STATUSES } from "../renderer/seat-map-data";
import { InvitationDialog, type InvitationTarget } from "./InvitationDialog";

/** Invites to a seat of the provider's chart, or to a channel of its seats. */
export function ChartInvitations({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  // Shown only where the event has no chart, as the way to get one.
  const configure = (
    <Button as={Link} to={`/event/${event.id}/seating`}>
      {t("seatsIo.configureSeatMap")}
    </Button>
  );
  return (
    <LoadState
      of={useQuery(seatChartQuery(event.id))}
      isEmpty={({ chart }) => !chart}
      empty={<EmptyState iconName="all" title={t("seatMap.none")} actions={configure} />}
    >
      {({ chart }) => chart && <SeatsAndChannels event={event} chart={chart} />}
    </LoadState>
  );
}

/**
 * Holds what both cards share: the night chosen above the chart goes into a channel's invitation
 * as well as a seat's.
 */
function SeatsAndChannels({ event, chart }: ChartProps) {
  const { t } = useTranslation("events");
  const pick = useSeatPick();
  // What the dialog invites to; undefined keeps it closed. It is fixed when the button is pressed,
  // so a later change of the selection or the night doesn't alter an open dialog.
  const [target, setTarget] = useState<InvitationTarget>();
  // At most one seat can be picked, so the first is the only one, and it is undefined while none
  // is.
  const {
    activeId,
    seats: [seat],
  } = pick;
  const forNight = useForNight(chart.seasonData, activeId);
  // The ticket types are those linked to the seat's category, and the list is empty where there
  // are none. A channel's target has no ticketTypes at all.
  const inviteToSeat = () =>
    seat &&
    setTarget({
      name: forNight(seat.label),
      place: { seatId: seat.id, activeId },
      ticketTypes: typesOfCategory(chart, seat.category),
    });
  return (
    <>
      <Card
        title={t("predefinedInvitations.sendPredefinedInvitations")}
        subtitle={t("seatMap.inviteText")}
        contentClassName="tw:flex tw:flex-col tw:gap-4"
      >
        <SeatPicker {...{ event, chart, pick }} maxSelected={1} />
        <Button fitContent disabled={!seat} onClick={inviteToSeat}>
          {t("seatMap.invite")}
        </Button>
      </Card>
      <Channels
        {...{ event, chart }}
        onSend={({ id, name }) => setTarget({ name: forNight(name), place: { channelId: id, activeId } })}
      />
      {target && (
        <InvitationDialog
          eventId={event.id}
          target={target}
          onSent={() => pick.setSeats([])}
          onClose={() => setTarget(undefined)}
        />
      )}
    </>
  );
}

/**
 * The seats of a channel are picked on the event's main chart, whatever night is chosen in the
 * other card. The picked ids are the form's seats field, so they are sent only when the form is
 * saved.
 */
function Channels({ event, chart, onSend }: ChartProps & { onSend: (channel: Channel) => void }) {
  // Most texts here are under this prefix; translate reaches those that aren't.
  const { t } = useTranslation("events", { keyPrefix: "predefinedInvitations" });
  const { t: translate } = useTranslation("events");
  const channels = useQuery(channelsQuery(event.id));
  // The channel in the form, and undefined while it is closed. An empty id marks a new one, which
  // decides the title, the request and the notice.
  const [draft, setDraft] = useState<Channel>();
  const refreshes = { path: chartPath(event.id) };
  const save = useWrite({
    // An edit is laid over the channel as it is stored now, and not over the copy that the form
    // was opened with, which may be older. For this, saved holds the values that the edits are
    // measured against.
    async write({ values, saved }: Record<"values" | "saved", Channel>, attempt) {
      const { id } = values;
      // With a staleTime of 0 the list is fetched again even if it is in the cache. A new channel
      // has nothing to compare with, so it skips the request. A failed fetch rejects the write
      // before anything is sent.
      const stored = id ? await queryClient.fetchQuery({ ...channelsQuery(event.id), staleTime: 0 }) : [];
      // Undefined for a new channel, or for one that is no longer in the list; the values then go
      // as they were entered.
      const now = stored.find((channel) => channel.id === id);
      const { name, seats } = now ? withEdits(now, saved, values) : values;
      // The id isn't sent along, as it is in the path of the patch. Spaces around the name are
      // dropped.
      const sent = { name: name.trim(), seats };
      // Only creating a channel passes the attempt on, as patchOfChart takes none.
      return id ? patchOfChart(event.id, `/channels/${id}`, sent) : postToChart(event.id, "/channels", sent, attempt);
    },
    refreshes,
    // Goes by the id that the form had, which is still empty for a channel that was just created.
    success: (_, { values }) => (values.id ? t("channelUpdatedSuccess") : t("channelCreatedSuccess")),
  });
  // Asks before each deletion, and refreshes by the chart's path, as saving does.
  const remove = useWrite({
    write: ({ id }: Channel) => deleteFromChart(event.id, `/channels/${id}`),
    // The part about freed seats is added only when the channel has any, so an empty channel gets
    // the plain question.
    confirm: ({ seats }) => ({
      title: t("confirmDeleteTitle"),
      message: sentences(t("deleteChannelConfirm"), seats.length > 0 && t("deleteChannelFreesSeats")),
      confirmLabel: translate("common:delete"),
      tone: "danger",
    }),
    refreshes,
    success: t("channelDeletedSuccess"),
  });

  return (
    <Card
      title={t("createAndEditChannels")}
      rightAction={
        <Button variant="tertiary" size="sm" onClick={() => setDraft({ id: "", name: "", seats: [] })}>
          {t("createChannel")}
        </Button>
      }
    >
      <LoadState of={channels} empty={<p className="tw:text-ink-soft">{translate("seatMap.noChannels")}</p>}>
        {(rows) => (
          <DataTable
            aria-label={t("createAndEditChannels")}
            data={rows}
            getRowId={({ id }) => id}
            columns={[
              { key: "name", title: t("channel") },
              { key: "seats", title: translate("seatMap.seats"), align: "right", render: ({ seats }) => seats.length },
            ]}
            rowMenu={(channel) => [
              { label: t("sendChannelAsPredefinedInvitation"), onClick: () => onSend(channel) },
              { label: t("editChannel"), onClick: () => setDraft(channel) },
              { label: translate("common:delete"), variant: "danger", onClick: () => remove.start(channel) },
            ]}
          />
        )}
      </LoadState>
      {draft && (
        <FormDialog
          size="xl"
          title={draft.id ? t("editChannel") : t("createChannel")}
          draftName={false}
          initialValues={draft}
          onSubmit={(values, { saved }) => save({ values, saved })}
          onClose={() => setDraft(undefined)}
        >
          <TextField name="name" label={translate("common:name")} required isFirst />
          <Field<string[]>
            name="seats"
            hint={t("assigningSeatsToChannels") + t("attachGaWarning")}
            required={translate("guestTickets.pickSeats")}
          >
            {({ value, set }) => (
              <ProviderChart
                eventId={event.id}
                chartEventId={chart.chartEventId}
                // A seat that is sold for one day stays in its channel for the others.
                selectable={Object.values(SEAT_STATUSES)}
                selected={value}
                onSelectionChange={(seats) => set(seats.map(({ id }) => id))}
              />
            )}
          </Field>
        </FormDialog>
      )}
      {remove.dialog}
    </Card>
  );
}
