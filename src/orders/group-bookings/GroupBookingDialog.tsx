/*
 * Creates a group booking or edits one that is passed in, with the same form for both. A save goes
 * from the form's values through `submit`, which leaves out the purchaser and the cart if the user
 * did not touch them. If the server answers an edit with 409, the dialog stays open and shows the
 * conflict notice, which can replace the booking that the next save is based on.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { isSame } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import type { Submission } from "@/kernel/form/useFormState";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { termsText } from "./booking-display";
import { CartFields, PurchaserFields } from "./booking-fields";
import { buildGroupBookingFormValues, checkBooking, isSameCart, toGroupBookingInput } from "./booking-form";
import type { BookingValues } from "./booking-form";
import {
  PAYMENT_TERMS,
  saveGroupBooking,
  touchedByBooking,
  type GroupBooking,
  type GroupBookingInput,
} from "./group-booking";
import { GroupBookingConflictNotice } from "./GroupBookingConflictNotice";

interface Props {
  /**
   * Without a booking the dialog creates one, and no draft place is given to the form.
   */
  booking?: GroupBooking;
  onSaved?: (booking: GroupBooking) => void;
  onClose: () => void;
}

export function GroupBookingDialog({ booking: opened, onSaved, onClose }: Props) {
  const { t } = useTranslation("groupBookings");
  const event = useOpenEvent();
  const currency = event.currency?.currency ?? "";
  // Set by the conflict notice and from then on used in place of the booking that the dialog was
  // opened with, for the address, the input and the initial values alike.
  const [latest, setLatest] = useState<GroupBooking>();
  const booking = latest ?? opened;
  /** What the refused changes were made to. */
  const [conflict, setConflict] = useState<BookingValues>();
  const save = useWrite({
    // The missing id of a new booking is what makes this a creation.
    write: (input: GroupBookingInput, attempt) => saveGroupBooking(event.id, booking?.id, input, attempt),
    once: (input) => [event.id, booking, input],
    refreshes: touchedByBooking(event.id),
    success: t(booking ? "form.toast.updated" : "form.toast.created"),
    failure: t("form.toast.error"),
  });

  // `before` holds the values that the form counts as saved, so comparing against it tells what
  // the user has changed.
  async function submit(values: BookingValues, { saved: before, keepEditing }: Submission<BookingValues>) {
    // A new attempt takes away the notice of the last one; another conflict sets it again.
    setConflict(undefined);
    // A colleague may have named another buyer since, or moved the passes to another day, which these would take back.
    const untouched = booking && {
      ...(isSame(values.purchaser, before.purchaser) && { purchaser: undefined }),
      ...(isSameCart(values, before) && { lineItems: undefined, totalPrice: undefined }),
    };
    try {
      // `untouched` has to come last, as its undefined fields replace those of the full input. If
      // only the notes were edited, the purchaser, the line items and the total price all go out
      // as undefined. A new booking has no `untouched` and sends everything.
      const saved = await save({ ...toGroupBookingInput(values, currency, booking), ...untouched });
      onSaved?.(saved);
    } catch (failure) {
      // Only an edit can lose to a colleague's save. Other failures are thrown on to the form.
      if (!booking || failureStatus(failure) !== 409) throw failure;
      claimFailure(failure);
      // This path returns without throwing, just as a successful save does, so the form has to be
      // told that editing goes on.
      keepEditing();
      // The notice needs the values from before the changes, not the ones just refused, to merge
      // both sides.
      setConflict(before);
    }
  }

  return (
    <FormDialog
      size="lg"
      title={t(booking ? "form.editTitle" : "form.createTitle")}
      draftPlace={booking && `group-booking/${booking.id}`}
      initialValues={buildGroupBookingFormValues(booking, currency)}
      validate={(values) =>
        Object.fromEntries(
          Object.entries(checkBooking(values, currency)).map(([name, key]) => [name, t(`form.${key}`)]),
        )
      }
      onSubmit={submit}
      onClose={onClose}
    >
      {booking && conflict && (
        <GroupBookingConflictNotice
          booking={booking}
          currency={currency}
          before={conflict}
          onLatest={setLatest}
          onDone={() => setConflict(undefined)}
        />
      )}
      <TextField name="companyName" label={t("form.company")} isFirst />
      <PurchaserFields event={event} booking={booking} />
      <CartFields eventId={event.id} currency={currency} />
      <FieldRow>
        <SelectField
          name="paymentTerms"
          label={t("form.paymentTerms")}
          options={[...new Set([...PAYMENT_TERMS, booking?.paymentTerms || "net_30"])].map((value) => ({
            value,
            label: termsText(value, t),
          }))}
        />
        <TextField name="poNumber" label={t("form.poNumber")} />
        <TextField name="budgetCode" label={t("form.budgetCode")} />
        <TextField name="costCentre" label={t("form.costCentre")} />
        <TextField name="invoiceNumber" label={t("form.invoiceNumber")} />
      </FieldRow>
      <ToggleField name="requiresApproval" label={t("form.requiresApproval")} hint={t("approvals.rejectMessage")} />
      <TextAreaField name="notes" label={t("form.notes")} />
    </FormDialog>
  );
}
