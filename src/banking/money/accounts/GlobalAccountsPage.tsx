/*
 * Lists a brand's global accounts and is where they are opened, renamed, closed, chosen for
 * capital revenue or viewed in detail. One dialog state decides which modal is up, and row clicks,
 * row menus and the create button all set it. Closing and the revenue choice go through banking
 * writes that bring their own confirmation dialogs, rendered at the end of the page. The address
 * can narrow the page to capital revenue accounts, which changes both the list that is read and
 * the path that the revenue choice is sent to.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { comma } from "@/kit/values/sentences";
import { vaultAccountsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useBankingWrite } from "../../useBankingWrite";
import { CreateGlobalAccountModal, EditGlobalAccountNicknameModal } from "./account-dialogs";
import { AccountDetailsDialog } from "./AccountDetailsDialog";
import { accountTitle, closeGlobalAccount, configureCapitalRevenueAccount, countryLabel } from "./global-account";
import {
  currenciesOf,
  downloadStatementLetter,
  featuresOf,
  globalAccountsQuery,
  type GlobalAccount,
} from "./global-account";
import { useBrandWrite } from "../../requests/useBrandWrite";

export function GlobalAccountsPage() {
  const { t } = useTranslation("banking", { keyPrefix: "globalAccounts" });
  const { t: banking } = useTranslation("banking");
  const { id: brandId } = useOpenBrand();
  const mayManage = useMay("brand.moveMoney");
  // Just the value "1" narrows the list; "true" or an empty value leaves it whole.
  const capitalRevenueOnly = useSearchParams()[0].get("capitalRevenueOnly") === "1";
  const list = useShowMore(globalAccountsQuery(brandId, { capitalRevenueOnly }));
  // Comes with the list's answer, not from the user's role. Until that answer is there the meta is
  // undefined, and the strict comparison keeps the revenue action out of the menus.
  const mayChooseRevenue = list.meta?.can_manage_capital_revenue_accounts === true;
  // Undefined means no dialog. The object form holds the account as it was in the row when chosen,
  // so the open dialog keeps that copy even if the list is loaded again.
  const [dialog, setDialog] = useState<"create" | { kind: "details" | "rename"; account: GlobalAccount }>();
  const closeDialog = () => setDialog(undefined);
  useWalkthrough(vaultAccountsWalkthrough);

  // Runs without a confirmation, as it changes nothing on the account. Its write takes no attempt,
  // unlike the banking writes below, because the download does its own SCA retry. The same object
  // is handed to the details dialog.
  const letter = useBrandWrite({
    brandId,
    write: ({ id }: GlobalAccount) => downloadStatementLetter(brandId, id),
    failure: () => t("letterFailed"),
  });
  // The account given to start reaches both the confirmation text and the request, so the name in
  // the question belongs to the account that gets closed.
  const close = useBankingWrite({
    brandId,
    write: ({ id }: GlobalAccount, attempt) => closeGlobalAccount(brandId, id, attempt),
    confirm: (account) => ({
      title: t("close.title"),
      message: t("close.message", { name: accountTitle(account) }),
      confirmLabel: t("close.action"),
      tone: "danger",
    }),
    success: t("close.done"),
    failure: banking("errors.closeGlobalAccount"),
  });
  // Picks the group of texts for the menu, title, message and button. An account that already
  // takes capital revenue gets "stop", which leads to keys such as revenue.stop.title.
  const revenueStep = (account: GlobalAccount) => (account.capitalRevenueSource ? "stop" : "use");
  const chooseRevenue = useBankingWrite({
    brandId,
    // A toggle: the new value is the opposite of what the row says, so an account with the source
    // on sends enabled false. This has to agree with revenueStep, or the question would promise
    // the reverse of what is sent.
    write: ({ id, capitalRevenueSource }: GlobalAccount, attempt) =>
      configureCapitalRevenueAccount(brandId, id, { enabled: !capitalRevenueSource, capitalRevenueOnly }, attempt),
    // The currency named is the one that deposits are converted into, if there is one. An account
    // that receives EUR and GBP and converts to USD is described with USD; without conversion both
    // are named.
    confirm: (account) => ({
      title: t(`revenue.${revenueStep(account)}.title`),
      message: t(`revenue.${revenueStep(account)}.message`, {
        name: accountTitle(account),
        currency: account.depositConversionCurrency || currenciesOf(account),
      }),
      confirmLabel: t(`revenue.${revenueStep(account)}.action`),
    }),
    success: t("revenue.done"),
    failure: banking("errors.updateCapitalRevenueAccount"),
  });

  // Entries whose condition fails stay in the array as false, which the Actions type allows. An
  // account that isn't ACTIVE keeps just its details and its letter, whatever the user may do.
  function menuOf(account: GlobalAccount): Actions {
    const isActive = account.status === "ACTIVE";
    return [
      { label: banking("common.menuViewDetails"), onClick: () => setDialog({ kind: "details", account }) },
      { label: t("letter"), onClick: () => letter.start(account) },
      isActive && mayManage && { label: t("rename"), onClick: () => setDialog({ kind: "rename", account }) },
      isActive &&
        mayChooseRevenue && {
          label: t(`revenue.${revenueStep(account)}.action`),
          // Asks first: the request goes out with the account of this row once the question is
          // confirmed.
          onClick: () => chooseRevenue.start(account),
        },
      isActive && mayManage && { label: t("close.action"), variant: "danger", onClick: () => close.start(account) },
    ];
  }

  const columns: DataTableColumn<GlobalAccount>[] = [
    {
      key: "account",
      title: t("account"),
      width: "minmax(200px, 2fr)",
      // The second note is there just for an account that takes capital revenue; otherwise the
      // country stands alone.
      render: (account) => (
        <NotedCell notes={[countryLabel(account.countryCode), account.capitalRevenueSource && t("revenue.mark")]}>
          {accountTitle(account)}
        </NotedCell>
      ),
    },
    { key: "currency", title: t("currency"), isMobileSummary: true, render: currenciesOf },
    {
      key: "methods",
      title: t("methods"),
      width: "minmax(180px, 2fr)",
      // Features are listed per currency, so methods repeat: EUR by LOCAL, GBP by LOCAL and USD by
      // SWIFT give two names, not three. Any method other than LOCAL is worded as SWIFT.
      render: (account) =>
        [...new Set(featuresOf(account).map(({ transferMethod }) => transferMethod))]
          .map((method) => t(`createForm.transferMethod.${method === "LOCAL" ? "local" : "swift"}`))
          .join(comma()),
    },
    {
      key: "number",
      title: t("accountNumber"),
      width: "minmax(140px, 1.2fr)",
      // Some accounts have an IBAN and no account number, so the IBAN stands in, and a dash when
      // both are empty.
      render: ({ accountNumber, iban }) => (
        <span className="tw:font-mono tw:text-sm">{accountNumber || iban || "—"}</span>
      ),
    },
    {
      key: "status",
      title: t("status"),
      isMobileSummary: true,
      render: ({ status }) => <StatusBadge size="small" status={status} texts="banking:status" />,
    },
  ];

  // The table takes its rows from list.table, so the function inside LoadState ignores its
  // argument and merely delays the table until there is something to show. Dialogs are mounted
  // when asked for and unmounted on close, so a form starts afresh each time. Every object state
  // other than "rename" means details.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={
        mayManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setDialog("create")}>
            {t("createModal.title")}
          </Button>
        )
      }
    >
      <div data-walkthrough="vault-accounts-list" className="tw:flex tw:flex-col tw:gap-3">
        <LoadState
          of={list}
          failedTitle={banking("errors.loadGlobalAccounts")}
          empty={<EmptyState iconName="geographics" title={t("emptyTitle")} description={t("emptyBody")} />}
        >
          {() => (
            <DataTable
              {...list.table}
              aria-label={t("title")}
              columns={columns}
              rowMenu={menuOf}
              onRowClick={(account) => setDialog({ kind: "details", account })}
            />
          )}
        </LoadState>
        <ShowMoreButton of={list} />
      </div>
      {dialog === "create" && <CreateGlobalAccountModal brandId={brandId} onClose={closeDialog} />}
      {typeof dialog === "object" &&
        (dialog.kind === "rename" ? (
          <EditGlobalAccountNicknameModal brandId={brandId} account={dialog.account} onClose={closeDialog} />
        ) : (
          <AccountDetailsDialog brandId={brandId} account={dialog.account} letter={letter} onClose={closeDialog} />
        ))}
      {close.dialog}
      {chooseRevenue.dialog}
    </DashboardSectionShell>
  );
}
