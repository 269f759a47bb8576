/*
 * Asks for confirmation before a booking is cancelled, showing the terms that the server quoted.
 * The quote is fetched first with `askForQuote` and handed to the dialog, which sends its
 * reference back with the cancellation. After a failure the dialog stays open, either to retry on
 * the same quote or to show a fresh one.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus, isPassingFailure } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { TermValue } from "./terms";
import type { useTravelBooking } from "./useTravelBooking";

interface CancelDialogProps {
  /** What has just been asked for: the terms, as the server has them. */
  quote: CancellationQuote;
  act: ReturnType<typeof useTravelBooking>["act"];
  onClose: () => void;
}

export type CancellationQuote = Record<string, unknown>;

/** What the team gets back if it cancels now. */
export const askForQuote = async (act: CancelDialogProps["act"]): Promise<CancellationQuote> =>
  readRecord((await act({ action: "cancellation-quote", body: {} })).cancellation_quote);

/** Says what comes back, and cancels on these terms only. */
export function CancelDialog({ quote: asked, act, onClose }: CancelDialogProps) {
  const { t } = useTranslation("organisationTravel");
  const { t: common } = useTranslation();
  const [problem, setProblem] = useState<{ words: string; isUnresolved: boolean }>();
  // Starts from the quote passed in and is replaced only by a new one after a refusal; a later
  // change of the prop has no effect while the dialog is mounted.
  const [quote, setQuote] = useState(asked);

  async function cancel() {
    // Removes the old message, so that a retry doesn't run beneath the last failure.
    setProblem(undefined);
    try {
      // Ties the cancellation to the quote on display, which is why the quote must not change
      // unseen.
      await act({ action: "cancel", body: { quote_ref: quote.quote_ref } });
      onClose();
    } catch (failure) {
      const words = claimFailure(failure) ?? t("cancellationRefusal");
      // Such a failure leaves open whether the cancellation went through. Status 429 is excepted,
      // since it means that the request was turned away for coming too often.
      const isUnresolved = isPassingFailure(failure) && failureStatus(failure) !== 429;
      // While the outcome is open the quote is kept, so the retry sends the same reference.
      // Otherwise a new quote is fetched, and if that fails as well, the old one stays on display.
      setProblem({ isUnresolved, words: isUnresolved ? t("cancellationUnresolved") : words });
      // What comes back may have changed meanwhile.
      if (!isUnresolved) await askForQuote(act).then(setQuote, claimFailure);
    }
  }

  return (
    <BaseModal
      isOpen
      title={t("cancelTitle")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {common("close")}
          </Button>
          <Button variant="secondary" data-confirms isLoading={act.isPending} onClick={() => void cancel()}>
            {t(problem?.isUnresolved ? "retryCancellation" : "cancelBooking")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p>{t("cancelWarning")}</p>
        <TermValue value={quote} />
        {problem && (
          <Callout role="alert" iconName={problem.isUnresolved ? "warning" : "error-circle"}>
            {problem.words}
          </Callout>
        )}
      </div>
    </BaseModal>
  );
}
