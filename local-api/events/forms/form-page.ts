// The consumer site's page of a form, where people answer it.
import { randomUUID } from "node:crypto";
import { html } from "hono/html";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { SHOP_PATH } from "../../outside/checkout.ts";
import { addOutsidePage, inlineScript, outsidePage } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import type { World } from "../../world.ts";
import { clockAt } from "../event-rules.ts";
import { isShown, readAnswers } from "./answering.ts";
import {
  forms,
  questionsOf,
  submissions,
  submissionsOf,
  type FormRow,
  type Question,
  type SubmissionRow,
} from "./records.ts";
import { correct, route } from "./routing.ts";

const pathOf = ({ slug }: FormRow) => `${SHOP_PATH}/form/${slug}`;

/**
 * The browser gets the source of isShown itself, so page and server decide alike. FormData is
 * built anew for each part because a disabled fieldset drops out of it: a question that has just
 * been hidden counts as unanswered for the rules after it. The last call sets the page up before
 * anyone types.
 */
const SHOW_BY_RULES = `
const isShown = ${isShown.toString()};
const form = document.querySelector("form");
function update() {
  for (const part of form.querySelectorAll("[data-rules]")) {
    const sent = new FormData(form);
    const answers = Object.fromEntries([...sent.keys()].map((name) => [name, sent.getAll(name).join(",")]));
    part.hidden = part.disabled = !isShown(JSON.parse(part.dataset.rules), answers);
  }
}
form.addEventListener("input", update);
update();`;

/**
 * The name comes apart from the question because a question inside a repeated row has a longer
 * one, such as "referees.1.name". The value has the form in which readAnswers stores it.
 */
function control(question: Question, name: string, value = "", files: SubmissionRow["files"] = []): unknown {
  const { type, options = [], settings, description, required } = question;
  const hint = description && html`<br /><small>${description}</small>`;
  const label = html`${question.label}${required && " *"}${hint}`;
  // Splitting the value lets one helper mark both the single choice of a radio button and the
  // several choices of checkboxes.
  const tick = (kind: string, own: string, text: unknown) =>
    html`<label
      ><input
        type="${kind}"
        name="${name}"
        value="${own}"
        style="width: auto"
        ${value.split(",").includes(own) && "checked"}
      />
      ${text}</label
    >`;
  // A page can't fill in a file input, so the names of the files already held are shown beside it.
  const kept = files
    .filter((each) => each.question === name)
    .map((each) => html`<small> ${each.file?.name ?? each.signedName}</small>`);

  if (settings.repeat) {
    const rows: Record<string, string>[] = JSON.parse(value || "[]");
    // Each row nests the next one inside a closed element, so rows can be added without a script.
    // With a max of 3 it draws rows 0, 1 and 2 and stops. A later row starts open if it has
    // answers; rowsOf stores rows without gaps, so no filled row hides behind an empty one.
    const rowFrom = (place: number): unknown =>
      html`${question.fields?.map((sub) => control(sub, `${name}.${place}.${sub.name}`, rows[place]?.[sub.name]))}
      ${
        place + 1 < settings.repeat!.max &&
        html`<details ${rows[place + 1] && "open"}>
          <summary>${settings.repeat!.addLabel || "Add another"}</summary>
          ${rowFrom(place + 1)}
        </details>`
      }`;
    return html`<h2>${label}</h2>
      ${rowFrom(0)}`;
  }
  switch (type) {
    case "heading":
      return html`<h2>${label}</h2>`;
    case "paragraph":
      return html`<p>${label}</p>`;
    // HTML drops one line break right after the opening tag, so the value can start on the next
    // line and keep any line break of its own.
    case "textarea":
      return html`<label
        >${label}<textarea name="${name}" rows="3" style="box-sizing: border-box; width: 100%; font: inherit">
${value}</textarea>
      </label>`;
    // The blank first option lets someone leave the question unanswered, and keeps the browser
    // from choosing the first real option for them.
    case "select":
      return html`<label
        >${label}<select name="${name}">
          <option></option>
          ${options.map((each) => html`<option value="${each.value}" ${each.value === value && "selected"}>${each.name}</option>`)}
        </select></label
      >`;
    case "radio":
    case "select_multi":
      return html`<p>${label}</p>
        ${options.map((each) => tick(type === "radio" ? "radio" : "checkbox", each.value, each.name))}`;
    case "fee_acknowledgement":
      return tick("checkbox", "yes", html`${settings.amount} ${settings.currency}: ${label}`);
    case "file":
      return html`<label>${label}${kept}<input type="file" name="${name}" multiple /></label>`;
    // Both inputs send the same name. filesOf takes a picture before a typed name, and keeps the
    // earlier signature if both are empty.
    case "signature":
      return html`<label>${label}${kept}<input name="${name}" placeholder="Type your name" /></label>
        <label
          ><small>Or attach a picture of your signature</small><input type="file" name="${name}" accept="image/*"
        /></label>`;
    // The question's type doubles as the input's type, as in "email" or "number". The step lets a
    // number have decimals.
    default:
      return html`<label>${label}<input type="${type}" step="any" name="${name}" value="${value}" /></label>`;
  }
}

/** The link's query stands in for the account from which the real site fills answers in: `?full_name=Ada`. */
function formMarkup(form: FormRow, query: Record<string, string>, given?: Pick<SubmissionRow, "answers" | "files">) {
  const parts = questionsOf(form).map((question) => {
    const { name, settings, defaultValue } = question;
    // Once answers are given, the query and the default no longer count, so an answer that someone
    // has cleared stays empty instead of being filled in again.
    const value = given ? given.answers[name] : (query[settings.prefill ?? ""] ?? defaultValue);
    // It has to be a fieldset, because disabling one also disables the controls in it, and the
    // browser then leaves them out of what it sends.
    return html`<fieldset
      data-rules="${JSON.stringify(settings.rules ?? [])}"
      style="margin: 0 0 12px; padding: 0; border: 0"
    >
      ${control(question, name, value, given?.files)}
    </fieldset>`;
  });
  // The description is HTML in a sandboxed frame of its own, where scripts don't run and its
  // styles don't reach the form.
  return html`<p>${form.subtitle}</p>
    ${form.description && html`<iframe sandbox title="About this form" style="height: 120px" srcdoc="${form.description}"></iframe>`}
    <form method="post" enctype="multipart/form-data">${parts}<button>Send</button></form>
    ${inlineScript(SHOW_BY_RULES)}`;
}

/** Nobody applies for anything at an event that is called off. */
function isOpen(world: World, { eventId, startDate, endDate, routing }: FormRow): boolean {
  const event = world.events.find(eventId);
  // A cancelled event closes only forms that route their answers somewhere; others stay open until
  // their end date.
  if (!event || (routing && isCancelled(event))) return false;
  // Dates are compared as text, which works for a form such as "2020-01-01 12:00" as long as
  // clockAt writes it the same way. The start counts as open and the end as closed; an empty
  // endDate means no end.
  return startDate <= clockAt(event, world.now()) && (!endDate || clockAt(event, world.now()) < endDate);
}

const changeLinkOf = (form: FormRow, { token }: SubmissionRow) => `${pathOf(form)}?change=${token}`;

/**
 * Stores a first submission. Its token is made here once and must stay, since the link to change
 * the answers finds the row by it.
 */
function receive(world: World, form: FormRow, given: Pick<SubmissionRow, "answers" | "files">): SubmissionRow {
  const routing = form.routing && { status: "pending" as const };
  const facts = { eventId: form.eventId, formId: form.id, createdAt: +world.now(), token: randomUUID() };
  const row = submissions(world).create({ ...given, ...facts, status: "new", tags: [], routing });
  // Routing happens two seconds later on the world's clock, so the row is "pending" until then. A
  // form without routing never gets a timer.
  if (routing) world.clock.after(2 * SECOND, () => void (row.routing = route(world, row)));
  // The link is emailed to the answer of the question named "email"; without such an answer
  // nothing is sent.
  if (form.allowEdits && row.answers.email) {
    const link = { label: "Change your answers", path: changeLinkOf(form, row) };
    sendMessage(world, {
      to: row.answers.email,
      subject: `Your answers: ${form.title}`,
      text: form.confirmationMessage,
      link,
    });
  }
  return row;
}

export function addFormPage(api: Api): void {
  const { app, world } = api;
  addOutsidePage(api, { name: "forms", title: "Forms", about: "Answer an event's form." }, () =>
    forms(world)
      .all()
      .map((form) => html`<article><a href="${pathOf(form)}">${form.title}</a></article>`),
  );

  // Both methods share one handler, so a POST passes the same checks for dates and changes as the
  // page it came from.
  app.on(["GET", "POST"], `${SHOP_PATH}/form/:slug`, async (c) => {
    const [form] = forms(world).all(({ slug }) => slug === c.req.param("slug"));
    const refuse = (text: string, status: 403 | 404) =>
      c.html(outsidePage(form?.title ?? "Form", html`<p class="card bad">${text}</p>`), status);
    if (!form) return refuse("There is no form at this address.", 404);
    const query = c.req.query();
    // Only this form's submissions are searched, so a token from another form finds nothing.
    const earlier = query.change ? submissionsOf(world, form).find(({ token }) => token === query.change) : undefined;
    // Whoever has answered in time may change it until it is decided.
    if (!isOpen(world, earlier ? { ...form, endDate: "" } : form))
      return refuse("This form isn't taking answers now.", 403);
    // A token that finds nothing is refused as well. Otherwise a POST with it would go on to
    // receive and be stored as a new submission.
    if (query.change && !(form.allowEdits && earlier?.status === "new"))
      return refuse("These answers can no longer be changed.", 403);
    if (c.req.method === "GET") return c.html(outsidePage(form.title, formMarkup(form, query, earlier)));

    const { problems, ...given } = readAnswers(form, await c.req.formData(), earlier?.files);
    if (problems.length) {
      // Shows the answers just sent but the files from before, because new uploads aren't kept
      // when there are problems and must be chosen again.
      const again = formMarkup(form, query, { ...given, files: earlier?.files ?? [] });
      return c.html(
        outsidePage(
          form.title,
          html`<p class="card bad" role="alert">${problems.join(" ")}</p>
            ${again}`,
        ),
        422,
      );
    }
    // Has to be copied before the next line, which writes the new answers into the same object;
    // correct needs both states. A shallow copy is enough, as answers and files are replaced
    // whole.
    const before = { ...earlier };
    const row = earlier ? Object.assign(earlier, given, { changedAt: +world.now() }) : receive(world, form, given);
    if (earlier) correct(world, before as SubmissionRow, row);
    const link = form.allowEdits && html`<p><a href="${changeLinkOf(form, row)}">Change your answers</a></p>`;
    return c.html(
      outsidePage(
        form.title,
        html`<p class="card good">${form.confirmationMessage || "Thank you."}</p>
          ${link}`,
      ),
    );
  });
}
