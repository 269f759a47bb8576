/*
 * Walks through the first set-up of an event on one page: its type, goals, the user's role, files,
 * mailbox and a copy from another event. Goals and role are written as soon as they change, and
 * the page shows what the overview then holds. Until goals have been chosen, a usual set worked
 * out from the kinds of event stands in, and finishing saves it before marking the set-up
 * completed. Skipping writes the status alone.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { FilesButton } from "@/artists/FilesButton";
import { MailboxConnectionsModal } from "@/artists/MailboxConnectionsModal";
import { useDocumentUploads } from "@/artists/useDocumentUploads";
import { useMayInBrand } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { startWalkthrough } from "@/kit/walkthrough/definitions/today";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { OpsweaveOverview } from "../frame/overview";
import { useSaveSetup, useUpdateOpsweaveMe } from "../frame/overview-writes";
import type { SectionGroup } from "../section-groups";
import { sectionAddress } from "../sections";
import { EventTypeDialog } from "../today/EventTypeDialog";
import { useWorkspace } from "../useWorkspace";
import { startedRun } from "./copy/setup-copy";
import { SetupCopyDialog } from "./copy/SetupCopyDialog";
import { SetupCopyOffer } from "./copy/SetupCopyOffer";
import { GoalChoice } from "./GoalChoice";
import { RoleChoice } from "./RoleChoice";
import { useEventTypes } from "./useEventTypes";

/** What a kind of event seldom needs help with. */
const SELDOM: Record<string, SectionGroup[]> = {
  conference: ["site"],
  film_festival: ["site"],
  business_general: ["site", "travel"],
};

/** The first set-up of an event's workspace. Each answer counts at once; finishing or skipping only ends it. */
export function SetupStartStep({ overview: { setup, navigation, me } }: { overview: OpsweaveOverview }) {
  const navigate = useNavigate();
  const { t } = useTranslation("eventOps");
  const { eventId, brandId, verticals, isLive } = useWorkspace();
  // Who works on this event alone may not see the brand's mailboxes.
  const maySeeMailboxes = useMayInBrand(brandId, "brand.view");
  const eventTypes = useEventTypes();
  const saveSetup = useSaveSetup();
  const saveProfile = useUpdateOpsweaveMe();
  // `dialogs` belongs to the uploads and has to be rendered, as is done below the buttons, for
  // whatever they need to ask or show.
  const { addDocuments, isUploading, dialogs } = useDocumentUploads();
  const [files, setFiles] = useState<string[]>([]);
  const [isTypeOpen, setTypeOpen] = useState(false);
  const [isMailboxOpen, setMailboxOpen] = useState(false);
  // A copy that was under way before a reload shows again.
  const [copying, setCopying] = useState<{ from?: string } | null>(() => (startedRun(eventId) ? {} : null));
  // Kept apart from the goals because an empty list has two meanings. Before a choice it means
  // that the usual goals apply; after somebody has unticked the last one it must stay empty.
  const [hasChosenGoals, setChosenGoals] = useState(setup.goals.length > 0);
  useWalkthrough(startWalkthrough);

  // A goal drops out when each of the event's kinds seldom needs it. For conference with
  // business_general, site goes, since both list it, but travel stays, since conference doesn't. A
  // kind without an entry in SELDOM keeps all goals, and an event without kinds gets none.
  const usual = Object.keys(navigation.goalMap).filter((goal) =>
    verticals.some((vertical) => !SELDOM[vertical]?.some((seldom) => seldom === goal)),
  );

  // Untouched goals exist just on the screen, so they are saved first and the status follows once
  // that has worked. If saving them fails, the set-up stays open and can be finished again. A role
  // that is merely suggested isn't saved on either path; it takes a click.
  function finish(): void {
    const complete = () => saveSetup.start({ onboardingStatus: "completed" });
    if (hasChosenGoals) complete();
    else saveSetup({ goals: usual }).then(complete, () => {});
  }

  // The finish button shows as loading for a write of the completed status alone, so saving a goal
  // or skipping doesn't make it spin.
  return (
    <DashboardSectionShell
      width="focused"
      title={t("start.title")}
      subtitle={t("start.intro")}
      walkthroughId="em-start"
    >
      <Card
        title={t("eventType.title")}
        subtitle={eventTypes}
        data-walkthrough="em-start-type"
        rightAction={
          <Button variant="tertiary" size="sm" onClick={() => setTypeOpen(true)}>
            {t("start.change")}
          </Button>
        }
      />
      <Card title={t("start.goals")}>
        <GoalChoice
          goalMap={navigation.goalMap}
          goals={hasChosenGoals ? setup.goals : usual}
          onChange={(goals) => {
            // From now on the boxes follow the saved goals. The first change builds on the usual
            // ones: with planning and show ticked, unticking show saves planning alone, not an
            // empty list.
            setChosenGoals(true);
            saveSetup.start({ goals });
          }}
        />
      </Card>
      {me && (
        <Card title={t("start.role")}>
          <RoleChoice role={me.role ?? me.suggestedRole} onChange={(role) => saveProfile.start({ role })} />
        </Card>
      )}
      <Card title={t("start.files")} subtitle={t("start.filesHint")}>
        {files.length > 0 && (
          <ul className="tw:mt-0 tw:mb-3 tw:pl-5">
            {files.map((name) => (
              <li key={name}>{name}</li>
            ))}
          </ul>
        )}
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <FilesButton
            variant="tertiary"
            isLoading={isUploading}
            onFiles={(chosen) =>
              addDocuments(
                chosen.map((file) => ({
                  file,
                  subject: { type: "event" },
                  // Several uploads may report one after another, so each adds to the latest list
                  // and not to the one from this render. The Set shows a name once, even if two
                  // files share it; the names also serve as React keys.
                  onAdded: ({ name }) => setFiles((given) => [...new Set([...given, name])]),
                })),
              )
            }
          >
            {t("start.addFiles")}
          </FilesButton>
          {maySeeMailboxes && (
            <Button variant="tertiary" onClick={() => setMailboxOpen(true)}>
              {t("start.mailbox")}
            </Button>
          )}
        </div>
        {dialogs}
      </Card>
      {isLive && <SetupCopyOffer eventId={eventId} onOpen={(from) => setCopying({ from })} />}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button isLoading={saveSetup.pendingInput?.onboardingStatus === "completed"} onClick={finish}>
          {t("start.finish")}
        </Button>
        <Button variant="ghost" onClick={() => saveSetup.start({ onboardingStatus: "skipped" })}>
          {t("start.skip")}
        </Button>
      </div>
      {isTypeOpen && <EventTypeDialog eventId={eventId} onClose={() => setTypeOpen(false)} />}
      {isMailboxOpen && (
        <MailboxConnectionsModal
          mode="mailbox"
          onClose={() => setMailboxOpen(false)}
          onOpenInbox={() => void navigate(sectionAddress(eventId, "inbox"))}
        />
      )}
      {copying && <SetupCopyDialog from={copying.from} onClose={() => setCopying(null)} />}
    </DashboardSectionShell>
  );
}
