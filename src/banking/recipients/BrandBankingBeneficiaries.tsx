/*
 * Draws a brand's page of saved recipients: a searchable, paged table with a menu on each row, and
 * the dialogs opened from it. The paged query feeds the table, and is asked again at intervals
 * while a recipient's trust is changing. Clicks only record which dialog is open and for which id;
 * the dialogs are given that id, not the row. One permission decides whether the user may do more
 * than look, and promoter recipients get a shorter menu even then.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { vaultRecipientsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AddRecipientDialog } from "./AddRecipientDialog";
import { bankingErrorText } from "../banking-errors";
import { beneficiaryKeys } from "../banking-keys";
import { beneficiariesQuery, beneficiaryCurrency, maskedAccount, type Beneficiary } from "./beneficiary";
import { useCapitalDialogs } from "../capital/useCapitalDialogs";
import { RefreshButton } from "../requests/RefreshButton";
import { useCreateRequest } from "../requests/useCreateRequest";
import { BeneficiaryNameCell, BeneficiaryTrustBadge } from "./beneficiary-cells";
import { BeneficiaryDetailsModal } from "./BeneficiaryDetailsModal";
import { ENTITY_TYPES } from "./BeneficiaryFields";
import { EditBeneficiaryModal } from "./EditBeneficiaryModal";
import { isTrustChanging, TRUST_POLL_MS } from "./trust";
import { useBeneficiaryRowActions } from "./useBeneficiaryRowActions";

export function BrandBankingBeneficiaries() {
  const { t } = useTranslation("banking", { keyPrefix: "beneficiaries" });
  const { t: banking } = useTranslation("banking");
  const brandId = useOpenBrand().id;
  // Gates paying, creating and editing, and also the revoke and promoter review actions. Viewing
  // the details needs no permission check here.
  const mayManage = useMay("brand.moveMoney");
  const recipients = usePagedList(beneficiariesQuery(brandId), {
    // False while no row is changing, which turns polling off. As soon as one row is, the whole
    // list is asked again every TRUST_POLL_MS until it has settled.
    refetchInterval: (_, rows) => rows.some(isTrustChanging) && TRUST_POLL_MS,
  });
  const [isCreating, setCreating] = useCreateRequest();
  // One state serves both dialogs, so they can't be open together: choosing edit in the details
  // replaces them with the edit form.
  const [open, setOpen] = useState<{ dialog: "details" | "edit"; id: string }>();
  const capital = useCapitalDialogs(brandId);
  // The hook gives back both the menu entries and a dialog. That dialog has to be drawn at the end
  // of the page, or the entries would have nowhere to show theirs.
  const { beneficiaryRowActions, dialog } = useBeneficiaryRowActions(brandId, {
    revoke: mayManage,
    reviewPromoters: mayManage,
  });
  // Takes a whole recipient, so it can serve directly as the table's row click. Only the id is
  // kept.
  const show = ({ id }: Beneficiary) => setOpen({ dialog: "details", id });
  const edit = (id: string) => setOpen({ dialog: "edit", id });
  const close = () => setOpen(undefined);
  // Waits until the list has data, since its anchor is the list's wrapper, and stays off while a
  // recipient is being created.
  useWalkthrough(vaultRecipientsWalkthrough, { enabled: !!recipients.data && !isCreating });

  const columns: DataTableColumn<Beneficiary>[] = [
    {
      key: "name",
      title: t("column.name"),
      width: "minmax(220px, 2.5fr)",
      render: (recipient) => <BeneficiaryNameCell recipient={recipient} onOpen={() => show(recipient)} />,
    },
    { key: "nickname", title: t("column.nickname"), render: ({ nickname }) => nickname || "—" },
    {
      key: "type",
      title: t("column.type"),
      // A recipient without an entity type gets a dash, as there is no translation key to look up.
      render: ({ beneficiary: { entity_type: type } }) =>
        type ? banking(`beneficiaryForm.${ENTITY_TYPES[type]}`) : "—",
    },
    {
      key: "accountNumber",
      title: t("column.accountNumber"),
      width: "minmax(150px, 1fr)",
      isMobileSummary: true,
      // Either part may be empty. A currency of "EUR" with no account gives "EUR " and trims to
      // "EUR"; with both empty only the space is left, which trims to nothing and becomes the
      // dash.
      render: (recipient) => `${beneficiaryCurrency(recipient)} ${maskedAccount(recipient)}`.trim() || "—",
    },
    { key: "id", title: t("column.id") },
    {
      key: "trust",
      title: t("column.trust"),
      width: "190px",
      isMobileSummary: true,
      render: (recipient) => <BeneficiaryTrustBadge recipient={recipient} />,
    },
  ];

  // Entries that don't apply come out as a falsy value and are left in the array for the table to
  // skip. Viewing the details has no condition, so a menu is never without an entry. The pay link
  // carries the recipient's id, encoded because it goes into a query string.
  const rowMenu = (recipient: Beneficiary) => [
    mayManage &&
      !recipient.promoterRecipient && {
        label: t("pay"),
        to: `/brand/${brandId}/banking/transfers?create=1&payee=${encodeURIComponent(recipient.id)}`,
      },
    { label: banking("common.menuViewDetails"), onClick: () => show(recipient) },
    mayManage &&
      !recipient.promoterRecipient && { label: banking("common.menuEdit"), onClick: () => edit(recipient.id) },
    !recipient.promoterRecipient && capital.rowAction(recipient),
    ...beneficiaryRowActions(recipient),
  ];

  // Two kinds of nothing are told apart: an empty list hides the search bar and shows the empty
  // state, while a table left without rows uses the texts for a search with no matches. The create
  // dialog tests the permission itself, because isCreating comes from a hook and doesn't depend on
  // the button having been shown.
  return (
    <DashboardSectionShell
      title={t("pageHeading")}
      documentTitle={banking("documentTitle.beneficiaries")}
      subtitle={t("subheading")}
      secondaryActions={[
        { label: t("buttonGoToTransfers"), to: `/brand/${brandId}/banking/transfers` },
        ...capital.pageActions,
      ]}
      actions={
        mayManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setCreating(true)}>
            {t("buttonCreate")}
          </Button>
        )
      }
    >
      {capital.notices}
      {!recipients.isEmpty && (
        <div className="tw:flex tw:gap-2 tw:*:first:grow">
          <FilterBar search={{ ...recipients.filterBar.search, placeholder: t("searchByName") }} />
          <RefreshButton label={t("ariaRefresh")} queryKey={beneficiaryKeys.listsRoot(brandId)} />
        </div>
      )}
      <div data-walkthrough={vaultRecipientsWalkthrough.anchors.list}>
        <LoadState
          of={{ ...recipients, error: new ShownFailure(bankingErrorText(recipients.error, t("errorBody"))) }}
          failedTitle={t("errorTitle")}
          isEmpty={() => recipients.isEmpty}
          empty={<EmptyState iconName="users" title={t("emptyTitle")} description={t("emptyBody")} />}
        >
          {() => (
            <DataTable
              {...recipients.table}
              aria-label={t("tableTitle")}
              columns={columns}
              emptyViewProps={{
                emptyDataTitle: t("noSearchMatchesTitle"),
                emptyDataText: t("noSearchMatchesBody"),
              }}
              onRowClick={show}
              rowMenu={rowMenu}
            />
          )}
        </LoadState>
      </div>
      {isCreating && mayManage && (
        <AddRecipientDialog brandId={brandId} kept={{ name: "new" }} onClose={() => setCreating(false)} />
      )}
      {open?.dialog === "details" && (
        <BeneficiaryDetailsModal
          brandId={brandId}
          beneficiaryId={open.id}
          onEdit={mayManage ? () => edit(open.id) : undefined}
          onClose={close}
        />
      )}
      {open?.dialog === "edit" && <EditBeneficiaryModal brandId={brandId} beneficiaryId={open.id} onClose={close} />}
      {dialog}
    </DashboardSectionShell>
  );
}
