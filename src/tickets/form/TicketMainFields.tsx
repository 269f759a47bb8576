/*
 * Lays out the fields that a ticket or table type needs first: name, price, quantity and seat map.
 * Tickets then get sliding-scale and time-slot settings, and tables get guest limits and prices.
 * What the shared inputs are called and whether prices can be edited is worked out once at the top
 * from the form's values and the context. The inputs themselves read and write the form by name.
 */
import { FigureTextField } from "@/kernel/form/FigureInput";
import { Callout } from "@/kit/status/Callout";
import { ticketFormWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { TextField } from "@/kit/form/TextField";
import { FieldRow } from "@/kit/form/Field";
import type { TicketKind } from "../ticket-type";
import { SeatMapField } from "./SeatMapField";
import { SlidingScaleFields } from "./SlidingScaleFields";
import { arePricesFixed, type TicketFormContext } from "./ticket-form-context";
import { quantityField } from "./ticket-payload";
import { TimeSlotFields } from "./TimeSlotFields";
import { useTicketFields } from "./useTicketFields";

export interface SectionProps {
  kind: TicketKind;
  context: TicketFormContext;
}

/**
 * These anchors mark the name and the price row for the form's walkthrough.
 */
const { anchors } = ticketFormWalkthrough;

interface MainFieldsProps extends SectionProps {
  /** The type is saved, and has no seat map. */
  isWithoutSeatMap: boolean;
}

export function TicketMainFields({ kind, context, isWithoutSeatMap }: MainFieldsProps) {
  const { t, values } = useTicketFields(kind);
  const isTicket = kind === "ticket";
  // The name of the form value that holds the quantity, used directly as the input's name. "stock"
  // also switches the label and the hint.
  const quantity = quantityField(values, { kind, inventoryMode: context.inventoryMode });
  // Locks the price inputs together, those in additional currencies and the guest prices included.
  const isPriceFixed = arePricesFixed(values, context);
  // Tables never count as deposits here, whatever the context or the flag says.
  const isDeposit = isTicket && (context.fundlarkEnabled || values.flagRefundedUponCheckIn);
  const priceLabel = isTicket ? "common:price" : "tickets.pricePerTable";
  // A fixed price comes first: a deposit whose price is fixed shows the hint about that, not the
  // one about deposits.
  const priceHint = isPriceFixed ? "tickets.priceFixed" : isDeposit ? "tickets.priceIsDeposit" : "tickets.priceHint";
  // Used only where the quantity is not "stock"; with time slots the number is explained as one
  // per slot.
  const quantityHint = values.flagTicketHasTimeSlots ? "tickets.perSlotHint" : "tickets.maxNumberOfSalesHint";

  // Additional prices are bound by position but keyed by currency, so the second one writes to
  // currencies.1.faceValue. Unlike the main price, they may stay empty. A sliding scale changes
  // only the main price's label, to a suggested price.
  return (
    <>
      {isTicket && context.fundlarkEnabled && <Callout>{t("tickets.fundlarkEnabledForEvent")}</Callout>}
      <div data-walkthrough={anchors.name}>
        <TextField
          name="displayName"
          label={t("common:name")}
          placeholder={t(isTicket ? "tickets.namePlaceholder" : "tickets.tableNamePlaceholder")}
          required
          isFirst
        />
      </div>
      <FieldRow data-walkthrough={anchors.price}>
        <FigureTextField
          name="faceValue"
          label={t(values.flagSlidingScale ? "tickets.suggestedPrice" : priceLabel)}
          hint={t(priceHint)}
          currency={values.selectedCurrency}
          disabled={isPriceFixed}
          required
        />
        <FigureTextField
          name={quantity}
          label={t(quantity === "stock" ? "addons.stock" : "tickets.maxNumberOfSales")}
          hint={t(quantity === "stock" ? "tickets.stockHint" : quantityHint)}
          required
        />
        {values.currencies.map(({ currency }, index) => (
          <FigureTextField
            key={currency}
            name={`currencies.${index}.faceValue`}
            label={t("tickets.priceIn", { currency })}
            currency={currency}
            disabled={isPriceFixed}
          />
        ))}
      </FieldRow>
      <SeatMapField eventId={context.eventId} wasWithout={isWithoutSeatMap} />
      {isTicket ? (
        <>
          <SlidingScaleFields />
          <TimeSlotFields context={context} />
        </>
      ) : (
        <TableFields isPriceFixed={isPriceFixed} />
      )}
    </>
  );
}

/**
 * The fields for tables alone. A guest price is entered per currency by the same positions as the
 * table's price, so currencies.0 holds both faceValue and guestPrice.
 */
function TableFields({ isPriceFixed }: { isPriceFixed: boolean }) {
  const { t, values } = useTicketFields("table");
  const guestPrice = t("tickets.pricePerAdditionalGuestAfterMinimum");
  // Only the maximum number of guests is required. The seats input shows that maximum as its
  // placeholder, which displays the number without storing it as a value; the same goes for the
  // 100 in the deposit percentage.
  return (
    <FieldRow>
      <FigureTextField name="minGuests" label={t("tickets.minimumGuestsPerReservation")} />
      <FigureTextField name="maxGuests" label={t("tickets.maximumGuestsPerReservation")} required />
      <FigureTextField
        name="guestPrice"
        label={guestPrice}
        currency={values.selectedGuestPriceCurrency}
        disabled={isPriceFixed}
      />
      {values.currencies.map(({ currency }, index) => (
        <FigureTextField
          key={currency}
          name={`currencies.${index}.guestPrice`}
          label={t("tickets.guestPriceIn", { currency })}
          currency={currency}
          disabled={isPriceFixed}
        />
      ))}
      <FigureTextField
        name="depositPercent"
        label={t("tickets.onlineDepositPercentage")}
        placeholder="100"
        endIcon="%"
      />
      <FigureTextField name="seats" label={t("tickets.seatsAtTable")} placeholder={values.maxGuests} />
    </FieldRow>
  );
}
