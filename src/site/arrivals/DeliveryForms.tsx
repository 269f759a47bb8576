/*
 * Holds the dialogs that add or change an arrival window and that book, edit, move or cancel a
 * delivery. Each one fills a FormDialog with starting values, tidies what was entered and passes
 * it to an action from useDeliveryActions for the current event. The window and delivery forms
 * serve both adding and editing, depending on whether a record is given. Moving and cancelling
 * work on an existing booking and check on each render that it can still be changed.
 */
import { hoursOf } from "@/artists/set-times";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonField } from "@/kernel/form/ReasonDialog";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, DateField, SelectField, TimeField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useOutsideTeamOptions } from "@/people/useOutsideTeamOptions";
import { useWorkspace } from "@/workspace/useWorkspace";
import { draftOfDelivery } from "../delivery-times";
import { DeliveryDetailsFields } from "../DeliveryDetailsFields";
import { DeliveryOutcome } from "../DeliveryOutcome";
import { canChange, useDeliveryActions, type DeliveryBooking, type DeliveryWindow } from "./deliveries";
import { useDeliveryLabels } from "./useDeliveryLabels";

/**
 * Blank starting values for a new window. The version of 0 only fills the field, as createWindow
 * is not given it.
 */
const NO_WINDOW = { day: "", startTime: "", endTime: "", label: "", version: 0 };

/** An end before the start is after midnight, unless the window would then be longer than any night. */
function isTurned(times: Pick<DeliveryWindow, "startTime" | "endTime">): boolean {
  // Counted in minutes, with an end that is not after the start falling on the next day. From
  // 22:00 to 02:00 is 240 minutes and passes. From 14:00 to 13:00 would be 1380, more than 720,
  // and is refused as turned round. Exactly 12 hours, such as 20:00 to 08:00, still passes.
  const { start, end } = hoursOf(times);
  return times.endTime <= times.startTime && end - start > 12 * 60;
}

interface WindowFormProps {
  window?: DeliveryWindow;
  /** Teams have booked it, and can be told. */
  isBooked?: boolean;
  onClose: () => void;
}

/** A time at which vehicles can arrive. */
export function WindowForm({ window, isBooked = false, onClose }: WindowFormProps) {
  const { t } = useDeliveryLabels();
  const { createWindow, updateWindow } = useDeliveryActions(useWorkspace().eventId);
  // The order of the spreads matters: the blanks come first, the given window covers them, and a
  // missing label ends as an empty string for the text field. The notify box starts ticked when
  // the window is booked; otherwise it is not shown and stays false.
  return (
    <FormDialog
      title={t(window ? "windows.edit" : "windows.add")}
      initialValues={{ ...NO_WINDOW, ...window, label: window?.label ?? "", notify: isBooked }}
      validate={(times) => ({ endTime: isTurned(times) && t("windows.endsFirst") })}
      onSubmit={({ day, startTime, endTime, label, notify, version }) => {
        const input = { day, startTime, endTime, label: label.trim() };
        // The version is taken from the form's values, which were filled when the form was set up,
        // and not from the window prop, which can be newer by the time of saving. A new window has
        // nobody to tell, so notify is left out.
        return window ? updateWindow({ window: { ...window, version }, input, notify }) : createWindow(input);
      }}
      onClose={onClose}
    >
      <DateField name="day" label={t("windows.day")} required />
      <FieldRow>
        <TimeField name="startTime" label={t("windows.from")} required />
        <TimeField name="endTime" after="startTime" label={t("windows.until")} required />
      </FieldRow>
      <TextField name="label" label={t("windows.label")} placeholder={t("windows.labelPlaceholder")} maxLength={100} />
      {isBooked && <CheckboxField name="notify" label={t("notify")} />}
    </FormDialog>
  );
}

/**
 * Calls a hook itself, so it must be called on every render and not inside a condition. The
 * options keep the order of the windows given.
 */
function useWindowOptions(windows: DeliveryWindow[]) {
  const { windowLabel } = useDeliveryLabels();
  return windows.map((window) => ({ value: window.id, label: windowLabel(window) }));
}

interface DeliveryFormProps {
  booking?: DeliveryBooking;
  windows: DeliveryWindow[];
  onClose: () => void;
}

/** Books a delivery for an outside team, or changes what is known of one. */
export function DeliveryForm({ booking, windows, onClose }: DeliveryFormProps) {
  const { t } = useDeliveryLabels();
  const { book, update } = useDeliveryActions(useWorkspace().eventId);
  const teams = useOutsideTeamOptions();
  const windowOptions = useWindowOptions(windows);
  // Team and window are asked for only when booking. In an edit they stay empty strings and are
  // not sent, so changing the window is left to the move dialog. draftOfDelivery shapes the
  // details both ways, from the booking into the form and from the form's values into what is
  // saved.
  return (
    <FormDialog
      title={t(booking ? "bookings.edit" : "bookings.book")}
      submitLabel={booking ? undefined : t("bookings.bookConfirm")}
      initialValues={{
        id: booking?.id,
        version: booking?.version ?? 0,
        organisationId: "",
        windowId: "",
        ...draftOfDelivery(booking),
      }}
      onSubmit={({ organisationId, windowId, version, ...values }) =>
        booking
          ? update({ booking: { ...booking, version }, details: draftOfDelivery(values) })
          : book({ organisationId, windowId, ...draftOfDelivery(values) })
      }
      onClose={onClose}
    >
      {!booking && (
        <>
          <SelectField name="organisationId" label={t("bookings.team")} required {...teams} />
          <SelectField name="windowId" label={t("bookings.window")} required options={windowOptions} />
        </>
      )}
      <DeliveryDetailsFields />
    </FormDialog>
  );
}

/**
 * Here the booking is required, as there is nothing to move or cancel without one.
 */
type OneDelivery = Omit<DeliveryFormProps, "booking"> & { booking: DeliveryBooking };

export function MoveDeliveryDialog({ booking, windows, onClose }: OneDelivery) {
  const { t, windowLabel } = useDeliveryLabels();
  const { move } = useDeliveryActions(useWorkspace().eventId);
  // The present window is left out, so a move always names another one. If it is the only window,
  // the list is empty and the required field cannot be filled.
  const options = useWindowOptions(windows).filter(({ value }) => value !== booking.window.id);
  // The booking can change while the dialog is open, for instance when it is declined elsewhere.
  // Submitting is then disabled and the outcome is shown above the fields. The present window's id
  // is in restsOn beside the status, since the text and the options are built from it.
  return (
    <FormDialog
      size="sm"
      title={t("bookings.moveTitle", { name: booking.organisation.name })}
      submitLabel={t("bookings.move")}
      isSubmitDisabled={!canChange(booking)}
      draftName={false}
      initialValues={{ windowId: "", notify: true }}
      restsOn={[booking.status, booking.window.id]}
      onSubmit={(values) => move({ booking, ...values })}
      onClose={onClose}
    >
      {!canChange(booking) && <DeliveryOutcome {...booking} />}
      <p>{t("bookings.movesFrom", { window: windowLabel(booking.window) })}</p>
      <SelectField name="windowId" label={t("bookings.newWindow")} required options={options} />
      <CheckboxField name="notify" label={t("notify")} />
    </FormDialog>
  );
}

export function CancelDeliveryDialog({ booking, onClose }: Omit<OneDelivery, "windows">) {
  const { t } = useDeliveryLabels();
  const { cancel } = useDeliveryActions(useWorkspace().eventId);
  // Only the status is in restsOn, because nothing in this dialog depends on the window. The
  // reason is trimmed before it is sent, and telling the team is ticked to begin with.
  return (
    <FormDialog
      size="sm"
      tone="danger"
      title={t("bookings.cancelTitle", { name: booking.organisation.name })}
      submitLabel={t("bookings.cancel")}
      cancelLabel={t("bookings.keep")}
      isSubmitDisabled={!canChange(booking)}
      draftName={false}
      initialValues={{ reason: "", notify: true }}
      restsOn={booking.status}
      onSubmit={({ reason, notify }) => cancel({ booking, reason: reason.trim(), notify })}
      onClose={onClose}
    >
      {!canChange(booking) && <DeliveryOutcome {...booking} />}
      <ReasonField maxLength={500} />
      <CheckboxField name="notify" label={t("notify")} />
    </FormDialog>
  );
}
