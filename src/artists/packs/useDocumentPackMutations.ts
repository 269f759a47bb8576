/*
 * Builds the writes for an event's packs, their sends and their links, and hands them back as one
 * object from a single hook. They all spread the same `shared` settings, so each one refreshes
 * both the packs and the sends address and words a 403 or a 409 the same way. Create, send and
 * makeLink pass the answer through `readAnswer` with a model; the other writes return what
 * `apiClient` gives them.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import {
  DocumentPack,
  PackLinkMade,
  PackSend,
  packSendsPath,
  packsPath,
  type PackLink,
  type PackPart,
  type SendSummary,
} from "./packs";

export interface PackDraft extends Pick<DocumentPack, "name" | "audience" | "intro" | "version"> {
  linkDays: number | null;
  items: PackPart[];
}

/**
 * Create and update share this body, so both trim name and intro. `version` is left out on purpose
 * of the destructuring: only update sends it, under another name.
 */
const bodyOf = ({ name, audience, linkDays, intro, items }: PackDraft) => ({
  ...toServerBody({ name: name.trim(), audience, linkDays, intro: intro.trim() }),
  items: items.map(toServerBody),
});

/** Everything that can be done with an event's packs. */
export function useDocumentPackMutations(eventId: string) {
  const { t } = useDocumentPackLabels();
  const path = packsPath(eventId);
  const sendsPath = packSendsPath(eventId);
  const shared = {
    refreshes: { path: [path, sendsPath] },
    failure: { 403: t("noAccess.title"), 409: t("common:failures.conflict") },
  };
  return {
    create: useWrite({
      ...shared,
      write: async (draft: PackDraft, attempt) =>
        readAnswer(DocumentPack, await apiClient.post(path, bodyOf(draft), { ...attempt, keyInBody: true })),
      success: ({ name }) => t("editor.made", { name }),
    }),
    update: useWrite({
      ...shared,
      // Sends the whole draft, items included, and not just what changed. The draft's version goes
      // along as `expected_version`, and a 409 in reply is worded as a conflict by `shared`.
      write: async ({ packId, draft }: { packId: string; draft: PackDraft }) =>
        apiClient.patch(`${path}/${packId}`, { ...bodyOf(draft), expected_version: draft.version }),
      success: t("editor.saved"),
    }),
    remove: useWrite({
      ...shared,
      confirm: ({ name }: DocumentPack) => ({
        title: t("drawer.removeTitle", { name }),
        message: t("drawer.removeBody"),
        confirmLabel: t("drawer.remove"),
        tone: "danger",
      }),
      write: ({ id }: DocumentPack) => apiClient.delete(`${path}/${id}`),
      success: (_, { name }) => t("drawer.removed", { name }),
    }),
    send: useWrite({
      ...shared,
      isLetter: true,
      // A message of nothing but spaces is trimmed to nothing and goes out as null. The count in
      // the success text comes from the recipients passed in, not from the server's answer.
      write: async (
        { packId, recipients, message }: { packId: string; recipients: string[]; message: string },
        attempt,
      ) =>
        readAnswer(
          PackSend,
          await apiClient.post(
            `${path}/${packId}/send`,
            { recipients, message: message.trim() || null },
            { ...attempt, keyInBody: true },
          ),
        ),
      success: (_, { recipients }) => t("send.started", { count: recipients.length }),
    }),
    startAgain: useWrite({
      ...shared,
      write: ({ id }: SendSummary, attempt) => apiClient.post(`${sendsPath}/${id}/start`, {}, attempt),
    }),
    makeLink: useWrite({
      ...shared,
      write: async ({ packId, recipient }: { packId: string; recipient: string }, attempt) =>
        readAnswer(
          PackLinkMade,
          await apiClient.post(`${path}/${packId}/links`, { recipient }, { ...attempt, keyInBody: true }),
        ),
    }),
    stopLink: useWrite({
      ...shared,
      // `name` is not sent; it is asked for only so that the success text can use it. The pack's
      // id is taken from the link itself.
      write: ({ link, reason }: { link: PackLink; name: string; reason: string }, attempt) =>
        apiClient.post(`${path}/${link.packId}/links/${link.id}/stop`, { reason }, attempt),
      success: (_, { name }) => t("results.stopped", { name }),
    }),
  };
}
