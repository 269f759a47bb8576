/*
 * Lists a trader's invoices, one row each, with purpose, number, timing and amount. Each row ends
 * in either a pay link or a status badge, never both, and the labels hook supplies the wording and
 * the money format.
 */
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { toSafeAddress } from "@/kit/values/web-address";
import type { TraderInvoiceLine } from "./traders";
import { useTraderLabels } from "./useTraderLabels";

/** What a trader was asked to pay. On their own page, each open invoice can be paid. */
export function TraderInvoiceLines({ invoices }: { invoices: TraderInvoiceLine[] }) {
  const { t, money, invoicePurpose, invoiceTiming } = useTraderLabels();
  return (
    <RecordList>
      {invoices.map((invoice, place) => {
        const { invoiceNumber, status, amountCents, currency } = invoice;
        // Null unless the invoice is open and has a payUrl from which toSafeAddress yields an
        // address. An open invoice without one therefore shows its badge instead of a dead button.
        const payAddress = status === "open" && invoice.payUrl ? toSafeAddress(invoice.payUrl) : null;
        return (
          <RecordRow key={place} title={invoicePurpose(invoice)} notes={[invoiceNumber, invoiceTiming(invoice)]}>
            <span className="tw:text-ink tw:tabular-nums">{money(amountCents, currency)}</span>
            {payAddress ? (
              <Button as="a" size="sm" href={payAddress}>
                {t("common:pay")}
              </Button>
            ) : (
              <StatusBadge status={status} text={t([`invoices.status.${status}`, "invoices.status.open"])} />
            )}
          </RecordRow>
        );
      })}
    </RecordList>
  );
}
