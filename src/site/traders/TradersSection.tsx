/*
 * Puts together the traders section of an event: its tabs, its header actions, and the drawers and
 * dialogs that lie over them. One collection of traders feeds the first two tabs, while invoices,
 * takings and the directory are given the event's id and not these rows. The tabs do not open a
 * trader themselves but report an id, and the section then shows the drawer over whichever tab is
 * selected. Permissions decide on two things here: managing brings the actions, and viewing
 * finance brings the money tabs.
 */
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { tradersWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { PowerSheetsDialog } from "../power/PowerSheetsDialog";
import { mayTakeApplications, traderSetupQuery, useTraderSetupActions } from "../trader-setup";
import { isTrading, traders as traderList, type Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { TraderApplications } from "./TraderApplications";
import { TraderDrawer } from "./TraderDrawer";
import { TraderForm } from "./TraderForm";
import { TraderInvoicesView } from "./TraderInvoicesView";
import { TraderTakingsView } from "./TraderTakingsView";
import { TraderDirectoryView } from "./TraderDirectoryView";
import { TraderPitches } from "./TraderPitches";
import { TradersEmptyState } from "./TradersEmptyState";
import { TraderSetupDrawer, type SetupPart } from "./TraderSetupDrawer";

export function TradersSection() {
  const { t, vendorsT } = useTraderLabels();
  const { eventId, permissions } = useWorkspace();
  const event = useOpenEvent();
  const canManage = permissions.canEditArtists;
  const traders = useCollection(traderList);
  // Undefined until it has arrived, so everything read from it below has to cope with that.
  const { data: setup } = useQuery(traderSetupQuery(eventId));
  const { open: openApplications } = useTraderSetupActions(eventId);
  // Says both that the setup drawer is open and at which part: the header opens it at "page", an
  // empty tab at "fees".
  const [setupPart, setSetupPart] = useState<SetupPart>();
  const [openId, setOpenId] = useState<string>();
  const [areSheetsOpen, setSheetsOpen] = useState(false);
  // Undefined means that no form is open, "new" opens it blank, and a trader opens it for editing.
  const [edited, setEdited] = useState<Trader | "new">();
  // Looked up from the collection's rows by id, so the drawer follows the collection and holds no
  // copy from the time of the click.
  const opened = useOpenRow(traders.rows, openId);
  // Waits for the traders, since the tour points at parts of the section.
  useWalkthrough(tradersWalkthrough, { enabled: !!traders.data });

  const application = setup?.application;
  const setUp = {
    label: vendorsT("setup.open"),
    walkthroughId: tradersWalkthrough.anchors.setup,
    onClick: () => setSetupPart("page"),
  };
  const add = (
    <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
      {vendorsT("actions.addTrader")}
    </Button>
  );

  const views = { applications: TraderApplications, pitches: TraderPitches };
  // Every trader is listed under applications, whatever became of them; pitches keep only those
  // that isTrading lets through.
  const belongs = { applications: () => true, pitches: isTrading };
  const tabs = (["applications", "pitches"] as const).map((view) => {
    // The capital letter matters: JSX would take a lower-case name for an HTML element.
    const View = views[view];
    // Stays undefined while the traders load, which is not the same as an empty list.
    const rows = traders.data?.filter(belongs[view]);
    // Opening sends the version of the settings that the user has seen, or 0 if there are none
    // yet, and asks for no new link.
    const empty = (
      <TradersEmptyState
        view={view}
        canManage={canManage}
        applicationsOpen={!!application?.isOpen}
        mayOpen={mayTakeApplications(event, setup?.settings)}
        onOpen={() => openApplications.start({ version: setup?.settings.version ?? 0, newLink: false })}
        onAdd={() => setEdited("new")}
        onSetUp={() => setSetupPart("fees")}
      />
    );
    // The collection's own state is kept and only its data is replaced, so that emptiness is
    // judged for each tab. With twelve traders of whom none is trading, applications shows a list
    // and pitches its empty state.
    const content = (
      <LoadState of={{ ...traders, data: rows }} empty={empty}>
        {(shown) => <View traders={shown} onOpen={({ id }) => setOpenId(id)} />}
      </LoadState>
    );
    return { value: view, label: t(`views.${view}`), content };
  });

  // Built for everyone, but added to the tabs only for those who may view finance.
  const money = [
    {
      value: "invoices",
      label: t("views.invoices"),
      content: <TraderInvoicesView eventId={eventId} onOpenTrader={setOpenId} />,
    },
    {
      value: "takings",
      label: t("views.takings"),
      content: <TraderTakingsView eventId={eventId} canManage={canManage} />,
    },
  ];
  const directory = {
    value: "directory",
    label: t("views.directory"),
    content: <TraderDirectoryView eventId={eventId} canManage={canManage} />,
  };

  // The drawer stays open beneath the form when a trader is edited. Once a new trader is added,
  // the form hands over their id, which opens their drawer.
  return (
    <DashboardSectionShell
      title={vendorsT("title")}
      subtitle={vendorsT("subtitle")}
      actions={canManage && add}
      secondaryActions={[{ label: t("power.sheets"), onClick: () => setSheetsOpen(true) }, canManage && setUp]}
      tabs={[...tabs, ...(permissions.canViewFinance ? money : []), directory]}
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
      {setupPart && <TraderSetupDrawer eventId={eventId} part={setupPart} onClose={() => setSetupPart(undefined)} />}
      {areSheetsOpen && (
        <PowerSheetsDialog eventId={eventId} canManage={canManage} onClose={() => setSheetsOpen(false)} />
      )}
      {edited && (
        <TraderForm
          trader={edited === "new" ? undefined : edited}
          onAdded={setOpenId}
          onClose={() => setEdited(undefined)}
        />
      )}
    </DashboardSectionShell>
  );
}
