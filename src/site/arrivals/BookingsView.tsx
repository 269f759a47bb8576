/*
 * Shows an event's deliveries as cards under day headings, narrowed by a status filter and a
 * search. The filter and the typed text live in the list address, while a single task state says
 * which dialog is open and for which booking. Card menus and the book button set that task, and
 * closing a dialog clears it. Decisions at the gate, with their own dialog, come from useGate and
 * run beside the task.
 */
import { useState } from "react";
import { currentOf } from "@/kernel/lists/current-of";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { RowMenu } from "@/kit/actions/Actions";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Icon } from "@/kit/icons/Icon";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { Select } from "@/kit/select/Select";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { FilterBar } from "@/kit/table/FilterBar";
import { groupBy } from "@/kit/values/group-by";
import { searchFor, searchForCode } from "@/kit/values/typed-search";
import { byWindow, canChange, isOpen, type DeliveryBooking, type DeliveryWindow } from "./deliveries";
import { DeliveryCard } from "./DeliveryCard";
import { CancelDeliveryDialog, DeliveryForm, MoveDeliveryDialog } from "./DeliveryForms";
import { useDeliveryLabels } from "./useDeliveryLabels";
import { useGate } from "./useGate";

/**
 * The order here is the order in the filter. Each value needs a text under "status.", and a
 * booking whose status is missing here would still be listed but could not be filtered for.
 */
const STATUSES = ["requested", "approved", "arrived", "departed", "not_arrived", "declined", "cancelled"];

/**
 * Booking a new delivery has no record yet, so only the other kinds carry one.
 */
type Task = { kind: "book" } | { kind: "edit" | "move" | "cancel" | "history"; booking: DeliveryBooking };

interface BookingsViewProps {
  bookings: DeliveryBooking[];
  windows: DeliveryWindow[];
  canManage: boolean;
}

/** All deliveries, by day. */
export function BookingsView({ bookings, windows, canManage }: BookingsViewProps) {
  const { t, dayLabel } = useDeliveryLabels();
  // An empty status means any status, and it is what clearing the select writes back.
  const address = useListAddress({ filters: { status: "" } }).controls;
  const gate = useGate(bookings);
  const [opened, setTask] = useState<Task>();
  // The state keeps the booking as it was when the menu was clicked. Looking it up in the present
  // list on each render lets an open dialog follow a change made elsewhere, such as a delivery
  // that was cancelled meanwhile. A "book" task has no booking and passes through unchanged.
  const task = opened && "booking" in opened ? { ...opened, booking: currentOf(bookings, opened.booking) } : opened;
  const stop = () => setTask(undefined);
  const statuses = STATUSES.map((value) => ({ value, label: t(`status.${value}`) }));
  const { value: typed } = address.filterBar.search;
  // Two matchers for the same typed text: one for names and other wording, one for the reference
  // code and the number plate.
  const [isFound, isCode] = [searchFor(typed), searchForCode(typed)];
  // A booking must pass the status filter and match the text in at least one of the two ways.
  // Sorting happens before the grouping below, so groupBy meets the days, and the deliveries
  // within each, in the order of their windows.
  const shown = bookings
    .filter(
      ({ status, organisation, referenceCode, carrier, driverPhone, contents, vehiclePlate }) =>
        (!address.filters.status || status === address.filters.status) &&
        (isFound(organisation.name, carrier, driverPhone, contents) || isCode(referenceCode, vehiclePlate)),
    )
    .toSorted((one, other) => byWindow(one.window, other.window));

  // History is offered to everyone, the other entries only to those who can manage. Editing is
  // open in any status, moving needs canChange, undoing needs an arrival, and cancelling needs
  // isOpen. An entry that does not apply becomes false in the array.
  const menuOf = (booking: DeliveryBooking) => (
    <RowMenu
      name={booking.organisation.name}
      actions={[
        canManage && { label: t("actions.edit"), onClick: () => setTask({ kind: "edit", booking }) },
        canManage &&
          canChange(booking) && {
            label: t("bookings.move"),
            onClick: () => setTask({ kind: "move", booking }),
          },
        canManage &&
          booking.status === "arrived" && { label: t("actions.undo"), onClick: () => gate.undo.start(booking) },
        { label: t("history.title"), onClick: () => setTask({ kind: "history", booking }) },
        canManage &&
          isOpen(booking) && {
            label: t("bookings.cancel"),
            variant: "danger",
            onClick: () => setTask({ kind: "cancel", booking }),
          },
      ]}
    />
  );

  // Booking is disabled without windows, because the form requires one to be chosen. The empty
  // state tells two cases apart: no bookings at all, with a line of explanation, or none that
  // match the filter. As task has one kind at a time, at most one of its dialogs is open.
  return (
    <DashboardSectionShell
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} disabled={!windows.length} onClick={() => setTask({ kind: "book" })}>
            {t("bookings.book")}
          </Button>
        )
      }
    >
      <FilterBar {...address.filterBar}>
        <Select
          ariaLabel={t("bookings.status")}
          placeholder={t("bookings.anyStatus")}
          isClearable
          options={statuses}
          value={statuses.find(({ value }) => value === address.filters.status) ?? null}
          onChange={(option) => address.setFilters({ status: option?.value ?? "" })}
        />
      </FilterBar>
      {!shown.length && (
        <EmptyState
          iconName="tours"
          title={t(bookings.length ? "bookings.noMatch" : "bookings.emptyTitle")}
          description={!bookings.length && t("bookings.emptyBody")}
        />
      )}
      {[...groupBy(shown, ({ window }) => window.day)].map(([day, ofDay]) => (
        <section key={day} aria-label={dayLabel(day)} className="tw:flex tw:flex-col tw:gap-3">
          <SectionTitle title={dayLabel(day)} />
          <div className="tw:grid tw:gap-3 tw:lg:grid-cols-2">
            {ofDay.map((booking) => (
              <DeliveryCard
                key={booking.id}
                showWindow
                booking={booking}
                menu={menuOf(booking)}
                actions={gate.decisionsOn(booking)}
              />
            ))}
          </div>
        </section>
      ))}
      {gate.dialog}
      {task?.kind === "book" && <DeliveryForm windows={windows} onClose={stop} />}
      {task?.kind === "edit" && <DeliveryForm booking={task.booking} windows={windows} onClose={stop} />}
      {task?.kind === "move" && <MoveDeliveryDialog booking={task.booking} windows={windows} onClose={stop} />}
      {task?.kind === "cancel" && <CancelDeliveryDialog booking={task.booking} onClose={stop} />}
      {task?.kind === "history" && <DeliveryHistory booking={task.booking} onClose={stop} />}
    </DashboardSectionShell>
  );
}

/**
 * Lists the entries from last to first. toReversed makes a copy, which matters because the history
 * array belongs to the loaded booking and reversing it in place would flip it again on every
 * render.
 */
function DeliveryHistory({ booking, onClose }: { booking: DeliveryBooking; onClose: () => void }) {
  const { t, historyLabel, actorLabel, dateTimeLabel } = useDeliveryLabels();
  const title = t("history.of", { name: booking.organisation.name, code: booking.referenceCode });
  return (
    <BaseModal isOpen size="md" title={title} onClose={onClose}>
      <Timeline ariaLabel={title}>
        {booking.history.toReversed().map((entry, place) => (
          <TimelineItem
            key={place}
            title={historyLabel(entry)}
            meta={actorLabel(entry)}
            timestamp={dateTimeLabel(entry.createdAt)}
          >
            {entry.note}
          </TimelineItem>
        ))}
      </Timeline>
    </BaseModal>
  );
}
