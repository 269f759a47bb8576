/*
 * Reads and changes the answers that people sent to one form. Record definitions describe what the
 * server sends and give the types, and a FormRef with the ids of event and form builds each path.
 * Changes return the submission as saved, so a caller can replace its copy. Tags are merged with
 * what the server has by now, which is why changing them fetches the submission first, while
 * changeSubmission sends its change straight away.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readText } from "@/kernel/api/loose-values";
import {
  dictionary,
  field,
  flag,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  readAnswer,
  readSaved,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { saveDownload } from "@/kernel/downloads/save-file";
import { withEdits } from "@/kernel/form/form-values";
import type { KnownRecipient } from "@/orders/guest-upload";
import { formsPath } from "../customer-form";

/**
 * The order is not relied on here, but the values are: they are what the server may send, and they
 * end up in translation keys of the badges.
 */
export const STATUSES = ["new", "accepted", "declined"] as const;
export const ROUTING_STATES = ["none", "routed", "failed", "pending"] as const;

/** Several choices are one text, with commas between them. */
export const toAnswerText = (value: unknown): string =>
  Array.isArray(value) ? value.join(",") : (readText(value) ?? "");

const RoutingState = record({ status: oneOf(...ROUTING_STATES), error: text });
const SubmissionFile = record({ id, question: text, name: text, signedName: text });
export type SubmissionFile = Infer<typeof SubmissionFile>;

/**
 * Answers are kept by question name, and each is turned into text on reading, so a list such as
 * ["a","b"] is "a,b" from here on. Files are not among the answers; each names its question
 * itself.
 */
const Submission = record({
  id,
  status: oneOf(...STATUSES),
  firstName: text,
  lastName: text,
  email: text,
  tags: list(text),
  answers: dictionary(field(toAnswerText)),
  files: list(SubmissionFile),
  routing: RoutingState,
  createdAt: moment,
  /** When the person last changed their answers. */
  changedAt: moment,
});
export type Submission = Infer<typeof Submission>;

/**
 * The trim removes the space that a missing first or last name leaves. With neither, the result is
 * empty and the panel shows a text for that instead.
 */
export const nameOf = ({ firstName, lastName }: Submission) => `${firstName} ${lastName}`.trim();
export const recipientOf = ({ firstName, lastName, email }: Submission): KnownRecipient => ({
  firstName,
  lastName,
  email,
});

/**
 * Average, lowest and highest are each optional within numbers, which is optional too, so a reader
 * has to expect null at both levels.
 */
const FormStatistics = record({
  total: number,
  thisWeek: number,
  statuses: record({ new: number, accepted: number, declined: number }),
  changedByApplicant: number,
  addedToOpsweave: number,
  notAdded: number,
  days: list(record({ day: text, answers: number })),
  questions: list(
    record({
      name: text,
      label: text,
      type: text,
      answered: number,
      answers: list(record({ value: text, label: text, count: number, other: flag })),
      numbers: optional(record({ average: optional(number), lowest: optional(number), highest: optional(number) })),
    }),
  ),
});
export type FormStatistics = Infer<typeof FormStatistics>;

export interface FormRef {
  eventId: string;
  formId: string;
}

/**
 * With event "12" and form "5", below "statistics" gives "event/12/form/5/statistics" if formsPath
 * puts the event first, as it does. Everything lies under formsPath, the path that the writes
 * refresh.
 */
const pathOf = ({ eventId, formId }: FormRef, below: string) => `${formsPath(eventId)}/${formId}/${below}`;

export const submissionsQuery = (form: FormRef) => pagedQuery({ path: pathOf(form, "submissions"), of: Submission });
export const statisticsQuery = (form: FormRef) => recordQuery({ path: pathOf(form, "statistics"), of: FormStatistics });

export const changeSubmission = async (
  form: FormRef,
  submission: Submission,
  change: Partial<Pick<Submission, "status" | "tags">>,
) => {
  // Only the changed fields are sent. The whole submission with the change laid over it is handed
  // to readSaved beside the server's answer.
  const answer = await apiClient.patch(pathOf(form, `submissions/${submission.id}`), change);
  return readSaved(Submission, answer, { ...submission, ...change });
};

/** The answer as it is by now, where the server still has it. */
export async function fetchSubmission(form: FormRef, { id, email }: Submission): Promise<Submission | undefined> {
  // The list is searched by email, but one person may have sent several answers, so the id picks
  // the row. Undefined means that the id was not among the first 100 rows found.
  const request = { page: 1, pageSize: 100, search: email };
  // fetchPage takes a signal; this one belongs to a controller that nobody keeps, so the request
  // is never aborted.
  const { rows } = await submissionsQuery(form).fetchPage(request, new AbortController().signal);
  return rows.find((each) => each.id === id);
}

/** Several people tag an answer, so what one changes goes onto the tags that it has by now. */
export async function changeTags(form: FormRef, submission: Submission, own: string[]) {
  // Three lists are compared: the tags by now, those that the user saw, and those that the user
  // wants. If "vip" was seen, "vip, press" is wanted and the server has "vip, late" by now, the
  // user's change is just "press", and that goes onto the newer list. When the submission isn't
  // found, the seen tags serve as the base.
  const { tags: known } = submission;
  const now = (await fetchSubmission(form, submission))?.tags ?? known;
  return changeSubmission(form, submission, withEdits({ tags: now }, { tags: known }, { tags: own }));
}

export async function routeSubmission(form: FormRef, submission: Submission) {
  const answer = await apiClient.post(pathOf(form, `submissions/${submission.id}/route`), {});
  // The routing is read on its own first, because the submission at hand still holds the state
  // from before the request. It must be replaced before that submission serves as the base for
  // readSaved.
  const { routing } = readAnswer(record({ routing: RoutingState }), answer);
  return readSaved(Submission, answer, { ...submission, routing });
}

export const downloadAnswers = async (form: FormRef, params: Record<string, string>) =>
  saveDownload(await apiClient.get<Blob>(pathOf(form, "export"), { params, responseType: "blob" }), "answers.csv");

/**
 * A signature that was typed has a name and no url, so callers must look at the url before they
 * open it.
 */
const FileLink = record({ url: text, signedName: text });
export const fetchFileLink = async (form: FormRef, submissionId: string, fileId: string) =>
  readAnswer(FileLink, await apiClient.get(pathOf(form, `submissions/${submissionId}/files/${fileId}`)));
