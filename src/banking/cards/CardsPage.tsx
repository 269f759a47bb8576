/*
 * Lists the brand's issued cards in a paged table with status tabs, and mounts the dialogs that
 * issue new cards or show one card. A single paged list feeds the tabs, the table, the empty state
 * and the row passed to the detail view. Which dialog is up depends on two separate states: local
 * state for issuing, and the shared open record for the selected card. Clicking a row only sets
 * the open record; the detail container then appears from that id.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { vaultCardsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { BulkIssueCardsDialog } from "./BulkIssueCardsDialog";
import { CARD_STATES, cardsQuery, maskCardNumber, type IssuedCard } from "./card";
import { CardDetailContainer } from "./CardDetailContainer";
import { CardStatusBadge } from "./CardStatusSection";
import { CreateCardModal } from "./CreateCardModal";
import { useCardholderName } from "./holders/cardholder";
import { LinkedEvent } from "./LinkedEvent";
import { ReceiptReminderPanel } from "./ReceiptReminderPanel";

/**
 * Each code serves twice: as the filter value of its tab and as the key into CARD_STATES that
 * gives the tab's label. A code added here therefore needs an entry there and a cards.status
 * translation. The const assertion keeps the literal types that this indexing relies on.
 */
const FILTERED = ["ACTIVE", "INACTIVE", "PENDING", "CLOSED"] as const;

export function CardsPage() {
  const { t } = useTranslation(["vaultPayments", "banking", "vaultCards"]);
  const brandId = useOpenBrand().id;
  // Gates both ways of setting the issuing state. Without the permission, false stands in place of
  // the bulk action and of the create button.
  const mayIssue = useMay("brand.moveMoney");
  // The tabs and LoadState both go by cards.isEmpty, so the tabs go away under the same condition
  // that brings up the empty state. The table has its own noMatches text for when it is rendered
  // without rows.
  const cards = usePagedList(cardsQuery(brandId), { filters: { status: "" }, pageSize: 25 });
  // Called once for the page; the function it returns is then used for each row, since a column's
  // render callback is no place for a hook.
  const nameOf = useCardholderName(brandId);
  // The record name matches the card parameter in the link that CardPaymentDrawer builds to this
  // page. The detail view is keyed by the id, so going from one card to another remounts it. Its
  // row is undefined when the open card is not among the loaded rows, which is why the id is
  // passed as well.
  const selected = useOpenRecord("card");
  // Undefined means that neither dialog is mounted. One value for both keeps the single and the
  // bulk dialog from being open together, and closing either one unmounts it.
  const [issuing, setIssuing] = useState<"one" | "many">();
  useWalkthrough(vaultCardsWalkthrough, { enabled: !!cards.data && !selected.id });

  const columns: DataTableColumn<IssuedCard>[] = [
    {
      key: "nickName",
      title: t("cards.column.card"),
      // An empty nickname falls back to the noName text just as a missing one does, because || is
      // used and not ??.
      render: (card) => card.nickName || t("cards.noName"),
      isMobileSummary: true,
      isPrimaryTextColor: true,
    },
    {
      key: "cardNumber",
      title: t("cards.number.title"),
      render: (card) => maskCardNumber(card.cardNumber),
      isMobileSummary: true,
    },
    {
      key: "cardholder",
      title: t("banking:cards.cardholder"),
      render: (card) => nameOf(card.cardholderId),
      isMobileSummary: true,
    },
    {
      key: "event",
      title: t("cards.column.event"),
      // A row without an event id mounts no LinkedEvent and so starts no lookup. The other rows
      // share one cached query for the first 100 events, and only an event not found there is
      // asked for by itself.
      render: ({ metadata }) =>
        metadata.ksEventId ? <LinkedEvent brandId={brandId} eventId={metadata.ksEventId} /> : t("cards.noEventShort"),
    },
    {
      key: "status",
      title: t("banking:transactions.filters.statusLabel"),
      render: (card) => <CardStatusBadge card={card} />,
      isMobileSummary: true,
    },
  ];

  return (
    <DashboardSectionShell
      title={t("banking:cards.tableTitle")}
      documentTitle={t("banking:documentTitle.cards")}
      secondaryActions={[
        mayIssue && {
          label: t("vaultCards:bulk.title"),
          walkthroughId: "vault-cards-bulk",
          onClick: () => setIssuing("many"),
        },
      ]}
      actions={
        mayIssue && (
          <Button
            startIcon={<Icon name="plus" />}
            data-walkthrough="vault-cards-issue"
            onClick={() => setIssuing("one")}
          >
            {t("banking:cards.buttonCreate")}
          </Button>
        )
      }
    >
      {!cards.isEmpty && (
        <TabsGroup
          aria-label={t("cards.filter.label")}
          tabs={[
            { value: "", label: t("cards.filter.all") },
            ...FILTERED.map((value) => ({ value, label: t(`cards.status.${CARD_STATES[value]}`) })),
          ]}
          selectedValue={cards.filters.status}
          onChange={(status) => cards.setFilters({ status })}
        />
      )}
      <div data-walkthrough="vault-cards-list">
        <LoadState
          of={cards}
          failedTitle={t("banking:errors.loadCards")}
          isEmpty={() => cards.isEmpty}
          empty={
            <EmptyState
              iconName="payments"
              title={t("banking:cards.emptyTitle")}
              description={t("banking:cards.emptyBody")}
            />
          }
        >
          {() => (
            <DataTable
              {...cards.table}
              aria-label={t("banking:cards.tableTitle")}
              columns={columns}
              getRowId={(card) => card.cardId}
              emptyViewProps={{ emptyDataTitle: t("banking:cards.noMatches") }}
              onRowClick={(card) => selected.open(card.cardId)}
            />
          )}
        </LoadState>
      </div>
      <ReceiptReminderPanel />
      {issuing === "one" && <CreateCardModal onClose={() => setIssuing(undefined)} />}
      {issuing === "many" && <BulkIssueCardsDialog onClose={() => setIssuing(undefined)} />}
      {selected.id && (
        <CardDetailContainer
          key={selected.id}
          cardId={selected.id}
          row={cards.data?.find((card) => card.cardId === selected.id)}
          onClose={selected.close}
        />
      )}
    </DashboardSectionShell>
  );
}
