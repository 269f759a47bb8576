/*
 * Keeps the picked seats and the chosen night in one useSeatPick state, which the picker, the
 * buttons and both dialogs share. The picked seats are split by status, so that each action gets
 * just those it applies to. Blocking, unblocking and assigning post through chart-service and name
 * what is to be refreshed, while guest tickets go through GuestTicketsModal, which is handed the
 * free seats and the functions it needs for them. Each success empties the selection, as the
 * statuses held in it no longer match the chart.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { SelectField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { GuestTicketsModal } from "@/orders/GuestTicketsModal";
import { SEAT_STATUSES } from "../renderer/seat-map-data";
import {
  chartEventIdOf,
  chartPath,
  postToChart,
  prepareGuestSeats,
  unassignedTicketsQuery,
  type ChartProps,
} from "./chart-service";
import { SeatPicker, useSeatPick } from "./SeatPicker";
import { useForNight } from "./SeatsIoSeasonEventPicker";

/**
 * The same two statuses decide what can be picked and how the picked seats are split, so a seat
 * that can be picked has a button that applies to it.
 */
const { AVAILABLE, BLOCKED } = SEAT_STATUSES;

/** Seats are picked on the chart, and then blocked, unblocked, assigned to a ticket or given to a guest. */
export function SeatStatuses({ event, chart }: ChartProps) {
  const { t } = useTranslation("events");
  const pick = useSeatPick();
  // One value for both dialogs, so that they can't be open together; undefined means that neither
  // is.
  const [dialog, setDialog] = useState<"assign" | "issue">();
  const { activeId } = pick;
  const clear = () => pick.setSeats([]);
  const forNight = useForNight(chart.seasonData, activeId);
  // A seat's status is the one it had when it was picked, not a live one.
  const free = pick.seats.filter(({ status }) => status === AVAILABLE);
  // With three available and two blocked seats picked, both buttons work: one sends the three, the
  // other the two. The keys also end the path that is posted to, so renaming one changes the
  // request.
  const seatsFor = { block: free, unblock: pick.seats.filter(({ status }) => status === BLOCKED) };
  const change = useWrite({
    // The action only chooses the path and is taken out of what is sent, which leaves the seats
    // and the night.
    write: ({ action, ...sent }: { action: keyof typeof seatsFor; seats: string[]; activeId: string }, attempt) =>
      postToChart(event.id, `/${action}`, sent, attempt),
    refreshes: { path: chartPath(event.id) },
    // Both actions share this write, so the notice is chosen by the action that was sent and not
    // by what is picked by then.
    success: (_, { action }) => (action === "block" ? t("seatsIo.blockedSuccess") : t("seatsIo.unblockedSuccess")),
    onSuccess: clear,
  });
  const close = () => setDialog(undefined);

  return (
    <Card title={t("seatsIo.seatStatuses")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      <SeatPicker {...{ event, chart, pick }} selectable={[AVAILABLE, BLOCKED]} />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <p className="tw:mr-auto tw:text-sm tw:text-ink-soft">{t("seatMap.selected", { count: pick.seats.length })}</p>
        {(["block", "unblock"] as const).map((action) => (
          <Button
            key={action}
            data-confirms
            variant="tertiary"
            disabled={change.isPending || !seatsFor[action].length}
            isLoading={change.pendingInput?.action === action}
            onClick={() => change.start({ action, activeId, seats: seatsFor[action].map(({ id }) => id) })}
          >
            {t(`seatsIo.${action}`)}
          </Button>
        ))}
        <Button variant="tertiary" disabled={free.length !== 1} onClick={() => setDialog("assign")}>
          {t("seatsIo.assignSeats")}
        </Button>
        <Button disabled={!free.length} onClick={() => setDialog("issue")}>
          {t("seatMap.issue")}
        </Button>
      </div>
      {dialog === "assign" && (
        <AssignDialog
          {...{ activeId, forNight }}
          eventId={event.id}
          seat={free[0]}
          onAssigned={clear}
          onClose={close}
        />
      )}
      <GuestTicketsModal
        event={event}
        isModalOpen={dialog === "issue"}
        closeModal={close}
        onIssued={() => {
          // This part isn't a useWrite of its own, so the selection is emptied and the notice
          // given by hand.
          clear();
          notifySuccess(t("guestTickets.sentSuccess"));
        }}
        seating={{
          activeId,
          forNight,
          // Binds the chart, so that the modal can ask for a night by its id alone. It may be
          // another night than the one chosen here.
          chartEventIdOf: (id) => chartEventIdOf(chart, id),
          categories: chart.ticketTypes,
          seats: free,
          prepareGuestSeats,
        }}
      />
    </Card>
  );
}

interface AssignDialogProps {
  eventId: string;
  /**
   * Absent once the selection holds no free seat, which can happen while the dialog is open.
   */
  seat?: { id: string; label: string };
  activeId: string;
  /**
   * Adds the night's name to the seat's label, for the title.
   */
  forNight: (seat: string) => string;
  onAssigned: () => void;
  onClose: () => void;
}

/**
 * Gives one seat to a ticket that has none yet. The form can't be submitted while the tickets load
 * or when there are none, and the choice isn't kept as a draft.
 */
function AssignDialog({ eventId, activeId, forNight, onAssigned, onClose, ...props }: AssignDialogProps) {
  const { t } = useTranslation("events");
  // The chart drops the seat from its selection as soon as it is taken.
  const [seat] = useState(props.seat);
  const tickets = useQuery(unassignedTicketsQuery(eventId));
  const assign = useWrite({
    // The path takes a list of seats, so the one seat goes as a list of one. It is the seat held
    // since the dialog opened, even if the chart's selection has changed.
    write: ({ ticketId }: { ticketId: string }, attempt) =>
      postToChart(eventId, "/assign", { ticketId, activeId, seats: [seat?.id] }, attempt),
    refreshes: { eventId },
    success: t("seatsIo.seatAssignedSuccess"),
    onSuccess: onAssigned,
  });
  return (
    <FormDialog
      title={labelled(t("seatsIo.assignSeats"), forNight(seat?.label ?? ""))}
      submitLabel={t("seatsIo.assign")}
      draftName={false}
      isSubmitDisabled={!tickets.data?.length}
      initialValues={{ ticketId: "" }}
      onSubmit={assign}
      onClose={onClose}
    >
      <LoadState of={tickets} empty={<p>{t("seatMap.allAssigned")}</p>}>
        {(rows) => (
          <SelectField
            name="ticketId"
            label={t("seatsIo.ticketSelectLabel")}
            hint={t("seatsIo.assignEmailHint")}
            required
            isSearchable
            options={rows.map(({ id, orderId, holder, ticketType }) => ({
              value: id,
              label: [orderId, holder, ticketType, id].join(" – "),
            }))}
          />
        )}
      </LoadState>
    </FormDialog>
  );
}
