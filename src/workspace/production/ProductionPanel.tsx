/*
 * Lays out the production section: vendor threads on top, tasks and items beside notes and
 * activity below, and the search drawer when it is asked for. State that the children share lives
 * here, namely the vendor search, whether the drawer is open, and which lane and thread are shown.
 * That is how a thread added in the drawer comes to be opened in the panel: onAdded stores its id
 * and lane, then closes the drawer.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useDocuments } from "@/artists/useDocuments";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { productionWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ActivityList } from "../ActivityList";
import { ItemsAbout } from "../ItemsAbout";
import { NotesAbout } from "../NotesAbout";
import { ResearchRunCard } from "../ResearchRunCard";
import { useResearch } from "../research-runs";
import type { Subject } from "../subject";
import { TasksAbout } from "../TasksAbout";
import { useActivityFeed } from "../useActivityFeed";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { vendorThreads } from "./vendor-threads";
import { FindVendorsDrawer } from "./FindVendorsDrawer";
import type { VendorLane } from "./lanes";
import { VendorCoordinationPanel } from "./VendorCoordinationPanel";

/**
 * Made once outside the component, so the three lists that take it get the same object on every
 * render.
 */
const PRODUCTION: Subject = { type: "production" };
const SHOWN_AT_ONCE = 10;

/** What the production team works on, and the vendors from whom it buys. */
export function ProductionPanel() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "production" });
  const { sectionName, canManage } = useWorkspace();
  const research = useResearch("find_vendors");
  // Undefined until there is a run. FindVendorsDrawer takes the same first run from the same
  // research, so the card here and the results there agree.
  const [run] = research.runs;
  const { rows: threads } = useCollection(vendorThreads);
  const found = run?.output?.kind === "find_vendors" ? run.output.vendors : [];
  // True as soon as one found vendor has a thread of the same name, which removes the run's card
  // from the panel. With A and B found and a thread for B, the card is gone although A has none.
  // Closed threads count here, unlike in the drawer. A run that found nobody leaves this false, so
  // its card stays.
  const isFollowedUp = found.some((vendor) => threads.some(({ vendorName }) => vendorName === vendor.name));
  const [isFinding, setFinding] = useState(false);
  // Lane and thread sit in one object and are replaced together, so a change of lane can't leave a
  // thread of the former lane marked as open.
  const [opened, setOpened] = useState<{ thread?: string; lane: VendorLane }>({ lane: "in_flight" });
  useWalkthrough(productionWalkthrough);
  return (
    <DashboardSectionShell
      title={sectionName("production")}
      subtitle={t("subtitle")}
      actions={
        canManage && (
          <Button
            data-walkthrough={productionWalkthrough.anchors.find}
            startIcon={<Icon name="input-search" />}
            onClick={() => setFinding(true)}
          >
            {t(research.isBusy ? "finding" : "findVendors")}
          </Button>
        )
      }
    >
      <VendorCoordinationPanel
        opened={opened}
        onOpen={setOpened}
        research={
          run &&
          !isFollowedUp && (
            <ResearchRunCard run={run}>
              {run.output && canManage && (
                <Button size="sm" variant="tertiary" fitContent onClick={() => setFinding(true)}>
                  {t("seeResults")}
                </Button>
              )}
            </ResearchRunCard>
          )
        }
      />
      <div className="tw:grid tw:items-start tw:gap-4 tw:xl:grid-cols-[3fr_2fr]">
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <TasksAbout subject={PRODUCTION} />
          <ItemsAbout subject={PRODUCTION} />
        </div>
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <NotesAbout subject={PRODUCTION} />
          <Activity />
        </div>
      </div>
      {isFinding && (
        <FindVendorsDrawer
          research={research}
          onAdded={({ id }) => {
            // The lane is set along with the id because the panel draws just the threads of the
            // chosen lane; in another one the new thread would be marked open but not seen.
            setOpened({ lane: "in_flight", thread: id });
            // Unmounts the drawer, and with it the contact dialog inside.
            setFinding(false);
          }}
          onClose={() => setFinding(false)}
        />
      )}
    </DashboardSectionShell>
  );
}

/**
 * Keeps its own count, so that showing more renders this card again and not the whole section.
 */
function Activity() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "activity" });
  const entries = useActivityFeed({ documents: useDocuments().rows, vendorThreads: useCollection(vendorThreads).rows });
  // The entries are all at hand and merely cut to this length, so nothing is loaded for more of
  // them. With 25 entries, the counts 10, 20 and 30 show 10, 20 and 25, and at 30 there are no
  // more to offer.
  const [count, setCount] = useState(SHOWN_AT_ONCE);
  return (
    <Card title={t("title")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {entries.length ? (
        <ActivityList entries={entries.slice(0, count)} />
      ) : (
        <p className="tw:text-ink-soft">{t("none")}</p>
      )}
      <ShowMoreButton
        of={{ hasMore: entries.length > count, isLoadingMore: false, showMore: () => setCount(count + SHOWN_AT_ONCE) }}
      />
    </Card>
  );
}
