/*
 * Turns an answer to one of the bank's questions into the body that is posted, and lists the
 * profile's documents that such an answer can point to. The question's `kind` selects which part
 * of `Answer` is sent.
 */
import { photoRecordOf } from "./document-rules";
import { businessOf, nameOf, peopleOf } from "./profile";
import type { Address, Application, Attachment, Identification, Question } from "./profile";

export interface Answer {
  text: string;
  /** Documents of the profile. */
  chosen: string[];
  uploaded: string;
  identity: Identification;
  address: Address;
  confirmed: boolean;
}

export const ANSWERABLE_KINDS = ["text", "document", "identity_document", "address", "confirmation"];

export function requestAnswerPayload({ questionId, kind }: Question, answer: Answer) {
  const { identification_type: type, issuing_country_code } = answer.identity;
  // Blank fields of the chosen photo record are dropped, so they aren't sent as empty values.
  const photo = Object.entries(answer.identity[photoRecordOf(type)]).filter(([, value]) => value);
  // For documents, chosen `["b", "a"]` with uploaded "b" gives `["a", "b"]`; an empty upload is
  // filtered out.
  const byKind: Record<string, object | undefined> = {
    text: { text: answer.text.trim() },
    document: { document_ids: [...new Set([...answer.chosen, answer.uploaded])].filter(Boolean).toSorted() },
    identity_document: {
      identity_document: { identification_type: type, issuing_country_code, ...Object.fromEntries(photo) },
    },
    address: { address: answer.address },
  };
  return { question_id: questionId, ...(byKind[kind] ?? { confirmed: true }) };
}

/** The documents that the profile already holds, each once. */
export function profileDocumentsList(profile: Application) {
  const listed = (documents: Attachment[], personName = "") =>
    documents.map(({ document_id: id, local_tag }) => ({ id, tag: local_tag || "SUPPORTIVE_OTHER", personName }));
  const all = [
    ...listed(businessOf(profile).attachments.business_documents),
    ...peopleOf(profile).flatMap((person) => listed(person.attachments.business_person_documents, nameOf(person))),
  ];
  // The first entry with an id is kept, so a document listed under both the business and a person
  // appears as the business's. Entries without an id are dropped.
  return all.filter(({ id }, index) => id && all.findIndex((other) => other.id === id) === index);
}
