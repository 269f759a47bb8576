/*
 * Sends decisions on requests and holds what the dialog is asking about. Approving sends at once,
 * while declining and deciding for others first store the requests in `asked`, which opens the
 * dialog; confirming it sends them with the reason. Callers must render the returned `dialog`, or
 * those two calls have no visible effect.
 */
import { useState, type ReactNode } from "react";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useApprovalDecisions } from "../approval-decisions";
import type { Approval } from "./approvals";
import { DecideModal, type DecideMode } from "./DecideModal";

interface Asked {
  kind: DecideMode["kind"];
  approvals: Approval[];
}

export interface Deciding {
  onApprove: (...approvals: Approval[]) => void;
  onDecline: (...approvals: Approval[]) => void;
  onDecideForThem: (...approvals: Approval[]) => void;
  isBusy: (approval: Approval) => boolean;
  dialog: ReactNode;
}

/** Decides one request or several, and asks for the reason where one is needed. */
export function useDeciding(): Deciding {
  const { decide, decideMany } = useApprovalDecisions(useOpenEvent().id);
  const [asked, setAsked] = useState<Asked>();
  const ask =
    (kind: Asked["kind"]) =>
    (...approvals: Approval[]) =>
      setAsked({ kind, approvals });

  // Needs at least one request. A single one goes through `decide`, two or more through
  // `decideMany`.
  function send(decision: "approve" | "decline", approvals: Approval[], reason?: string): Promise<unknown> {
    const [approval, ...others] = approvals;
    const how = { decision, options: { reason } };
    return others.length ? decideMany({ approvals, ...how }) : decide({ approval: approval!, ...how });
  }

  // The requests that either write is sending now. The single entry is undefined while `decide` is
  // idle, hence the `?.` in isBusy. Ids are compared because a refreshed list may hold new objects
  // for the same requests.
  const sent = [decide.pendingInput?.approval, ...(decideMany.pendingInput?.approvals ?? [])];
  return {
    onApprove: (...approvals) => void send("approve", approvals),
    onDecline: ask("decline"),
    onDecideForThem: ask("override"),
    isBusy: ({ id }) => sent.some((approval) => approval?.id === id),
    dialog: (
      <DecideModal
        mode={
          asked && {
            kind: asked.kind,
            count: asked.approvals.length,
            names: [...new Set(asked.approvals.flatMap(({ waitingFor }) => waitingFor))],
          }
        }
        onClose={() => setAsked(undefined)}
        onConfirm={async (decision, reason) => asked && send(decision, asked.approvals, reason)}
      />
    ),
  };
}
