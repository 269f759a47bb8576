/*
 * Leads from a preview of what an update would touch, through a form of three steps, to the result
 * of starting it. `EventUpdateDialog` holds two states that only move forward: `offered`, the
 * preview that the form works from, and `started`, the answer that replaces the form with the
 * result. Where the preview reports an update already running, `ActiveUpdate` is shown instead of
 * the form.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { keepAnswer } from "@/kernel/cache/patch";
import { keyOfPath } from "@/kernel/cache/refresh";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { WizardStepper } from "@/kit/tabs/WizardStepper";
import {
  changedByUpdate,
  eventUpdateActiveQuery,
  EventUpdateService,
  eventUpdatesPath,
  type EventUpdateInput,
  type EventUpdatePreview,
  type EventUpdateStart,
} from "./event-updates";
import { ActiveUpdate } from "./EventUpdateBanner";
import { FocusedItemUnavailable } from "../frame/focused-item";
import { EventUpdateResult } from "./EventUpdateResult";
import { ActionsStep, ReviewStep, WhatStep } from "./update-steps";

interface EventUpdateDialogProps {
  brandId: string;
  eventId: string;
  onClose: () => void;
}

/** Tells an event's fans that something has changed: what, what happens to the posts, and what came of it. */
export function EventUpdateDialog({ brandId, eventId, onClose }: EventUpdateDialogProps) {
  const { t } = useTranslation("socialEventUpdate");
  const [started, setStarted] = useState<EventUpdateStart>();
  /** What is being typed stays, whatever colleagues do meanwhile, and after a lost answer it can be sent again. */
  const [offered, setOffered] = useState<EventUpdatePreview>();
  // The key lies under the path of the event's updates, so a refresh of that path reaches the
  // preview as well.
  const preview = useQuery({
    queryKey: [...keyOfPath(eventUpdatesPath(brandId, eventId)), "preview"],
    queryFn: ({ signal }) => EventUpdateService.preview(brandId, eventId, signal),
    // Each opening asks anew.
    gcTime: 0,
  });
  // Setting state while rendering makes React render again at once, before any child is drawn. The
  // check on `offered` ends that loop and keeps the first preview, even if a later read reports an
  // active update.
  if (!offered && preview.data && !preview.data.activeUpdate) setOffered(preview.data);

  // Comes before `offered`, which is never cleared and would otherwise keep the form on screen
  // after the start.
  if (started) return <EventUpdateResult {...{ brandId, eventId, onClose }} start={started} />;
  if (offered) return <StartUpdate {...{ brandId, eventId, onClose }} preview={offered} onStarted={setStarted} />;
  // Data gets this far only with an active update, since a preview without one has set `offered`;
  // that is what `activeUpdate!` relies on.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t(preview.data ? "result.alreadyActiveTitle" : "dialog.title")}
      onClose={onClose}
    >
      {!preview.data && failureStatus(preview.error) === 404 ? (
        <FocusedItemUnavailable onBack={onClose} />
      ) : (
        <LoadState of={preview} failedTitle={t("dialog.loadFailed")}>
          {({ activeUpdate }) => <ActiveUpdate brandId={brandId} update={activeUpdate!} onResumed={onClose} />}
        </LoadState>
      )}
    </BaseModal>
  );
}

/**
 * In the order of the wizard. An id also names the step's label, as in `what.step`.
 */
const STEPS = [
  { id: "what", Fields: WhatStep },
  { id: "actions", Fields: ActionsStep },
  { id: "review", Fields: ReviewStep },
] as const;

interface StartUpdateProps extends EventUpdateDialogProps {
  preview: EventUpdatePreview;
  onStarted: (start: EventUpdateStart) => void;
}

function StartUpdate({ brandId, eventId, preview, onStarted, onClose }: StartUpdateProps) {
  const { t } = useTranslation("socialEventUpdate");
  const [step, setStep] = useState(0);
  // The index stays within 0 to 2, because Back is hidden on the first step and the last one
  // submits instead of moving on.
  const { Fields } = STEPS[step]!;
  const isLast = step === STEPS.length - 1;
  const { event, promotionalPosts, draftAccounts } = preview;
  const start = useWrite({
    async write(input: EventUpdateInput, attempt) {
      const answer = await EventUpdateService.start(brandId, eventId, input, attempt);
      // Until it is read again, "none" would stand for one that has ended.
      await keepAnswer(eventUpdateActiveQuery(brandId, eventId).queryKey, answer.update);
      return answer;
    },
    refreshes: changedByUpdate(brandId, eventId),
    failure: { 403: t("toast.notAvailable"), otherwise: t("toast.startFailed") },
  });
  // The options follow the preview: with 4 promotional posts and no accounts to draft for, pausing
  // starts ticked and drafting doesn't.
  const initialValues: EventUpdateInput = {
    reason: "",
    fanAction: "",
    options: {
      pausePromotionalPosts: promotionalPosts.total > 0,
      draftUpdatePosts: draftAccounts.length > 0,
      draftDestination: "review_now",
      loadReply: true,
    },
  };
  return (
    <FormDialog<EventUpdateInput>
      size="lg"
      title={event.name ? t("dialog.titleFor", { event: event.name }) : t("dialog.title")}
      draftName={`event-update:${eventId}`}
      initialValues={initialValues}
      submitLabel={isLast ? t("dialog.start") : t("common:next")}
      actions={({ forgetErrors, isSubmitting }) =>
        step > 0 && (
          <Button
            variant="tertiary"
            disabled={isSubmitting}
            onClick={() => {
              // Errors belong to the fields of the step being left, so they go before the other
              // step's fields appear.
              forgetErrors();
              setStep(step - 1);
            }}
          >
            {t("common:back")}
          </Button>
        )
      }
      onSubmit={async (values, { keepEditing, form }) => {
        // Needed on every submit: Next doesn't finish the form, and after the last step the parent
        // swaps it for the result.
        keepEditing();
        // If the start fails, `onStarted` isn't reached, so the form stays at the review step with
        // its values.
        if (isLast) return onStarted(await start(values));
        form.forgetErrors();
        return setStep(step + 1);
      }}
      onClose={onClose}
    >
      <WizardStepper
        isCompactOnPhones
        ariaLabel={t("dialog.steps")}
        activeIndex={step}
        steps={STEPS.map(({ id }) => ({ id, label: t(`${id}.step`) }))}
      />
      <Fields preview={preview} />
    </FormDialog>
  );
}
