/*
 * Books a vehicle's arrival, edits its details or moves it to another time, all with one form. The
 * mode decides which fields appear and which of the three actions the submit handler calls. A
 * booking that can't be changed any more shows its outcome instead of accepting a submit.
 */
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { DeliveryDetailsFields } from "@/site/DeliveryDetailsFields";
import { DeliveryOutcome } from "@/site/DeliveryOutcome";
import { draftOfDelivery, useDeliveryTimeLabels } from "@/site/delivery-times";
import { canChange, type ArrivalTime, type Delivery } from "./deliveries";
import type { useOrganisationDeliveryActions } from "./useOrganisationDeliveryActions";

interface BookingDialogProps {
  isOpen: boolean;
  mode: "book" | "edit" | "move";
  /** The one that is changed or moved. */
  booking?: Delivery;
  windows: ArrivalTime[];
  actions: ReturnType<typeof useOrganisationDeliveryActions>;
  onClose: () => void;
}

export function BookingDialog({ mode, booking, windows, actions, onClose }: BookingDialogProps) {
  const { t, windowLabel } = useDeliveryTimeLabels();
  const { book, update, move } = actions;
  const isMove = mode === "move";
  // Can turn true while the dialog is open, as the section passes in the latest state of the
  // booking. Without a booking there is nothing that could be over.
  const isOver = !!booking && !canChange(booking);
  // A move leaves out the time the booking already has: with times 1, 2 and 3 and a booking at 2,
  // the choice is 1 or 3.
  const options = windows
    .filter(({ id }) => !isMove || id !== booking?.window?.id)
    .map((window) => ({ value: window.id, label: windowLabel(window) }));
  return (
    <FormDialog
      size={isMove ? "sm" : undefined}
      title={t(isMove ? "bookings.move" : `bookings.${mode}`)}
      submitLabel={mode === "book" ? t("bookings.bookConfirm") : isMove ? t("page.move") : undefined}
      isSubmitDisabled={isOver}
      initialValues={{ id: booking?.id, version: booking?.version ?? 0, windowId: "", ...draftOfDelivery(booking) }}
      onSubmit={async (values, { saved }) => {
        const { windowId, version } = values;
        const details = draftOfDelivery(values);
        if (!booking) return book({ windowId, details });
        // The version comes from the form and not from the booking prop, which may have been
        // refreshed since the dialog opened.
        const seen = { ...booking, version };
        if (isMove) return move({ booking: seen, windowId });
        // Compares the form with its saved values, so an edit sends just the fields that differ
        // and leaves the others to whoever changed them. With no difference, nothing is sent at
        // all.
        const changes = changesOf(draftOfDelivery(saved), details);
        return Object.keys(changes).length ? update({ booking: seen, changes }) : undefined;
      }}
      onClose={onClose}
    >
      {isOver && <DeliveryOutcome {...booking} />}
      {isMove && booking?.window && <p>{t("bookings.movesFrom", { window: windowLabel(booking.window) })}</p>}
      {mode !== "edit" && (
        <SelectField
          name="windowId"
          label={t(isMove ? "bookings.newWindow" : "bookings.window")}
          required
          options={options}
        />
      )}
      {!isMove && <DeliveryDetailsFields />}
    </FormDialog>
  );
}
