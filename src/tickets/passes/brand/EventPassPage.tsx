/*
 * Draws the detail page of one pass type: the open brand and the route's id form a PassRef, one
 * query loads the type, and from it come the header, the statistics and the tabs. The header is
 * drawn while the query is still running, so it reads the type through optional chaining; the
 * statistics and tabs wait inside LoadState. The same PassRef goes down to the tabs and to
 * PassStats, which asks separately for a sold pass to learn the currency of its amounts.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { dayAt } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Badge } from "@/kit/badges/Badge";
import { StatStrip } from "@/kit/display/StatStrip";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { toOwnPath, toSafeAddress } from "@/kit/values/web-address";
import { eventPassDetailWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { CoveredEvents } from "./CoveredEvents";
import { firstSoldPassQuery, passesPage, passTypeQuery, type EventPassType, type PassRef } from "./event-passes";
import { Redemptions, SoldPasses } from "./pass-sales";

const { anchors } = eventPassDetailWalkthrough;

export function EventPassPage() {
  const { t } = useTranslation("eventPasses");
  const pass = { brandId: useOpenBrand().id, passTypeId: useParams().passTypeId ?? "" };
  const query = useQuery(passTypeQuery(pass));
  const type = query.data;
  // The walkthrough waits for the type, because the elements that carry its statistics and tabs
  // anchors are drawn only after loading.
  useWalkthrough(eventPassDetailWalkthrough, { enabled: !!type });
  // Compares two yyyy-mm-dd strings, for which text order is date order. The last day itself still
  // counts: with 2030-01-01 the pass has expired from 2030-01-02 UTC on.
  const hasExpired = type?.validityMode === "fixed" && !!type.validUntil && type.validUntil.slice(0, 10) < dayAt("UTC");
  const ended = (type?.isArchived && "common:archived") || (hasExpired && "passes.statuses.expired");
  // Archived goes before expired, and both before draft. The strict test against null keeps a type
  // that is still loading (undefined) and a price of 0 from being called a draft.
  const state = ended || (type?.price === null && "list.draft");
  const buyLink = !hasExpired && toSafeAddress(type?.buyUrl ?? "");
  // A path within the app is of no use outside it, so it becomes a shareable address before
  // copying; other links are copied as they are.
  const copy = (link: string) => copyAndTell(toOwnPath(link) ? shareableAddressOf(link) : link, t("common:copied"));

  return (
    <DashboardSectionShell
      title={type?.name ?? t("page.title")}
      subtitle={type?.description}
      badge={state && <Badge variant="silver" text={t(state)} />}
      back={{ to: passesPage(pass.brandId), label: t("detail.back") }}
      secondaryActions={[type && { label: t("detail.edit"), to: `${passesPage(pass.brandId)}/${type.id}/edit` }]}
      actions={
        buyLink && (
          <Button startIcon={<Icon name="link" />} data-walkthrough={anchors.buylink} onClick={() => copy(buyLink)}>
            {t("detail.copyBuyLink")}
          </Button>
        )
      }
    >
      <LoadState of={query}>
        {({ stats, defaultTicketTypeStrategy }) => (
          <>
            <PassStats pass={pass} stats={stats} />
            <PageTabs
              label={t("page.title")}
              walkthroughId={anchors.tabs}
              tabs={[
                {
                  value: "events",
                  label: t("events.title"),
                  content: (
                    <CoveredEvents
                      pass={pass}
                      isAutomatic={defaultTicketTypeStrategy === "cheapest_public"}
                      isSold={stats.passesSold > 0}
                    />
                  ),
                },
                { value: "passes", label: t("passes.title"), content: <SoldPasses pass={pass} /> },
                { value: "bookings", label: t("redemptions.title"), content: <Redemptions pass={pass} /> },
              ]}
            />
          </>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

function PassStats({ pass, stats }: { pass: PassRef; stats: EventPassType["stats"] }) {
  const { t } = useTranslation("eventPasses", { keyPrefix: "stats" });
  const format = useFormat();
  // The type's currency may have been changed since its passes were sold.
  const sold = useQuery(firstSoldPassQuery(pass)).data;
  const currency = sold?.[0]?.currency;
  // Three cases: with a currency the amount is formatted as money; with an answer but no currency,
  // as when nothing has been sold, it is a plain number; before the answer arrives `sold` is
  // undefined, and so is the figure passed to the formatter.
  const money = (minor: number) => (currency ? format.money(minor, currency) : format.number(sold && minor));
  // Each key doubles as the item's key and as the name of its label under `stats`, so renaming one
  // needs the same change in the texts. StatStrip gets the items in the order written here.
  const figures = {
    passesSold: format.number(stats.passesSold),
    creditsUsed: (
      <>
        {format.number(stats.creditsUsed)}{" "}
        <span className="tw:text-sm tw:font-normal tw:tracking-normal tw:text-ink-soft">
          {t("creditsOf", { total: format.number(stats.creditsTotal) })}
        </span>
      </>
    ),
    creditsOutstanding: format.number(stats.creditsOutstanding),
    redemptions: format.number(stats.redemptions),
    revenueAllocated: money(stats.allocatedAmount),
    revenueWaiting: money(stats.unallocatedAmount),
  };
  return (
    <div data-walkthrough={anchors.stats}>
      <StatStrip items={Object.entries(figures).map(([key, value]) => ({ key, label: t(key), value }))} />
    </div>
  );
}
