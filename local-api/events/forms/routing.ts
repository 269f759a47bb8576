import { ROUTED_DETAILS } from "../../../src/events/forms/routed-details.ts";
import { isSensitive } from "../../../src/people/volunteers/sensitive-questions.ts";
import { Refusal } from "../../answers.ts";
import { change, needOpen } from "../../artists/advance-writes.ts";
import { advances, lastIdsOf } from "../../artists/advances.ts";
import { crew, crewFields } from "../../people/crew.ts";
import { foodNeedsOf, recordFoodNeeds } from "../../people/food-needs.ts";
import { applicationOf, note } from "../../people/volunteers/records.ts";
import { volunteerFields, volunteers } from "../../people/volunteers.ts";
import { pressAccreditationFields, pressAccreditations } from "../../site/press.ts";
import { APPLICATION, applications } from "../../site/applications.ts";
import { applicationIn, read } from "../../site/programme/apply.ts";
import { traderFields, traders } from "../../site/traders.ts";
import type { Table } from "../../table.ts";
import { amend, correctionsOf, enter, type WorkspaceRow } from "../../workspace/collection.ts";
import { noteAbout } from "../../workspace/notes.ts";
import type { World } from "../../world.ts";
import { askedIn, forms, type FormRow, type SubmissionRow } from "./records.ts";
import { textOf } from "./reports.ts";

export interface RoutedAnswers {
  eventId: string;
  /** What was answered, by the workspace's names. */
  details: Record<string, string | undefined>;
  /** Which of these the answer stands for: by its value, whatever the form calls it, or by its words. */
  choiceOf: (detail: string, among: string[]) => string | undefined;
  /** What the record has no place for, with its questions. Private answers that no detail uses stay on the form. */
  othersThan: (kept: object) => { question: string; answer: string }[];
  advanceId?: string;
}

/** Those of the details that the record has a field for. */
const keptIn = (fields: object, { details }: RoutedAnswers) =>
  Object.fromEntries(Object.entries(details).filter(([name]) => name in fields));

const asText = (answers: ReturnType<RoutedAnswers["othersThan"]>) =>
  answers.map(({ question, answer }) => `${question.replace(/(?<![?:])$/, ":")} ${answer}`).join("\n");

/** A list of the workspace that takes in whoever answers a form. */
interface List<Row extends WorkspaceRow = never> {
  kind: string;
  table: Table<Row>;
  /** What the answers say of the person's record. */
  valuesOf: (sent: RoutedAnswers) => Partial<Row>;
  /** What is kept of them beside it. */
  keep?: (world: World, row: Row, sent: RoutedAnswers) => void;
  /** What else a new record brings. */
  welcome?: (world: World, row: Row, sent: RoutedAnswers) => void;
  /** Where the other answers are notes: what those are about, and what has a place in the record. */
  notes?: { subject: string; kept: object };
}

const listOf = <Row extends WorkspaceRow>(list: List<Row>) => list as unknown as List<WorkspaceRow>;

const LISTS: Record<string, List<WorkspaceRow> | undefined> = {
  volunteer: listOf({
    kind: "volunteer",
    table: volunteers,
    valuesOf: (sent) => ({ ...volunteerFields, ...keptIn(volunteerFields, sent) }),
    keep(world, { id }, { details, othersThan }) {
      const roles = details.role ? [details.role] : [];
      Object.assign(applicationOf(world, id), { roles, moreAnswers: othersThan(volunteerFields) });
    },
    welcome: (world, { id }) => note(world, id, "applied", undefined, "volunteer"),
  }),
  vendor_application: listOf({
    kind: "sales_vendor",
    table: traders,
    valuesOf(sent) {
      const { kind: _kind, ...others } = traderFields;
      const kind = sent.choiceOf("kind", ["food", "drink", "sponsor"]);
      return {
        ...structuredClone(traderFields),
        ...keptIn(traderFields, sent),
        kind: kind ?? "market",
        answers: sent.othersThan(kind ? traderFields : others),
      };
    },
  }),
  press_accreditation: listOf({
    kind: "press_accreditation",
    table: pressAccreditations,
    valuesOf: (sent) => ({
      ...pressAccreditationFields,
      ...keptIn(pressAccreditationFields, sent),
      full_name: sent.details.name!,
    }),
    notes: { subject: "press_member", kept: { ...pressAccreditationFields, name: "" } },
  }),
  crew: listOf({
    kind: "crew",
    table: crew,
    valuesOf: (sent) => ({ ...crewFields, ...keptIn(crewFields, sent) }),
    notes: { subject: "crew", kept: crewFields },
  }),
  act_application: listOf({
    kind: APPLICATION,
    table: applications,
    valuesOf: (sent) => applicationIn("act", sent),
    welcome: (world, row) => void Object.assign(row, read(world, row)),
  }),
  talk_application: listOf({
    kind: APPLICATION,
    table: applications,
    valuesOf: (sent) => applicationIn("talk", sent),
    welcome: (world, row) => void Object.assign(row, read(world, row)),
  }),
};

/** Notes the answers without a place in the record, unless they are as they were. */
function noteOthers(
  world: World,
  { notes }: List<WorkspaceRow>,
  row: WorkspaceRow,
  is: RoutedAnswers,
  was?: RoutedAnswers,
) {
  if (!notes) return;
  const [now, before] = [is, was].map((sent) => sent && asText(sent.othersThan(notes.kept)));
  if (now && now !== before) noteAbout(world, row.eventId, [notes.subject, row.id], now);
}

/** The kitchen cooks by what they answer, unless they have said something elsewhere since. */
function noteFoodNeeds(world: World, { kind }: List<WorkspaceRow>, { id, eventId }: WorkspaceRow, is: RoutedAnswers) {
  if (kind !== "volunteer" && kind !== "crew") return;
  const person = { person_kind: kind, person_id: Number(id) } as const;
  const { dietary_restrictions: said } = is.details;
  const known = foodNeedsOf(world, person);
  if (known ? known.from_application && known.note !== (said?.trim() || null) : said?.trim())
    recordFoodNeeds(world, eventId, person, { note: said }, { from_application: true });
}

/** Somebody of an act's team is added to its advance. */
function addCollaborator(world: World, { eventId, advanceId, details, othersThan }: RoutedAnswers): void {
  const advance = advances(world).find(advanceId);
  if (advance?.eventId !== eventId) throw new Refusal(404, "The act that this form names is no longer being advanced.");
  needOpen(advance);
  const { name = "", role = "", email = "", phone = "", company = "" } = details;
  const contact = {
    name,
    role,
    email,
    phone,
    company,
    notes: asText(othersThan({ name, role, email, phone, company })),
  };
  const { collaborators } = advance;
  const added = { ...contact, id: lastIdsOf(advance).collaborators + 1, is_main: !collaborators.length, version: 1 };
  change(world, advance, "system", { collaborators: [...collaborators, added] });
}

export const hasWorkspace = (world: World, eventId: string): boolean =>
  !!world.brands.find(world.events.find(eventId)?.ownerId)?.flagEnableEventManagement;

/** What a submission says, by the names of the list that its form adds people to; nothing where it names nobody. */
function readFor(form: FormRow, submission: SubmissionRow): RoutedAnswers | undefined {
  const { destination, advanceId, details: questionOf } = form.routing!;
  const answered = askedIn(form).flatMap((asked) => {
    const question = { ...asked, fields: asked.fields?.filter(({ label }) => !isSensitive(label)) };
    const answer = textOf(question, submission);
    const value = submission.answers[question.name];
    return answer ? [{ name: question.name, question: question.label, answer, value }] : [];
  });
  const names = ROUTED_DETAILS[destination] ?? [];
  const answerTo = (detail: string) => answered.find(({ name }) => name === questionOf[detail]);
  const details = Object.fromEntries(names.map((detail) => [detail, answerTo(detail)?.answer]));
  function choiceOf(detail: string, among: string[]) {
    const { value = "", answer = "" } = answerTo(detail) ?? {};
    return [value, answer].map((said) => said.toLowerCase().replaceAll(" ", "_")).find((said) => among.includes(said));
  }
  if (!details[names[0]!]) return undefined;
  const othersThan = (kept: object) =>
    answered
      .filter(({ name, question }) => {
        const given = names.filter((detail) => questionOf[detail] === name);
        return given.length ? !given.some((detail) => detail in kept) : !isSensitive(question);
      })
      .map(({ question, answer }) => ({ question, answer }));
  return { eventId: submission.eventId, advanceId, details, choiceOf, othersThan };
}

/** Enters whoever has answered into the list that the form names, once. */
export function route(world: World, submission: SubmissionRow): SubmissionRow["routing"] {
  const { eventId, formId, routing: before } = submission;
  if (before?.status === "routed") return before;
  const failed = (error: string) => ({ status: "failed" as const, error });
  const form = forms(world).find(formId);
  const destination = form?.routing?.destination ?? "";
  const list = LISTS[destination];
  if (!form || (!list && destination !== "collaborator")) return failed("This form adds people to no list.");
  if (!hasWorkspace(world, eventId)) return failed("The Opsweave is off for this event.");
  const sent = readFor(form, submission);
  if (!sent) return failed("The answers name nobody.");
  try {
    if (list) {
      const row = enter(world, list.kind, list.table, { ...list.valuesOf(sent), eventId });
      submission.record = `${list.kind}/${row.id}`;
      list.keep?.(world, row, sent);
      list.welcome?.(world, row, sent);
      noteOthers(world, list, row, sent);
      noteFoodNeeds(world, list, row, sent);
    } else addCollaborator(world, sent);
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal;
    return failed(refusal.message);
  }
  return { status: "routed" };
}

/** What somebody corrects in their answers is corrected in the list too; what the team has changed there stays. */
export function correct(world: World, before: SubmissionRow, after: SubmissionRow): void {
  const form = forms(world).find(after.formId);
  const list = LISTS[form?.routing?.destination ?? ""];
  const row = list?.table(world).all(({ id }) => after.record === `${list.kind}/${id}`)[0];
  const [was, is] = [before, after].map((submission) => form?.routing && readFor(form, submission));
  if (!list || !row || !was || !is) return;
  list.keep?.(world, row, is);
  noteOthers(world, list, row, is, was);
  amend(world, list.kind, row, correctionsOf(row, list.valuesOf(was), list.valuesOf(is)));
  noteFoodNeeds(world, list, row, is);
}
