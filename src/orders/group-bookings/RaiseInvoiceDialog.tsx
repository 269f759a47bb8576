/*
 * Shows what a group booking will be billed for and raises its invoice on submit. The counts and
 * the total come from the `booking` prop, while the form itself holds just `send` and `dueDate`.
 * Without a total above zero the fields give way to a warning and submitting is disabled. On
 * submit the booking is first checked for changes, and the invoice is posted after that.
 */
import { useTranslation } from "react-i18next";
import { beginsBefore, dayAt } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { DateField, ToggleField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { useVisits } from "@/tickets/useVisits";
import { priceText, UnpricedLines } from "./booking-display";
import { buildGroupBookingFormValues } from "./booking-form";
import { addOnCountOf, checkBill, raiseInvoice, termDaysOf, type GroupBooking } from "./group-booking";

export function RaiseInvoiceDialog({ booking, onClose }: { booking: GroupBooking; onClose: () => void }) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "invoice" });
  // The warning about a due date after the event borrows its text from the bulk invoices, so a
  // change to that text shows here too.
  const { t: ofInvoices } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const visit = useVisits(useOpenEvent())(booking.lineItems.map(({ referenceId }) => referenceId));
  const format = useFormat();
  const raise = useWrite({
    // `dueDate` is "" while the user has picked no day.
    async write({ send, dueDate }: { send: boolean; dueDate: string }, attempt) {
      // This has to be awaited before the post: if it rejects, `raiseInvoice` isn't reached and
      // nothing is billed.
      await checkBill(booking);
      // The empty text becomes null, which is how `raiseInvoice` takes a missing due date.
      return raiseInvoice(booking, { send, dueDate: dueDate || null }, attempt);
    },
    refreshes: { eventId: booking.eventId },
    success: (_, { send }) => t(send ? "toast.sent" : "toast.raised"),
    failure: t("toast.error"),
  });
  // The total is a decimal text. "" and "0.00" both become 0, and a text that is no number becomes
  // NaN, so all of these count as not priced.
  const isPriced = Number(booking.totalAmount) > 0;
  const addOns = addOnCountOf(booking);
  return (
    <FormDialog
      title={t("title")}
      submitLabel={t("submit")}
      isSubmitDisabled={!isPriced}
      draftName={false}
      initialValues={{ send: true, dueDate: "" }}
      onSubmit={raise}
      onClose={onClose}
    >
      {({ values: { dueDate } }) => (
        <>
          <p className="tw:text-ink-soft">{t("intro")}</p>
          <DefinitionList layout="rows">
            <DefinitionItem label={t("summary.company")}>{booking.companyName || null}</DefinitionItem>
            <DefinitionItem label={t("summary.tickets")}>{format.number(booking.seats)}</DefinitionItem>
            {addOns > 0 && <DefinitionItem label={t("summary.addons")}>{format.number(addOns)}</DefinitionItem>}
            <DefinitionItem label={t("summary.total")}>
              {priceText(format, booking.totalAmount, booking.totalCurrency)}
            </DefinitionItem>
          </DefinitionList>
          {isPriced ? (
            <>
              <UnpricedLines of={buildGroupBookingFormValues(booking, booking.totalCurrency)} />
              <DateField
                name="dueDate"
                label={t("dueDate")}
                hint={t("dueDateHint")}
                placeholder={t("dueDatePlaceholder")}
              />
              {beginsBefore(visit, dueDate || dayAt(visit.timezone, -termDaysOf(booking))) && (
                <Callout iconName="warning">{ofInvoices("dueAfterEvent")}</Callout>
              )}
              <ToggleField name="send" label={t("sendNow")} hint={t("sendNowHint")} />
            </>
          ) : (
            <Callout iconName="warning">{t("missingPricing")}</Callout>
          )}
        </>
      )}
    </FormDialog>
  );
}
