/*
 * Renders the purchaser and cart parts of the booking form. The fields bind to the surrounding
 * form by path, such as `purchaser.email` or a line's `at` followed by `.quantity`, and the
 * components read the same values through `useForm` to decide what to show. Picking a ticket or an
 * add-on writes the whole line at once, so its id and name change together. The lump sum toggle
 * switches the cart between a unit price on the lines and one total price.
 */
import { useTranslation } from "react-i18next";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useFormat } from "@/kernel/format/useFormat";
import { SearchField, type OptionSource, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, PhoneField, RadioField, SelectField, ToggleField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Select } from "@/kit/select/Select";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { isValidEmail } from "@/kit/values/email-address";
import { useEventAddonsQuery } from "@/tickets/inventory-queries";
import type { Event } from "@/kernel/events/event";
import { ticketLabel } from "@/tickets/slot-groups";
import { TicketPicker } from "@/tickets/TicketPicker";
import { customerSearchKey, searchCustomers } from "../brand-customers.service";
import { addOnOptionsOf, UnpricedLines } from "./booking-display";
import { cartTotalOf, EMPTY_LINE, type BookingValues, type CartLine } from "./booking-form";
import type { GroupBooking } from "./group-booking";

/**
 * An empty name or email is dropped before joining, so the label has no stray separator.
 */
const customerOption = (id: string, { name, email }: { name: string; email: string }): SearchOption => ({
  value: id,
  label: [name, email].filter(Boolean).join(" · "),
});

/**
 * The key holds the brand, which keeps the results of one brand apart from those of another.
 */
const customerSource = (brandId: string): OptionSource<SearchOption> => ({
  key: customerSearchKey(brandId),
  async search(text) {
    // Texts of 0 or 1 characters give an empty list without a request.
    const hits = text.length < 2 ? [] : await searchCustomers(brandId, text);
    // `hasMore: false` tells the picker that there is no further page to ask for, so a user
    // narrows the text instead.
    return { options: hits.map((hit) => customerOption(hit.id, hit)), hasMore: false };
  },
});

/**
 * The choice between a new and an existing customer is hidden only when CRM access is exactly
 * false and there is no booking; an unknown value counts as access. A saved booking shows the
 * choice regardless, since it may open on an existing customer. Its purchaser is passed as
 * `known`, which gives the picker a label for the stored id before a search has been made.
 */
export function PurchaserFields({ event, booking }: { event: Event; booking?: GroupBooking }) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "form" });
  // `mode` decides which fields are mounted. The values of both modes live side by side in the
  // form, and `purchaserInputOf` later reads just those of the chosen mode.
  const { purchaser } = useForm<BookingValues>().values;
  return (
    <>
      {(event.self?.hasBrandCrmAccess !== false || booking) && (
        <RadioField
          name="purchaser.mode"
          label={t("purchaser")}
          options={[
            { value: "new", label: t("newCustomer") },
            { value: "existing", label: t("existingCustomer") },
          ]}
        />
      )}
      {purchaser.mode === "existing" ? (
        <SearchField
          name="purchaser.customerId"
          label={t("customer")}
          placeholder={t("searchCustomer")}
          source={customerSource(event.owner.id)}
          known={booking?.purchaser ? [customerOption(booking.customerId, booking.purchaser)] : []}
          required
        />
      ) : (
        <FieldRow>
          <TextField name="purchaser.firstName" label={t("firstName")} required />
          <TextField name="purchaser.lastName" label={t("lastName")} />
          <TextField
            name="purchaser.email"
            label={t("email")}
            inputMode="email"
            required
            check={(email) => !isValidEmail(email.trim()) && t("errors.email")}
          />
          <PhoneField name="purchaser.phone" label={t("phone")} />
        </FieldRow>
      )}
    </>
  );
}

interface CartProps {
  eventId: string;
  /** "" where the event has none yet. */
  currency: string;
}

/**
 * The ISO 4217 code for "no currency". It stands in for "" so that the money fields still get a
 * currency code; `checkBooking` then refuses a price while the real currency is empty.
 */
const NO_CURRENCY = "XXX";

/**
 * The running total is shown only without a lump sum, because with one the total is what the user
 * types. `UnpricedLines` gets the live values, so its warning follows each edit.
 */
export function CartFields({ eventId, currency }: CartProps) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "form" });
  const format = useFormat();
  const { values } = useForm<BookingValues>();
  return (
    <>
      <RowsField name="lineItems" label={t("cart.title")} newRow={EMPTY_LINE} addLabel={t("cart.addLine")}>
        {(at, line) => <GroupBookingCartLine {...{ at, line, eventId, currency }} />}
      </RowsField>
      <ToggleField name="lumpSum" label={t("lumpSum")}>
        <MoneyField
          name="totalPrice"
          label={t("totalPrice")}
          currency={currency || NO_CURRENCY}
          required={t("errors.totalPrice")}
        />
      </ToggleField>
      <UnpricedLines of={values} />
      {!values.lumpSum && (
        <p className="tw:flex tw:justify-between tw:border-y tw:border-line tw:py-2 tw:font-medium">
          <span>{t("totalPrice")}</span>
          <span className="tw:tabular-nums">{format.money(cartTotalOf(values), currency)}</span>
        </p>
      )}
    </>
  );
}

/**
 * `at` is the path of this row in the form, and `line` its current value. Changing the type starts
 * from `EMPTY_LINE` and keeps just the quantity, because the chosen id, name and price belong to
 * the other kind of item. Choosing the same type again changes nothing, so the selection survives.
 */
function GroupBookingCartLine({ at, line, eventId, currency }: CartProps & { at: string; line: CartLine }) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "form.cart" });
  const { values, set } = useForm<BookingValues>();
  // Replaces the id and name but keeps the type, quantity and price. The defaults matter when a
  // picker is cleared: the undefined arguments become "", which `checkBooking` treats as not
  // chosen.
  const choose = (referenceId = "", itemName = "") => set(at, { ...line, referenceId, itemName });
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-3 tw:sm:grid-cols-2">
      <SelectField
        name={`${at}.itemType`}
        label={t("typeLabel")}
        options={[
          { value: "ticket", label: t("typeTicket") },
          { value: "addon", label: t("typeAddon") },
        ]}
        onChange={(itemType) =>
          itemType !== line.itemType && set(at, { ...EMPTY_LINE, itemType, quantity: line.quantity })
        }
      />
      <Field name={`${at}.referenceId`} label={t(line.itemType === "ticket" ? "typeTicket" : "typeAddon")}>
        {({ id }) =>
          line.itemType === "ticket" ? (
            <TicketPicker
              id={id}
              eventId={eventId}
              placeholder={t("chooseTicket")}
              value={line.referenceId}
              onChange={(referenceId, type) => choose(referenceId, type && ticketLabel(type))}
            />
          ) : (
            <AddOnSelect id={id} eventId={eventId} value={line.referenceId} onChange={choose} />
          )
        }
      </Field>
      <NumberField name={`${at}.quantity`} label={t("quantity")} min={1} />
      {!values.lumpSum && (
        <MoneyField name={`${at}.unitPrice`} label={t("unitPrice", { currency })} currency={currency || NO_CURRENCY} />
      )}
    </div>
  );
}

interface AddOnSelectProps {
  id: string;
  eventId: string;
  value: string;
  /**
   * Called without values when the selection is cleared.
   */
  onChange: (id?: string, name?: string) => void;
}

function AddOnSelect({ id, eventId, value, onChange }: AddOnSelectProps) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "form.cart" });
  const addOns = useEventAddonsQuery(eventId);
  // An id that isn't among the options, as while they load, gives the select a null value; the
  // line in the form keeps its id.
  const options = addOnOptionsOf(addOns.data);
  // The retry panel takes the place of the select, so a failed load can't be mistaken for an event
  // without add-ons.
  if (addOns.isLoadingError) return <RetryPanel onRetry={addOns.refetch} />;
  return (
    <Select
      id={id}
      isDropdownSearchable
      isLoading={addOns.isPending}
      placeholder={t("chooseAddon")}
      options={options}
      value={options.find((option) => option.value === value) ?? null}
      onChange={(option) => onChange(option?.value, option?.name)}
    />
  );
}
