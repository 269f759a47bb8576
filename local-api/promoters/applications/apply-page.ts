// The public page on which people ask to promote an event, drawn from its saved settings.
import type { Context } from "hono";
import { html } from "hono/html";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { hasEnded } from "../../events/event-day.ts";
import { nameOf } from "../../names.ts";
import { addOutsidePage, outsidePage, readForm } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { managersOf, teamOf } from "../../teams.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import type { EventRow } from "../../world.ts";
import {
  applicantFor,
  applications,
  moveTo,
  newApplication,
  queueScreening,
  teamRoleOf,
  type ApplicationRow,
} from "./records.ts";
import { APPLY_PATH, earningsOf, eventTenant, settingsOf } from "./settings.ts";

type Values = Record<string, string | undefined>;
/**
 * isRequested marks a question that the organiser has put to this applicant again, which changes
 * its label and makes it required.
 */
type Input = { name: string; label: string; type: string; required: boolean; isRequested?: boolean };

/**
 * The first column is the key under which the settings show, require or hide a question, the
 * second the form field. "location" governs city and country together, so both are asked or
 * neither is.
 */
const STANDARD: [question: string, name: string, label: string, type: string][] = [
  ["social_profiles", "social_profiles", "Social profiles, one address a line", "long_text"],
  ["audience_size", "audience_size", "Total followers", "number"],
  ["location", "city", "City", "text"],
  ["location", "country", "Country", "text"],
  ["phone", "phone", "Mobile number", "tel"],
  ["experience", "experience", "Events or brands you promoted before", "long_text"],
  ["promotion_plan", "promotion_plan", "How you will promote this event", "long_text"],
  ["expected_sales", "expected_sales", "Tickets you expect to sell", "number"],
  ["company", "company", "Group or company", "text"],
];

/**
 * Asked on a first application only; whoever returns by a token is already known.
 */
const PERSON: Input[] = [
  { name: "firstName", label: "First name", type: "text", required: true },
  { name: "lastName", label: "Last name", type: "text", required: true },
  { name: "email", label: "Email", type: "email", required: true },
];

/**
 * The html helper escapes the texts put into it, so answers can be drawn back as they were typed.
 * A required yes_no question starts on an empty option, which makes the browser insist on a real
 * choice.
 */
function drawInput({ name, label, type, required, isRequested }: Input, value = "") {
  const needed = required ? "required" : "";
  const option = (text: string) => html`<option ${text === value ? "selected" : ""}>${text}</option>`;
  const control =
    type === "yes_no"
      ? html`<select name="${name}" ${needed}>
          ${["", "Yes", "No"].map(option)}
        </select>`
      : type === "long_text"
        ? html`<textarea name="${name}" rows="3" ${needed}>${value}</textarea>`
        : html`<input name="${name}" type="${type === "short_text" ? "text" : type}" value="${value}" ${needed} />`;
  return html`<label>${label}${isRequested ? " (requested)" : required ? "" : " (optional)"} ${control}</label>`;
}

export function addApplyPage(api: Api): void {
  const { app, world } = api;
  const formOf = (event: EventRow) => settingsOf(world, eventTenant(world, event.id));
  // Governs the list of events and new applications. Somebody who holds a token may still update
  // an application after the event has stopped accepting.
  const isOpen = (event: EventRow) => formOf(event).accepting && !isCancelled(event) && !hasEnded(world, event);

  function inputsOf(event: EventRow, row?: ApplicationRow): Input[] {
    const { questions, custom_questions } = formOf(event);
    // Gives a list of one or none, so that flatMap drops questions that aren't asked. A hidden
    // question comes back when the organiser has requested it, and is then required: a hidden
    // "phone" that was requested gives isRequested and required both true.
    const asked = (key: string, mode = questions[key]) => {
      const isRequested = row?.status === "needs_info" && !!row.request?.questions.some((one) => one.key === key);
      return mode === "hidden" && !isRequested ? [] : [{ isRequested, required: isRequested || mode === "required" }];
    };
    // Custom questions pass their own mode, required or optional, so the hidden setting of the
    // standard ones doesn't touch them.
    return [
      ...(row ? [] : PERSON),
      ...STANDARD.flatMap(([key, name, label, type]) => asked(key).map((how) => ({ name, label, type, ...how }))),
      ...custom_questions.flatMap(({ key, label, type, required }) =>
        asked(key, required ? "required" : "optional").map((how) => ({ name: key, label, type, ...how })),
      ),
    ];
  }

  // Draws the same form for a first application, an update and a failed attempt; the values passed
  // in decide what is filled in.
  function drawForm(event: EventRow, row: ApplicationRow | undefined, values: Values, problem?: string) {
    const earnings = formOf(event).show_earnings ? earningsOf(world, eventTenant(world, event.id)) : undefined;
    return html`${problem && html`<p class="card bad">${problem}</p>`}
      <form method="post">
        <p>${row?.status === "needs_info" ? row.request?.message : formOf(event).intro}</p>
        ${earnings && html`<p class="card good">Promoters earn ${earnings.text}.</p>`}
        ${inputsOf(event, row).map((input) => drawInput(input, values[input.name]))}
        <button>${row ? "Update your application" : "Apply"}</button>
      </form>`;
  }

  /** Keeps the answers, or says why not. */
  function receive(event: EventRow, known: ApplicationRow | undefined, values: Values): string | undefined {
    // Works from the same inputs as the drawn form, so a question that isn't shown can't block the
    // sender. Blanks alone count as no answer, and the first gap is the one reported.
    const missing = inputsOf(event, known).find(({ name, required }) => required && !values[name]?.trim());
    if (missing) return `Answer "${missing.label}".`;
    const { firstName = "", lastName = "", email = "", ...answers } = values;
    const customer = known ? undefined : applicantFor(world, { firstName, lastName, email });
    // For a known application customer is undefined, so no earlier one matches and the checks
    // against applying twice don't hold up an update.
    const [earlier] = applications(world).all((one) => one.eventId === event.id && one.customerId === customer?.id);
    // A second try is open to whoever was declined, or was approved but has no role in the team
    // any more.
    const mayApplyAgain =
      earlier?.status === "declined" || (earlier?.status === "approved" && !teamRoleOf(world, earlier));
    if (earlier && !mayApplyAgain) return "You have already applied for this event.";
    const removal = teamOf(world, "event", event.id).find((one) => one.userId === customer?.id && one.removedAt);
    // Counts from the removal: after 29 days the answer is still no, and at exactly 30 days it is
    // yes, because the comparison is strict.
    if (earlier?.status === "approved" && removal && +world.now() < removal.removedAt! + 30 * DAY)
      return "You can apply again 30 days after you were removed from the team.";

    // A renewed application goes on in the earlier row, history included, so a person keeps one
    // row per event.
    const row = known ?? earlier ?? applications(world).create(newApplication(event.id, customer!.id));
    const at = world.now().getTime();
    // An update brings no name with it, so it is taken from the first history entry; this relies
    // on that entry being the applicant's own.
    const name = customer ? nameOf(customer) : row.history[0]!.actor_name;
    // A renewed application must not carry over the request or approval of the former round.
    if (!known) Object.assign(row, { request: undefined, approval: undefined });
    // Has to come before moveTo, which sets the status to "applied" and would make this test fail.
    if (row.request && row.status === "needs_info") row.request.answeredAt = at;
    // Answers are merged, so those to questions missing from the present form are kept.
    row.answers = { ...row.answers, ...answers };
    // Rebuilt from this form alone, with the label stored beside each answer. For yes_no questions
    // "Yes" becomes true and "No" false, while an empty answer is null and so differs from a no.
    row.customAnswers = formOf(event).custom_questions.map(({ key, label, type }) => {
      const text = answers[key];
      return { key, label, answer: text ? (type === "yes_no" ? text === "Yes" : text) : null };
    });
    moveTo(row, { at, actor_kind: "applicant", actor_name: name, to_status: "applied" });
    queueScreening(world, row);

    // In any other mode the managers get no message from here, though the application is stored
    // and queued all the same.
    if (formOf(event).notify_mode !== "instant") return;
    const link = { label: "Review the application", path: `/event/${event.id}/team/applications` };
    for (const { email: to } of managersOf(world, event.id))
      sendMessage(world, { to, subject: `${name} would like to promote ${event.displayName}`, link });
  }

  // Handles both methods. Without a token it takes a new application, with one it opens an
  // existing application; the checks run in the same order for drawing and sending, so a form
  // can't be sent where it wouldn't be shown.
  async function answer(c: Context) {
    const event = world.events.find(c.req.param("eventId"));
    const token = c.req.query("token");
    // The token has to belong to this very event, so a link with a changed event id leads to the
    // 404 below.
    const [row] = applications(world).all((one) => one.token === token && one.eventId === event?.id);
    if (!event || (token && !row)) return c.html(outsidePage("This link leads nowhere", ""), 404);
    const page = (body: unknown) => outsidePage(`Promote ${event.displayName}`, body);
    // Once decided, an application can only be read; the two statuses let through here are those
    // in which answers may still change.
    if (row && row.status !== "applied" && row.status !== "needs_info")
      return c.html(page(html`<p class="card">Your application was ${row.status}.</p>`));
    if (!row && !isOpen(event)) return c.html(page(html`<p class="card">This event is not taking applications.</p>`));
    if (c.req.method === "GET") return c.html(page(drawForm(event, row, row?.answers ?? {})));

    const values = await readForm(c);
    const problem = receive(event, row, values);
    // Draws the form again with what was just typed and not with the stored answers, so nothing
    // has to be entered twice.
    if (problem) return c.html(page(drawForm(event, row, values, problem)), 422);
    return c.html(page(html`<p class="card good">Thank you. The organiser will look at your application.</p>`));
  }

  const about = "Ask to promote one of the events that take applications.";
  addOutsidePage(api, { name: "apply", title: "Become a promoter", about }, () =>
    world.events
      .all(isOpen)
      .map(({ id, displayName }) => html`<article><a href="${APPLY_PATH}/${id}">${displayName}</a></article>`),
  );
  app.on(["GET", "POST"], `${APPLY_PATH}/:eventId`, answer);
}
