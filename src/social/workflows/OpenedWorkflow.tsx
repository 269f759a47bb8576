/*
 * Loads one auto-reply by its id and shows it in a panel, leaving the title, buttons and content
 * to functions that the caller passes. Buttons and content are built only from a loaded workflow,
 * while the title must also cope with undefined.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { failureStatus } from "@/kernel/api/failures";
import { RecordPanel } from "@/kit/dialogs/RecordPanel";
import { LoadState } from "@/kit/status/LoadState";
import { FocusedItemUnavailable } from "../frame/focused-item";
import { workflowQuery, type AutoReplyWorkflow } from "./workflow";

interface OpenedWorkflowProps {
  brandId: string;
  workflowId: number;
  titleOf: (workflow: AutoReplyWorkflow | undefined) => string;
  actions?: (workflow: AutoReplyWorkflow) => ReactNode;
  onClose: () => void;
  children: (workflow: AutoReplyWorkflow) => ReactNode;
}

/** The auto-reply that the address names, over their list. */
export function OpenedWorkflow(props: OpenedWorkflowProps) {
  const { brandId, workflowId, titleOf, actions, onClose, children } = props;
  const workflow = useQuery(workflowQuery(brandId, workflowId));
  // Only a 404 counts as gone and offers the way back. Other failures are left to LoadState.
  const isGone = workflow.isError && failureStatus(workflow.error) === 404;
  return (
    <RecordPanel
      title={titleOf(workflow.data)}
      onClose={onClose}
      actions={!isGone && workflow.data && actions?.(workflow.data)}
    >
      {isGone ? <FocusedItemUnavailable onBack={onClose} /> : <LoadState of={workflow}>{children}</LoadState>}
    </RecordPanel>
  );
}
