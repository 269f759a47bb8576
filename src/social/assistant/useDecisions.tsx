/*
 * Bundles approving, dismissing and undoing a suggestion for the screens that show one. Approving
 * and dismissing both report through `tell`, which shows the result and may offer an undo in the
 * toast. Approving can first raise a question about campaigns, and a dismissal with a reason goes
 * through a dialog held in local state. The caller has to render `dialogs`, or neither of the two
 * can appear.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useMay } from "@/kernel/roles/useMay";
import { showToast } from "@/kit/popups/toast";
import type { AssistantSuggestion } from "./assistant-suggestion";
import { useSocialAccounts } from "../accounts/social-accounts";
import { useApproveSuggestion, useDismissSuggestion, useUndoSuggestion } from "./suggestion-decisions";
import { needsManager } from "./suggestion-rules";
import { useSendingQuestion } from "./useSendingQuestion";

/** What can be decided about a suggestion, with its toasts and dialogs. */
export function useDecisions(brandId: string) {
  const { t } = useTranslation("socialAssistant");
  const { data: accounts = [] } = useSocialAccounts(brandId);
  const isManager = useMay("brand.social.accounts");
  // Managers never wait for anyone. Until the accounts are loaded, the rule is asked with an empty
  // list.
  const waitsForManager = (suggestion: AssistantSuggestion) => !isManager && needsManager(suggestion, accounts);
  const [dismissed, setDismissed] = useState<AssistantSuggestion>();
  const failure = { version_conflict: t("errors.conflict"), otherwise: t("toast.actionFailed") };

  const undo = useUndoSuggestion(brandId, { success: t("toast.undone"), failure });
  // A write that went through can still bring back a suggestion with the status "failed", which is
  // told as an error and not as the success news. The undo button appears only if the answer lists
  // "undo" among its available actions.
  function tell(decided: AssistantSuggestion, news: string) {
    if (decided.status === "failed") return showToast(decided.errorMessage || t("toast.actionFailed"), "error");
    const canUndo = decided.availableActions.includes("undo");
    const action = { label: t("card.undo"), onClick: () => undo.start(decided) };
    return showToast(news, "success", canUndo ? { action } : {});
  }
  const sendingQuestion = useSendingQuestion();
  const approve = useApproveSuggestion(brandId, {
    failure,
    confirm: ({ suggestion }) => sendingQuestion([suggestion]),
    // The wording follows the suggestion as the server answered it: one that still needs a manager
    // gets its own text, the others get the text of their kind.
    onSuccess: (decided) =>
      tell(decided, t(`toast.approved.${waitsForManager(decided) ? "postForManager" : decided.kind}`)),
  });
  const dismiss = useDismissSuggestion(brandId, {
    failure,
    onSuccess: (decided) => tell(decided, t("toast.dismissed")),
  });

  return {
    waitsForManager,
    approve,
    undo,
    // Dismisses at once, whereas `dismissWithReason` only stores the suggestion, which opens the
    // dialog.
    dismiss: (suggestion: AssistantSuggestion) => dismiss.start({ suggestion, reason: "" }),
    dismissWithReason: setDismissed,
    dialogs: (
      <>
        {approve.dialog}
        {dismissed && (
          <ReasonDialog
            title={t("dismiss.title")}
            label={t("dismiss.label")}
            hint={t("dismiss.hint")}
            confirmLabel={t("dismiss.confirm")}
            cancelLabel={t("dismiss.keep")}
            onConfirm={(reason) => dismiss({ suggestion: dismissed, reason })}
            onClose={() => setDismissed(undefined)}
          />
        )}
      </>
    ),
  };
}
export type Decisions = ReturnType<typeof useDecisions>;
