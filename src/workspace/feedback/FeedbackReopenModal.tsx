/*
 * Asks for how many days a closed survey should take answers again, starting from 7, and sends
 * that as the "reopen" step.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import type { FeedbackSurvey } from "./feedback";
import { isOpenDays, OpenDaysField } from "./OpenDaysField";
import { useFeedbackLabels } from "./useFeedbackLabels";
import { useFeedbackMutations } from "./useFeedbackMutations";

interface FeedbackReopenModalProps {
  eventId: string;
  survey: FeedbackSurvey;
  onClose: () => void;
}

export function FeedbackReopenModal({ eventId, survey, onClose }: FeedbackReopenModalProps) {
  const { t } = useFeedbackLabels();
  const { take } = useFeedbackMutations(eventId);
  // The submit button stays disabled until isOpenDays accepts the number. The "!" in onSubmit
  // relies on that check, because an emptied field holds null; loosening the check would let null
  // through to the request.
  return (
    <FormDialog<{ openDays: number | null }>
      size="sm"
      title={t("reopen.title")}
      submitLabel={t("actions.reopen")}
      draftName={false}
      initialValues={{ openDays: 7 }}
      isSubmitDisabled={({ openDays }) => !isOpenDays(openDays)}
      onSubmit={({ openDays }) => take({ survey, step: "reopen", sent: { openDays: openDays! } })}
      onClose={onClose}
    >
      <OpenDaysField id="feedback-reopen-days" label={t("reopen.days")} hint={t("reopen.help")} />
    </FormDialog>
  );
}
