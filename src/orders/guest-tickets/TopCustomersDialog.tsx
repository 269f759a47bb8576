/*
 * Issues the same guest tickets to a brand's top customers, or to everybody who has opted in. For
 * top customers the recipients aren't stored: they are derived from the loaded customers, the
 * default ticket and the exceptions by customer, and the same derivation serves the list, the
 * validation, the stock warning and the upload. For opt-ins no list exists here, so just the type
 * and the quantity are sent. A change of the number chosen loads another set of customers while
 * the exceptions stay in the form.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { FormDialog } from "@/kernel/form/FormDialog";
import { readPages } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Field, FieldRow } from "@/kit/form/Field";
import { MultiSelectField, SelectField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { isValidEmail } from "@/kit/values/email-address";
import { issuedBefore } from "@/tickets/issued-before";
import { brandCustomersQuery } from "../brand-customers.service";
import { Shortages, TypeAndQuantity } from "./guest-fields";
import { listItems, type GuestRecipient } from "./guest-form";
import { addOnOptions, computeStockStatus, typesOf, type GuestInventory } from "./guest-inventory";
import { allIssuedGuestTicketsQuery, guestOf, issueToOptIns, uploadGuestTickets } from "./guest-ticket-service";
import { withLastIssuedQuery, type IssuedGuestTicket } from "./guest-ticket-service";
import { GuestList } from "./GuestList";
import { WithInventory } from "./WithInventory";

/**
 * Strings, because they are the values of a select; they become numbers for the query and for
 * their labels.
 */
const COUNTS = ["5", "10", "50", "100", "1000", "5000"];
/**
 * Shares the select with the counts. Number("all") is NaN, so the customer query has to stay
 * disabled while this is chosen.
 */
const OPTED_IN = "all";

/**
 * The count is part of the key, so the top 5 and the top 50 are cached apart.
 */
function topCustomersQuery(brandId: string, count: number) {
  const customers = brandCustomersQuery(brandId);
  return queryOptions({
    queryKey: [...customers.key, "top", count],
    queryFn: ({ signal }) => readPages(customers, signal, count),
  });
}

/**
 * The customer id ties a row in the list back to its entry in exceptions.
 */
type TopGuest = GuestRecipient & { customerId: string };

/**
 * The casts widen the types: the quantity may be emptied to null, and the empty collections may be
 * filled.
 */
const BLANK = {
  defaultTicketTypeID: "",
  defaultTicketQuantity: 1 as number | null,
  defaultAddOns: [] as string[],
  quantityTopCustomers: "5",
  /** By customer: those who get something of their own, and with null those who get nothing. */
  exceptions: {} as Record<string, TopGuest | null>,
};
type Values = typeof BLANK;

interface TopCustomersDialogProps {
  event: Event;
  onClose: () => void;
}

/** Guest tickets for the brand's best customers, or for all who have opted in. */
export function TopCustomersDialog({ event, onClose }: TopCustomersDialogProps) {
  const { t } = useTranslation("events");
  const title = t("guestTickets.sendToTopCustomers", { brand: event.owner.displayName });
  return (
    <WithInventory eventId={event.id} title={title} onClose={onClose}>
      {(inventory) => <TopCustomersForm {...{ event, inventory, title, onClose }} />}
    </WithInventory>
  );
}

function TopCustomersForm(props: TopCustomersDialogProps & { inventory: GuestInventory; title: string }) {
  const { event, inventory, title, onClose } = props;
  const { t } = useTranslation("events");
  const format = useFormat();
  // Kept beside the form value because the query runs outside the form's render function. Both
  // start from BLANK, and the select's onChange keeps them in step.
  const [count, setCount] = useState(BLANK.quantityTopCustomers);
  const isOptIn = count === OPTED_IN;
  const customers = useQuery({ ...topCustomersQuery(event.owner.id, Number(count)), enabled: !isOptIn });

  // Runs on every render, so a new default type reaches every customer without an exception at
  // once, while those with one keep their own.
  const recipientsOf = (values: Values): TopGuest[] =>
    (customers.data ?? []).flatMap(({ id: customerId, firstName, lastName, email }) => {
      const own = values.exceptions[customerId];
      // Undefined means no exception and falls through to the defaults. Null becomes an empty
      // array, which flatMap drops: of customers a, b and c with exceptions { b: null }, a and c
      // remain.
      if (own !== undefined) return own ?? [];
      const tickets = { ticketTypeID: values.defaultTicketTypeID, quantity: values.defaultTicketQuantity ?? 0 };
      const extras = { ticketAddOns: values.defaultAddOns, notes: "", tags: [] };
      return { customerId, first_name: firstName, last_name: lastName, email, ...tickets, ...extras };
    });

  // Opt-ins have no list to check. Otherwise an empty list or the first customer without a full
  // name or a valid email blocks the submit, and the message hangs on exceptions because that is
  // the field around the list.
  function validate(values: Values) {
    if (isOptIn) return undefined;
    const recipients = recipientsOf(values);
    const lacking = recipients.find((each) => !each.first_name || !each.last_name || !isValidEmail(each.email));
    // The email names the customer best; if it is missing, whatever there is of the name stands
    // in.
    const name = lacking && (lacking.email || `${lacking.first_name} ${lacking.last_name}`);
    return {
      exceptions: recipients.length
        ? lacking && t("guestTickets.incompleteCustomer", { name })
        : t("invitation.noRecipientsAdded"),
    };
  }

  const { data: issued = [] } = useQuery(allIssuedGuestTicketsQuery(event.id));
  /** Only the server knows who has opted in. */
  const issuedTo = (values: Values, now: IssuedGuestTicket[]) =>
    isOptIn ? now.length : issuedBefore(recipientsOf(values), guestOf, now);
  const send = useWrite({
    async write(values: Values, attempt) {
      // A colleague may have issued the same since.
      await checkUnchanged(withLastIssuedQuery(event.id, issued), issued, (now) => [issuedTo(values, now)]);
      // An emptied quantity goes out as 0. Default add-ons and exceptions play no part for
      // opt-ins.
      const tickets = { ticketTypeID: values.defaultTicketTypeID, quantity: values.defaultTicketQuantity ?? 0 };
      return isOptIn
        ? issueToOptIns(event.id, tickets, attempt)
        : uploadGuestTickets(event.id, { items: listItems(recipientsOf(values)), fromTopCustomers: true }, attempt);
    },
    // The third value follows the issued list: its whole length for opt-ins, otherwise what
    // issuedBefore finds for these recipients.
    once: (values) => [event.id, values, issuedTo(values, issued)],
    refreshes: { eventId: event.id },
    success: t("guestTickets.csvUploadedSuccess"),
  });

  const addOns = addOnOptions(inventory);
  return (
    <FormDialog
      title={isOptIn ? t("guestTickets.sendToOptInCustomers") : title}
      size="lg"
      submitLabel={t("guestTickets.issueTickets")}
      isSubmitDisabled={!isOptIn && !customers.data}
      draftName={false}
      initialValues={BLANK}
      validate={validate}
      onSubmit={send}
      onClose={onClose}
    >
      {({ values, patch }) => {
        const recipients = recipientsOf(values);
        // A shortage shows a warning here but doesn't block, as validate doesn't look at the
        // stock.
        const shortages = computeStockStatus(listItems(recipients), inventory);
        return (
          <>
            <TypeAndQuantity
              eventId={event.id}
              types={typesOf(inventory)}
              tables={inventory.tables}
              names={{ type: "defaultTicketTypeID", quantity: "defaultTicketQuantity" }}
              quantityLabel={t("ticket.ticketTableQuantity")}
            />
            <FieldRow>
              <SelectField
                name="quantityTopCustomers"
                id="quantityTopCustomers"
                label={t("ticket.topCustomersQuantity")}
                options={[
                  ...COUNTS.map((value) => ({ value, label: format.number(Number(value)) })),
                  { value: OPTED_IN, label: t("common:all"), disabled: !event.flagAllowGuestTicketsByOptIns },
                ]}
                onChange={setCount}
              />
              {!isOptIn && addOns.length > 0 && (
                <MultiSelectField name="defaultAddOns" label={t("importGuests.fieldAddOns")} options={addOns} />
              )}
            </FieldRow>
            {shortages.length > 0 && (
              <Callout iconName="warning">
                <Shortages shortages={shortages} />
              </Callout>
            )}
            {isOptIn ? (
              <Callout>{t("guestTickets.optInHint", { brand: event.owner.displayName })}</Callout>
            ) : (
              <Field name="exceptions">
                {() => (
                  <LoadState of={customers}>
                    {() => (
                      <GuestList
                        {...{ event, inventory, recipients }}
                        onChange={({ customerId }, after) =>
                          patch({ exceptions: { ...values.exceptions, [customerId]: after } })
                        }
                        onRemove={(guests) => {
                          // Removed customers are marked with null instead of being deleted, since
                          // a missing key would bring them back with the defaults. Spread last,
                          // the null also replaces an exception made earlier.
                          const removed = Object.fromEntries(guests.map(({ customerId }) => [customerId, null]));
                          patch({ exceptions: { ...values.exceptions, ...removed } });
                        }}
                      />
                    )}
                  </LoadState>
                )}
              </Field>
            )}
          </>
        );
      }}
    </FormDialog>
  );
}
