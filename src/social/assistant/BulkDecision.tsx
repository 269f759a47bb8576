/*
 * Shows a bar for the ticked suggestions and approves or dismisses them together through one bulk
 * action. Both buttons hand the same chosen list to decide.start, and the hook's options then ask,
 * report and clear. Approving is blocked while a chosen suggestion lacks an image; otherwise a
 * note tells how many would go out at once. The selection belongs to the parent, which empties it
 * when onClear is called.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import type { AssistantSuggestion } from "./assistant-suggestion";
import { useBulkSuggestionAction } from "./suggestion-decisions";
import { goesOutNow, needsImage } from "./suggestion-rules";
import type { Decisions } from "./useDecisions";
import { useSendingQuestion } from "./useSendingQuestion";

interface BulkDecisionProps {
  brandId: string;
  chosen: AssistantSuggestion[];
  /**
   * Taken from the parameter of needsImage, so the two can't drift apart.
   */
  accounts: Parameters<typeof needsImage>[1];
  waitsForManager: Decisions["waitsForManager"];
  onClear: () => void;
}

/** Decides on the ticked suggestions. */
export function BulkDecision({ brandId, chosen, accounts, waitsForManager, onClear }: BulkDecisionProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "bulk" });
  const { t: common } = useTranslation("socialAssistant");
  const sendingQuestion = useSendingQuestion();
  const decide = useBulkSuggestionAction(brandId, {
    failure: common("toast.actionFailed"),
    // Only an approval can send something, so a dismissal returns undefined here instead of a
    // question.
    confirm: ({ action, suggestions }) => (action === "approve" ? sendingQuestion(suggestions) : undefined),
    onSuccess(results, { action, suggestions }) {
      // An item may come back as "done" and still carry the status "failed", which doesn't count.
      // With 5 chosen and one such item, done is 4 and total 5, so the partial message appears as
      // an error.
      const done = results.filter(({ outcome, item }) => outcome === "done" && item?.status !== "failed").length;
      const total = suggestions.length;
      if (done < total) showToast(t("partial", { done, total }), "error");
      else showToast(t(action === "approve" ? "approved" : "dismissed", { count: done }));
      onClear();
    },
  });
  // Stands after the hooks, which React must call in the same order on every render, also when
  // nothing is ticked.
  if (!chosen.length) return null;
  const lackingImage = chosen.filter((suggestion) => needsImage(suggestion, accounts)).length;
  // A suggestion that goes to a manager first isn't sent by this approval, so it is left out of
  // the count.
  const goingOutNow = chosen.filter((each) => goesOutNow(each) && !waitsForManager(each)).length;
  return (
    <SelectionFrame
      aria-label={t("label")}
      count={t("selected", { count: chosen.length })}
      clearLabel={t("clear")}
      onClear={onClear}
    >
      <Button
        size="sm"
        variant="tertiary"
        data-confirms
        disabled={decide.isPending}
        onClick={() => decide.start({ action: "dismiss", suggestions: chosen })}
      >
        {t("dismiss")}
      </Button>
      <Button
        size="sm"
        data-confirms
        isLoading={decide.isPending}
        disabled={lackingImage > 0}
        onClick={() => decide.start({ action: "approve", suggestions: chosen })}
      >
        {t("approve")}
      </Button>
      {lackingImage > 0 ? (
        <p role="alert" className="tw:w-full tw:text-sm tw:text-danger">
          {t("needsMedia", { count: lackingImage })}
        </p>
      ) : (
        goingOutNow > 0 && (
          <p className="tw:w-full tw:text-sm">{common("approveEvent.postsNow", { count: goingOutNow })}</p>
        )
      )}
      {decide.dialog}
    </SelectionFrame>
  );
}
