/*
 * Draws a brand's event operations: what needs attention, the tabs, and a drawer when a hold is
 * open. The brand comes from useVenueWork, the tab from the route's params and the hold from
 * useOpenRecord, so the page has no state of its own to keep in step.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { whenWanted } from "@/kernel/when-wanted";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import {
  brandPeopleWalkthrough,
  brandSpendWalkthrough,
  eventOperationsWalkthrough,
} from "@/kit/walkthrough/definitions/venue-operations";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AttentionList } from "./AttentionList";
import { VENUE_TABS } from "./tabs";
import { useVenueWork } from "../work/venue-work";

const HoldDrawer = whenWanted(async () => (await import("../holds/HoldDrawer")).HoldDrawer);

export function EventOperationsPage() {
  const { brandId } = useVenueWork();
  // What is open or chosen belongs to one brand.
  return <VenueWork key={brandId} brandId={brandId} />;
}

function VenueWork({ brandId }: { brandId: string }) {
  const { t } = useTranslation("venueOps");
  const { tab } = useParams();
  // The attention rows use the same "hold" name, so opening a hold from a row brings up the drawer
  // below.
  const hold = useOpenRecord("hold");
  // A missing or unknown tab counts as being about shows, so exactly one of the three walkthroughs
  // is enabled at a time.
  const isAboutShows = tab !== "people" && tab !== "spend";
  useWalkthrough(eventOperationsWalkthrough, { enabled: isAboutShows });
  useWalkthrough(brandPeopleWalkthrough, { enabled: tab === "people" });
  useWalkthrough(brandSpendWalkthrough, { enabled: tab === "spend" });
  const { header, tabs } = eventOperationsWalkthrough.anchors;
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      tabsLabel={t("tabs.label")}
      tabsPath={`/brand/${brandId}/event-operations`}
      tabs={VENUE_TABS.map(({ value, Panel }) => ({ value, label: t(`tabs.${value}`), content: <Panel /> }))}
      walkthroughId={header}
      tabsWalkthroughId={tabs}
    >
      <AttentionList />
      {hold.id && <HoldDrawer key={hold.id} holdId={hold.id} onClose={hold.close} />}
    </DashboardSectionShell>
  );
}
