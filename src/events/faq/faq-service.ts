/*
 * Reads and writes an event's FAQ sections and their questions. Answers pass through record
 * parsers that turn loose values into typed sections, with rows sorted by sortOrder; writes are
 * wrapped by document into a type, its attributes and, where there is one, the parent they belong
 * to. Updates first read all sections afresh and merge the change into that copy, whereas
 * creating, deleting and sorting send their request directly. Callers refresh faqsPath afterwards,
 * as nothing here touches the cache.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord } from "@/kernel/api/loose-values";
import {
  field,
  flag,
  list,
  mainList,
  number,
  parse,
  readAnswer,
  readSaved,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { readWhole } from "@/kernel/api/whole-list";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

const FaqQuestion = record({ id: text, title: text, content: text, isPublic: flag, sortOrder: number });
export type FaqQuestion = Infer<typeof FaqQuestion>;
export type QuestionDraft = Pick<FaqQuestion, "title" | "content" | "isPublic">;

/**
 * Rows without an id are dropped, since they could be neither addressed nor keyed. The filter also
 * makes a new array, so the sort doesn't reorder the caller's.
 */
const inOrder = <Row extends { id: string; sortOrder: number }>(rows: Row[]): Row[] =>
  rows.filter(({ id }) => id).sort((a, b) => a.sortOrder - b.sortOrder);

const Section = record({
  id: text,
  title: text,
  isPublic: flag,
  sortOrder: number,
  questions: field((questions) => inOrder(parse(list(FaqQuestion), readList(questions)))),
});
export type FaqSection = Infer<typeof Section>;

/**
 * Some entries carry their id inside attributes instead of at the top level; that one is used when
 * the outer id is empty.
 */
const FaqSection = field((entry): FaqSection => {
  const section = parse(Section, entry);
  return { ...section, id: section.id || parse(text, readRecord(readRecord(entry).attributes).id) };
});

/** The sections' ids in their order, each with those of its questions. */
export type FaqOrder = { id: string; questionIds: string[] }[];

export const faqsPath = (eventId: string) => `events/${eventId}/relationships/faqs`;

export const faqsQuery = (eventId: string) => ({
  ...listQuery({ path: faqsPath(eventId), of: FaqSection }),
  // Questions are sorted while each section is parsed, but the sections themselves only here, once
  // the whole list is known.
  select: (sections: FaqSection[]) => inOrder(sections),
});

/**
 * The parent's type is also the key of the relationship: a question in section 7 gets
 * relationships.faq.data with type "faq" and id "7".
 */
const document = (type: string, attributes: object, parent?: { type: string; id: string }) => ({
  data: { attributes, type, ...(parent && { relationships: { [parent.type]: { data: parent } } }) },
});

export interface SectionDraft {
  title: string;
  isPublic: boolean;
  questions?: QuestionDraft[];
}

export async function createSection(eventId: string, draft: SectionDraft, attempt: Attempt) {
  const body = document("faq", draft, { type: "event", id: eventId });
  return readSaved(FaqSection, await apiClient.post("faq", body, attempt), undefined);
}

const readSections = (eventId: string) =>
  readWhole({ of: FaqSection, ask: (params) => apiClient.get(faqsPath(eventId), { params }) });

/** An update carries the whole section, so the changes go onto the server's copy of this moment. */
export async function updateSection(eventId: string, id: string, changes: Partial<SectionDraft>) {
  const now = (await readSections(eventId)).find((section) => section.id === id);
  // The changes are spread last and so win over the server's values. Only title and isPublic are
  // sent; a questions list among the changes is left out.
  const { title, isPublic } = { ...now, ...changes };
  return apiClient.patch(`faq/${id}`, document("faq", { title, isPublic }));
}

export const deleteSection = (id: string) => apiClient.delete(`faq/${id}`);

/**
 * Positions are sent counting from 1. For section A with questions 3 and 1, A gets sortOrder 1,
 * question 3 gets 1 and question 1 gets 2. All sections go in one request, so a question's move
 * between two of them is sent as a whole.
 */
export function sortFaqs(eventId: string, order: FaqOrder) {
  const faqs = order.map(({ id, questionIds }, place) => ({
    id,
    sortOrder: place + 1,
    questions: questionIds.map((questionId, at) => ({ id: questionId, sortOrder: at + 1 })),
  }));
  return apiClient.patch(faqsPath(eventId), document("faq", { faqs }, { type: "event", id: eventId }));
}

export const createQuestion = (sectionId: string, draft: Partial<QuestionDraft>, attempt: Attempt) =>
  apiClient.post("faq/question", document("question", draft, { type: "faq", id: sectionId }), attempt);

/** The same for questions. */
export async function updateQuestions(eventId: string, changes: (Partial<FaqQuestion> & { id: string })[]) {
  // One reading serves all the changes. If it fails, no question is patched.
  const sections = await readSections(eventId);
  const questions = new Map(sections.flatMap((section) => section.questions.map((each) => [each.id, each])));
  // The patches run side by side, and the first failure rejects the whole call although others may
  // have been saved. Callers need a refresh to learn what the server holds.
  await Promise.all(
    changes.map(({ id, ...change }) => {
      // The id is taken out beforehand, as it belongs in the path and not among the attributes.
      const { title, sortOrder, content, isPublic }: Partial<FaqQuestion> = { ...questions.get(id), ...change };
      return apiClient.patch(`faq/question/${id}`, document("question", { title, sortOrder, content, isPublic }));
    }),
  );
}

export const deleteQuestion = (id: string) => apiClient.delete(`faq/question/${id}`);

/**
 * Extracted questions have no id, visibility or position yet; they get those only when a section
 * is created from them.
 */
const Extracted = record({ questions: mainList(record({ title: text, content: text })) });

/** The questions and answers that the server finds in a document. Nothing is saved. */
export async function extractQuestions(eventId: string, file: File) {
  const body = new FormData();
  body.append("file", file);
  const answer = await apiClient.post(`${faqsPath(eventId)}/extract`, body, { deadline: 120_000 });
  return readAnswer(Extracted, answer).questions;
}
