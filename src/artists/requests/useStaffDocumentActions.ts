/*
 * Gives the page the steps that the event's team can take with one person's documents: adding,
 * accepting, sending back and removing. Adding posts a form to the event's path, and the other
 * three go through `step`, which sends the version that the user saw. Each refreshes that path
 * afterwards, which covers the list of people below it.
 */
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffDocumentsLabels } from "../useStaffDocumentsLabels";
import { staffDocumentsPath, type DocumentNeed, type StaffDocument, type StaffPerson } from "./staff-documents";

export interface GivenDocument {
  file: File | null;
  expiresOn: string;
}

/** What the event's team does with one person's documents. */
export function useStaffDocumentActions({ ref, name }: StaffPerson) {
  const { t, errorMessage: failure } = useStaffDocumentsLabels();
  const path = staffDocumentsPath(useWorkspace().eventId);
  const shared = { refreshes: { path }, failure };
  // Builds the first two arguments of `post`, and `as const` keeps them a pair that can be spread
  // before `attempt`. Accepting version 1 sends `expected_version: 1`, so a document that a
  // colleague has changed since is refused. The `name` here is the step's and hides the person's.
  const step = ({ id, version }: StaffDocument, name: string, more = {}) =>
    [`${path}/${id}/${name}`, { expected_version: version, ...more }] as const;
  return {
    add: useWrite({
      ...shared,
      write({ need, file, expiresOn }: GivenDocument & { need: DocumentNeed }, attempt) {
        const form = new FormData();
        form.append("person_ref", ref);
        form.append("requirement_id", need.requirementId);
        if (expiresOn) form.append("expires_on", expiresOn);
        if (file) form.append("file", file);
        // The attempt's key travels inside the form, so that a second press after a lost answer
        // doesn't add the document twice.
        return apiClient.post(path, form, { ...attempt, keyInBody: true });
      },
      success: t("toasts.documentAdded"),
    }),
    accept: useWrite({
      ...shared,
      write: (document: StaffDocument, attempt) => apiClient.post(...step(document, "accept"), attempt),
      success: t("toasts.accepted"),
    }),
    sendBack: useWrite({
      ...shared,
      write: ({ document, reason }: { document: StaffDocument; reason: string }, attempt) =>
        apiClient.post(...step(document, "reject", { reason }), attempt),
      success: t("toasts.rejected"),
    }),
    remove: useWrite({
      ...shared,
      // The title serves the question only; `write` is given the same value and uses just the
      // document.
      confirm: ({ title }: { document: StaffDocument; title: string }) => ({
        title: t("person.removeTitle", { title }),
        message: t("person.removeBody", { name }),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
      write: ({ document }, attempt) => apiClient.post(...step(document, "remove"), attempt),
      success: t("toasts.removed"),
    }),
  };
}
