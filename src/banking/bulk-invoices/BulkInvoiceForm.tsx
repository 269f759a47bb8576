/*
 * Draws the form for a bulk invoice of the open event and carries its values to the server.
 * Submitting first creates the invoice or merges the changes into a freshly read draft, and then,
 * if asked to, sends it as a second request. A failed save stops there, while a failed send still
 * leads to the invoice's page, with the reason handed over in the navigation state. The event's
 * catalogue feeds the lines, totals and tax, but the form can be used without it. An invoice that
 * is no longer a draft is shown locked.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { failureMessage } from "@/kernel/api/failures";
import { contentOf, parse, record, text } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { beginsBefore, isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { collisionWith, isSame, layOver, type Undivided } from "@/kernel/form/form-values";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useGoOn, useIsHere } from "@/kernel/lists/useGoOn";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { FieldRow } from "@/kit/form/Field";
import { DateField, TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { useVisits } from "@/tickets/useVisits";
import { availableItemsQuery, BulkInvoiceAvailableItems, invoicesAddress, invoicesPath } from "./bulk-invoice";
import { bulkInvoiceQuery, sendBulkInvoice, type BulkInvoice } from "./bulk-invoice";
import { InvoiceTotals } from "./invoice-display";
import { bodyOf, checkInvoice, formTotalsOf, NEW_LINE, newValues, valuesOf } from "./invoice-form";
import type { InvoiceValues } from "./invoice-form";
import { InvoiceLineFields } from "./InvoiceLineFields";
import { isAwayFrom } from "../sca";
import { useBrandWrite } from "../requests/useBrandWrite";

/**
 * The catalogue as read from an empty answer. It stands in until the real one has arrived, also
 * after a failed load, so the code below needs no check for a missing catalogue.
 */
const NOTHING_ON_OFFER = parse(BulkInvoiceAvailableItems, {});
const Created = record({ id: text });

/** One person's name never goes out with another's address. */
const UNDIVIDED: Undivided<InvoiceValues> = [["customer_email", "customer_name", "customer_company"]];

/**
 * `saved` is the state that the typed `values` started from. The write needs both to tell this
 * person's changes from those made meanwhile by somebody else.
 */
interface Save extends Record<"values" | "saved", InvoiceValues> {
  /** A saved draft, which goes out right afterwards. */
  isNextSent: boolean;
}

/** Changes the draft that it is given, else creates one. Either way it ends on the invoice's page. */
export function BulkInvoiceForm({ invoice }: { invoice?: BulkInvoice }) {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const { t: common } = useTranslation();
  const goOn = useGoOn();
  const isHere = useIsHere();
  const event = useOpenEvent();
  const visitOf = useVisits(event);
  const { id: eventId, owner, currency: eventCurrency } = event;
  const offer = useQuery(availableItemsQuery(eventId));
  const catalogue = offer.data ?? NOTHING_ON_OFFER;
  // The event's currency is the default for the form's values; USD applies where the event names
  // none.
  const currency = eventCurrency?.currency || "USD";

  const save = useBrandWrite({
    brandId: owner.id,
    // Resolves to the invoice's id for a new invoice and a changed one alike, which `submit` needs
    // for sending and for the address it goes to.
    async write({ values, saved, isNextSent }: Save, attempt) {
      if (!invoice) {
        // The tax is put in at the moment of writing, as the typed values may date from before the
        // catalogue came.
        const body = bodyOf(taxed(values), catalogue);
        return parse(Created, contentOf((await apiClient.post(invoicesPath(eventId), body, attempt)).data)).id;
      }
      // A stale time of zero makes the query client ask the server even if the invoice is cached,
      // since the merge is worth nothing against an old copy.
      const now = await queryClient.fetchQuery({ ...bulkInvoiceQuery(eventId, invoice.id), staleTime: 0 });
      const theirs = valuesOf(now, currency);
      // Lays what was changed here over the invoice as it now stands. The currency is taken out,
      // so an update never sends one.
      const { currency: _, ...changed } = bodyOf(layOver(theirs, saved, values, undefined, UNDIVIDED), catalogue);
      // The same body built from the form alone, without its currency too, so that the two can be
      // compared.
      const { currency: _own, ...read } = bodyOf(values, catalogue);
      // A bill goes out as its sender has read it.
      if (isNextSent && !isSame(changed, read)) throw collisionWith(theirs);
      // Reached by a plain save even when the merge brought in somebody else's changes; only a
      // save that is to be followed by sending refuses those. If a colleague made a quantity 3
      // where this form still shows 2, the draft can be saved, but not saved and sent in one go.
      await apiClient.put(invoicesPath(eventId, invoice.id), changed, attempt);
      return invoice.id;
    },
    once: invoice ? undefined : ({ values }) => [eventId, values],
    refreshes: { path: invoicesPath(eventId) },
    failure: t("saveFailed"),
  });
  // Kept apart from `save`, with its own messages, because the draft is already stored when
  // sending fails.
  const send = useBrandWrite({
    brandId: owner.id,
    isLetter: true,
    write: (invoiceId: string, attempt) => sendBulkInvoice(eventId, invoiceId, attempt),
    refreshes: { eventId },
    success: t("sent"),
    failure: t("trySendingAgain"),
  });

  // Runs in a fixed order: save, send if asked to, check that the person is still with this brand,
  // then move on.
  async function submit(values: InvoiceValues, { saved, intent }: { saved: InvoiceValues; intent?: string }) {
    // A rejected save leaves this function here, so nothing is sent and the form stays open.
    const invoiceId = await save({ values, saved, isNextSent: !!invoice && intent === "send" });
    let whyNotSent: string | undefined;
    // The failure is caught so that the navigation below still takes place. Staying on the form
    // would suggest that the draft hadn't been saved.
    if (intent === "send")
      await send(invoiceId).catch((failure: unknown) => {
        // The invoice's page says so, and a toast to whoever has gone elsewhere.
        if (isHere()) whyNotSent = claimFailure(failure) ?? failureMessage(failure);
      });
    // Both requests take time. Whoever has changed to another brand meanwhile gets neither the
    // toast nor the navigation.
    if (isAwayFrom(owner.id)) return;
    // Sending has messages of its own, so "saved" is told just for a plain save.
    if (intent !== "send") showToast(t("saved"));
    // An empty id would give no invoice's address, so the list is opened instead.
    const to = invoiceId ? invoicesAddress(eventId, invoiceId) : invoicesAddress(eventId);
    // Replaces the form in the history, so Back doesn't return to it. BulkInvoiceViewPage reads
    // `whyNotSent` from this state.
    await goOn(to, { replace: true, state: { confirmedNavigation: true, whyNotSent } });
  }

  // Computed anew on each render, so for a new invoice the tax in it follows the catalogue once
  // that has loaded.
  const initialValues = invoice ? valuesOf(invoice, currency) : newValues(currency, catalogue);
  /** A new invoice that was begun while the catalogue was out of reach gets the event's tax all the same. */
  function taxed(values: InvoiceValues): InvoiceValues {
    // Overwrites the three tax fields whatever `values` holds. The totals on screen go through the
    // same step, so they agree with what a new invoice sends.
    const { tax_name, tax_rate, tax_class_id } = initialValues;
    return { ...values, tax_name, tax_rate, tax_class_id };
  }

  // Waits for the first attempt only. A retry after a failure makes the query pending again, and
  // without the second test the form would be unmounted and what was typed lost.
  if (offer.isPending && !offer.isFetched) return <LoadingPanel rows={6} />;
  // Disables the fields and both saving buttons. A new invoice has no status and is never locked.
  const isLocked = !!invoice && invoice.status !== "draft";
  return (
    <Form
      initialValues={initialValues}
      draftPlace={invoice && invoicesPath(eventId, invoice.id)}
      undivided={UNDIVIDED}
      validate={(values) => checkInvoice(values, t)}
      onSubmit={submit}
    >
      {({ values, submit: submitFor, isDirty, isSubmitting }) => (
        <>
          {isLocked && !isSubmitting && <Callout iconName="info">{t("notADraft")}</Callout>}
          <fieldset disabled={isLocked} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
            <Card title={t("customer")}>
              <FieldRow>
                <TextField
                  name="customer_email"
                  id="scroll-to-customer-email"
                  type="email"
                  label={t("email")}
                  required
                  isFirst={!invoice}
                />
                <TextField name="customer_name" id="scroll-to-customer-name" label={t("name")} required />
                <TextField name="customer_company" label={t("company")} />
              </FieldRow>
            </Card>
            <Card id="scroll-to-items" title={t("items")} contentClassName="tw:flex tw:flex-col tw:gap-4">
              {!offer.data && (
                <Callout role="alert" iconName="error-circle">
                  <p>{t("unableToLoadItems")}</p>
                  <Button
                    variant="tertiary"
                    size="xs"
                    fitContent
                    isLoading={offer.isFetching}
                    onClick={() => void offer.refetch()}
                  >
                    {common("tryAgain")}
                  </Button>
                </Callout>
              )}
              <RowsField name="items" newRow={NEW_LINE} addLabel={t("addItem")}>
                {(_, line, index) => <InvoiceLineFields {...{ line, index, catalogue }} currency={values.currency} />}
              </RowsField>
              <InvoiceTotals
                totals={formTotalsOf(taxed(values), catalogue)}
                tax={{ name: initialValues.tax_name, rate: initialValues.tax_rate }}
                currency={values.currency}
              />
            </Card>
            <Card title={t("details")} contentClassName="tw:flex tw:flex-col tw:gap-4">
              <FieldRow>
                <DateField name="due_date" label={t("dueDate")} />
              </FieldRow>
              {beginsBefore(visitOf(values.items.map(({ id }) => id)), values.due_date) && (
                <Callout iconName="warning">{t("dueAfterEvent")}</Callout>
              )}
              <TextAreaField name="description" label={common("description")} rows={2} />
              <TextAreaField name="notes" label={common("notes")} rows={2} />
            </Card>
          </fieldset>
          <FormFailure />
          <div className="tw:flex tw:flex-wrap tw:justify-end tw:gap-2">
            <Button
              as={Link}
              variant="ghost"
              to={invoice ? invoicesAddress(eventId, invoice.id) : invoicesAddress(eventId)}
            >
              {common("cancel")}
            </Button>
            {invoice && !isEventCancelled(event) && (
              <Button
                data-confirms
                variant="tertiary"
                disabled={isLocked || isSubmitting}
                isLoading={send.isPending}
                onClick={() => submitFor("send")}
              >
                {t("saveAndSend")}
              </Button>
            )}
            <SubmitButton disabled={isLocked}>{t("saveDraft")}</SubmitButton>
          </div>
          <RouteLeavingGuard routerWillLeave={() => !isDirty || isSubmitting} />
        </>
      )}
    </Form>
  );
}
