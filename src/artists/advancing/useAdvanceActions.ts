/*
 * Gathers the writes for one advance: its sections, their files, its due date, sign-off and
 * contacts. Each goes through `useWrite` with the same `shared` settings, so each refreshes what
 * is held under the event's advances path and words its failures alike. Posts hand on the
 * `attempt` that `useWrite` gives them, while changes to a section or an existing contact send the
 * version that the user saw. A section save also changes the cached advance before the server has
 * answered and puts it back on failure.
 */
import { apiClient } from "@/kernel/api/api-client";
import { number, readAnswer, record, text } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { useWrite } from "@/kernel/form/useWrite";
import { sentences } from "@/kit/values/sentences";
import { advancePath, advanceQuery, advancesPath } from "../advancing";
import type { Advance, AdvanceContact, AdvanceSection } from "../advancing";
import { useAdvancePlanErrors } from "../useAdvancePlanErrors";
import { useAdvancingLabels } from "../useAdvancingLabels";
import { applySectionPatch, type SectionPatch } from "./section-patch";

/**
 * The version rides along with what the form holds, but `saveContact` takes it out again and sends
 * it just for a contact that already exists.
 */
export type ContactDraft = Pick<
  AdvanceContact,
  "name" | "role" | "email" | "phone" | "company" | "notes" | "isMain" | "version"
>;

/**
 * The whole contact is needed and not just its id: the path uses the id, and the toast afterwards
 * names the address.
 */
interface DetailsRequest {
  contact: AdvanceContact;
  sectionIds: string[];
  expiresInDays: number;
  /** Without one, only a link is made. */
  email?: { subject: string; message: string };
}

/** Everything that can be done with an act's sheet and with its team. */
export function useAdvanceActions(eventId: string, advance: Advance) {
  const { id: advanceId, performerName: performer, sections, answersToCheck, asksForMore } = advance;
  const { t } = useAdvancingLabels();
  const errorText = useAdvancePlanErrors();
  const path = advancePath(eventId, advanceId);
  const shared = { refreshes: { path: advancesPath(eventId) }, failure: errorText.forWrite };
  // Counts sections that still need work, for the warning before sign-off. With one skipped, one
  // confirmed and one of another status, it is 1.
  const open = sections.filter(({ skipped, status }) => !skipped && status !== "confirmed").length;

  /** Shows a section as it will be; a refused change goes back. */
  function show(section: AdvanceSection): void {
    // Swaps the one section with the same id and leaves the others as they are. If the advance
    // isn't cached, `held` is undefined and stays so.
    patchQuery<Advance>(
      advanceQuery(eventId, advanceId).queryKey,
      (held) => held && { ...held, sections: held.sections.map((each) => (each.id === section.id ? section : each)) },
    );
  }

  return {
    saveSection: useWrite({
      ...shared,
      // The order matters: the patched section is shown first, then sent. `section` must be the
      // one from before the patch, because its id makes the path and it is what a failure
      // restores.
      async write({ section, patch, version }: { section: AdvanceSection; patch: SectionPatch; version: number }) {
        show(applySectionPatch(section, patch));
        const { fields, acceptOrinFields, status, notes } = patch;
        const body = { fields, accept_orin_fields: acceptOrinFields, status, notes, expected_version: version };
        try {
          await apiClient.patch(`${path}/sections/${section.id}`, body);
        } catch (failure) {
          // `section` was never changed itself, as `show` was given the result of
          // `applySectionPatch`, so showing it again undoes the early change.
          show(section);
          // Without this the write would count as done, and `useWrite` would have no failure to
          // report.
          throw failure;
        }
      },
    }),
    addSection: useWrite({
      ...shared,
      write: (label: string, attempt) => apiClient.post(`${path}/sections`, { label }, attempt),
    }),
    addFile: useWrite({
      ...shared,
      // The file goes as form data, not as JSON, because it carries binary content beside the
      // flag.
      write({ section, file, isSensitive }: { section: AdvanceSection; file: File; isSensitive: boolean }, attempt) {
        const form = new FormData();
        form.append("file", file);
        // Appended just when true: form data holds text, so false would arrive as the word "false"
        // and not as an absent flag.
        if (isSensitive) form.append("sensitive", "1");
        return apiClient.post(`${path}/sections/${section.id}/files`, form, attempt);
      },
      success: t("toasts.fileAdded"),
    }),
    setDueDate: useWrite({
      ...shared,
      // A cleared date field gives "", which is sent as null.
      write: (dueDate: string) => apiClient.patch(`${path}/due-date`, { due_date: dueDate || null }),
    }),
    askOrin: useWrite({
      ...shared,
      // The unused `void` input lets a caller start the write without an argument, while `attempt`
      // still comes second. The number read from the answer becomes the result of the write.
      write: async (_: void, attempt) =>
        readAnswer(record({ filled: number }), await apiClient.post(`${path}/prefill`, {}, attempt)).filled,
      // `count` is what `write` resolved to, so an answer with 3 filled fields gives a toast about
      // 3.
      success: (count) => t("toasts.prefilled", { count }),
    }),
    signOff: useWrite({
      ...shared,
      // The question before it is put together from three counts. With 2 asks, no answers to check
      // and 1 open section it has two sentences; the plain body appears just when the three add up
      // to 0. Open work is a warning here and doesn't stop the sign-off.
      write: (_: void, attempt) => apiClient.post(`${path}/sign-off`, {}, attempt),
      confirm: {
        title: t("confirm.signOffTitle", { performer }),
        message: sentences(
          asksForMore > 0 && t("confirm.signOffAsks", { count: asksForMore }),
          answersToCheck > 0 && t("confirm.signOffAnswers", { count: answersToCheck }),
          open > 0 && t("confirm.signOffOpen", { count: open }),
          open + asksForMore + answersToCheck === 0 && t("confirm.signOffBody"),
        ),
        confirmLabel: t("actions.signOff"),
      },
      success: t("toasts.signedOff"),
    }),
    reopen: useWrite({
      ...shared,
      write: (_: void, attempt) => apiClient.post(`${path}/reopen`, {}, attempt),
      confirm: {
        title: t("confirm.reopenTitle"),
        message: t("confirm.reopenBody"),
        confirmLabel: t("actions.reopen"),
      },
      success: t("toasts.reopened"),
    }),
    saveContact: useWrite({
      ...shared,
      // The id chooses the request: with one, the contact is patched against its version; without
      // one, it is created under `attempt` and the draft's version goes unused.
      write({ contactId, draft }: { contactId?: string; draft: ContactDraft }, attempt) {
        // These two are taken out so that the rest can be spread under their own names; `is_main`
        // is spelt differently and the version isn't a value of the contact.
        const { isMain, version, ...values } = draft;
        const body = { ...values, is_main: isMain };
        return contactId
          ? apiClient.patch(`${path}/contacts/${contactId}`, { ...body, expected_version: version })
          : apiClient.post(`${path}/contacts`, body, attempt);
      },
    }),
    removeContact: useWrite({
      ...shared,
      // The expected version travels as a query parameter here, not in a body as with the patches.
      write: ({ id, version }: AdvanceContact) =>
        apiClient.delete(`${path}/contacts/${id}`, { params: { expected_version: version } }),
      // Receives the same contact as `write`, so that the question can name who is removed.
      confirm: ({ name }) => ({
        title: t("confirm.removeContactTitle", { name }),
        message: t("confirm.removeContactBody"),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
    }),
    stopLink: useWrite({
      ...shared,
      write: ({ id }: AdvanceContact, attempt) => apiClient.post(`${path}/contacts/${id}/stop-link`, {}, attempt),
      confirm: {
        title: t("confirm.stopLinkTitle"),
        message: t("confirm.stopLinkBody"),
        confirmLabel: t("links.stop"),
        tone: "danger",
      },
    }),
    /** Gives the link. */
    request: useWrite({
      ...shared,
      isLetter: true,
      // Ids are text on this side and numbers in the body: ["4", "9"] becomes [4, 9]. Spreading an
      // undefined `email` adds nothing, so the body then has no subject or message.
      async write({ contact, sectionIds, expiresInDays, email }: DetailsRequest, attempt) {
        const body = { section_ids: sectionIds.map(Number), expires_in_days: expiresInDays, ...email };
        const answer = await apiClient.post(`${path}/contacts/${contact.id}/request`, body, attempt);
        return readAnswer(record({ url: text }), answer).url;
      },
      // The second argument is what was passed to `write`. Without an email there is no text to
      // show, and the caller has the link as the result.
      success: (_, { contact, email }) => (email ? t("toasts.requestSent", { email: contact.email }) : undefined),
    }),
  };
}

/**
 * Derived from the hook, so a write added or changed above reaches the components that take these
 * actions without a second list to maintain.
 */
export type AdvanceActions = ReturnType<typeof useAdvanceActions>;
