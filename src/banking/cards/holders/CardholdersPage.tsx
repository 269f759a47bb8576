/*
 * Lists a brand's cardholders in a searchable table and opens the dialogs to view, create, edit or
 * delete one. One query feeds the search, the table and the start of the walkthrough. Row clicks,
 * the row menu and the create button set a single state value that decides which dialog is
 * mounted, while deletion runs through its own write with its own confirmation. Users without the
 * right to manage can still look at the details.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { usePageSearch } from "@/kit/table/usePageSearch";
import { vaultCardholdersWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { bankingPath } from "../../requests/banking-reads";
import { useBankingWrite } from "../../useBankingWrite";
import { allCardholdersQuery, cardholderDisplayName, cardholderPath, type Cardholder } from "./cardholder";
import { CreateCardholderModal, EditCardholderModal } from "./cardholder-forms";
import { CardholderDetailsModal, CardholderStatus } from "./CardholderDetailsModal";

export function CardholdersPage() {
  const { t } = useTranslation("banking");
  const brandId = useOpenBrand().id;
  // Hides the create button and the edit and delete entries; viewing doesn't depend on it.
  const mayManage = useMay("brand.moveMoney");
  const cardholders = useQuery(allCardholdersQuery(brandId));
  // Matches on the name as displayed, the email and the mobile number. Until the query has data it
  // searches an empty list.
  const search = usePageSearch(cardholders.data ?? [], (row) => [
    cardholderDisplayName(row),
    row.email,
    row.mobileNumber,
  ]);
  // Each opener replaces the whole object, so at most one of the three dialogs is open at a time.
  // The row itself is stored, so a dialog keeps the record it was opened with even if the list
  // reloads beneath it.
  const [open, setOpen] = useState<{ isNew?: true; viewed?: Cardholder; edited?: Cardholder }>({});
  const close = () => setOpen({});
  // Waits for the data, because the list the tour points at has nothing to show before then.
  useWalkthrough(vaultCardholdersWalkthrough, { enabled: !!cardholders.data });
  // The menu calls remove.start with a row, and that same row reaches both the confirmation text
  // and the request. `remove.dialog` has to stay in the output below, or the confirmation would
  // have nowhere to appear.
  const remove = useBankingWrite({
    brandId,
    write: (row: Cardholder, attempt) => apiClient.delete(bankingPath(brandId, cardholderPath(row)), attempt),
    confirm: (row) => ({
      title: t("cardholders.delete.title"),
      message: t("cardholders.delete.body", { name: cardholderDisplayName(row) }),
      confirmLabel: t("cardholders.delete.confirm"),
      tone: "danger",
    }),
    success: t("cardholders.delete.done"),
    failure: t("errors.deleteCardholder"),
  });

  // Columns without a render function rely on their key being a field of the cardholder; the name
  // has to be composed, so it brings its own.
  const columns: DataTableColumn<Cardholder>[] = [
    {
      key: "name",
      title: t("cards.cardholder"),
      render: cardholderDisplayName,
      isMobileSummary: true,
      isPrimaryTextColor: true,
    },
    { key: "email", title: t("common.labelEmail") },
    { key: "mobileNumber", title: t("cardholderDetails.labelMobileNumber") },
    {
      key: "status",
      title: t("cardholderDetails.labelStatus"),
      render: ({ status }) => <CardholderStatus status={status} />,
      isMobileSummary: true,
    },
  ];

  // The search bar goes away only once the list is known to be empty; while loading, the length is
  // undefined and the bar stays. The two empty texts differ: LoadState's is for a brand with no
  // cardholders, the table's for a search without matches.
  return (
    <DashboardSectionShell
      title={t("cardholders.tableTitle")}
      documentTitle={t("documentTitle.cardholders")}
      actions={
        mayManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setOpen({ isNew: true })}>
            {t("cardholders.buttonCreate")}
          </Button>
        )
      }
    >
      {cardholders.data?.length !== 0 && (
        <FilterBar search={{ value: search.searchValue, onChange: search.setSearchValue }} />
      )}
      <div data-walkthrough="vault-cardholders-list">
        <LoadState
          of={cardholders}
          failedTitle={t("errors.loadCardholders")}
          empty={
            <EmptyState iconName="team" title={t("cardholders.emptyTitle")} description={t("cardholders.emptyBody")} />
          }
        >
          {() => (
            <DataTable
              aria-label={t("cardholders.tableTitle")}
              data={search.matchingRows}
              columns={columns}
              getRowId={(row) => row.cardholderId}
              isPaginationEnabled
              emptyViewProps={{ emptyDataTitle: t("cardholders.noMatches") }}
              onRowClick={(viewed) => setOpen({ viewed })}
              rowMenu={(row) => [
                { label: t("common.menuViewDetails"), onClick: () => setOpen({ viewed: row }) },
                mayManage && { label: t("common.menuEdit"), onClick: () => setOpen({ edited: row }) },
                mayManage && { label: t("common.menuDelete"), variant: "danger", onClick: () => remove.start(row) },
              ]}
            />
          )}
        </LoadState>
      </div>
      {open.isNew && <CreateCardholderModal onClose={close} />}
      {open.edited && <EditCardholderModal cardholder={open.edited} onClose={close} />}
      {open.viewed && <CardholderDetailsModal cardholder={open.viewed} onClose={close} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
