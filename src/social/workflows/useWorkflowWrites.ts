/*
 * Builds the four writes of one brand's auto-replies on useWrite and hands them to the caller
 * together. Each refreshes the same list path when it runs. Update and setStatus also go through
 * changeAtOnce with the row to alter, while create and remove call the service directly. Creation
 * can end half done, so its toast is picked from the result; the others have plain success texts.
 */
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { sentences } from "@/kit/values/sentences";
import { changeAtOnce } from "../change-at-once";
import { AutoReplyWorkflow, workflowsPath, type WorkflowStatus } from "./workflow";
import { createWorkflow, WorkflowsService } from "./workflow-service";
import type { CreatedWorkflow, WorkflowChange, WorkflowInput } from "./workflow-service";

/** All that changes a brand's auto-replies. */
export function useWorkflowWrites(brandId: string) {
  const { t } = useTranslation("socialWorkflows");
  const path = workflowsPath(brandId);
  const refreshes = { path };

  // An unconfirmed creation carries an activationError as well, so isUnconfirmed has to be asked
  // first, or the fan-facing state would be reported as certainly off.
  function tellOfCreation({ workflow, activationError, isUnconfirmed }: CreatedWorkflow) {
    if (isUnconfirmed) showToast(t("toast.createdOnUnconfirmed"), "warning");
    else if (activationError)
      showToast(t("toast.createdNotTurnedOn", { reason: failureMessage(activationError) }), "warning");
    else showToast(t(workflow.status === "active" ? "toast.createdAndOn" : "toast.created"), "success");
  }

  const create = useWrite({
    write: (wish: { input: WorkflowInput; turnOn: boolean }, attempt) => createWorkflow(brandId, wish, attempt),
    refreshes,
    onSuccess: tellOfCreation,
    failure: t("toast.saveFailed"),
  });
  const update = useWrite({
    // Takes the id off and passes the rest on as the WorkflowChange. The row is merely copied, so
    // the new settings show once the answer or the refresh brings them.
    write: ({ id, ...edit }: { id: number } & WorkflowChange, attempt) =>
      changeAtOnce({ path, id, change: (row: AutoReplyWorkflow) => ({ ...row }), of: AutoReplyWorkflow }, () =>
        WorkflowsService.update(brandId, id, edit, attempt),
      ),
    refreshes,
    success: t("toast.saved"),
    failure: t("toast.saveFailed"),
  });
  const setStatus = useWrite({
    // Here the new status is known beforehand, so the row is given it at once.
    write: ({ id, status, lockVersion }: { id: number; status: WorkflowStatus; lockVersion: number }) =>
      changeAtOnce({ path, id, change: (row: AutoReplyWorkflow) => ({ ...row, status }), of: AutoReplyWorkflow }, () =>
        WorkflowsService.setStatus(brandId, id, status, lockVersion),
      ),
    refreshes,
    success: (_, { status }) => t(status === "active" ? "toast.activated" : "toast.paused"),
    failure: t("toast.statusFailed"),
  });
  const remove = useWrite({
    write: ({ id, lockVersion }: AutoReplyWorkflow, attempt) =>
      WorkflowsService.remove(brandId, id, lockVersion, attempt),
    refreshes,
    success: t("toast.deleted"),
    failure: t("toast.deleteFailed"),
    // Goes by the server's own word for the action, because actionType falls back to a known one
    // for newer kinds.
    confirm: ({ name, rawActionType }) => ({
      title: t("deleteConfirm.title"),
      message: sentences(
        t("deleteConfirm.description", { name }),
        rawActionType === "follower_presale_signup" && t("deleteConfirm.presale"),
      ),
      confirmLabel: t("deleteConfirm.confirm"),
      cancelLabel: t("deleteConfirm.keep"),
      tone: "danger",
    }),
  });
  return { create, update, setStatus, remove };
}
