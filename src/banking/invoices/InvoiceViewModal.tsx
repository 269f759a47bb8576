/*
 * Shows one invoice in a modal, with its facts, its lines and the actions it allows.
 * InvoiceViewModal loads the invoice by id and hands it to InvoiceFacts and InvoiceLines, which
 * loads the lines with a query of its own. Lines can be added, changed or removed only while the
 * invoice is a draft and the person may move money. Removing a line refreshes the queries under
 * invoicesRoot, so the invoice's total can follow its lines.
 */
import { useQuery } from "@tanstack/react-query";
import { Pencil, Trash2 } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { toWebAddress } from "@/kit/values/web-address";
import { formatBankingMoney } from "../money/amounts";
import { CopyValue } from "../account/CopyValue";
import { collectionMethodLabel } from "../cards/provider-labels";
import { billingKeys, billingPath, invoiceQuery, lineItemsQuery } from "./billing";
import type { BankingInvoice, InvoiceLineItem } from "./billing";
import { AddLineModal, EditLineModal } from "./invoice-dialogs";
import { CustomerName, InvoiceDue, InvoicePayment, InvoiceStatusPill } from "./invoice-display";
import { awaitsPayment, isDraft } from "./invoice-rules";
import { useInvoiceActions } from "./useInvoiceActions";
import { useBrandWrite } from "../requests/useBrandWrite";

interface Of {
  brandId: string;
  invoice: BankingInvoice;
}

/**
 * Lists the lines and, where they may be edited, adds the buttons and dialogs for changing them.
 * `edited` is the one piece of local state, so no two line dialogs are open together.
 */
function InvoiceLines({ brandId, invoice }: Of) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  const lines = useQuery(lineItemsQuery(brandId, invoice.id));
  // useMay has to stay on the left of the &&. With isDraft first, the hook would be skipped for an
  // invoice that is no draft, and React needs the same hooks in the same order on every render.
  const isEditable = useMay("brand.moveMoney") && isDraft(invoice);
  // Undefined means no dialog, "new" the dialog for adding, and a line the dialog for editing that
  // line.
  const [edited, setEdited] = useState<InvoiceLineItem | "new">();
  const remove = useBrandWrite({
    brandId,
    // The request takes a list of ids, but this button removes one line at a time. The id is also
    // the pending input that the delete buttons compare with.
    write: (id: string, attempt) =>
      apiClient.post(
        billingPath(brandId, "invoices", invoice.id, "delete-line-items"),
        { line_item_ids: [id] },
        attempt,
      ),
    refreshes: { queryKey: billingKeys.invoicesRoot(brandId) },
    failure: t("line.deleteFailed"),
  });

  // Kept apart from the other columns because it is added only when the lines are editable. Its
  // title is there for screen readers only.
  const changes: DataTableColumn<InvoiceLineItem> = {
    key: "changes",
    title: <span className="tw:sr-only">{t("line.changes")}</span>,
    width: "104px",
    align: "right",
    isMobileSummary: true,
    // Only the line being removed shows as loading, because the pending input is compared with its
    // own id.
    render: (line) => (
      <div className="tw:flex tw:justify-end tw:gap-1">
        <Button
          variant="tertiary"
          size="icon"
          aria-label={t("line.edit")}
          startIcon={<Pencil size={16} />}
          onClick={() => setEdited(line)}
        />
        <Button
          variant="tertiary"
          size="icon"
          data-confirms
          aria-label={t("viewModal.ariaDeleteLineItem")}
          startIcon={<Trash2 size={16} />}
          isLoading={remove.pendingInput === line.id}
          onClick={() => remove.start(line.id)}
        />
      </div>
    ),
  };
  const columns: DataTableColumn<InvoiceLineItem>[] = [
    {
      key: "text",
      title: t("line.description"),
      width: "minmax(160px, 3fr)",
      render: ({ text }) => <span className="tw:truncate">{text || "-"}</span>,
    },
    { key: "quantity", title: t("line.quantity"), align: "center" },
    {
      key: "unitPrice",
      title: t("line.unitPrice"),
      align: "right",
      // A line without a unit price shows a dash, so that it does not look like a price of
      // nothing.
      render: ({ unitPrice }) => (unitPrice ? formatBankingMoney(unitPrice) : "-"),
    },
    {
      key: "amount",
      title: t("line.amount"),
      align: "right",
      isMobileSummary: true,
      render: ({ amount }) => formatBankingMoney(amount),
    },
  ];

  // Props shared by the two dialogs. Closing either one clears `edited`, which unmounts it.
  const dialog = { brandId, invoice, onClose: () => setEdited(undefined) };
  // The total comes from the invoice and is not added up from the loaded lines, so it shows even
  // while they load and changes only when the invoice is read again. The test for "new" comes
  // before EditLineModal, which leaves a real line for its `line` prop.
  return (
    <>
      <LoadState of={lines}>
        {({ items }) => (
          <DataTable
            aria-label={t("line.all")}
            columns={isEditable ? [...columns, changes] : columns}
            data={items}
            getRowId={({ id }) => id}
            emptyViewProps={{ emptyDataTitle: t("line.none") }}
          />
        )}
      </LoadState>
      <div className="tw:flex tw:items-center tw:gap-4">
        {isEditable && (
          <Button variant="tertiary" fitContent startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("line.add")}
          </Button>
        )}
        <p className="tw:ml-auto tw:text-ink-soft">
          {t("column.total")}{" "}
          <strong className="tw:ml-2 tw:text-lg tw:font-semibold tw:text-ink">
            {formatBankingMoney(invoice.total)}
          </strong>
        </p>
      </div>
      {edited && (edited === "new" ? <AddLineModal {...dialog} /> : <EditLineModal {...dialog} line={edited} />)}
    </>
  );
}

function InvoiceFacts({ brandId, invoice }: Of) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  // A second translator without the "invoices" prefix, because collectionMethodLabel looks up its
  // texts from the root of the banking namespace.
  const { t: banking } = useTranslation("banking");
  const format = useFormat();
  // The payment link is offered only while the invoice awaits payment, and only if toWebAddress
  // accepts the address. In other cases the value is falsy and the row is left out.
  const link = awaitsPayment(invoice) && toWebAddress(invoice.hostedUrl);
  // The payment row adds the day of payment once there is one. An invoice without a collection
  // method is shown as CHARGE_ON_CHECKOUT, and an empty memo gives no row.
  return (
    <DefinitionList>
      <DefinitionItem label={t("column.customer")}>
        <CustomerName brandId={brandId} customerId={invoice.billingCustomerId} />
      </DefinitionItem>
      <DefinitionItem label={t("column.status")}>
        <InvoiceStatusPill status={invoice.status} />
      </DefinitionItem>
      <DefinitionItem label={t("column.payment")}>
        <InvoicePayment invoice={invoice} /> {invoice.paidAt && format.day(invoice.paidAt)}
      </DefinitionItem>
      <DefinitionItem label={t("column.created")}>{format.day(invoice.createdAt)}</DefinitionItem>
      <DefinitionItem label={t("column.due")}>
        <InvoiceDue invoice={invoice} />
      </DefinitionItem>
      <DefinitionItem label={t("createModal.collectionMethod")}>
        {collectionMethodLabel(invoice.collectionMethod || "CHARGE_ON_CHECKOUT", banking)}
      </DefinitionItem>
      {link && (
        <DefinitionItem label={t("viewModal.link")}>
          <CopyValue value={link} label={t("viewModal.link")}>
            <a href={link} target="_blank" rel="noreferrer" className="tw:link">
              {t("viewModal.openLink")}
            </a>
          </CopyValue>
        </DefinitionItem>
      )}
      {invoice.memo && <DefinitionItem label={t("createModal.memo")}>{invoice.memo}</DefinitionItem>}
    </DefinitionList>
  );
}

/**
 * Takes an id and not an invoice, so it can open from a list row and still show the invoice as its
 * own query has it, including after a refresh.
 */
export function InvoiceViewModal({ brandId, id, onClose }: { brandId: string; id: string; onClose: () => void }) {
  const { t } = useTranslation("banking");
  const query = useQuery(invoiceQuery(brandId, id));
  // onClose is passed on so that an action can close this modal as well.
  const { actionsOf, dialogs } = useInvoiceActions(brandId, onClose);
  // An action with a variant becomes secondary; of the rest, the first in the list is primary and
  // later ones tertiary. Three actions of which only the last has a variant give primary,
  // tertiary, secondary. Until the invoice has loaded there are no actions.
  const buttons = (query.data ? actionsOf(query.data) : []).map(({ label, variant, onClick }, place) => (
    <Button key={label} variant={variant ? "secondary" : place ? "tertiary" : "primary"} onClick={onClick}>
      {label}
    </Button>
  ));
  // Used when there are no action buttons, so the row of buttons is not left empty while loading
  // or for an invoice that allows nothing.
  const closeButton = (
    <Button variant="tertiary" onClick={onClose}>
      {t("common.buttonClose")}
    </Button>
  );
  // toReversed puts the first action last and gives a new array, leaving `buttons` as it was. The
  // title is trimmed because the number is empty until the invoice has loaded, or when it has
  // none.
  return (
    <BaseModal
      isOpen
      size="xl"
      title={t("invoices.viewModal.title", { number: query.data?.number ?? "" }).trim()}
      actions={buttons.length ? buttons.toReversed() : closeButton}
      additionalContent={dialogs}
      onClose={onClose}
    >
      <LoadState of={query}>
        {(invoice) => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            <InvoiceFacts brandId={brandId} invoice={invoice} />
            <InvoiceLines brandId={brandId} invoice={invoice} />
          </div>
        )}
      </LoadState>
    </BaseModal>
  );
}
