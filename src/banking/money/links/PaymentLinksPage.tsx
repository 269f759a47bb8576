/*
 * Lists a brand's payment links under a status filter and lets those who may move money create,
 * send and switch them. One dialog state decides which of the create and send dialogs is open, so
 * the two can't be open together, and the create dialog hands over to the other by putting its new
 * link there. Turning a link on or off goes through toggle, which brings its own confirmation.
 * Rows come from usePagedList as PaymentLink records, and the helpers of payment-link put amounts
 * into words.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { comma } from "@/kit/values/sentences";
import { vaultPaymentLinksWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { formatBankingMoney } from "../amounts";
import { vaultMoneyKeys } from "../../banking-keys";
import { RefreshButton } from "../../requests/RefreshButton";
import { useBankingWrite } from "../../useBankingWrite";
import { CreatePaymentLinkDialog } from "./CreatePaymentLinkDialog";
import { askedAmountOf, copyLink, linkFailureText, paymentLinksQuery, setLinkActive } from "./payment-link";
import type { PaymentLink } from "./payment-link";
import { SendPaymentLinkModal } from "./SendPaymentLinkModal";

export function PaymentLinksPage() {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "links" });
  const { t: common } = useTranslation("vaultMoney", { keyPrefix: "common" });
  const format = useFormat();
  const brand = useOpenBrand();
  // Decides whether the button to create and the menu's send and switch entries appear; copying
  // and opening a link don't depend on it.
  const mayManage = useMay("brand.moveMoney");
  const list = usePagedList(paymentLinksQuery(brand.id), { filters: { status: "" } });
  // Three states in one: undefined is closed, "create" opens the form, and a link opens the
  // sending dialog for that link.
  const [dialog, setDialog] = useState<"create" | PaymentLink>();
  const closeDialog = () => setDialog(undefined);
  useWalkthrough(vaultPaymentLinksWalkthrough);

  // Everything in toggle is derived from the link's present status, so the question, the request
  // and the message agree: an inactive link is turned on, another is turned off.
  const isOff = ({ status }: PaymentLink) => status === "inactive";
  const toggle = useBankingWrite({
    brandId: brand.id,
    // Here isOff(link) is the wanted new state: true for an inactive link, which is thereby
    // activated.
    write: (link: PaymentLink, attempt) => setLinkActive(brand.id, link, isOff(link), attempt),
    confirm: (link) => ({
      title: t(isOff(link) ? "toggle.onTitle" : "toggle.offTitle"),
      message: t(isOff(link) ? "toggle.onBody" : "toggle.offBody", { title: link.title }),
      confirmLabel: t(isOff(link) ? "toggle.turnOn" : "toggle.turnOff"),
      tone: isOff(link) ? "default" : "danger",
    }),
    // Reads the link as it was handed to start, before the change, so one that was inactive has
    // now been turned on.
    success: (_, link) => t(isOff(link) ? "toggle.turnedOn" : "toggle.turnedOff"),
    failure: linkFailureText(t("toggle.errorFailed")),
  });

  // Entries whose condition fails stay in the array as falsy values instead of being filtered out
  // here. Only an active link can be turned off and only an inactive one turned on, so one that is
  // expired, paid or unknown has neither entry.
  function menuOf(link: PaymentLink): Actions {
    const { title, url, status } = link;
    return [
      url && { label: t("copyLabel", { title }), startIcon: "copy", onClick: () => void copyLink(link) },
      url && {
        label: t("openLabel", { title }),
        startIcon: "link",
        // noopener keeps the opened page from reaching this window, and noreferrer keeps this
        // page's address from it.
        onClick: () => window.open(url, "_blank", "noopener,noreferrer"),
      },
      mayManage &&
        link.canSend && { label: t("sendLabel", { title }), startIcon: "send", onClick: () => setDialog(link) },
      mayManage &&
        status === "active" && {
          label: t("toggle.turnOffLabel", { title }),
          startIcon: "ban",
          onClick: () => toggle.start(link),
        },
      mayManage &&
        isOff(link) && {
          label: t("toggle.turnOnLabel", { title }),
          startIcon: "toggle",
          onClick: () => toggle.start(link),
        },
    ];
  }

  // Only an explicit false counts as missing details. While meta is still undefined the details
  // count as available, so the warning doesn't flash up.
  const hasDetails = list.meta?.payment_details_available !== false;
  // The order matters, as null is falsy too: a null count is unknown and gets a dash, while 0 is
  // known and says that nothing was paid yet. With a count of 3, the collected sums are joined in
  // one line, with the number of payments as its note.
  function collectedBy({ paidCount, collected }: PaymentLink) {
    if (!hasDetails || paidCount === null) return "—";
    if (!paidCount) return t("nothingYet");
    return (
      <NotedCell notes={[t("paidCount", { count: paidCount })]}>
        {collected.map((each) => formatBankingMoney(each)).join(comma())}
      </NotedCell>
    );
  }

  const columns: DataTableColumn<PaymentLink>[] = [
    {
      key: "title",
      title: t("column.link"),
      width: "minmax(200px, 2.2fr)",
      render: ({ title, reusable, expiresAt }) => (
        <NotedCell
          notes={[t(reusable ? "reusable" : "singleUse"), expiresAt && t("endsOn", { date: format.day(expiresAt) })]}
        >
          {title}
        </NotedCell>
      ),
    },
    {
      key: "amount",
      title: t("column.amount"),
      width: "minmax(140px, 1.6fr)",
      isMobileSummary: true,
      render: askedAmountOf,
    },
    {
      key: "status",
      title: t("column.status"),
      width: "minmax(150px, 1fr)",
      isMobileSummary: true,
      render: ({ status }) => <StatusBadge size="small" status={status} text={t(`status.${status}`)} />,
    },
    { key: "collected", title: t("column.collected"), width: "minmax(130px, 1.2fr)", render: collectedBy },
  ];

  // Picks the words for an empty list, so that a filter without matches doesn't read as a brand
  // without links.
  const kind = list.isNarrowed ? "emptyFiltered" : "empty";
  return (
    <DashboardSectionShell
      title={t("pageTitle")}
      subtitle={t("pageSubtitle")}
      actions={
        mayManage && (
          <Button
            startIcon={<Icon name="plus" />}
            data-walkthrough="vault-payment-links-create"
            onClick={() => setDialog("create")}
          >
            {t("create.open")}
          </Button>
        )
      }
    >
      {!mayManage && <Callout>{t("ownersOnly")}</Callout>}
      <div className="tw:flex tw:items-center tw:justify-between tw:gap-2">
        <TabsGroup
          data-walkthrough="vault-payment-links-filters"
          aria-label={t("filter.label")}
          tabs={(["", "active", "inactive", "expired"] as const).map((value) => ({
            value: value as string,
            label: t(`filter.${value || "all"}`),
          }))}
          selectedValue={list.filters.status}
          onChange={(status) => list.setFilters({ status })}
        />
        <RefreshButton label={common("refresh")} queryKey={vaultMoneyKeys.paymentLinksRoot(brand.id)} />
      </div>
      {!hasDetails && <Callout iconName="warning">{t("detailsUnavailable")}</Callout>}
      <div data-walkthrough="vault-payment-links-list">
        <LoadState
          of={list}
          failedTitle={t("loadError")}
          isEmpty={(rows) => !rows.length && !list.table.isLoading}
          empty={<EmptyState iconName="link" title={t(`${kind}Title`)} description={t(`${kind}Body`)} />}
        >
          {() => <DataTable {...list.table} aria-label={t("listTitle")} columns={columns} rowMenu={menuOf} />}
        </LoadState>
      </div>
      {dialog === "create" && <CreatePaymentLinkDialog brand={brand} onSend={setDialog} onClose={closeDialog} />}
      {typeof dialog === "object" && <SendPaymentLinkModal brandId={brand.id} link={dialog} onClose={closeDialog} />}
      {toggle.dialog}
    </DashboardSectionShell>
  );
}
