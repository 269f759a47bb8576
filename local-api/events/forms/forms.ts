/*
 * Registers the routes by which an event's team edits forms, reads the answers and decides on
 * them. Two resources carry most of it: one for forms, one for their submissions, both working on
 * rows that live in the world's tables. Hooks on the form resource keep the submissions in step
 * when a form is changed or removed, and a hook on the submission resource mails people their
 * decision. The list and the CSV export pass through the same filter, so one query selects the
 * same answers in both.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { advances } from "../../artists/advances.ts";
import { artists } from "../../artists/artists.ts";
import { csvFile, sendFile } from "../../files.ts";
import { emailTemplates } from "../../messaging/email-templates.ts";
import { filledFor } from "../../messaging/letters.ts";
import { sendMessage } from "../../outside/messages.ts";
import { paged } from "../../paging.ts";
import { messages } from "../../people/messages/messages.ts";
import { addResource } from "../../resource.ts";
import { eventFor } from "../../rights.ts";
import { toApiTime } from "../../times.ts";
import { namingGoneOptions } from "./answering.ts";
import { addFormPage } from "./form-page.ts";
import { FORM_DEFAULTS, forms, personOf, questionsOf, submissions, submissionsOf } from "./records.ts";
import type { Question, SubmissionRow } from "./records.ts";
import { csvRowsOf, narrowed, statisticsOf } from "./reports.ts";
import { hasWorkspace, route } from "./routing.ts";
import { STARTERS } from "./starters.ts";

const FILES_PATH = "/_outside/form-files";

/**
 * Builds ids such as "role-bar" from the question's name and the option's value, going down into
 * the questions of a repeat section. They are put on copies for the response; the stored form is
 * left as it is.
 */
const withOptionIds = (question: Question): Question => ({
  ...question,
  options: question.options?.map((option) => ({ ...option, id: `${question.name}-${option.value}` })),
  fields: question.fields?.map(withOptionIds),
});

export function addFormRoutes(api: Api): void {
  const { app, world } = api;
  // Counts on the form still being there, which is why removing a form has to take its submissions
  // along.
  const formOf = ({ formId }: SubmissionRow) => forms(world).find(formId)!;

  app.get("/api/event/:id/form-starters", (c) => {
    eventFor(c, "event.manage");
    return c.json({ data: STARTERS });
  });
  app.get("/api/event/:id/form-routing", (c) => {
    const event = eventFor(c, "event.manage");
    const ofActs = advances(world).all(({ eventId }) => eventId === event.id);
    return c.json({
      data: {
        is_enabled: hasWorkspace(world, event.id),
        advances: ofActs.flatMap(({ id, talent_booking_id }) => {
          // An advance whose artist can't be found is left out, as there would be no name to show
          // for it.
          const act = artists(world).find(talent_booking_id);
          return act ? { id: Number(id), name: act.display_name } : [];
        }),
      },
    });
  });

  const formResource = addResource(api, {
    path: "event/:eventId/form",
    table: forms,
    may: "event.manage",
    type: "form",
    version: "version",
    fields: FORM_DEFAULTS,
    // A field that is fine yields false, any other its message. The web address is compared with
    // the forms of all events, leaving out the form itself so that it can be saved again
    // unchanged. An empty one already fails the pattern.
    check: ({ id, title, slug }) => ({
      title: !title.trim() && "Required",
      slug: /^[a-z\d-]+$/.test(slug)
        ? forms(world)
            .all()
            .some((other) => other.slug === slug && other.id !== id) && "Another form has this web address."
        : "Use lowercase letters, numbers and hyphens.",
    }),
    show: (form) => ({
      ...form,
      fields: questionsOf(form).map(withOptionIds),
      submissionsCount: submissionsOf(world, form).length,
    }),
    // Needs both versions of the form, since only a comparison shows which options have gone.
    onWritten({ before, after }) {
      if (!before || !after) return;
      const named = (answers: SubmissionRow["answers"]) =>
        namingGoneOptions(questionsOf(before), questionsOf(after), answers);
      for (const row of submissionsOf(world, after)) row.answers = named(row.answers);
      // A scheduled message still finds whoever chose such an option.
      const groups = messages(world)
        .all()
        .flatMap(({ audience }) => audience.groups ?? []);
      // A group holds a single answer, so it is wrapped as a record under its question's name to
      // go through the same renaming as a submission, then taken out again.
      for (const group of groups.filter(({ form_id }) => `${form_id}` === after.id))
        group.answers = group.answers?.map((answer) => named({ [group.question!]: answer })[group.question!]!);
    },
    onRemove(form) {
      for (const { id } of submissionsOf(world, form)) submissions(world).remove(id);
    },
  });

  app.get("/api/event/:eventId/form/:id/statistics", async (c) => {
    const form = await formResource.rowFor(c);
    return c.json({ data: statisticsOf(form, submissionsOf(world, form), +world.now()) });
  });
  app.get("/api/event/:eventId/form/:id/export", async (c) => {
    const form = await formResource.rowFor(c);
    return sendFile(
      c,
      csvFile(`${form.slug}-answers.csv`, csvRowsOf(form, narrowed(form, submissionsOf(world, form), c.req.query()))),
    );
  });

  // Mails a decision once. A first "accepted" differs from the assumed "new" and goes out; a later
  // change of tags finds both equal and stops; a switch to "declined" goes out again. The decision
  // is marked as told before the template and address are looked up, so it also counts as told
  // where either is missing.
  function tellDecision(row: SubmissionRow): void {
    if (row.status === (row.toldStatus ?? "new")) return;
    row.toldStatus = row.status;
    const { approvedEmailTemplateId, declinedEmailTemplateId } = formOf(row);
    const template = emailTemplates(world).find(
      row.status === "accepted" ? approvedEmailTemplateId : declinedEmailTemplateId,
    );
    const person = personOf(formOf(row), row);
    if (!template || !person.email) return;
    const letter = { subject: template.subject, html: template.body };
    sendMessage(world, { to: person.email, ...filledFor(world, row.eventId, person, letter) });
  }

  const answerResource = addResource(api, {
    path: "event/:eventId/form/:formId/submissions",
    table: submissions,
    may: "event.manage",
    only: ["list", "change"],
    fields: { status: "new", tags: [] },
    // The status is checked only when it is sent, so tags can be changed on a submission that is
    // still "new".
    check: ({ status }, { sent }) => ({
      status: "status" in sent && !["accepted", "declined"].includes(status) && "Accept or decline",
    }),
    onChange: tellDecision,
    perPage: 20,
    // The form is taken from the first row, so the rows must all belong to one form. An empty list
    // has nothing to look it up by and is returned as it is.
    arrange: (rows, { query }) => (rows[0] ? narrowed(formOf(rows[0]), rows, query) : rows),
    list(page) {
      const pending = submissions(world).all(({ routing }) => routing?.status === "pending").length;
      return { ...paged.meta(page), pending };
    },
    // Keeps the link's secret and the record reference out of the response, and gives each file's
    // name in place of the file itself.
    show: ({ token: _secret, record: _record, ...row }) => ({
      ...row,
      ...personOf(formOf(row), row),
      files: row.files.map(({ file, ...rest }) => ({ ...rest, name: file?.name })),
      createdAt: toApiTime(row.createdAt),
      changedAt: row.changedAt && toApiTime(row.changedAt),
    }),
  });
  // A submission that is already routed gets its earlier result back, so repeating this enters
  // nobody twice; a failed one is tried again.
  answerResource.addAction("route", (row) => ({ routing: route(world, row) }));

  app.get("/api/event/:eventId/form/:formId/submissions/:id/files/:fileId", (c) => {
    const { id: submissionId, fileId, formId } = c.req.param();
    const event = eventFor(c, "event.manage");
    const row = submissions(world).find(submissionId);
    // The right was checked for the event in the path alone, so the submission must belong to that
    // event and form as well.
    const found = row?.eventId === event.id && row.formId === formId && row.files.find(({ id }) => id === fileId);
    if (!found) throw new Refusal(404, "This file doesn't exist any more");
    return c.json({ data: found.file ? { url: `${FILES_PATH}/${found.id}` } : { signed_name: found.signedName } });
  });
  app.get(`${FILES_PATH}/:id`, (c) => {
    const stored = submissions(world)
      .all()
      .flatMap(({ files }) => files);
    // A typed signature has an entry but no file, and so ends as not found here.
    const file = stored.find(({ id }) => id === c.req.param("id"))?.file;
    return file ? sendFile(c, file) : c.notFound();
  });

  addFormPage(api);
}
