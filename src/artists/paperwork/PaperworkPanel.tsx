import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { paperworkWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { ContractsViewProps } from "../ContractsSection";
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
  const opened = useOpenRecord("paper");
  /** For the act that a file is added for; "" leaves the choice. */
  const [adding, setAdding] = useState<string>();
  const [isMailboxesOpen, setMailboxesOpen] = useState(false);
  useWalkthrough(paperworkWalkthrough, { enabled: !!overview.data });

  const { acts = [], mailboxConnected } = overview.data ?? {};
  const booked = acts.filter(({ talentBookingId }) => talentBookingId);
  return (
    <div data-walkthrough={anchors.panel} className="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
        <p className="tw:m-0 tw:max-w-[640px] tw:grow tw:basis-80 tw:text-ink-soft">{t("paperwork.intro")}</p>
        {canEdit && overview.data && (
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {mailboxConnected && (
              <Button
                size="sm"
                variant="tertiary"
                startIcon={<Icon name="sparkle" size={14} />}
                data-walkthrough={anchors.inbox}
                data-confirms
                isLoading={checkInbox.isPending}
                onClick={() => checkInbox.start()}
              >
                {t("paperwork.inbox.check")}
              </Button>
            )}
            {booked.length > 0 && (
              <Button
                size="sm"
                startIcon={<Icon name="plus" size={14} />}
                data-walkthrough={anchors.add}
                onClick={() => setAdding("")}
              >
                {t("paperwork.add.button")}
              </Button>
            )}
          </div>
        )}
      </div>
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
            {truncated && <p className="tw:m-0 tw:text-ink-soft">{t("paperwork.truncated")}</p>}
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
            setAdding(undefined);
            opened.open(paperId);
          }}
        />
      )}
    </div>
  );
}
