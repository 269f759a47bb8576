/*
 * Serves the form behind the link in a survey's email, and stores what is sent with it. The id in
 * the address leads to an invitation, and that to its survey; the page then shows the questions
 * with the guest's earlier answers filled in. `fieldFor` and `readAnswer` mirror each other: the
 * names one gives to the fields are those the other reads. After an answer is stored, the comments
 * are set to be read.
 */
import { html } from "hono/html";
import texts from "../../../locales/en-GB/eventFeedback.json";
import type { Api } from "../../api.ts";
import { outsidePage, readForm } from "../../outside/frame.ts";
import { toIso } from "../../times.ts";
import { answerFields, answers, readSoon, type Given } from "./answers.ts";
import { optionWordingOf, wordingOf, type Question } from "./standard-survey.ts";
import { invitations, surveys } from "./surveys.ts";

type Sent = Record<string, string | undefined>;

/**
 * The empty option lets a guest leave a question out or take an answer back. Both sides are
 * compared as strings, because scores are stored as numbers.
 */
const choose = (label: string, name: string, options: [value: string | number, text: string][], given: unknown) =>
  html`<label
    >${label}
    <select name="${name}">
      <option value="">–</option>
      ${options.map(([value, text]) => html`<option value="${value}" ${String(value) === String(given) && "selected"}>${text}</option>`)}
    </select></label
  >`;

/**
 * Both ends are included: from 1 to 5 the length is 5 - 1 + 1 = 5.
 */
const upTo = (least: number, most: number) =>
  Array.from({ length: most - least + 1 }, (_, step): [number, string] => [least + step, String(least + step)]);

function fieldFor(question: Question, label: string, given?: Given) {
  const { key, type, options, items } = question;
  if (type === "rating") return choose(label, key, upTo(1, 5), given);
  if (type === "nps") return choose(label, key, upTo(0, 10), given);
  if (type === "choice")
    return choose(
      label,
      key,
      options.map((option) => [option.key, optionWordingOf(question, option)]),
      given,
    );
  if (type === "rating_each")
    return html`<fieldset>
      <legend>${label}</legend>
      ${items.map((item) => choose(item.label, `${key}.${item.key}`, upTo(1, 5), (given as Record<string, number>)?.[item.key]))}
    </fieldset>`;
  return html`<label>${label} <textarea name="${key}">${given ?? ""}</textarea></label>`;
}

/**
 * Turns form text back into what is stored, with undefined for a question left open, so that it
 * isn't counted as answered.
 */
function readAnswer({ key, type, items }: Question, sent: Sent): Given | undefined {
  if (type === "rating_each") {
    const rated = items.flatMap((item) => {
      const score = sent[`${key}.${item.key}`];
      return score ? [[item.key, Number(score)]] : [];
    });
    // With no item rated the answer is undefined and not an empty object, which would count as an
    // answer.
    return rated.length ? Object.fromEntries(rated) : undefined;
  }
  const text = sent[key]?.trim();
  // The text "0" is not empty, so the lowest recommendation is kept as the number 0. Text of
  // nothing but spaces becomes undefined.
  return text && (type === "rating" || type === "nps") ? Number(text) : text || undefined;
}

/** The page to which a survey's email leads. */
export function addSurveyPage({ app, world }: Api): void {
  app.on(["GET", "POST"], "/_outside/survey/:id", async (c) => {
    const guest = invitations(world).find(c.req.param("id"));
    const survey = surveys(world).find(guest?.surveyId ?? "");
    // This comes before the form is read, so a post to a survey that isn't open stores nothing. An
    // unknown invitation gets the same page.
    if (!guest || survey?.status !== "open")
      return c.html(outsidePage("This survey is closed", html`<p class="card">Thank you for your interest.</p>`));

    const { eventId, questions, audience } = survey;
    // A guest is recognised by email within the survey, so each address has one answer, which
    // later posts change.
    const isOwn = ({ survey_id, email }: typeof answerFields) => survey_id === survey.id && email === guest.email;
    let [answer] = answers(world).all(isOwn);
    const isSent = c.req.method === "POST";
    if (isSent) {
      const sent = await readForm(c);
      // Goes by the questions of the survey, so any other field that is sent is ignored.
      const given = Object.fromEntries(questions.map((question) => [question.key, readAnswer(question, sent)]));
      const at = toIso(world.now());
      const fresh = { survey_id: survey.id, email: guest.email, first_name: guest.firstName, edited: false };
      // An earlier answer has its `given` replaced as a whole, so a field emptied on the page is
      // emptied here too. Its `answered_at` stays that of the first post.
      answer = answer
        ? Object.assign(answer, { given, edited: true })
        : answers(world).create({
            ...fresh,
            eventId,
            given,
            answered_at: at,
            version: 1,
            created_at: at,
            updated_at: at,
          });
      readSoon(world, survey);
    }
    const event = world.events.find(eventId)!;
    // After a post `answer` is the row just stored, so the form shows the new values. An empty
    // title or introduction falls back to the standard text for the audience.
    return c.html(
      outsidePage(survey.title || texts.standardTitles[audience], [
        isSent &&
          html`<p role="status" class="card good">Thank you. You can change your answers until the survey closes.</p>`,
        html`<form method="post">
          <p>${survey.intro || texts.standardIntros[audience]}</p>
          ${questions.map((question) => fieldFor(question, wordingOf(event, question), answer?.given[question.key]))}
          <button>Send</button>
        </form>`,
      ]),
    );
  });
}
