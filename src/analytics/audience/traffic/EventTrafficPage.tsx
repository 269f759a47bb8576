/*
 * Lays out one event's traffic section as a row of tabs. The three visitor tabs all render
 * `Visitors` with a different `view`. It reads the period and the time bucket from the address,
 * asks for one answer and hands that to the panel the view names. The campaign and funnel tabs get
 * no more than the event's id and fetch their own reports, and both depend on the sales analytics
 * permission.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useMay } from "@/kernel/roles/useMay";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { eventTrafficCampaignsWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { SavedPeriods } from "./SavedPeriods";
import { trafficQuery } from "./traffic-service";
import { TrafficCampaigns } from "./TrafficCampaigns";
import { TrafficFunnelPanel } from "./TrafficFunnelPanel";
import { TrafficPeriodPicker, useTrafficPeriod } from "./TrafficPeriodPicker";
import { VisitorDevices } from "./VisitorDevices";
import { VisitorLocations } from "./VisitorLocations";
import { VisitorsOverTime } from "./VisitorsOverTime";
import { BUCKETS, type Bucket } from "./visits";

const { anchors } = eventTrafficCampaignsWalkthrough;
/**
 * Each name serves as the tab's value, as its translation key under `eventTraffic` and as the
 * `view` that `Visitors` compares, so a new name needs a title and a branch there too.
 */
const VIEWS = ["visits", "locations", "devices"] as const;

/**
 * The shell is keyed by the event's id, so opening another event remounts all the tabs and drops
 * their local state. `SavedPeriods`, which reads its list once on mounting, relies on that.
 */
export function EventTrafficPage() {
  const { t } = useTranslation("events", { keyPrefix: "eventTraffic" });
  const { id } = useOpenEvent();
  // Without this permission the two report entries in `tabs` are `false` instead of objects, so
  // neither component is created and neither report is requested.
  const hasCampaigns = useMay("event.salesAnalytics");
  return (
    <DashboardSectionShell
      key={id}
      title={t("title")}
      tabsPath={`/event/${id}/traffic`}
      tabs={[
        ...VIEWS.map((view) => ({ value: view, label: t(view), content: <Visitors eventId={id} view={view} /> })),
        hasCampaigns && {
          value: "campaigns",
          label: t("campaigns"),
          walkthroughId: anchors.campaignsTab,
          content: <TrafficCampaigns eventId={id} />,
        },
        hasCampaigns && {
          value: "funnel",
          label: t("funnel"),
          walkthroughId: anchors.funnelTab,
          content: <TrafficFunnelPanel eventId={id} />,
        },
      ]}
    />
  );
}

/** Three views of one answer. */
function Visitors({ eventId, view }: { eventId: string; view: (typeof VIEWS)[number] }) {
  const { t } = useTranslation("events");
  // No name is given, so this uses the default address name, the same one `TrafficCampaigns` uses;
  // the funnel passes a name of its own.
  const period = useTrafficPeriod();
  const { filters, setFilters } = useListAddress({ filters: { by: "day" } }).controls;
  // The address can hold any text, so the value is checked before the cast. `Object.hasOwn` also
  // refuses inherited names: `toString` falls back to "day", where an `in` test would accept it.
  const bucket = Object.hasOwn(BUCKETS, filters.by) ? (filters.by as Bucket) : "day";
  // The previous answer stays on screen, dimmed, while a new bucket or period loads. During that
  // time `traffic.bucket` can differ from `bucket`, which is why `VisitorsOverTime` gets both. The
  // remount on a new event keeps one event's figures from standing in for another's.
  const query = useQuery({ ...trafficQuery(eventId, bucket, period.days), placeholderData: keepPreviousData });

  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <TrafficPeriodPicker {...period.picker} />
        <SavedPeriods eventId={eventId} value={period.picker.value} onChange={period.picker.onChange} />
      </div>
      <LoadState
        of={query}
        loading={<LoadingPanel rows={8} title={t("traffic.loadingStatistics")} />}
        isEmpty={({ pageVisits, confirmations, located }) =>
          !pageVisits.length && !confirmations.length && !located.length
        }
        empty={
          <EmptyState iconName="traffic" title={t("eventTraffic.none")} description={t("eventTraffic.noneHint")} />
        }
      >
        {(traffic) => (
          <div
            aria-busy={query.isPlaceholderData}
            className="tw:flex tw:flex-col tw:gap-4 tw:transition-opacity tw:aria-busy:opacity-60"
          >
            {view === "visits" && (
              <VisitorsOverTime {...{ traffic, bucket }} onBucketChange={(by) => setFilters({ by })} />
            )}
            {view === "locations" && <VisitorLocations traffic={traffic} />}
            {view === "devices" && <VisitorDevices traffic={traffic} />}
          </div>
        )}
      </LoadState>
    </>
  );
}
