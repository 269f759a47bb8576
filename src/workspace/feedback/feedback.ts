/*
 * Defines how the feedback data of an event is read from the server and written back. The records
 * turn answers into typed values, the queries pair such a record with an address, and
 * `feedbackApi` sends the changes. A survey's version travels with each change to an existing
 * survey as `expected_version`, so callers must pass the survey as they last read it. `stageOf`
 * turns status and times into the one stage that the screens go by.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { numberOr } from "@/kernel/api/fallback-fields";
import {
  dictionary,
  flag,
  id,
  list,
  number,
  oneOf,
  optional,
  readAnswer,
  readSaved,
  record,
  text,
  toSnakeCase,
  type Infer,
} from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { readDate } from "@/kernel/format/dates";
import type { Attempt } from "@/kernel/form/useWrite";

/**
 * One row of a question, used both for answers to choose from and for things to rate. `key`
 * identifies it, and an empty `label` on a standard option means the standard wording.
 */
const Choice = record({ key: text, label: text });

const FeedbackQuestion = record({
  key: text,
  /** Null for one that the organiser wrote. */
  standard: optional(text),
  /** "rating", "nps", "choice", "rating_each" or "text". */
  type: text,
  /** Empty for the standard wording. */
  label: text,
  options: list(Choice),
  /** What is rated one by one. */
  items: list(Choice),
});
export type FeedbackQuestion = Infer<typeof FeedbackQuestion>;

export const FeedbackSurvey = record({
  id,
  /** Those who came, or those who had a ticket and didn't. */
  audience: oneOf("attended", "missed"),
  /** See `stageOf`. */
  status: text,
  /** On the event's clock: "2027-01-06 10:00". */
  sendAtLocal: text,
  timezone: text,
  closesAt: text,
  title: text,
  intro: text,
  questions: list(FeedbackQuestion),
  version: number,
});
export type FeedbackSurvey = Infer<typeof FeedbackSurvey>;

/**
 * A status from this list is taken at its word. For others `stageOf` works the stage out from the
 * times.
 */
const STAGES = ["draft", "scheduled", "open", "closed"];

/** Under a word that only the platform knows, the survey's times tell where it stands. */
export function stageOf({ status, sendAtLocal, timezone, closesAt }: FeedbackSurvey, eventZone: string): string {
  if (STAGES.includes(status)) return status;
  const now = new Date();
  // The send time is a clock time without a zone, so it needs one to become a moment. The survey's
  // own zone goes first, and the event's steps in when that is empty.
  const opens = readDate(sendAtLocal, timezone || eventZone);
  // Without a readable send time nothing can have gone out, whatever the closing time says.
  if (!opens) return "draft";
  if (opens > now) return "scheduled";
  // Unlike the send time, this one is read as UTC. Reading it in the event's zone would shift the
  // closing by the zone's offset.
  const closes = readDate(closesAt, "UTC");
  // A missing closing time leaves the survey open. The very moment of closing already counts as
  // closed: at 12:00 UTC, a survey with `closesAt` 12:00:00 is "closed".
  return closes && closes <= now ? "closed" : "open";
}

export type SurveyAudience = FeedbackSurvey["audience"];

/**
 * There is one place for each audience, null while that audience has no survey.
 * `useFeedbackMutations` fills or empties a place after a write.
 */
const FeedbackOverview = record({
  event: record({ name: text, timezone: text }),
  surveys: record({ attended: optional(FeedbackSurvey), missed: optional(FeedbackSurvey) }),
  /** What guests can rate, counted by kind. */
  items: dictionary(number),
  defaultSendAtLocal: text,
});
export type FeedbackOverview = Infer<typeof FeedbackOverview>;

export const feedbackPath = (eventId: string): string => `event/${eventId}/feedback`;
/**
 * The base for a survey's results, answers, estimate and steps, as well as for changing and
 * deleting it.
 */
const surveyPath = (eventId: string, surveyId: string) => `${feedbackPath(eventId)}/surveys/${surveyId}`;

/**
 * The `queryKey` made here is also the one under which `useFeedbackMutations` patches a changed
 * survey, so both have to come from this function.
 */
export const feedbackQuery = (eventId: string) =>
  queryOptions({
    ...recordQuery({ path: feedbackPath(eventId), of: FeedbackOverview }),
    meta: { follows: ["feedback_survey"] },
  });

/**
 * One shape for all kinds of question: `average` and `nps` are null where they don't apply, and
 * the counts by option or item have lists of their own.
 */
const QuestionResult = record({
  key: text,
  type: text,
  standard: optional(text),
  label: text,
  /** How many have answered it. */
  count: number,
  average: optional(number),
  /** How many gave 1, then 2 and so on. */
  distribution: list(number),
  nps: optional(record({ promoters: number, passives: number, detractors: number })),
  options: list(record({ key: text, label: text, count: number })),
  items: list(record({ key: text, label: text, average: optional(number), count: number })),
});
export type QuestionResult = Infer<typeof QuestionResult>;

const FeedbackTheme = record({ title: text, count: number, quotes: list(text) });
export type FeedbackTheme = Infer<typeof FeedbackTheme>;

/** What Orin would like to take into the plan of the next event. */
const NextTime = record({ eventId: text, proposalId: text, version: numberOr(1) });
export type NextTime = Infer<typeof NextTime>;

/**
 * `nextTime` is null when there is nothing to take over, which hides the offer in
 * `FeedbackThemes`. While `updating` is set, that component disables reading the comments again.
 */
const FeedbackResults = record({
  responses: number,
  sent: number,
  responseRate: optional(number),
  nps: optional(record({ score: number })),
  previous: optional(record({ nps: number, eventName: text })),
  updatedAt: text,
  updating: flag,
  questions: list(QuestionResult),
  themes: list(FeedbackTheme),
  nextTime: optional(NextTime),
});
export type FeedbackResultsSummary = Infer<typeof FeedbackResults>;

export const resultsQuery = (eventId: string, surveyId: string) =>
  queryOptions({
    ...recordQuery({ path: `${surveyPath(eventId, surveyId)}/results`, of: FeedbackResults }),
    meta: { follows: ["feedback_survey"] },
  });

const FeedbackAnswer = record({
  id,
  /** Null for an anonymous answer. */
  person: optional(record({ firstName: text, email: text })),
  edited: flag,
  answeredAt: text,
  answers: list(record({ key: text, question: text, text })),
});

/** `filter` is "all", "detractors" or "promoters". */
export const answersQuery = (eventId: string, surveyId: string, filter: string) =>
  pagedQuery({
    path: `${surveyPath(eventId, surveyId)}/answers`,
    of: FeedbackAnswer,
    params: { filter },
    paging: "cursor",
  });

export const estimateQuery = (eventId: string, surveyId: string) =>
  recordQuery({ path: `${surveyPath(eventId, surveyId)}/estimate`, of: record({ estimate: optional(number) }) });

/**
 * What an edit may change. Status and times aren't part of it, as they move through the steps
 * instead.
 */
export type SurveyChanges = Pick<FeedbackSurvey, "title" | "intro" | "questions">;

/**
 * `step` sends these fields in snake case, so `openDays` arrives as `open_days`.
 */
export interface Schedule {
  sendAtLocal: string;
  openDays: number;
  /** As many people as the organiser was told of. */
  expectedCount: number | null;
}

/** What can be done to a survey, by the last step of its address. */
export type SurveyStep = "schedule" | "unschedule" | "close" | "reopen" | "read-again";

export const feedbackApi = {
  // One attempt can make both surveys, so the audience is added to its key: "k" becomes
  // "k-attended" and "k-missed". Otherwise two different requests would carry the same key. The
  // result may be undefined, which callers have to check.
  create: async (eventId: string, audience: SurveyAudience, { key }: Attempt): Promise<FeedbackSurvey | undefined> =>
    readSaved(
      FeedbackSurvey,
      await apiClient.post(
        `${feedbackPath(eventId)}/surveys`,
        { audience },
        { headers: requestKeyHeader(`${key}-${audience}`) },
      ),
      undefined,
    ),

  // Expects values that have been through `toSurveyChanges`. `orNull` turns just the empty string
  // into null, so a label of spaces would be sent as it is.
  async update(eventId: string, survey: FeedbackSurvey, changes: SurveyChanges): Promise<FeedbackSurvey> {
    const { title, intro, questions } = changes;
    const orNull = (label: string) => label || null;
    // The names within a question are single words, so they need no change to snake case. Items
    // keep their labels untouched, because blank ones were dropped earlier, whereas a standard
    // option may well have an empty label and is sent with null.
    const body = {
      title: orNull(title),
      intro: orNull(intro),
      questions: questions.map((question) => ({
        ...question,
        label: orNull(question.label),
        options: question.options.map((option) => ({ ...option, label: orNull(option.label) })),
      })),
      expected_version: survey.version,
    };
    const answer = await apiClient.patch(surveyPath(eventId, survey.id), body);
    return readSaved(FeedbackSurvey, answer, { ...survey, ...changes });
  },

  // The step's name is the last part of the address. `expected_version` comes after the spread, so
  // nothing in `sent` can replace it, and a step without input sends the version alone.
  step: async (
    eventId: string,
    survey: FeedbackSurvey,
    step: SurveyStep,
    sent: object,
    attempt: Attempt,
  ): Promise<FeedbackSurvey> =>
    readSaved(
      FeedbackSurvey,
      await apiClient.post(
        `${surveyPath(eventId, survey.id)}/${step}`,
        { ...toSnakeCase(sent), expected_version: survey.version },
        attempt,
      ),
      survey,
    ),

  // The version goes into the query parameters here, not into a body as with the other changes.
  remove: (eventId: string, { id: surveyId, version }: FeedbackSurvey, attempt: Attempt) =>
    apiClient.delete(surveyPath(eventId, surveyId), { ...attempt, params: { expected_version: version } }),

  /** The ids of a survey's responses, for the file that holds them. */
  responseIds: async (eventId: string, surveyId: string): Promise<string[]> =>
    readAnswer(record({ ids: list(text) }), await apiClient.get(`${surveyPath(eventId, surveyId)}/answers/ids`)).ids,
};
