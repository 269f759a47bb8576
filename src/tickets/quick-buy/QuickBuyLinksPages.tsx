/*
 * Lists the quick-buy links of a brand or of a single event, and opens the dialogs that act on
 * them. Both pages are thin wrappers around the same component; the presence of an event id
 * switches the query, the walkthrough and the text under a link's name. One piece of state holds
 * the open dialog together with its link. The dialogs change nothing here directly: they save
 * through the service and refresh the links, and the table follows the query.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useEvent } from "@/kernel/events/event-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { openWebAddress, WEB_PROTOCOLS } from "@/kit/values/web-address";
import { quickBuyLinksEventWalkthrough, quickBuyLinksWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { LinkAddress, QuickBuyLinkDeleteModal, QuickBuyLinkQrModal } from "./link-dialogs";
import { useTargetText } from "./link-targets";
import { hasExpired, type QuickBuyLink } from "./quick-buy-link";
import { linksQuery } from "./quick-buy-service";
import { QuickBuyLinkFormDialog } from "./QuickBuyLinkFormDialog";

/**
 * The key remounts the list when another brand is opened, so a dialog can't stay open with a link
 * of the previous brand.
 */
export function BrandQuickBuyLinksPage() {
  const { id } = useOpenBrand();
  return <QuickBuyLinksExperience key={id} brandId={id} />;
}

/**
 * Links are stored under a brand, so the event's owner supplies the brand id. The key is the event
 * here, since two events can share an owner.
 */
export function EventQuickBuyLinksPage() {
  const { id, owner } = useOpenEvent();
  return <QuickBuyLinksExperience key={id} brandId={owner.id} eventId={id} />;
}

function QuickBuyLinksExperience({ brandId, eventId }: { brandId: string; eventId?: string }) {
  const { t } = useTranslation("quickBuyLinks", { keyPrefix: "list" });
  const format = useFormat();
  const links = useQuery(linksQuery(brandId, eventId));
  // Undefined means no dialog. A single value keeps two from being open at once, and the union
  // makes the link optional for the form alone, where its absence means a new link.
  const [dialog, setDialog] = useState<
    { kind: "form"; link?: QuickBuyLink } | { kind: "qr" | "delete"; link: QuickBuyLink }
  >();
  const shared = { brandId, onClose: () => setDialog(undefined) };
  // Waits for the links to load, so the table or the empty state is in place before the tour can
  // point at the page. An empty list also counts as loaded, because an empty array is truthy.
  useWalkthrough(eventId ? quickBuyLinksEventWalkthrough : quickBuyLinksWalkthrough, { enabled: !!links.data });

  const columns: DataTableColumn<QuickBuyLink>[] = [
    {
      key: "label",
      title: t("link"),
      width: "minmax(180px, 2fr)",
      isMobileSummary: true,
      // The event's name is shown in the brand's list, where rows can belong to different events,
      // and left out on an event's own page.
      render: (link) => <LinkName link={link} withEvent={!eventId} />,
    },
    {
      key: "publicUrl",
      title: t("address"),
      width: "minmax(160px, 2fr)",
      render: (link) => <LinkAddress link={link} />,
    },
    { key: "promoCode", title: t("promoCode"), render: ({ promoCode }) => promoCode || "—" },
    {
      key: "expiresAt",
      title: t("expires"),
      width: "minmax(150px, 1fr)",
      render: ({ expiresAt }) => format.moment(expiresAt),
    },
    {
      key: "status",
      title: t("status"),
      width: "minmax(190px, 1fr)",
      render: (link) => <QuickBuyLinkStatusBadges link={link} />,
    },
  ];

  // Paging starts at 21 links. A dialog is mounted when its kind is set and unmounted on close, so
  // it starts fresh from the link in the state each time. That link is the row as it was when the
  // menu was used, not a live copy.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      badge={<StaffOnlyBadge />}
      walkthroughId="quick-buy-links-intro"
      actions={
        <Button
          startIcon={<Icon name="plus" />}
          data-walkthrough="quick-buy-links-create"
          onClick={() => setDialog({ kind: "form" })}
        >
          {t("create")}
        </Button>
      }
    >
      <LoadState
        of={links}
        failedTitle={t("loadFailed")}
        empty={<EmptyState iconName="link" title={t("empty")} description={t("emptyHint")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            data-walkthrough="quick-buy-links-table"
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            isPaginationEnabled={rows.length > 20}
            rowMenu={(link) => [
              { label: t("showQr"), onClick: () => setDialog({ kind: "qr", link }) },
              { label: t("open"), onClick: () => openWebAddress(link.publicUrl, WEB_PROTOCOLS) },
              { label: t("edit"), onClick: () => setDialog({ kind: "form", link }) },
              { label: t("delete"), variant: "danger", onClick: () => setDialog({ kind: "delete", link }) },
            ]}
          />
        )}
      </LoadState>
      {dialog?.kind === "form" && <QuickBuyLinkFormDialog {...shared} eventId={eventId} link={dialog.link} />}
      {dialog?.kind === "qr" && <QuickBuyLinkQrModal {...shared} link={dialog.link} />}
      {dialog?.kind === "delete" && <QuickBuyLinkDeleteModal {...shared} link={dialog.link} />}
    </DashboardSectionShell>
  );
}

function LinkName({ link, withEvent }: { link: QuickBuyLink; withEvent: boolean }) {
  const target = useTargetText(link);
  // Undefined until the event has loaded; the line below the name then leaves it out.
  const eventName = useEvent(link.eventId).data?.displayName;
  // A link for 2 reads "2 × " and the target; without a quantity the target stands alone.
  const sells = link.quantity ? `${link.quantity} × ${target}` : target;
  // The label is optional, so the code takes its place. Filtering before the join keeps a stray
  // separator from appearing when the event's name is hidden or not there yet.
  return (
    <div className="tw:min-w-0">
      <div className="tw:truncate tw:font-medium tw:text-ink">{link.label || link.code}</div>
      <div className="tw:truncate tw:text-xs tw:text-ink-soft">
        {[sells, withEvent && eventName].filter(Boolean).join(" · ")}
      </div>
    </div>
  );
}

/**
 * The first badge is the organiser's switch, the second what the link's state allows. They are
 * independent, so a link can be active and expired at once.
 */
function QuickBuyLinkStatusBadges({ link }: { link: QuickBuyLink }) {
  const { t } = useTranslation("quickBuyLinks", { keyPrefix: "status" });
  const { active, isCurrentlyFulfillable: isReady } = link;
  // Expiry is checked first and hides the readiness badge: an expired link isn't shown as
  // fulfillable even if isCurrentlyFulfillable is true.
  return (
    <span className="tw:flex tw:flex-wrap tw:gap-1.5">
      <Badge variant={active ? "success" : "tertiary"} text={t(active ? "active" : "inactive")} />
      {hasExpired(link) ? (
        <Badge variant="danger" text={t("expired")} />
      ) : (
        <Badge variant={isReady ? "success" : "pending"} text={t(isReady ? "fulfillable" : "notFulfillable")} />
      )}
    </span>
  );
}
