import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { tradersWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { traderSetupQuery, useTraderSetupActions } from "../trader-setup";
import { isTrading, traders as traderList, type Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { TraderApplications } from "./TraderApplications";
import { TraderDrawer } from "./TraderDrawer";
import { TraderForm } from "./TraderForm";
import { TraderPitches } from "./TraderPitches";

export function TradersSection() {
  const { t, vendorsT } = useTraderLabels();
  const { eventId, permissions } = useWorkspace();
  const canManage = permissions.canEditArtists;
  const traders = useCollection(traderList);
  const { data: setup } = useQuery(traderSetupQuery(eventId));
  const { open: openApplications, close: closeApplications } = useTraderSetupActions(eventId);
  const [openId, setOpenId] = useState<string>();
  const [edited, setEdited] = useState<Trader | "new">();
  const opened = traders.rows.find(({ id }) => id === openId);
  useWalkthrough(tradersWalkthrough, { enabled: !!traders.data });

  const application = setup?.application;
  const version = setup?.settings.version ?? 0;
  const opening = {
    label: vendorsT("applications.openAction"),
    walkthroughId: tradersWalkthrough.anchors.setup,
    isLoading: openApplications.isPending,
    onClick: () => openApplications.start({ version, newLink: false }),
  };
  const closing = {
    label: vendorsT("applications.closeAction"),
    isLoading: closeApplications.isPending,
    onClick: () => closeApplications.start(version),
  };
  const add = (
    <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
      {vendorsT("actions.addTrader")}
    </Button>
  );

  const views = { applications: TraderApplications, pitches: TraderPitches };
  const belongs = { applications: () => true, pitches: isTrading };
  const tabs = (["applications", "pitches"] as const).map((view) => {
    const View = views[view];
    const rows = traders.data?.filter(belongs[view]);
    const empty = (
      <EmptyState
        iconName="basket"
        title={vendorsT(`empty.${view}.title`)}
        description={vendorsT(application?.isOpen ? "empty.openBody" : `empty.${view}.body`)}
      />
    );
    const content = (
      <LoadState of={{ ...traders, data: rows }} empty={empty}>
        {(shown) => <View traders={shown} onOpen={({ id }) => setOpenId(id)} />}
      </LoadState>
    );
    return { value: view, label: t(`views.${view}`), content };
  });

  return (
    <DashboardSectionShell
      title={vendorsT("title")}
      subtitle={vendorsT("subtitle")}
      actions={canManage && add}
      secondaryActions={canManage && application ? [application.isOpen ? closing : opening] : undefined}
      tabs={tabs}
      tabsParameter="view"
      walkthroughId={tradersWalkthrough.anchors.header}
      tabsWalkthroughId={tradersWalkthrough.anchors.views}
    >
      {canManage && application?.isOpen && (
        <Callout iconName="link">
          {vendorsT("applications.isOpen")}
          <Button
            size="xs"
            variant="tertiary"
            onClick={() => void copyAndTell(application.url, vendorsT("applications.linkCopied"))}
          >
            {vendorsT("applications.copyLink")}
          </Button>
        </Callout>
      )}
      {opened && (
        <TraderDrawer
          trader={opened}
          canManage={canManage}
          onEdit={() => setEdited(opened)}
          onClose={() => setOpenId(undefined)}
        />
      )}
      {edited && <TraderForm trader={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
    </DashboardSectionShell>
  );
}
