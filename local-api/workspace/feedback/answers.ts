/*
 * Stores what guests answered to a survey and works out its results. Scores, averages and counts
 * are computed from the answers at each request, while reading the comments is a separate step
 * that marks the survey as read and may propose tasks for the next edition. That step runs on the
 * world's clock some time after an answer, or at once when results are opened for answers that
 * have not been read. The survey row carries the state between the two: `is_reading`, `read_at`
 * and `proposal_id`.
 */
import { MINUTE } from "../../clock.ts";
import { groupBy, sum } from "../../rows.ts";
import { startOf } from "../../events/event-rules.ts";
import { toIso } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { amend, noText, workspaceTable, type WorkspaceRow } from "../collection.ts";
import { proposals, proposeToTeam } from "../proposals.ts";
import { editionOf } from "../setup-copy.ts";
import { taskFields } from "../tasks.ts";
import { seedAnswers } from "./seed.ts";
import { optionWordingOf, wordingOf, type Question } from "./standard-survey.ts";
import { sentOf, surveys, type SurveyRow } from "./surveys.ts";

/** A score, a choice's key, a text, or the score of each item. */
export type Given = number | string | Record<string, number>;

export const answerFields = {
  survey_id: "",
  /** Null for somebody unknown. */
  email: noText,
  first_name: noText,
  edited: false,
  answered_at: "",
  given: {} as Partial<Record<string, Given>>,
};
type AnswerRow = WorkspaceRow & typeof answerFields;

export const answers = workspaceTable(answerFields, seedAnswers);

/**
 * Newest first, which `resultsOf` relies on when it takes the first row as the latest answer.
 * Comparing as text works because the times are ISO strings.
 */
export const answersTo = (world: World, { id }: SurveyRow): AnswerRow[] =>
  answers(world)
    .all(({ survey_id }) => survey_id === id)
    .toSorted((one, other) => other.answered_at.localeCompare(one.answered_at));

/** How likely somebody is to recommend the event, from 0 to 10. */
const recommendation = ({ given }: AnswerRow) => given.recommend as number | undefined;
/**
 * Whoever skipped the question counts as 0 here and as 10 in `isDetractor`, and so is neither.
 * Scores of 7 and 8 are neither as well.
 */
export const isPromoter = (row: AnswerRow): boolean => (recommendation(row) ?? 0) >= 9;
export const isDetractor = (row: AnswerRow): boolean => (recommendation(row) ?? 10) <= 6;

const LEAST_FOR_SCORE = 5;

/**
 * The share of promoters less that of detractors, from -100 to 100. With 10 scores, 6 promoters
 * and 3 detractors, it is 100 * (6 - 3) / 10 = 30. Fewer than five scores give null, and people
 * who skipped the question don't count towards the total.
 */
function scoreOf(rows: AnswerRow[]): number | null {
  const asked = rows.filter((row) => recommendation(row) !== undefined);
  if (asked.length < LEAST_FOR_SCORE) return null;
  return Math.round((100 * (asked.filter(isPromoter).length - asked.filter(isDetractor).length)) / asked.length);
}

/**
 * Null for no scores, as dividing by zero would give NaN.
 */
const average = (scores: number[]) => (scores.length ? sum(scores, (score) => score) / scores.length : null);

function resultOf(question: Question, rows: AnswerRow[]) {
  const { key, type, standard, label } = question;
  // Guests who left this question out are dropped, so `count` can be lower than the number of
  // answers to the survey.
  const given = rows.map((row) => row.given[key]).filter((each) => each !== undefined);
  const count = given.length;
  const about = { key, type, standard, label, count };
  const scores = given as number[];
  const counted = (value: Given) => given.filter((each) => each === value).length;
  if (type === "rating")
    return { ...about, average: average(scores), distribution: [1, 2, 3, 4, 5].map((score) => counted(score)) };
  if (type === "nps") {
    // Both tests read the answer under the key `recommend`, while `count` comes from the
    // question's own key. The passives are the remainder, so the three add up only if the question
    // of this type has that key.
    const [promoters, detractors] = [isPromoter, isDetractor].map((test) => rows.filter(test).length) as [
      number,
      number,
    ];
    return { ...about, nps: { promoters, detractors, passives: count - promoters - detractors } };
  }
  if (type === "choice")
    return { ...about, options: question.options.map((option) => ({ ...option, count: counted(option.key) })) };
  if (type === "rating_each")
    return {
      ...about,
      items: question.items.map((item) => {
        // A guest may rate some items and not others. An empty array drops the unrated ones, so
        // every item has its own count and its average covers just the scores it got.
        const ofItem = given.flatMap((each) => (each as Record<string, number>)[item.key] ?? []);
        return { ...item, average: average(ofItem), count: ofItem.length };
      }),
    };
  return about;
}

/** What guests of any event write about, by the words that give it away. */
const THEMES = new Map([
  ["Queues at the bars and the food", /queue|wait(ed|ing) for (food|a drink)/i],
  ["Toilets", /toilet|loo\b/i],
  ["The sound", /sound|hear|loud/i],
  ["Getting there and home", /bus|train|parking|car park/i],
  ["The atmosphere", /atmosphere|friendly|feeling|crowd/i],
  ["Water and shade", /water|shade/i],
]);

const commentsOn = (rows: AnswerRow[], key: string) =>
  rows.flatMap(({ given }) => (typeof given[key] === "string" && given[key] ? [given[key]] : []));

/** What the written answers have in common, that of most people first. */
function themesIn(comments: string[]) {
  // One comment can count under several themes. Identical comments each add to the count but are
  // quoted once, and at most three quotes are kept.
  const found = [...THEMES].map(([title, words]) => {
    const quotes = comments.filter((comment) => words.test(comment));
    return { title, count: quotes.length, quotes: [...new Set(quotes)].slice(0, 3) };
  });
  // The sort is stable, so themes with equal counts stay in the order of `THEMES`.
  return found.filter(({ count }) => count > 0).toSorted((one, other) => other.count - one.count);
}

const eventOf = (world: World, { eventId }: SurveyRow): EventRow => world.events.find(eventId)!;

/** Reads the comments, and would like to take what guests missed into the plan of the next edition. */
function readComments(world: World, survey: SurveyRow, at = toIso(world.now())): void {
  const event = eventOf(world, survey);
  Object.assign(survey, { is_reading: false, read_at: at });
  // Only answers to `improve` lead to tasks, and at most the three commonest themes. What guests
  // want to keep shows up in the results alone.
  const wanted = themesIn(commentsOn(answersTo(world, survey), "improve")).slice(0, 3);
  // The next edition has the same owner and edition, and starts after both this event and the
  // present moment. Of several, the earliest is taken.
  const [next] = world.events
    .all((each) => each.ownerId === event.ownerId && editionOf(each) === editionOf(event))
    .filter((each) => startOf(each) > Math.max(startOf(event), +world.now()))
    .toSorted((one, other) => startOf(one) - startOf(other));
  // A survey that has a proposal never gets a second one, however often its comments are read and
  // whatever became of the first.
  if (!next || !wanted.length || survey.proposal_id) return;
  const proposal = proposeToTeam(world, next.id, {
    kind: "feedback_next_time",
    title: `Improve what guests of ${event.displayName} missed`,
    summary: wanted.map(({ title }) => title).join(" · "),
    action: "create_tasks",
    payload: {
      tasks: wanted.map(({ title, count, quotes }) => ({
        ...structuredClone(taskFields),
        title: `Improve: ${title}`,
        description_md: [
          `${count} people wrote about it after ${event.displayName}.`,
          ...quotes.map((quote) => `> ${quote}`),
        ].join("\n\n"),
      })),
    },
  });
  survey.proposal_id = proposal?.id ?? null;
}

/** The assistant reads the comments a little after an answer, and whenever it is asked to. */
export function readSoon(world: World, survey: SurveyRow, wait = MINUTE): void {
  // While a reading is pending, further calls do nothing. Answers that come in within the same
  // minute therefore share one reading, timed from the first of them.
  if (survey.is_reading) return;
  survey.is_reading = true;
  world.clock.after(wait, () => {
    // The survey is looked up again, since it may have been removed during the wait.
    const current = surveys(world).find(survey.id);
    if (!current) return;
    readComments(world, current);
    // `readComments` has already changed the row in place, hence the empty set of changes.
    amend(world, "feedback_survey", current, {});
  });
}

/** The score of the organiser's last event before this one that has one. */
function previousScore(world: World, survey: SurveyRow) {
  // Only surveys for the same audience, of the same owner's events that started earlier, are
  // compared. An event with too few scores is passed over in favour of one further back.
  const event = eventOf(world, survey);
  const earlier = surveys(world)
    .all(({ audience, eventId }) => audience === survey.audience && eventId !== event.id)
    .map((each) => ({ event: eventOf(world, each), nps: scoreOf(answersTo(world, each)) }))
    .filter(
      ({ event: other, nps }) => nps !== null && other.ownerId === event.ownerId && startOf(other) < startOf(event),
    )
    .toSorted((one, other) => startOf(other.event) - startOf(one.event));
  return earlier[0] ? { nps: earlier[0].nps, event_name: earlier[0].event.displayName } : null;
}

export function resultsOf(world: World, survey: SurveyRow) {
  const rows = answersTo(world, survey);
  // Answers that were never read are read on the spot, so merely opening the results can create a
  // proposal. The time of the latest answer is then recorded as the time of reading.
  if (rows[0] && !survey.read_at && !survey.is_reading) readComments(world, survey, rows[0].answered_at);
  const sent = sentOf(world, survey);
  const score = scoreOf(rows);
  const proposal = proposals(world).find(survey.proposal_id ?? "");
  // An approved proposal is no longer offered, but one that failed still is.
  const isOffered = proposal && ["proposed", "failed"].includes(proposal.status);
  return {
    responses: rows.length,
    sent,
    response_rate: sent ? (100 * rows.length) / sent : null,
    nps: score === null ? null : { score },
    previous: score === null ? null : previousScore(world, survey),
    updated_at: survey.read_at,
    updating: survey.is_reading,
    questions: survey.questions.map((question) => resultOf(question, rows)),
    themes: survey.read_at ? themesIn(["keep", "improve"].flatMap((key) => commentsOn(rows, key))) : [],
    next_time: isOffered
      ? { event_id: Number(proposal.eventId), proposal_id: Number(proposal.id), version: proposal.version }
      : null,
  };
}

/**
 * Gives, for example, "4 of 5" for a rating and "9 of 10" for a recommendation. A choice that the
 * question no longer has is shown by its stored value, and an item that is gone by its key.
 */
function textOf(question: Question, value: Given): string {
  if (question.type === "rating") return `${value as number} of 5`;
  if (question.type === "nps") return `${value as number} of 10`;
  if (question.type === "choice")
    return optionWordingOf(
      question,
      question.options.find(({ key }) => key === value) ?? { key: "", label: String(value) },
    );
  if (typeof value !== "object") return String(value);
  const names = groupBy(question.items, ({ key }) => key);
  return Object.entries(value)
    .map(([key, score]) => `${names.get(key)?.[0]?.label ?? key}: ${score} of 5`)
    .join(", ");
}

/** Somebody's answers as they read: each with the question as it was asked. */
export function wordsOf(world: World, survey: SurveyRow, { given }: AnswerRow) {
  const event = eventOf(world, survey);
  // Unanswered questions are left out entirely, so the result can be shorter than the survey.
  // Callers that need a place for every question must fill the gaps themselves.
  return survey.questions.flatMap((question) => {
    const value = given[question.key];
    if (value === undefined || value === "") return [];
    return { key: question.key, question: wordingOf(event, question), text: textOf(question, value) };
  });
}
