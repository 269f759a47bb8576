import { Suspense, useState, type ReactNode } from "react";
import { whenWanted } from "@/kernel/when-wanted";
import type { TodayProposal } from "../proposals";
import { useWorkspace } from "../useWorkspace";
import { isUncertain, snoozeUntil } from "./proposal-rules";
import type { ProposalActions } from "./ProposalList";
import { useProposalDecision } from "./useProposalDecision";

const EditProposalDialog = whenWanted(async () => (await import("./EditProposalDialog")).EditProposalDialog);
const NotNowDialog = whenWanted(async () => (await import("./NotNowDialog")).NotNowDialog);

/** What the listed proposals offer, and the dialogs that it opens, for the page to place. */
export function useProposalActions(): ProposalActions & { dialogs: ReactNode } {
  const { eventId, canManage } = useWorkspace();
  const decide = useProposalDecision(eventId);
  const [edited, setEdited] = useState<TodayProposal>();
  const [putOff, setPutOff] = useState<TodayProposal>();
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
