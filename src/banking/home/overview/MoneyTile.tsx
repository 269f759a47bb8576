/*
 * Shows the brand's balances, the largest first, with a refresh button and one note on how current
 * they are. The wallet hook supplies both the figures and the state of the refresh, so earlier
 * figures can stay on screen while new ones load or fail to. Below them, a panel that can be
 * opened breaks each balance into its parts and explains their order. Tiles and table sort with
 * the same function and therefore agree.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { vaultOverviewWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { formatBankingMoney, type Money } from "../../money/amounts";
import { useWalletBalance, type Balance, type WalletBalance } from "../../money/wallet";
import { inOrderOfSize } from "./balance-order";

export function MoneyTile({ brandId }: { brandId: string }) {
  const { t } = useTranslation("vault", { keyPrefix: "home.money" });
  const { t: tWallet } = useTranslation("banking", { keyPrefix: "wallet" });
  const { balanceData, loading, fetching, refreshing, timedOut, cancelled, error, refresh } = useWalletBalance(brandId);
  // Without data this is an empty list too, so the empty state below also asks for `balanceData`.
  // Otherwise a wallet still loading would look like one without accounts.
  const { balances } = inOrderOfSize(balanceData?.balance ?? []);
  // The first reason that applies wins: an error hides the others, and a timeout comes before a
  // closed security check. The text for that check depends on whether figures are already on
  // screen or the user still has to pass it to see any.
  const note =
    error ||
    (timedOut && t("stillUpdating")) ||
    (cancelled && t(balanceData ? "securityCheckClosed" : "securityCheckNeeded")) ||
    (balanceData?.refreshFailed && t("savedFigures"));
  // In each tile the label comes first in the markup, as a definition list requires, and a
  // negative order lifts the figure above it. The list hides itself when empty, so it leaves no
  // gap. The note is announced as an alert for errors and as a status for the rest.
  return (
    <Card
      title={t("title")}
      aria-busy={loading || refreshing}
      data-walkthrough={vaultOverviewWalkthrough.anchors.balances}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      rightAction={
        <Button
          size="sm"
          variant="tertiary"
          aria-label={tWallet("ariaRefresh")}
          startIcon={<Icon name="refresh" />}
          isLoading={fetching || refreshing}
          onClick={() => void refresh()}
        >
          {t("refresh")}
        </Button>
      }
    >
      {loading && <LoadingPanel rows={1} />}
      {balanceData && balances.length === 0 && (
        <EmptyState
          iconName="bank"
          title={tWallet("emptyTitle")}
          description={tWallet("emptyBody")}
          actions={
            <Button as={Link} variant="tertiary" to={`/brand/${brandId}/banking/global-accounts`}>
              {t("toAccounts")}
            </Button>
          }
        />
      )}
      <dl className="tw:grid tw:grid-cols-[repeat(auto-fit,minmax(9rem,1fr))] tw:gap-4 tw:empty:hidden">
        {balances.map(({ currency, available, pending }) => (
          <div key={currency} className="tw:flex tw:flex-col">
            <dt className="tw:text-sm tw:text-ink-soft">{t("available", { currency })}</dt>
            <dd className="tw:-order-1 tw:text-xl tw:font-semibold tw:tracking-tight tw:wrap-normal tw:tabular-nums tw:sm:text-2xl">
              {formatBankingMoney(available)}
            </dd>
            {!!pending?.amount && (
              <dd className="tw:text-xs tw:text-ink-soft">{t("pending", { amount: formatBankingMoney(pending) })}</dd>
            )}
          </div>
        ))}
      </dl>
      {note && (
        <Callout role={error ? "alert" : "status"} iconName={error ? "error-circle" : "info"}>
          {note}
        </Callout>
      )}
      {balanceData && balances.length > 0 && <BalancesTable wallet={balanceData} />}
    </Card>
  );
}

/** What each balance is made of. */
function BalancesTable({ wallet }: { wallet: WalletBalance }) {
  const { t } = useTranslation("banking", { keyPrefix: "wallet" });
  const format = useFormat();
  // Sorted again from the wallet because the table also needs `uncompared`, the currencies whose
  // place in the order isn't based on an estimate.
  const { balances, uncompared } = inOrderOfSize(wallet.balance);
  // Makes a column for one kind of amount. The key also picks the title, so `pending` needs a text
  // at `column.pending`; a new key without one would have no proper heading.
  const part = (key: string, amountOf: (balance: Balance) => Money | null): DataTableColumn<Balance> => ({
    key,
    title: t(`column.${key}`),
    align: "right",
    render: (balance) => formatBankingMoney(amountOf(balance)),
  });
  // The two columns marked as mobile summary are the currency and what is available. `part`
  // doesn't set that mark, so it is added around its result.
  const columns: DataTableColumn<Balance>[] = [
    { key: "currency", title: t("column.currency"), isMobileSummary: true },
    { ...part("availableBalance", ({ available }) => available), isMobileSummary: true },
    part("pending", ({ pending }) => pending),
    part("reserved", ({ reserved }) => reserved),
    part("totalBalance", ({ total }) => total),
    part("prepayment", ({ prepayment }) => prepayment),
  ];
  const { coreCurrency, orderedAt } = wallet;
  // Entries that don't apply are false or empty and are filtered out at the end. With `uncompared`
  // as ["BDT"] and a core currency, the first note names both; without a core currency another
  // text is used that doesn't depend on it.
  const notes = [
    uncompared.length > 0 &&
      t(coreCurrency ? "orderingIncomplete" : "orderingIncompleteWithoutCoreCurrency", {
        currencies: format.and(uncompared),
        coreCurrency,
      }),
    orderedAt && t("balanceAsOf", { date: format.moment(orderedAt) }),
  ].filter(Boolean);
  // The notes stand inside the panel, since they explain the order and the date of the table's
  // figures and mean little while it is closed.
  return (
    <DisclosurePanel title={t("tableTitle")}>
      <p className="tw:mb-3 tw:max-w-3xl tw:text-sm tw:text-ink-soft">{t("description")}</p>
      <DataTable
        variant="embedded"
        aria-label={t("cashGroupLabel")}
        data={balances}
        columns={columns}
        getRowId={({ currency }) => currency}
      />
      {notes.map((note) => (
        <p key={String(note)} className="tw:mt-3 tw:text-xs tw:text-ink-soft">
          {note}
        </p>
      ))}
    </DisclosurePanel>
  );
}
