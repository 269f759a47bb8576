/*
 * Shows the event operations of one brand as a page with a tab for each entry of VENUE_TABS.
 */
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { VENUE_TABS } from "./tabs";
import { useVenueWork } from "./venue-work";

export function EventOperationsPage() {
  const { brandId } = useVenueWork();
  // The key makes React mount everything anew when the brand changes, so that state held in a tab
  // isn't carried over.
  return <VenueWork key={brandId} brandId={brandId} />;
}

function VenueWork({ brandId }: { brandId: string }) {
  const { t } = useTranslation("venueOps");
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      tabsPath={`/brand/${brandId}/event-operations`}
      tabs={VENUE_TABS.map(({ value, Panel }) => ({ value, label: t(`tabs.${value}`), content: <Panel /> }))}
      walkthroughId="venue-ops-header"
      tabsWalkthroughId="venue-ops-tabs"
    />
  );
}
