/*
 * Offers organisers the routes to write, schedule, close and reopen surveys and to see what came
 * back. A survey goes from draft to scheduled, open and closed, and each action that changes the
 * status first checks the one it starts from. The collection handles creating, changing and
 * removing, with the rules given here, and its `rowFor` finds the survey for the other routes. The
 * answers are also registered as a list for the export, one column for each question.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { pageOf, paged } from "../../paging.ts";
import { showRecord } from "../changes.ts";
import { eventFor, userFor } from "../../rights.ts";
import { startOf } from "../../events/event-rules.ts";
import { toIso } from "../../times.ts";
import { addCollection } from "../collection.ts";
import { offerRows } from "../exports.ts";
import { answers, answersTo, isDetractor, isPromoter, readSoon, resultsOf, wordsOf } from "./answers.ts";
import { rateableOf, recipientsOf, standardQuestions, usualSendTime, wordingOf } from "./standard-survey.ts";
import { closeLater, hasPassed, momentOf, surveyFields, surveys, type SurveyRow } from "./surveys.ts";

/**
 * Text such as "3" is refused as well, since only real whole numbers pass.
 */
function checkDays(days: unknown): number {
  if (!Number.isInteger(days) || (days as number) < 1 || (days as number) > 60)
    throw new Refusal(422, "Enter a whole number of days from 1 to 60", { code: "open_days_invalid" });
  return days as number;
}

function checkStatus({ status }: SurveyRow, ...allowed: string[]): void {
  if (!allowed.includes(status)) throw new Refusal(409, "The survey has moved on", { code: "survey_moved_on" });
}

export function addFeedbackRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/feedback";

  app.get(path, (c) => {
    const event = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const surveyOf = (audience: string) => {
      // Taking the first is enough, because the check on creating allows one survey for each
      // audience of an event.
      const [survey] = surveys(world).all((row) => row.eventId === event.id && row.audience === audience);
      return survey ? showRecord(world, user, survey, "feedback_survey") : null;
    };
    const items = Object.entries(rateableOf(world, event.id)).map(([kind, { length }]) => [kind, length]);
    return c.json({
      data: {
        event: { name: event.displayName, timezone: event.timezone },
        surveys: { attended: surveyOf("attended"), missed: surveyOf("missed") },
        items: Object.fromEntries(items),
        default_send_at_local: usualSendTime(event, +world.now()),
      },
    });
  });

  // Splits the fields in two: the four that a request may set, and the rest, which start from
  // their defaults and are changed by actions and by the server.
  const { audience, title, intro, questions, ...fresh } = surveyFields;
  const { addAction, rowFor } = addCollection(api, {
    path: "feedback/surveys",
    kind: "feedback_survey",
    section: "feedback",
    table: surveys,
    fields: { audience, title, intro, questions },
    check(sent, { before, others }) {
      // On a change `before` is the present row, which must not have gone out yet. On creation it
      // is missing, and the event must have no survey for that audience.
      if (before) checkStatus(before, "draft", "scheduled");
      else if (others.some((survey) => survey.audience === sent.audience))
        throw new Refusal(409, "These people have a survey", { code: "survey_exists" });
      // Questions are required only on a change, as a new survey gets the standard ones in
      // `onCreate`.
      return { questions: !!before && !sent.questions.length && "Ask something" };
    },
    onCreate: ({ eventId, audience: asked }) => ({
      ...fresh,
      questions: standardQuestions(world, eventId, asked),
      timezone: world.events.find(eventId)?.timezone ?? null,
    }),
    // The answers go with their survey. The export looks up the survey of every answer and would
    // fail on one left behind.
    onRemove({ id }) {
      for (const answer of answers(world).all(({ survey_id }) => survey_id === id)) answers(world).remove(answer.id);
    },
  });

  addAction("schedule", (survey, { sent }) => {
    checkStatus(survey, "draft", "scheduled");
    const at = String(sent.send_at_local ?? "");
    const moment = momentOf(world.events.find(survey.eventId)!, at);
    // Text that is no time gives NaN, and is refused like a time that has passed. The days are
    // checked after this, so with both wrong the time is reported.
    if (Number.isNaN(+moment) || hasPassed(world, moment))
      throw new Refusal(422, "Choose a time that is still to come", { code: "send_at_invalid" });
    return { status: "scheduled", send_at_local: at, open_days: checkDays(sent.open_days) };
  });
  addAction("unschedule", (survey) => {
    checkStatus(survey, "scheduled");
    return { status: "draft" };
  });
  addAction("close", (survey) => {
    checkStatus(survey, "open");
    return { status: "closed", closes_at: toIso(world.now()) };
  });
  // The new period is given in days once more, with the same limits as when scheduling.
  addAction("reopen", (survey, { sent }) => {
    checkStatus(survey, "closed");
    return { status: "open", closes_at: closeLater(world, survey, checkDays(sent.open_days)) };
  });
  // Waits 4 seconds instead of the usual minute. If a reading is already pending, it does nothing
  // and the earlier wait stands.
  addAction("read-again", (survey) => readSoon(world, survey, 4 * SECOND));

  const survey = `${path}/surveys/:id`;
  app.get(`${survey}/results`, async (c) => c.json({ data: resultsOf(world, await rowFor(c)) }));

  app.get(`${survey}/estimate`, async (c) => {
    // Unlike the results, the estimate and the answers ask for the right to edit the event.
    const { eventId, audience } = await rowFor(c, "event.edit");
    // Nobody knows before the doors open.
    const isOver = startOf(world.events.find(eventId)!) < +world.now();
    return c.json({ data: { estimate: isOver ? recipientsOf(world, eventId, audience).length : null } });
  });

  app.get(`${survey}/answers`, async (c) => {
    const row = await rowFor(c, "event.edit");
    // No filter, or one that isn't known, lets every answer through.
    const isAsked = { detractors: isDetractor, promoters: isPromoter }[c.req.query("filter") ?? ""] ?? (() => true);
    const page = pageOf(answersTo(world, row).filter(isAsked), c.req.query(), 20);
    const rows = page.rows.map((answer) => ({
      id: Number(answer.id),
      person: answer.email && { first_name: answer.first_name, email: answer.email },
      edited: answer.edited,
      answered_at: answer.answered_at,
      answers: wordsOf(world, row, answer),
    }));
    return c.json(paged.cursor({ ...page, rows }));
  });

  app.get(`${survey}/answers/ids`, async (c) => {
    // The ids of all answers, without pages, so that a download can ask for the whole list at
    // once.
    const rows = answersTo(world, await rowFor(c, "event.edit"));
    return c.json({ data: { ids: rows.map(({ id }) => Number(id)) } });
  });

  // Gives the answers of every event; the export route then keeps those of its own event with the
  // wanted ids.
  offerRows("feedback_responses", () =>
    answers(world)
      .all()
      .map((answer) => {
        const { id, eventId, version, created_at, updated_at, first_name, email, answered_at } = answer;
        const asked = surveys(world).find(answer.survey_id)!;
        const words = wordsOf(world, asked, answer);
        const wordings = asked.questions.map((question) => wordingOf(world.events.find(eventId)!, question));
        // Each question gets an entry, with an empty text if it was left out, because the export
        // takes its columns from the first row alone. Answers are matched by the wording as asked,
        // so two questions with the same wording would share one column.
        const texts = wordings.map((wording) => [
          wording,
          words.find(({ question }) => question === wording)?.text ?? "",
        ]);
        return {
          id,
          eventId,
          version,
          created_at,
          updated_at,
          first_name,
          email,
          answered_at,
          ...Object.fromEntries(texts),
        };
      }),
  );
}
