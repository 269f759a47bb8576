import { DAY } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { chanceOf } from "../../sales/chance.ts";
import { madeUpCustomer } from "../../sales/customers.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { STARTERS } from "./starters.ts";

export interface Question {
  name: string;
  label: string;
  type: string;
  description?: string;
  defaultValue?: string;
  required?: boolean;
  disabled?: boolean;
  options?: { id?: string; name: string; value: string }[];
  /** Those of a repeat section. */
  fields?: Question[];
  settings: {
    prefill?: string;
    repeat?: { max: number; addLabel: string };
    amount?: string;
    currency?: string;
    min?: number | null;
    max?: number | null;
    rules?: { field: string; operator: string; value: string }[];
  };
}

export const FORM_DEFAULTS = {
  slug: "",
  title: "",
  subtitle: "",
  description: "",
  startDate: "",
  endDate: "",
  socialImage: "",
  /** As they are sent: one wrapper around the questions. */
  fields: [] as { attributes: { fields: Question[] } }[],
  approvedEmailTemplateId: "",
  declinedEmailTemplateId: "",
  confirmationMessage: "",
  routing: null as { destination: string; advanceId?: string; details: Record<string, string> } | null,
  allowEdits: false,
  starterKey: "",
};
export type FormRow = typeof FORM_DEFAULTS & { id: string; eventId: string; version: number };

export interface SubmissionRow {
  id: string;
  eventId: string;
  formId: string;
  status: string;
  /** The decision that the person last heard of. */
  toldStatus?: string;
  tags: string[];
  /** By question name. Several choices have commas between them; a repeat section's rows are JSON. */
  answers: Record<string, string>;
  /** The id is also the secret of the file's link. A typed signature has no file. */
  files: { id: string; question: string; file?: File; signedName?: string }[];
  routing: { status: "routed" | "failed" | "pending"; error?: string } | null;
  /** What they were entered as, such as "volunteer/1001". The form may name another list by now. */
  record?: string;
  createdAt: number;
  changedAt?: number;
  /** The secret of the person's link for changes. */
  token?: string;
}

export const questionsOf = (form: FormRow): Question[] => form.fields[0]?.attributes?.fields ?? [];

/** All but plain headings and paragraphs. */
export const askedIn = (form: FormRow): Question[] =>
  questionsOf(form).filter(({ type, settings }) => settings.repeat || !["heading", "paragraph"].includes(type));

export const forms = table<FormRow>(() => {
  const { key, title, subtitle, fields, routing, confirmation_message } = structuredClone(STARTERS[0]!);
  const texts = { slug: "volunteers", title, subtitle, starterKey: key, confirmationMessage: confirmation_message };
  return [
    {
      ...FORM_DEFAULTS,
      ...texts,
      id: "1",
      eventId: "101",
      version: 1,
      fields: [{ attributes: { fields } }],
      routing,
      allowEdits: true,
    },
  ];
});

/** Answers to the seeded form from the last four weeks, the oldest first. */
export function madeUpSubmissions(world: World, count: number): SubmissionRow[] {
  const chance = chanceOf(18);
  return Array.from({ length: count }, (_, index) => {
    const person = madeUpCustomer(index + 100);
    const role = chance.mostlyFirst(["bar", "gate", "stewarding", "driving"]);
    const answers = {
      full_name: nameOf(person),
      email: person.email,
      role,
      tshirt_size: chance.oneOf(["s", "m", "l", "xl"]),
      ...(role === "driving" && { licence: String(chance.between(1, 20)) }),
      ...(chance.is(0.4) && { referees: JSON.stringify([{ referee_name: nameOf(madeUpCustomer(index)) }]) }),
    };
    const createdAt = +world.startedAt - ((count - index - chance.next()) / count) ** 1.5 * 28 * DAY;
    const status = chance.mostlyFirst(["new", "accepted", "declined"]);
    return {
      id: `1-${index + 1}`,
      eventId: "101",
      formId: "1",
      status,
      tags: [],
      answers,
      files: [],
      routing: null,
      createdAt,
    };
  });
}

export const submissions = table<SubmissionRow>((world) => madeUpSubmissions(world, 46));

export const submissionsOf = (world: World, form: FormRow) =>
  submissions(world).all(({ formId }) => formId === form.id);

/** Who has answered, as far as the questions tell. */
export function personOf(form: FormRow, { answers }: SubmissionRow) {
  const answerFor = (source: string, label: RegExp) =>
    answers[questionsOf(form).find((each) => each.settings.prefill === source || label.test(each.label))?.name ?? ""];
  const [first = "", ...others] = (answerFor("full_name", /^((your|full) )?name$/i) ?? "").split(" ");
  return {
    firstName: answerFor("first_name", /^first name$/i) ?? first,
    lastName: answerFor("last_name", /^(last |sur)name$/i) ?? others.join(" "),
    email: answers.email ?? "",
  };
}
