/*
 * Defines a customer form and carries it between the server and the editor. Loading reads the
 * record, unwraps its questions and turns its dates into the clock of the date pickers; saving
 * does the reverse in formDocument. A new form takes the same road from empty values, with a
 * starter laid over them if one was chosen. Paths, queries and writes for an event's forms are
 * built here too, all by event id.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord } from "@/kernel/api/loose-values";
import {
  dictionary,
  field,
  flag,
  id,
  list,
  moment,
  number,
  optional,
  parse,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { appConfig } from "@/kernel/config";
import type { Attempt } from "@/kernel/form/useWrite";
import { toApiClock, toFormClock } from "../form/wall-clock";
import { asRows, emailQuestion, FormQuestion, isChoice, isKnown, renumbered } from "./questions";

/** Where in the workspace each person is added, and the name of the question that gives each of its details. */
const Routing = record({ destination: text, advanceId: text, details: dictionary(text) });
export type Routing = Infer<typeof Routing>;

/** The questions come bare, or in the wrapper that they are saved in. */
const Questions = field((sent) => {
  // The type of the first entry tells the two shapes apart. A wrapper gives the fields inside its
  // attributes, and anything else, an empty list included, is read as the questions themselves.
  const first = readRecord(readList(sent)[0]);
  return parse(
    list(FormQuestion),
    readList(first.type === "custom_fields" ? readRecord(first.attributes).fields : sent),
  );
});

export const CustomerForm = record(
  {
    id,
    slug: text,
    title: text,
    subtitle: text,
    description: text,
    startDate: moment,
    endDate: moment,
    socialImage: text,
    fields: Questions,
    approvedEmailTemplateId: text,
    declinedEmailTemplateId: text,
    confirmationMessage: text,
    routing: optional(Routing),
    allowEdits: flag,
    starterKey: text,
    version: optional(number),
    submissionsCount: optional(number),
  },
  { keepsOthers: true },
);
export type CustomerForm = Infer<typeof CustomerForm>;
/**
 * The id is optional because a new form has none; the editor takes a missing id as the sign of a
 * new form. The count belongs to the server and is never sent back.
 */
export type FormValues = Omit<CustomerForm, "id" | "submissionsCount"> & { id?: string };

const FormStarter = record({
  key: text,
  title: text,
  subtitle: text,
  description: text,
  confirmationMessage: text,
  fields: Questions,
  routing: optional(Routing),
  allowEdits: flag,
});
export type FormStarter = Infer<typeof FormStarter>;

/**
 * Every key is filled, so that a starter can be laid over it without gaps. The form begins with
 * one question, for the email.
 */
const newForm = (emailLabel: string): FormValues => ({
  slug: "",
  title: "",
  subtitle: "",
  description: "",
  startDate: "",
  endDate: "",
  socialImage: "",
  fields: [emailQuestion(emailLabel)],
  approvedEmailTemplateId: "",
  declinedEmailTemplateId: "",
  confirmationMessage: "",
  routing: null,
  allowEdits: false,
  starterKey: "",
  version: null,
});

/**
 * The first 19 characters of an ISO date are its day and time to the second; a fraction or zone
 * after them is cut off before the conversion.
 */
const forPicker = (date: string) => toFormClock(date.slice(0, 19));
/**
 * Sends minutes only: "2030-05-01T18:30:00" is cut to "2030-05-01T18:30" once converted. An empty
 * result becomes null, so a cleared date is sent as no date.
 */
const toSend = (date: string) => toApiClock(date.slice(0, 19)).slice(0, 16) || null;

export const valuesOfForm = ({ submissionsCount: _count, ...form }: CustomerForm): FormValues => ({
  ...form,
  fields: asRows(form.fields),
  startDate: forPicker(form.startDate),
  endDate: forPicker(form.endDate),
});

export function valuesOfStarter(emailLabel: string, starter?: FormStarter): FormValues {
  if (!starter) return newForm(emailLabel);
  const { key, fields, ...rest } = starter;
  // The question named "email" is marked disabled, whatever its label says.
  const locked = fields.map((each) => (each.name === "email" ? { ...each, disabled: true } : each));
  // The order matters: the empty form supplies what a starter lacks, such as dates and slug, the
  // starter's texts replace the rest, and the prepared questions come last. The starter's key is
  // kept under another name.
  return { ...newForm(emailLabel), ...rest, fields: renumbered(locked), starterKey: key };
}

/**
 * Options are taken off and put back by case: unchanged for a question that isKnown refuses,
 * without blank names for a choice, and not at all for other questions. The key is dropped, and
 * sections send their own questions by the same rules.
 */
const questionsToSend = (questions: FormQuestion[]): object[] =>
  renumbered(questions).map(({ options, fields, key: _key, ...question }) => ({
    ...question,
    ...(!isKnown(question) && { options }),
    ...(isChoice(question) && { options: options?.filter(({ name }) => name.trim()) }),
    ...(fields && { fields: questionsToSend(fields) }),
  }));

/**
 * The later entries win, so the converted dates and the wrapped questions replace those in values.
 * The id stays out of the document because an update has it in its path. The questions go as a
 * list of one wrapper, the shape that Questions unwraps on loading.
 */
export function formDocument({ id: _id, ...values }: FormValues, more: object = {}) {
  const [startDate, endDate] = [toSend(values.startDate), toSend(values.endDate)];
  const questions = {
    type: "custom_fields",
    relationships: [],
    attributes: { fields: questionsToSend(values.fields), type: "form" },
  };
  return { data: { attributes: { ...values, ...more, startDate, endDate, fields: [questions] } } };
}

export const formsPath = (eventId: string) => `event/${eventId}/form`;
/**
 * The slug may hold anything while it is being typed, so it is encoded for the address that the
 * editor shows.
 */
export const formAddress = (slug: string) => `${appConfig.API_CONSUMER}/form/${encodeURIComponent(slug)}`;

export const formsQuery = (eventId: string) => listQuery({ path: formsPath(eventId), of: CustomerForm });
export const startersQuery = (eventId: string) =>
  listQuery({ path: `event/${eventId}/form-starters`, of: FormStarter });

const RoutingOptions = record({ isEnabled: flag, advances: list(record({ id, name: text })) });
export const routingOptionsQuery = (eventId: string) =>
  recordQuery({ path: `event/${eventId}/form-routing`, of: RoutingOptions });

/**
 * The attempt goes along as request options; an update doesn't take one.
 */
export const createEventForm = (eventId: string, values: FormValues, attempt: Attempt) =>
  apiClient.post(formsPath(eventId), formDocument(values), attempt);

export const updateEventForm = (formId: string, values: FormValues, eventId: string) =>
  apiClient.put(`${formsPath(eventId)}/${formId}`, formDocument(values, { event_id: eventId }));

export const deleteEventForm = (formId: string, eventId: string) => apiClient.delete(`${formsPath(eventId)}/${formId}`);
