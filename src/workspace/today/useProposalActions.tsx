/*
 * Joins the list of proposals to the ways of deciding one. Approving from the list goes straight
 * to useProposalDecision, while editing and putting off first store the proposal in state, which
 * brings up its dialog. The dialogs come back as an element beside the handlers, so the page must
 * render them somewhere for those two to show anything.
 */
import { useQuery } from "@tanstack/react-query";
import { Suspense, useState, type ReactNode } from "react";
import { whenWanted } from "@/kernel/when-wanted";
import type { TodayProposal } from "../proposals";
import { useWorkspace } from "../useWorkspace";
import { isWorkspaceLive } from "../workspace-mode";
import { isUncertain, snoozeUntil } from "./proposal-rules";
import type { ProposalActions } from "./ProposalList";
import { proposalQuery } from "./today";
import { useProposalDecision } from "./useProposalDecision";

/**
 * The import sits inside the function, so the dialog's code isn't part of this module's own load.
 * The Suspense below has no fallback and shows nothing while it waits.
 */
const EditProposalDialog = whenWanted(async () => (await import("./EditProposalDialog")).EditProposalDialog);
const NotNowDialog = whenWanted(async () => (await import("./NotNowDialog")).NotNowDialog);

/** The proposal that a dialog is about, as it stands by now: a colleague may have decided it meanwhile. */
function useOpenedProposal(eventId: string) {
  const [opened, setOpened] = useState<TodayProposal>();
  const query = proposalQuery(eventId, opened?.id ?? "");
  // A hook can't be skipped, so the query exists even with nothing opened; enabled keeps it from
  // being fetched then, and outside a live workspace.
  const { data } = useQuery({ ...query, enabled: !!opened && isWorkspaceLive });
  // The fetched copy wins only with a higher version. Opened at 3, a cached 2 or 3 leaves the
  // opened one in place, and a 4 replaces it.
  const current = opened && data && data.version > opened.version ? data : opened;
  return [current, setOpened] as const;
}

/** What the listed proposals offer, and the dialogs that it opens, for the page to place. */
export function useProposalActions(): ProposalActions & { dialogs: ReactNode } {
  const { eventId, canManage } = useWorkspace();
  const decide = useProposalDecision(eventId);
  const [edited, setEdited] = useOpenedProposal(eventId);
  const [putOff, setPutOff] = useOpenedProposal(eventId);
  return {
    canDecide: canManage,
    busyId: decide.pendingInput?.proposal.id ?? null,
    onApprove: (proposal, extra) => decide.start({ decision: "approve", proposal, ...extra }),
    onEdit: setEdited,
    onNotNow: setPutOff,
    dialogs: (
      <Suspense>
        {edited && (
          <EditProposalDialog
            proposal={edited}
            onClose={() => setEdited(undefined)}
            onApprove={(proposal, payload) =>
              // The dialog has warned of an email that may go twice.
              decide({ decision: "approve", proposal, payload, ...(isUncertain(proposal) && { confirmResend: true }) })
            }
          />
        )}
        {putOff && (
          <NotNowDialog
            proposal={putOff}
            onClose={() => setPutOff(undefined)}
            onConfirm={(proposal, { kind, ...choice }) =>
              decide(
                "when" in choice
                  ? { decision: "snooze", proposal, until: snoozeUntil(choice.when) }
                  : { decision: "reject", proposal, ...choice },
              )
            }
          />
        )}
      </Suspense>
    ),
  };
}
