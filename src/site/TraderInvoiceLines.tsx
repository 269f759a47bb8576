import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NotedCell } from "@/kit/table/NotedCell";
import { toSafeAddress } from "@/kit/values/web-address";
import type { TraderInvoiceLine } from "./traders";
import { useTraderLabels } from "./useTraderLabels";

/** What a trader was asked to pay. On their own page, each open invoice can be paid. */
export function TraderInvoiceLines({ invoices }: { invoices: TraderInvoiceLine[] }) {
  const { t, money, invoicePurpose, invoiceTiming } = useTraderLabels();
  return (
    <ul className="tw:divide-y tw:divide-line tw:empty:hidden">
      {invoices.map((invoice, place) => {
        const { invoiceNumber, status, amountCents, currency } = invoice;
        const payAddress = status === "open" && invoice.payUrl ? toSafeAddress(invoice.payUrl) : null;
        return (
          <li key={place} className="tw:flex tw:items-center tw:gap-3 tw:py-2">
            <div className="tw:min-w-0 tw:grow">
              <NotedCell notes={[invoiceNumber, invoiceTiming(invoice)]}>{invoicePurpose(invoice)}</NotedCell>
            </div>
            <span className="tw:tabular-nums">{money(amountCents, currency)}</span>
            {payAddress ? (
              <Button as="a" size="sm" href={payAddress}>
                {t("common:pay")}
              </Button>
            ) : (
              <StatusBadge status={status} text={t([`invoices.status.${status}`, "invoices.status.open"])} />
            )}
          </li>
        );
      })}
    </ul>
  );
}
