/*
 * Builds the insights section of an event as tabs, with the address naming the open one. The
 * viewer's rights and their role in the event decide which tabs exist, and the tab id from the
 * address is looked up among those. Choosing a tab only navigates; the new address then brings the
 * new card, so the choice is kept nowhere else.
 */
import { useTranslation } from "react-i18next";
import { Navigate, useNavigate, useParams } from "react-router";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { eventInsightsWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { isStaffOnly, may } from "@/kernel/roles/rights";
import { OnSaleReplayPanel } from "../replay/OnSaleReplayPanel";
import { BuyerMixCard } from "./BuyerMixCard";
import { ComparisonCard } from "./ComparisonCard";
import { SalesForecastCard } from "./SalesForecastCard";

export function EventInsights() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const { viewer } = useFrameNavigation();
  const { tabId } = useParams();
  const navigate = useNavigate();

  // The role in this event outranks the viewer's general rights: a promoter loses the forecast,
  // comparison and buyers tabs even where may would grant them. The replay tab asks for its own
  // right alone.
  const isPromoter = event.self?.role === "promoter";
  const seesSales = !isPromoter && may(viewer, "event.salesAnalytics");
  // Serves twice: as the whole section when no tab is left, and inside the comparison tab when
  // that card's request is answered with 403.
  const noAccess = (
    <EmptyState iconName="statistics" title={t("insights.noAccessTitle")} description={t("insights.noAccessBody")} />
  );
  // The order is also one of preference, since the first entry left is the default. A refused
  // entry is false, and the filter takes it out before its value is read.
  const tabs = [
    seesSales && {
      value: "sales-pace",
      title: t("salesForecast.title"),
      card: <SalesForecastCard eventId={event.id} brandId={event.owner.id} />,
    },
    !isPromoter &&
      may(viewer, "event.comparison") && {
        value: "compared-with-last-time",
        title: t("eventComparison:title"),
        card: <ComparisonCard eventId={event.id} brandId={event.owner.id} forbiddenView={noAccess} />,
      },
    seesSales && { value: "buyers", title: t("buyerMix.title"), card: <BuyerMixCard eventId={event.id} /> },
    may(viewer, "event.onSaleReplay") && {
      value: "on-sale-replay",
      title: t("onSaleReplay:title"),
      mark: isStaffOnly(viewer, "event.onSaleReplay") && <StaffOnlyBadge variant="icon" className="tw:ml-1.5" />,
      card: <OnSaleReplayPanel eventId={event.id} timeZone={event.timezone || undefined} />,
    },
  ].filter((tab) => !!tab);
  // A tab id that is absent, unknown or not allowed falls back to the first tab. Navigate then
  // corrects the address and replaces the history entry, so that Back doesn't lead to the wrong
  // address and straight on again.
  const shown = tabs.find(({ value }) => value === tabId) ?? tabs[0];
  const addressOf = (tab: string) => `/event/${event.id}/insights/${tab}`;
  useWalkthrough(eventInsightsWalkthrough, { enabled: tabs.length > 1 });

  // The panel's key joins event and tab, so a change of either mounts a new card and a new error
  // boundary. Without it, a failure caught in one tab could stay on screen in the next.
  return (
    <DashboardSectionShell title={t("insights.title")}>
      {shown ? (
        <>
          {shown.value !== tabId && <Navigate to={addressOf(shown.value)} replace />}
          <TabsGroup
            variant="sections"
            tabs={tabs.map(({ value, title, mark }) => ({
              value,
              label: mark ? (
                <>
                  {title}
                  {mark}
                </>
              ) : (
                title
              ),
            }))}
            selectedValue={shown.value}
            onChange={(tab) => void navigate(addressOf(tab))}
            aria-label={t("insights.tabsLabel")}
            data-walkthrough={eventInsightsWalkthrough.anchors.tabs}
          />
          <div key={`${event.id} ${shown.value}`} role="tabpanel" aria-label={shown.title} className="tw:min-w-0">
            <ErrorBoundary label={shown.title}>{shown.card}</ErrorBoundary>
          </div>
        </>
      ) : (
        noAccess
      )}
    </DashboardSectionShell>
  );
}
