/*
 * Lists messages in a table whose cells put a main line above smaller notes. The caller supplies
 * rows and table state; this component fixes the columns, the row identity and where a row leads.
 * Name link and row click share `addressOf`, so they can't diverge. The event around the page, if
 * there is one, decides whether rows mention their own event.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { percentOf } from "@/kernel/format/numbers";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { DataTableColumn } from "@/kit/table/column";
import type { DataTableProps } from "@/kit/table/data-table-props";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { audienceLabelOf } from "../audience-rules";
import { useMessagingPaths } from "./design-editor-slot";
import type { MessagingCampaign } from "./messaging-records";
import { useEventScope } from "./useEventScope";
import { useHasPreviousPages } from "../use-messaging-access";

export function CampaignStatusBadge({ status }: Pick<MessagingCampaign, "status">) {
  const { t } = useTranslation("messaging");
  const text = t(`status.${status}`);
  // The badge is hidden from screen readers, which get a full sentence instead of a bare status
  // word.
  return (
    <>
      <StatusBadge aria-hidden text={text} status={status} />
      <span className="tw:sr-only">{t("status.ariaLabel", { status: text })}</span>
    </>
  );
}

function CampaignResultsCell({ campaign: { stats, status } }: { campaign: MessagingCampaign }) {
  const { t } = useTranslation("messaging", { keyPrefix: "list" });
  const format = useFormat();
  // Missing figures are explained only for a sent message; for any other status the note stays
  // empty.
  if (!stats) return status === "sent" ? t("resultsSoon") : null;
  // `count` picks the plural form, while `formatted` is the number as shown.
  const delivered = t("delivered", { count: stats.delivered, formatted: format.number(stats.delivered) });
  // Without a usable rate the cell shows the delivered count alone.
  const rate = percentOf(stats.openRate, stats.opened, stats.delivered);
  return rate === null ? delivered : `${delivered} · ${t("opened", { rate: format.percent(rate) })}`;
}

type CampaignTableProps = Omit<DataTableProps<MessagingCampaign>, "columns" | "getRowId"> & {
  brandId: string;
  /**
   * Drops the audience column and uses the embedded look.
   */
  compact?: boolean;
};

export function CampaignTable({ brandId, compact = false, ...table }: CampaignTableProps) {
  const { t } = useTranslation("messaging");
  const format = useFormat();
  const navigate = useNavigate();
  const scopeOf = useEventScope();
  const { basePath, event } = useMessagingPaths(brandId);
  const hasPreviousPages = useHasPreviousPages();
  // The classic page is used only if the row hints at it, names an event, and the previous pages
  // are available; if one of these is lacking, the link goes to the campaign page under
  // `basePath`.
  const addressOf = ({ id, eventId, manageUrlHint }: MessagingCampaign) =>
    manageUrlHint === "event_messaging" && eventId && hasPreviousPages
      ? `/event/${eventId}/messaging/classic`
      : `${basePath}/campaigns/${id}`;

  // A status other than sent or scheduled, such as draft or failed, shows the time of the last
  // edit.
  function timeOf({ status, sentAt, scheduledAt, updatedAt }: MessagingCampaign) {
    if (status === "sent") return t("list.sentAt", { time: format.moment(sentAt) });
    if (status === "scheduled") return t("list.scheduledFor", { time: format.moment(scheduledAt) });
    return t("list.editedAt", { time: format.moment(updatedAt) });
  }

  const columns: DataTableColumn<MessagingCampaign>[] = [
    {
      key: "name",
      title: t("list.columns.message"),
      width: "minmax(200px, 3fr)",
      // Within one event the second note is `false`, since every row would repeat the same event.
      // A message without a name still needs link text, hence the fallback.
      render: (campaign) => (
        <NotedCell notes={[t(`channel.${campaign.channel}`), !event && scopeOf(campaign.event)]}>
          <RowLink to={addressOf(campaign)}>{campaign.name || t("editor.untitled")}</RowLink>
        </NotedCell>
      ),
    },
    {
      key: "audience",
      title: t("list.columns.audience"),
      width: "minmax(180px, 3fr)",
      isHiddenOnMobile: true,
      // The origin notes exclude each other, so at most one follows the purpose.
      render: (campaign) => (
        <NotedCell
          notes={[
            t(`purpose.short.${campaign.purpose}`),
            campaign.origin === "automation" && t("list.automatic"),
            campaign.origin === "classic" && t("list.classic"),
          ]}
        >
          {audienceLabelOf(t, campaign)}
        </NotedCell>
      ),
    },
    {
      key: "status",
      title: t("list.columns.status"),
      width: "120px",
      isMobileSummary: true,
      render: ({ status }) => <CampaignStatusBadge status={status} />,
    },
    {
      key: "when",
      title: t("list.columns.when"),
      width: "minmax(200px, 2fr)",
      render: (campaign) => (
        <NotedCell notes={<CampaignResultsCell campaign={campaign} />}>{timeOf(campaign)}</NotedCell>
      ),
    },
  ];
  // The order of the props matters: `table` may override the variant and pagination set before it,
  // but not the columns, row id or click handler after it.
  return (
    <DataTable
      variant={compact ? "embedded" : "default"}
      isPaginationEnabled={false}
      {...table}
      columns={columns.filter(({ key }) => !compact || key !== "audience")}
      getRowId={({ id }) => id}
      onRowClick={(campaign) => void navigate(addressOf(campaign))}
    />
  );
}
