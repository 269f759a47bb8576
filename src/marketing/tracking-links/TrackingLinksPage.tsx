/*
 * Lists the tracking links of the open event and lets the user copy, create and delete them or
 * save one as a QR code. The rows come from `trackingLinksQuery`, and `LoadState` passes them to
 * the table once there are some. Creating and deleting both refresh the path that this query
 * reads, so the table follows without being changed by hand. The creation dialog and the question
 * before a deletion are rendered beside the table, outside `LoadState`, so the first link can be
 * created from the empty state too.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { labelled } from "@/kit/values/labelled";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { notifyError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { copyAndTell } from "@/kit/actions/copy-text";
import { downloadQrCode } from "@/kit/actions/download-canvas";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { toWebAddress } from "@/kit/values/web-address";
import { CreateTrackingLinkDialog } from "./CreateTrackingLinkDialog";
import { trackingLinksPath, trackingLinksQuery, type TrackingLink } from "../tracking-links";
import { deleteTrackingLink } from "./tracking-link-service";

/**
 * For display only: the anchor, the copy button and the QR code work with the full address.
 */
const withoutScheme = (address: string) => address.replace(/^https?:\/\//, "");

function useColumns(): DataTableColumn<TrackingLink>[] {
  const { t } = useTranslation("events", { keyPrefix: "trackingLinks" });
  const format = useFormat();
  const column = useColumn<TrackingLink>();
  return [
    { key: "name", title: t("name"), width: "minmax(140px, 2fr)", sortable: true },
    {
      key: "url",
      title: t("link"),
      width: "minmax(220px, 4fr)",
      copyHeader: [t("link"), t("redirectUrl")],
      // This one column is copied as two. The values must keep the order and the number of
      // `copyHeader`, or they end up under the wrong heading.
      copyValueNormalizer: ({ url, redirectUrl }) => [url, redirectUrl],
      // If `toWebAddress` gives null for the address, the anchor gets no `href`: the text still
      // shows but can't be followed.
      render: ({ name, url, redirectUrl }) => (
        <div className="tw:min-w-0">
          <div className="tw:flex tw:items-center tw:gap-2">
            <a href={toWebAddress(url) ?? undefined} target="_blank" rel="noreferrer" className="tw:link tw:truncate">
              {withoutScheme(url)}
            </a>
            <Clipboard
              text={url}
              iconSize={16}
              ariaLabel={labelled(t("copyLink"), name)}
              copiedTooltipText={t("copiedToClipboard")}
            />
          </div>
          {redirectUrl && (
            <div title={redirectUrl} className="tw:truncate tw:text-sm tw:text-ink-soft">
              {labelled(t("redirectUrl"), withoutScheme(redirectUrl))}
            </div>
          )}
        </div>
      ),
    },
    {
      key: "promoterName",
      title: t("linkedPromoter"),
      width: "minmax(140px, 1fr)",
      sortable: true,
      // `||` and not `??`, because a link without a promoter can have an empty string here, which
      // must show the dash as well.
      render: ({ promoterName }) => promoterName || "—",
    },
    column.count("clicks", t("numberOfClicks"), {
      width: "minmax(150px, 1fr)",
      isMobileSummary: true,
      // `count` selects the plural form, while `formatted` carries the number as it is to be
      // shown.
      renderMobile: ({ clicks }) => t("clickCount", { count: clicks, formatted: format.number(clicks) }),
    }),
    column.count("orders", t("orders")),
    column.money("revenue", t("revenue"), {
      isMobileSummary: true,
      // Revenue arrives in major units and the money column is given minor ones, so 12.5 in USD
      // becomes 1250. The currency is needed because the number of decimals differs between
      // currencies.
      value: ({ revenue, currency }) => decimalToMinor(revenue, currency),
    }),
  ];
}

export function TrackingLinksPage() {
  const { t } = useTranslation("events", { keyPrefix: "trackingLinks" });
  const event = useOpenEvent();
  // Whoever tries a link in another tab comes back to see the click.
  const links = useQuery({ ...trackingLinksQuery(event.id), refetchOnWindowFocus: "always" });
  // Built here and not inside the `LoadState` callback, since `useColumns` calls hooks, which have
  // to run in the same order on every render.
  const columns = useColumns();
  // The dialog is mounted only while this is true, so each opening starts with an empty form.
  const [isCreating, setCreating] = useState(false);
  // A row's menu calls `remove.start` with the link, and the same link reaches both `confirm` and
  // `write`. The question appears through `remove.dialog`, so that must stay in the rendered
  // output.
  const remove = useWrite({
    write: (link: TrackingLink, attempt) => deleteTrackingLink(event.id, link.id, attempt),
    refreshes: { path: trackingLinksPath(event.id) },
    success: t("deleteSuccess"),
    // Names the link in the question, so the user can check that the right row was chosen.
    confirm: ({ name }) => ({
      title: t("deleteTitle"),
      message: (
        <>
          <p>
            {t("deleteWarning")} <strong>{name}</strong>
          </p>
          <p className="tw:mt-2">{t("deleteStops")}</p>
        </>
      ),
      confirmLabel: t("deleteTitle"),
      tone: "danger",
    }),
  });
  // The code holds `url` and not `redirectUrl`, so a scan opens the tracking link and not its
  // target directly. If drawing fails, the user gets a notice.
  const saveQrCode = ({ name, url }: TrackingLink) =>
    downloadQrCode({ value: url, fileName: `${name}.png`, size: 1024, onError: () => notifyError(t("qrFailed")) });

  return (
    <DashboardSectionShell
      title={t("title")}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setCreating(true)}>
          {t("createTrackingLink")}
        </Button>
      }
    >
      <LoadState
        of={links}
        empty={<EmptyState iconName="link" title={t("emptyTitle")} description={t("emptyMessage")} />}
      >
        {(rows) => (
          <>
            <UnpublishedNotice eventId={event.id} />
            <DataTable
              aria-label={t("title")}
              columns={columns}
              data={rows}
              getRowId={({ id }) => id}
              isSearchable
              searchColumnKeys={["name", "promoterName"]}
              enableCopyTable
              rowMenu={(link) => [
                { label: t("copyLink"), onClick: () => void copyAndTell(link.url, t("copiedToClipboard")) },
                { label: t("downloadQr"), onClick: () => void saveQrCode(link) },
                { label: t("deleteTitle"), variant: "danger", onClick: () => remove.start(link) },
              ]}
            />
          </>
        )}
      </LoadState>
      {isCreating && <CreateTrackingLinkDialog eventId={event.id} onClose={() => setCreating(false)} />}
      {remove.dialog}
    </DashboardSectionShell>
  );
}
