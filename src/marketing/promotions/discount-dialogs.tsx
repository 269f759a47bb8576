// These change the editor's rows; nothing is saved before the promotion is.
import { useTranslation } from "react-i18next";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import { getEventCurrencyCodes } from "@/tickets/event-currencies";
import type { TicketType } from "@/tickets/ticket-type";
import { TicketsField } from "@/tickets/TicketPicker";
import { useSellableTypes } from "@/tickets/useSellableTypes";
import { BLANK_DISCOUNTS, DISCOUNT_TYPES, isAmountKind, rowsOf, type PromotionDiscountRow } from "./promotion-form";

interface DialogProps {
  /** False while one limit counts across all rows. */
  hasOwnLimit: boolean;
  onClose: () => void;
}

interface AddProps extends DialogProps {
  /**
   * Types that already have a row. The picker leaves them out because the promotion's validation
   * refuses the same type in two rows.
   */
  usedTicketTypeIDs: ReadonlySet<string>;
  /**
   * Takes a list, since one set of discount fields can be applied to several ticket types at once.
   */
  onSave: (rows: PromotionDiscountRow[]) => void;
}

/**
 * The form holds one discount and a list of ticket types, and `rowsOf` makes rows of them only on
 * submit.
 */
export function AddTicketDiscountDialog({ usedTicketTypeIDs, hasOwnLimit, onSave, onClose }: AddProps) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const isCancelled = isEventCancelled(useOpenEvent());
  return (
    <FormDialog
      title={t("addTicketTitle")}
      draftName={false}
      initialValues={BLANK_DISCOUNTS}
      isSubmitDisabled={isCancelled}
      onSubmit={(discounts) => onSave(rowsOf(discounts))}
      onClose={onClose}
    >
      <NewDiscountFields hasOwnLimit={hasOwnLimit} usedTicketTypeIDs={usedTicketTypeIDs} />
    </FormDialog>
  );
}

interface NewDiscountFieldsProps {
  hasOwnLimit: boolean;
  /**
   * When missing, no type counts as used.
   */
  usedTicketTypeIDs?: ReadonlySet<string>;
  /** Where in the form's values the discounts are, such as "first.". */
  under?: string;
}

/**
 * `under` is put in front of each field's name, its dot included, so the same fields work in a
 * dialog of their own and inside a larger form. With "first." the type is kept at
 * `first.discountType`, and with the default at `discountType`.
 */
export function NewDiscountFields({ hasOwnLimit, usedTicketTypeIDs, under = "" }: NewDiscountFieldsProps) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const event = useOpenEvent();
  const types = useSellableTypes(event.id);
  // A type without an `active` value is offered, and only an explicit false rules it out. The
  // picker filters with this same function, so the label for choosing everything agrees with what
  // is listed.
  const isOffered = ({ id, active }: TicketType) => active !== false && !usedTicketTypeIDs?.has(id);
  // These choose that label: tickets and tables together give `allTicketTypes`, tables alone
  // `allTables`, and tickets alone or nothing at all `allTickets`.
  const [hasTickets, hasTables] = [types.tickets.some(isOffered), types.tables.some(isOffered)];
  return (
    <>
      <DiscountFields hasOwnLimit={hasOwnLimit} under={under} />
      <TicketsField
        name={`${under}ticketTypeIDs`}
        label={t("appliesTo")}
        hint={t("appliesToHint")}
        allLabel={t(hasTables ? (hasTickets ? "allTicketTypes" : "allTables") : "allTickets")}
        required={t("selectAtLeastOneTicket")}
        eventId={event.id}
        withEveryType
        filter={isOffered}
      />
    </>
  );
}

interface EditProps extends DialogProps {
  title: string;
  row: PromotionDiscountRow;
  onSave: (row: PromotionDiscountRow) => void;
}

/**
 * Starts from the whole row but shows only the discount's own fields, so the ticket type it
 * applies to can't be changed here.
 */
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

/**
 * Used for new and existing rows alike. It takes its values from the surrounding form through
 * `useField`, so it has to be rendered within one.
 */
function DiscountFields({ hasOwnLimit, under = "" }: { hasOwnLimit: boolean; under?: string }) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const currencies = getEventCurrencyCodes(useOpenEvent());
  // Decides which inputs follow: one for a percentage, one per event currency for the amount
  // kinds, and none for other types.
  const discountType = useField<string>(`${under}discountType`).value;
  // Held as one object so that a change of type can empty all currencies in a single step. Going
  // from "price" to another type, or back to it, clears them, while a change between two other
  // types keeps what was typed.
  const amounts = useField<object>(`${under}amounts`);
  // Refuses 0 as well as negative values. Together with `max` and two decimals, a percentage can
  // run from 0.01 to 100.
  const check = (value: number) => value <= 0 && t("positiveNumberHint");
  // The row's current type is added so that a stored type outside `DISCOUNT_TYPES` still has an
  // option to show, labelled as an amount if it has no text of its own. The set removes the repeat
  // when the type is a known one.
  const options = [...new Set([...DISCOUNT_TYPES, discountType])].map((value) => ({
    value,
    label: t(`types.${value}`, { defaultValue: t("types.amount") }),
  }));
  return (
    <>
      <FieldRow>
        <SelectField
          name={`${under}discountType`}
          label={t("discountType")}
          options={options}
          required
          // 5 pounds off isn't a price of 5 pounds.
          onChange={(chosen) => (chosen === "price") !== (discountType === "price") && amounts.set({})}
        />
        {discountType === "percentage" && (
          <NumberField
            name={`${under}percentage`}
            label={t("percentage")}
            decimals={2}
            max={100}
            check={check}
            required
          />
        )}
        {isAmountKind(discountType) &&
          currencies.map((currency) => (
            <MoneyField
              key={currency}
              name={`${under}amounts.${currency}`}
              label={t(discountType === "price" ? "priceIn" : "amountIn", { currency })}
              currency={currency}
              check={check}
              required
            />
          ))}
      </FieldRow>
      {hasOwnLimit && (
        <NumberField
          name={`${under}quantityLimit`}
          label={t("usesPerCode")}
          hint={t("limitHint")}
          placeholder={t("noLimit")}
          min={1}
        />
      )}
    </>
  );
}
