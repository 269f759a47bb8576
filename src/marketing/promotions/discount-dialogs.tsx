// These change the editor's rows; nothing is saved before the promotion is.
import { useTranslation } from "react-i18next";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { getEventCurrencyCodes } from "@/tickets/event-currencies";
import type { TicketType } from "@/tickets/ticket-type";
import { TicketsField } from "@/tickets/TicketPicker";
import { DISCOUNT_TYPES, isAmountKind, type Discount, type PromotionDiscountRow } from "./promotion-form";
import { useSellableTypes } from "./useSellableTypes";

interface DialogProps {
  /** False while one limit counts across all rows. */
  hasOwnLimit: boolean;
  onClose: () => void;
}

const BLANK: Discount & { ticketTypeIDs: string[] } = {
  ticketTypeIDs: [],
  discountType: "percentage",
  percentage: null,
  amounts: {},
  quantityLimit: null,
};

interface AddProps extends DialogProps {
  usedTicketTypeIDs: ReadonlySet<string>;
  onSave: (rows: PromotionDiscountRow[]) => void;
}

export function AddTicketDiscountDialog({ usedTicketTypeIDs, hasOwnLimit, onSave, onClose }: AddProps) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const event = useOpenEvent();
  const types = useSellableTypes(event.id);
  const isOffered = ({ id, active }: TicketType) => active !== false && !usedTicketTypeIDs.has(id);
  const [tickets, tables] = [types.tickets.filter(isOffered), types.tables.filter(isOffered)];
  const allIds = [...tickets, ...tables].map(({ id }) => id);

  return (
    <FormDialog
      title={t("addTicketTitle")}
      draftName={false}
      initialValues={BLANK}
      isSubmitDisabled={isEventCancelled(event)}
      onSubmit={({ ticketTypeIDs, ...discount }) => {
        const chosen = new Set(ticketTypeIDs);
        onSave(allIds.filter((id) => chosen.has(id)).map((ticketTypeID) => ({ ...discount, ticketTypeID })));
      }}
      onClose={onClose}
    >
      <DiscountFields hasOwnLimit={hasOwnLimit} />
      <TicketsField
        name="ticketTypeIDs"
        label={t("appliesTo")}
        allLabel={t(tables.length ? (tickets.length ? "allTicketTypes" : "allTables") : "allTickets")}
        required={t("selectAtLeastOneTicket")}
        eventId={event.id}
        withTables
        filter={isOffered}
      />
    </FormDialog>
  );
}

interface EditProps extends DialogProps {
  title: string;
  row: PromotionDiscountRow;
  onSave: (row: PromotionDiscountRow) => void;
}

export function EditDiscountDialog({ title, row, hasOwnLimit, onSave, onClose }: EditProps) {
  const isCancelled = isEventCancelled(useOpenEvent());
  return (
    <FormDialog
      title={title}
      draftName={false}
      initialValues={row}
      isSubmitDisabled={isCancelled}
      onSubmit={(values) => onSave(values)}
      onClose={onClose}
    >
      <DiscountFields hasOwnLimit={hasOwnLimit} />
    </FormDialog>
  );
}

function DiscountFields({ hasOwnLimit }: { hasOwnLimit: boolean }) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const currencies = getEventCurrencyCodes(useOpenEvent());
  const { discountType } = useForm<Discount>().values;
  const check = (value: number) => value <= 0 && t("positiveNumberHint");
  const options = [...new Set([...DISCOUNT_TYPES, discountType])].map((value) => ({
    value,
    label: t(`types.${value}`, { defaultValue: t("types.amount") }),
  }));
  return (
    <>
      <FieldRow>
        <SelectField name="discountType" label={t("discountType")} options={options} required />
        {discountType === "percentage" && (
          <NumberField name="percentage" label={t("percentage")} decimals={2} max={100} check={check} required />
        )}
        {isAmountKind(discountType) &&
          currencies.map((currency) => (
            <MoneyField
              key={currency}
              name={`amounts.${currency}`}
              label={t(discountType === "price" ? "priceIn" : "amountIn", { currency })}
              currency={currency}
              check={check}
              required
            />
          ))}
      </FieldRow>
      {hasOwnLimit && <NumberField name="quantityLimit" label={t("usesPerCode")} hint={t("limitHint")} min={1} />}
    </>
  );
}
