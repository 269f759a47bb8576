/*
 * Loads the paperwork of one event with a single query and draws a card for each act, with a
 * drawer and two dialogs beside the list. The cards only call back: this component holds which
 * paper is open, for which act a file is being added and whether the mailbox dialog shows. A file
 * that has been added closes its dialog and opens in the same drawer that the cards open. Header
 * buttons and overlays are drawn outside the load state, so they have to cope with data that isn't
 * there yet.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { paperworkWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { ContractsViewProps } from "../contracts/ContractsSection";
import { MailboxConnectionsModal } from "../MailboxConnectionsModal";
import { ActCard } from "./ActCard";
import { AddPaperworkFileDialog } from "./AddPaperworkFileDialog";
import { PaperDrawer } from "./PaperDrawer";
import { paperworkQuery } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

const { anchors } = paperworkWalkthrough;

/** The files that agents send, act by act, and what to do next with them. */
export function PaperworkPanel({ eventId, brandId, canEdit }: ContractsViewProps) {
  const { t } = usePaperworkLabels();
  const overview = useQuery(paperworkQuery(eventId));
  const { checkInbox } = usePaperworkActions(eventId);
  // The open paper can also come from the address: the tests append "&paper=22" and find its
  // drawer open.
  const opened = useOpenRecord("paper");
  /** For the act that a file is added for; "" leaves the choice. */
  const [adding, setAdding] = useState<string>();
  const [isMailboxesOpen, setMailboxesOpen] = useState(false);
  // The inbox button, the add button and the act list appear only with loaded data, so the
  // walkthrough waits for the places it points at.
  useWalkthrough(paperworkWalkthrough, { enabled: !!overview.data });

  // Until the data arrives there are no acts and mailboxConnected is undefined, which hides both
  // header buttons. The hint about a missing mailbox is drawn inside LoadState, where the loaded
  // overview is at hand.
  const { acts = [], mailboxConnected } = overview.data ?? {};
  // Files can be filed only under an act with a booking, so the drawer and the add dialog get this
  // shorter list, while the cards show all acts. With no booked act the add button goes too.
  const booked = acts.filter(({ talentBookingId }) => talentBookingId);
  return (
    <DashboardSectionShell
      subtitle={t("paperwork.intro")}
      walkthroughId={anchors.panel}
      secondaryActions={[
        canEdit &&
          mailboxConnected && {
            label: t("paperwork.inbox.check"),
            startIcon: "sparkle",
            isLoading: checkInbox.isPending,
            onClick: () => checkInbox.start(),
            walkthroughId: anchors.inbox,
          },
      ]}
      actions={
        canEdit &&
        booked.length > 0 && (
          <Button startIcon={<Icon name="plus" />} data-walkthrough={anchors.add} onClick={() => setAdding("")}>
            {t("paperwork.add.button")}
          </Button>
        )
      }
    >
      <LoadState
        of={overview}
        isEmpty={() => !acts.length}
        empty={
          <EmptyState
            iconName="document-copy"
            title={t("paperwork.emptyTitle")}
            description={t("paperwork.emptyBody")}
          />
        }
      >
        {({ truncated }) => (
          <>
            {!mailboxConnected && (
              <Callout>
                {t("paperwork.inbox.noMailboxHint")}
                <Button size="sm" variant="tertiary" onClick={() => setMailboxesOpen(true)}>
                  {t("eventManagement:inbox.connections")}
                </Button>
              </Callout>
            )}
            <div data-walkthrough={anchors.acts} className="tw:flex tw:flex-col tw:gap-4">
              {acts.map((act) => (
                <ActCard
                  key={act.key}
                  {...{ eventId, brandId, act, canEdit }}
                  onOpenPaper={opened.open}
                  onAddFile={() => setAdding(act.talentBookingId ?? "")}
                />
              ))}
            </div>
            {truncated && <p className="tw:text-ink-soft">{t("paperwork.truncated")}</p>}
          </>
        )}
      </LoadState>
      {opened.id && (
        <PaperDrawer
          key={opened.id}
          {...{ eventId, canEdit }}
          acts={booked}
          paperId={opened.id}
          onClose={opened.close}
        />
      )}
      {isMailboxesOpen && <MailboxConnectionsModal mode="mailbox" onClose={() => setMailboxesOpen(false)} />}
      {adding !== undefined && (
        <AddPaperworkFileDialog
          eventId={eventId}
          acts={booked}
          defaultBookingId={adding}
          onClose={() => setAdding(undefined)}
          onAdded={(paperId) => {
            // Only undefined closes the dialog; an empty string would keep it open with no act
            // chosen.
            setAdding(undefined);
            opened.open(paperId);
          }}
        />
      )}
    </DashboardSectionShell>
  );
}
