import { ROUTED_DETAILS } from "../../../src/events/forms/routed-details.ts";
import { Refusal } from "../../answers.ts";
import { change, needOpen } from "../../artists/advance-writes.ts";
import { advances, nextId } from "../../artists/advances.ts";
import { crew, crewFields } from "../../people/crew.ts";
import { applicationOf, note } from "../../people/volunteers/records.ts";
import { volunteerFields, volunteers } from "../../people/volunteers.ts";
import { pressAccreditationFields, pressAccreditations } from "../../site/press.ts";
import { applyByForm } from "../../site/programme/apply.ts";
import { traderFields, traders } from "../../site/traders.ts";
import { enter } from "../../workspace/collection.ts";
import { noteAbout } from "../../workspace/notes.ts";
import type { World } from "../../world.ts";
import { askedIn, forms, type SubmissionRow } from "./records.ts";
import { textOf } from "./reports.ts";

export interface RoutedAnswers {
  eventId: string;
  /** What was answered, by the workspace's names. */
  details: Record<string, string | undefined>;
  /** The same where it was chosen from a list: what the choice stands for, whatever the form calls it. */
  chosen: Record<string, string | undefined>;
  /** What the record has no place for, with its questions. */
  othersThan: (kept: object) => { question: string; answer: string }[];
  advanceId?: string;
}

/** Those of the details that the record has a field for. */
const keptIn = (fields: object, { details }: RoutedAnswers) =>
  Object.fromEntries(Object.entries(details).filter(([name]) => name in fields));

const asText = (answers: ReturnType<RoutedAnswers["othersThan"]>) =>
  answers.map(({ question, answer }) => `${question.replace(/(?<![?:])$/, ":")} ${answer}`).join("\n");

const LISTS: Record<string, ((world: World, sent: RoutedAnswers) => void) | undefined> = {
  volunteer(world, sent) {
    const { eventId, details, othersThan } = sent;
    const values = { ...volunteerFields, ...keptIn(volunteerFields, sent), eventId };
    const row = enter(world, "volunteer", volunteers, values);
    const roles = details.role ? [details.role] : [];
    Object.assign(applicationOf(world, row.id), { roles, moreAnswers: othersThan(volunteerFields) });
    note(world, row.id, "applied", undefined, "volunteer");
  },
  vendor_application(world, sent) {
    const { eventId, chosen, othersThan } = sent;
    const { kind: _kind, ...others } = traderFields;
    const kind = ["food", "drink", "sponsor"].find((each) => each === chosen.kind);
    enter(world, "sales_vendor", traders, {
      ...structuredClone(traderFields),
      ...keptIn(traderFields, sent),
      eventId,
      kind: kind ?? "market",
      answers: othersThan(kind ? traderFields : others),
    });
  },
  press_accreditation(world, sent) {
    const { eventId, details, othersThan } = sent;
    const values = { ...pressAccreditationFields, ...keptIn(pressAccreditationFields, sent), eventId };
    const { id } = enter(world, "press_accreditation", pressAccreditations, { ...values, full_name: details.name! });
    noteAbout(world, eventId, ["press_member", id], asText(othersThan({ ...pressAccreditationFields, name: "" })));
  },
  crew(world, sent) {
    const { eventId, othersThan } = sent;
    const { id } = enter(world, "crew", crew, { ...crewFields, ...keptIn(crewFields, sent), eventId });
    noteAbout(world, eventId, ["crew", id], asText(othersThan(crewFields)));
  },
  collaborator(world, { eventId, advanceId, details, othersThan }) {
    const advance = advances(world).find(advanceId);
    if (advance?.eventId !== eventId)
      throw new Refusal(404, "The act that this form names is no longer being advanced.");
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
    const added = { ...contact, id: nextId(collaborators), is_main: !collaborators.length, version: 1 };
    change(world, advance, "system", { collaborators: [...collaborators, added] });
  },
  act_application: (world, sent) => applyByForm(world, "act", sent),
  talk_application: (world, sent) => applyByForm(world, "talk", sent),
};

export const hasWorkspace = (world: World, eventId: string): boolean =>
  !!world.brands.find(world.events.find(eventId)?.ownerId)?.flagEnableEventManagement;

/** Enters whoever has answered into the list that the form names, once. */
export function route(world: World, submission: SubmissionRow): SubmissionRow["routing"] {
  const { eventId, formId, routing: before } = submission;
  if (before?.status === "routed") return before;
  const failed = (error: string) => ({ status: "failed" as const, error });
  const form = forms(world).find(formId);
  const list = LISTS[form?.routing?.destination ?? ""];
  if (!form?.routing || !list) return failed("This form adds people to no list.");
  if (!hasWorkspace(world, eventId)) return failed("The Opsweave is off for this event.");

  const { destination, advanceId, details: questionOf } = form.routing;
  const answered = askedIn(form).flatMap((question) => {
    const answer = textOf(question, submission);
    const value = submission.answers[question.name];
    return answer ? [{ name: question.name, question: question.label, answer, value }] : [];
  });
  const names = ROUTED_DETAILS[destination] ?? [];
  const answerTo = (detail: string) => answered.find(({ name }) => name === questionOf[detail]);
  const details = Object.fromEntries(names.map((detail) => [detail, answerTo(detail)?.answer]));
  const chosen = Object.fromEntries(names.map((detail) => [detail, answerTo(detail)?.value?.toLowerCase()]));
  if (!details[names[0]!]) return failed("The answers name nobody.");
  const othersThan = (kept: object) =>
    answered
      .filter(({ name }) => !names.some((detail) => detail in kept && questionOf[detail] === name))
      .map(({ question, answer }) => ({ question, answer }));
  try {
    list(world, { eventId, advanceId, details, chosen, othersThan });
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal;
    return failed(refusal.message);
  }
  return { status: "routed" };
}
