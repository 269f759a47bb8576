/*
 * Lays the networking page out as tabs. One query reads the overview, and the setup, meetings and
 * people tabs each take their part of it once it has loaded. The Q&A tab gets only the event and
 * the right to manage, as its boards are read by a query of their own. People who cannot manage
 * see setup and Q&A alone.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { networkingWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useNetworkingLabels } from "../useNetworkingLabels";
import { AttendeeList } from "./AttendeeList";
import { MeetingList } from "./MeetingList";
import { networkingQuery, type NetworkingOverview } from "./networking";
import { NetworkingSetup } from "./NetworkingSetup";
import { QaBoards } from "./QaBoards";

/** How ticket holders meet each other and the exhibitors, and ask their questions. */
export function NetworkingSection() {
  const { t } = useNetworkingLabels();
  const { eventId, canManage } = useWorkspace();
  const overview = useQuery(networkingQuery(eventId));
  // Waits for the overview, so that the walkthrough is not enabled while the tabs have no content
  // yet.
  useWalkthrough(networkingWalkthrough, { enabled: !!overview.data });
  // The value names the tab and also picks its label, so "setup" needs a text under views.setup.
  // contentOf runs inside LoadState and can therefore count on having data.
  const tab = (value: string, contentOf: (data: NetworkingOverview) => ReactNode) => ({
    value,
    label: t(`views.${value}`),
    content: <LoadState of={overview}>{contentOf}</LoadState>,
  });
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      walkthroughId="em-networking-header"
      tabsParameter="view"
      tabsWalkthroughId={networkingWalkthrough.anchors.views}
      tabs={[
        tab("setup", (data) => <NetworkingSetup eventId={eventId} canManage={canManage} overview={data} />),
        ...(canManage
          ? [
              tab("meetings", ({ meetings }) => <MeetingList eventId={eventId} meetings={meetings} />),
              tab("people", ({ people }) => <AttendeeList eventId={eventId} people={people} />),
            ]
          : []),
        { value: "qa", label: t("views.qa"), content: <QaBoards eventId={eventId} canManage={canManage} /> },
      ]}
    />
  );
}
