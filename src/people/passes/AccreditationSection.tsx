import { lazy, Suspense } from "react";
import { useSearchParams } from "react-router";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { hasVendorAllocations, VendorAllocationsList } from "@/site/VendorAllocationsList";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { usePassesLabels } from "../usePassesLabels";
import { PassGroups } from "./PassGroups";
import { PassList } from "./PassList";
import { PassSetup } from "./PassSetup";
import { PassViews } from "./PassViews";

const HandOutScreen = lazy(async () => ({ default: (await import("@/desks/HandOutScreen")).HandOutScreen }));

/** The passes of the people at work, and the desk that hands them out. */
export function AccreditationSection() {
  const { t } = usePassesLabels();
  const { eventId, canManage, verticals } = useWorkspace();
  const [address] = useSearchParams();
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
  const view = address.get("view");
  if (view === "allocations" && hasVendorAllocations(verticals))
    return (
      <Suspense fallback={<LoadingPanel />}>
        <VendorAllocationsList title={t("title")} views={<PassViews current="allocations" />} />
      </Suspense>
    );
  if (view === "groups") return <PassGroups />;
  return view === "setup" ? <PassSetup /> : <PassList />;
}
