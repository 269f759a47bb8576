/*
 * Puts an event's contract views side by side as tabs, one for each entry in `VIEWS`. The context
 * query tells whether the user may read and edit. Until it grants reading there are no tabs, only
 * the state of loading or a notice that access is refused. The views share one context, with the
 * event's currency filled in where it has none.
 */
import { useQuery } from "@tanstack/react-query";
import type { ComponentType } from "react";
import { useSearchParams } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { contractsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { contractsContextQuery, type ContractsContext } from "../contracts";
import { ContractsListView } from "./ContractsListView";
import { PaperworkPanel } from "../paperwork/PaperworkPanel";
import { PaymentsOwedView } from "../payments/PaymentsOwedView";
import { PurchaseOrdersView } from "../payments/PurchaseOrdersView";
import { useContractsLabels } from "../useContractsLabels";

/**
 * Every view is given the same props, whether it needs them or not: the contracts list, for one,
 * doesn't take `context`.
 */
export interface ContractsViewProps {
  eventId: string;
  brandId: string;
  canEdit: boolean;
  context: ContractsContext;
}

/** In the order of their tabs. Each brings its own buttons; its name is in `section.views`. */
const VIEWS: Record<string, ComponentType<ContractsViewProps>> = {
  contracts: ContractsListView,
  paperwork: PaperworkPanel,
  orders: PurchaseOrdersView,
  payments: PaymentsOwedView,
};

export function ContractsSection() {
  const { t } = useContractsLabels();
  const { eventId, brandId } = useWorkspace();
  const context = useQuery(contractsContextQuery(eventId));
  const ofEvent = useOpenEvent().currency?.currency ?? "";
  // Also false while the context is loading or if it never arrived, so neither the tabs nor the
  // tour start before the right to read is known.
  const mayRead = !!context.data?.viewer.canRead;
  const [address] = useSearchParams();
  // The agents' paperwork has a tour of its own.
  useWalkthrough(contractsWalkthrough, { enabled: mayRead && address.get("view") !== "paperwork" });

  // The content waits for the context, so a view can count on having one. With `||` an empty
  // currency gives way to the event's too, which `??` would let through.
  const tabs = Object.entries(VIEWS).map(([value, View]) => ({
    value,
    label: t(`section.views.${value}`),
    content: context.data && (
      <View
        {...{ eventId, brandId }}
        canEdit={context.data.viewer.canEdit}
        context={{ ...context.data, currency: context.data.currency || ofEvent }}
      />
    ),
  }));
  // Without the right to read, `LoadState` covers loading and failure; its child, the refusal, is
  // for a context that has arrived.
  return (
    <DashboardSectionShell
      title={t("section.title")}
      subtitle={t("section.subtitle")}
      tabs={mayRead ? tabs : undefined}
      tabsParameter="view"
      walkthroughId={contractsWalkthrough.anchors.header}
      tabsWalkthroughId={contractsWalkthrough.anchors.views}
    >
      {!mayRead && (
        <LoadState of={context}>
          {() => <EmptyState iconName="lock" title={t("access.title")} description={t("access.body")} />}
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}
