/*
 * Picks one of three views for accreditation: a notice for those who can't manage the event, the
 * hand-out desk, or the tabs with passes, groups and setup. The right to manage comes from the
 * workspace, while the desk is chosen by the address, so it can be linked to and left by the back
 * link.
 */
import { Suspense } from "react";
import { useSearchParams } from "react-router";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { hasVendorAllocations, VendorAllocationsList } from "@/site/VendorAllocationsList";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { lazyPart } from "@/kit/lazy-part";
import { usePassesLabels } from "../usePassesLabels";
import { PassGroups } from "./PassGroups";
import { PassList } from "./PassList";
import { PassSetup } from "./PassSetup";

/**
 * The desk's code loads when it is first shown, which is why it needs the Suspense around it
 * below.
 */
const HandOutScreen = lazyPart(async () => (await import("@/desks/HandOutScreen")).HandOutScreen);

/** The passes of the people at work, and the desk that hands them out. */
export function AccreditationSection() {
  const { t } = usePassesLabels();
  const { eventId, canManage, verticals, sectionName } = useWorkspace();
  const [address] = useSearchParams();
  // Stands before the look at the desk, so an address with desk=hand-out gives the same notice.
  // The hooks stay above it, since React needs them called in the same order on every render.
  if (!canManage)
    return (
      <DashboardSectionShell title={t("title")}>
        <EmptyState
          iconName="security"
          title={t("credentialAccess.notAvailableTitle")}
          description={t("errors.forbidden")}
        />
      </DashboardSectionShell>
    );
  // The desk replaces the tabs altogether; any other value of the parameter falls through to them.
  if (address.get("desk") === "hand-out")
    return (
      <DashboardSectionShell
        title={t("handOut")}
        width="focused"
        back={{ to: sectionAddress(eventId, "passes"), label: t("title") }}
      >
        <Suspense fallback={<LoadingPanel />}>
          <HandOutScreen eventId={eventId} />
        </Suspense>
      </DashboardSectionShell>
    );
  // The last tab depends on the event's verticals; without vendor allocations its entry is false
  // instead of a tab.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      tabsParameter="view"
      tabs={[
        { value: "passes", label: t("views.passes"), content: <PassList /> },
        { value: "groups", label: t("views.groups"), content: <PassGroups /> },
        { value: "setup", label: t("views.setup"), content: <PassSetup /> },
        hasVendorAllocations(verticals) && {
          value: "allocations",
          label: sectionName("allocations"),
          content: <VendorAllocationsList />,
        },
      ]}
    />
  );
}
