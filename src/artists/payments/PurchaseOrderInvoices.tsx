/*
 * Shows the invoices on a purchase order, each with its amount set against the order's total, and
 * lets an editor add a file or correct the amount. An uploaded file first appears without an
 * amount; once one is read or typed, `matchStatus` picks the wording and the colour. The
 * comparison itself isn't made here: the editor sends an amount with the invoice's version, and
 * the text follows the status that comes back with the order.
 */
import { Form, SubmitButton } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { notifyError } from "@/kernel/store/notices";
import { Part } from "@/kit/layout/Part";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { fileRefusal } from "../chosen-file";
import { FilesButton } from "../FilesButton";
import { useContractsLabels } from "../useContractsLabels";
import type { PurchaseOrder, PurchaseOrderInvoice } from "./orders";
import { useOrderActions } from "./useOrderActions";

interface PurchaseOrderInvoicesProps {
  eventId: string;
  order: PurchaseOrder;
  canEdit: boolean;
}

/** The supplier's invoices, and whether each matches the order. */
export function PurchaseOrderInvoices({ eventId, order, canEdit }: PurchaseOrderInvoicesProps) {
  const { t, date } = useContractsLabels();
  const { addInvoice } = useOrderActions(eventId);
  const textOf = useInvoiceAmountText();
  // Takes both: the user's right to edit, and an order that accepts an invoice in its present
  // state.
  const canAdd = canEdit && order.allowedActions.includes("add_invoice");
  // Leaves out the heading too where there is nothing to read or add. The hooks have to stay above
  // this return, or their number would change between renders.
  if (!canAdd && !order.invoices.length) return null;

  // Takes the first file only, matching `multiple={false}`. An empty choice makes `file`
  // undefined, which the last branch checks before uploading.
  function add([file]: File[]) {
    const refusal = fileRefusal(file);
    if (refusal) notifyError(t(`paperwork.errors.${refusal}`));
    else if (file) addInvoice.start({ orderId: order.id, file });
  }
  return (
    <Part title={t("orders.invoices")}>
      {!order.invoices.length && <p className="tw:text-ink-soft">{t("orders.noInvoices")}</p>}
      {order.invoices.map((invoice) => {
        const { id, filename, dueDate, matchStatus } = invoice;
        // `dueDate` may be null, and that entry is filtered out before the join.
        const notes = [textOf(invoice, order), dueDate && t("orders.payBy", { date: date(dueDate) })];
        return (
          <SurfaceCard key={id} className="tw:flex tw:flex-col tw:gap-2 tw:p-4 tw:md:p-4">
            <div>
              <p className="tw:truncate tw:font-medium">{filename}</p>
              <p className={`tw:text-sm ${matchStatus === "mismatch" ? "tw:text-danger" : "tw:text-ink-soft"}`}>
                {notes.filter(Boolean).join(" · ")}
              </p>
            </div>
            {canEdit && <InvoiceAmountEditor {...{ eventId, invoice }} orderCurrency={order.currency} />}
          </SurfaceCard>
        );
      })}
      {canAdd && (
        <FilesButton
          size="sm"
          variant="tertiary"
          fitContent
          multiple={false}
          accept="application/pdf,image/jpeg,image/png,image/webp"
          isLoading={addInvoice.isPending}
          onFiles={add}
        >
          {t("orders.addInvoice")}
        </FilesButton>
      )}
    </Part>
  );
}

/**
 * Returns a function so that the hook runs once, outside the loop over the invoices, where hooks
 * aren't allowed.
 */
function useInvoiceAmountText() {
  const { t, money } = useContractsLabels();
  return (invoice: PurchaseOrderInvoice, order: PurchaseOrder): string => {
    const { amountCents, currency, amountSource, matchStatus } = invoice;
    // Compares with null because 0 is an amount too. Without an amount, only "unreadable" asks for
    // typing; any other status counts as still being read.
    if (amountCents === null)
      return matchStatus === "unreadable" ? t("orders.invoiceUnreadable") : t("orders.invoiceReading");
    // With 125,000 read on an order of 120,000 the text gives both figures and says who supplied
    // the first. Any status but "matched" gets the wording for a difference.
    return t(matchStatus === "matched" ? "orders.invoiceMatches" : "orders.invoiceDiffers", {
      amount: money(amountCents, currency),
      who: amountSource === "orin" ? t("orders.readByOrin") : t("orders.enteredByYou"),
      total: money(order.totalCents, order.currency),
    });
  };
}

interface InvoiceAmountEditorProps {
  eventId: string;
  invoice: PurchaseOrderInvoice;
  orderCurrency: string;
}

/** Corrects what Orin has read, in the invoice's own currency. */
function InvoiceAmountEditor({ eventId, invoice, orderCurrency }: InvoiceAmountEditorProps) {
  const { t } = useContractsLabels();
  const { setInvoiceAmount } = useOrderActions(eventId);
  // An invoice without a currency of its own is entered in the order's.
  const currency = invoice.currency || orderCurrency;
  // The version travels with the form's values, so a correction names the state of the invoice
  // that it was based on. An empty field isn't an integer and keeps the button disabled, as does
  // an unchanged amount.
  return (
    <Form
      draftName={false}
      initialValues={{ amountCents: invoice.amountCents, version: invoice.version }}
      onSubmit={({ amountCents, version }) =>
        setInvoiceAmount({ invoiceId: invoice.id, amountCents: amountCents ?? 0, version })
      }
    >
      {({ values: { amountCents } }) => (
        <div className="tw:flex tw:flex-wrap tw:items-end tw:gap-2">
          <MoneyField
            name="amountCents"
            label={t("orders.invoiceTotal", { currency })}
            currency={currency}
            className="tw:max-w-44"
          />
          <SubmitButton
            variant="tertiary"
            disabled={!Number.isInteger(amountCents) || amountCents === invoice.amountCents}
          >
            {t("orders.checkInvoice")}
          </SubmitButton>
        </div>
      )}
    </Form>
  );
}
