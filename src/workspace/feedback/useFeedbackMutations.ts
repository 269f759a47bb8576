/*
 * Bundles the writes of the feedback section, each with its request, confirmation, messages and
 * what to read again afterwards. A successful write to a survey is first patched into the cached
 * overview by `show`, so the card changes before the fresh data arrives. `shared` holds what the
 * survey writes have in common, and `create` and `remove` replace its `onSuccess`, since their
 * results aren't a single survey. `addNextTime` stands apart: it touches two events and patches
 * nothing.
 */
import { ShownFailure } from "@/kernel/api/failures";
import { patchQuery } from "@/kernel/cache/patch";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { approveProposal } from "../proposals";
import { todayPaths } from "../today/today";
import { useSectionLabels } from "../useSectionLabels";
import {
  feedbackApi,
  feedbackPath,
  feedbackQuery,
  type FeedbackOverview,
  type FeedbackSurvey,
  type NextTime,
  type Schedule,
  type SurveyAudience,
  type SurveyChanges,
  type SurveyStep,
} from "./feedback";

/**
 * Ties the input to the step: "schedule" can't be started without a `Schedule`, nor "reopen"
 * without its days, and the other steps accept no input.
 */
type StepInput = { survey: FeedbackSurvey } & (
  | { step: "schedule"; sent: Schedule }
  | { step: "reopen"; sent: { openDays: number } }
  | { step: Exclude<SurveyStep, "schedule" | "reopen">; sent?: undefined }
);

/** Whatever changes an event's surveys. The section shows the answer at once, and reads the rest again. */
export function useFeedbackMutations(eventId: string) {
  const { t, errorMessage } = useSectionLabels("eventFeedback");
  const refreshes = { path: feedbackPath(eventId) };
  // Puts a survey in its audience's place, or empties the place when given null. The other
  // audience stays as it was, and an overview that isn't in the cache yet is left alone.
  const show = (audience: SurveyAudience, survey: FeedbackSurvey | null) =>
    patchQuery<FeedbackOverview>(
      feedbackQuery(eventId).queryKey,
      (overview) => overview && { ...overview, surveys: { ...overview.surveys, [audience]: survey } },
    );
  const shared = {
    refreshes,
    failure: errorMessage,
    onSuccess: (survey: FeedbackSurvey) => show(survey.audience, survey),
  };

  return {
    /** One survey after the other. The start screen stays until both are there, and goes where only the second fails. */
    create: useWrite({
      ...shared,
      // The requests run in turn, so a failure for the second audience can leave the first survey
      // already made.
      async write(audiences: SurveyAudience[], attempt) {
        const made: (FeedbackSurvey | undefined)[] = [];
        try {
          for (const audience of audiences) made.push(await feedbackApi.create(eventId, audience, attempt));
        } catch (failure) {
          // `onSuccess` doesn't run after a failure, so a survey that was made has to be fetched
          // to be seen. With none made, nothing has changed and nothing is read. The refresh isn't
          // awaited, so the error is reported without delay.
          if (made.length) void refresh(refreshes);
          throw failure;
        }
        return made;
      },
      // Takes a list in place of one survey, and passes over entries that came back undefined.
      onSuccess: (made) => made.forEach((survey) => survey && show(survey.audience, survey)),
    }),
    update: useWrite({
      ...shared,
      write: ({ survey, changes }: { survey: FeedbackSurvey; changes: SurveyChanges }) =>
        feedbackApi.update(eventId, survey, changes),
      success: t("toasts.saved"),
    }),
    /** Schedules, stops, closes or opens a survey, or has its comments read again. */
    take: useWrite({
      ...shared,
      write: ({ survey, step, sent }: StepInput, attempt) =>
        feedbackApi.step(eventId, survey, step, sent ?? {}, attempt),
      // The message is looked up by the step's name, so a new step needs a text under `toasts` as
      // well.
      success: (_, { step }) => t(`toasts.${step}`),
      // Undefined means that the step starts without asking, which holds for each step but
      // "close".
      confirm: ({ step }) =>
        step === "close"
          ? { title: t("close.title"), message: t("close.body"), confirmLabel: t("actions.close") }
          : undefined,
    }),
    remove: useWrite({
      ...shared,
      write: (survey: FeedbackSurvey, attempt) => feedbackApi.remove(eventId, survey, attempt),
      // The audience is taken from the survey that was passed in, as the answer to a deletion
      // isn't used.
      onSuccess: (_, { audience }) => show(audience, null),
      success: t("toasts.removed"),
      confirm: () => ({
        title: t("remove.title"),
        message: t("remove.body"),
        confirmLabel: t("common:delete"),
        tone: "danger",
      }),
    }),
    addNextTime: useWrite({
      // `approveProposal` can report a failure in its result without throwing. It is turned into
      // an error here, since otherwise the success message would appear.
      async write({ eventId: nextId, proposalId, version }: NextTime, attempt) {
        const { status, errorMessage: why } = await approveProposal(
          nextId,
          proposalId,
          { expectedVersion: version },
          attempt,
        );
        if (status === "failed") throw new ShownFailure(why || t("errors.generic"));
      },
      // Two events are affected: the one whose results are shown, where the offer should go, and
      // the next one, whose plan has gained tasks. Going from event 108 to 105, that is the
      // feedback of 108 and the today paths of 105.
      refreshes: ({ eventId: nextId }) => ({ path: [refreshes.path, ...todayPaths(nextId)] }),
      failure: errorMessage,
      success: t("toasts.addedToPlan"),
    }),
  };
}
