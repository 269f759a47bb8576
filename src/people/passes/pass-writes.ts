/*
 * Gathers the writes that act on passes beyond editing their fields, and hands them to a screen as
 * one set of useWrite objects. Restore, revoke, decline and taking a new name run through the same
 * helper, which posts an action for one pass together with its version and reads the saved pass
 * back. Issuing, sending again and photos have their own requests, because their input or answer
 * has another shape. They share one list of paths to refresh and one way to word a failure.
 * Decline depends on restore, whose start it calls for Undo.
 */
import { apiClient } from "@/kernel/api/api-client";
import { flag, id, list, number, optional, readAnswer, readSaved, record, text, type Infer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { useWorkspace } from "@/workspace/useWorkspace";
import { PassRecord, waitsForApproval } from "../passes";
import { usePassesLabels } from "../usePassesLabels";

/**
 * Issuing can succeed in part: with 52 places left and 60 passes sent, the answer has issued 52
 * and 8 entries in skipped, with a reason for each.
 */
const IssueResult = record({ issued: number, skipped: list(record({ id, reason: text })) });
export type IssueResult = Infer<typeof IssueResult>;

const ResendResult = record({ alreadySent: flag, sentTo: optional(text) });

export interface IssueInput {
  passIds: string[];
  mayPassQuota?: boolean;
}

interface EndInput {
  pass: PassRecord;
  reason: string | null;
}

/** What is done with passes beside changing their details. */
export function usePassWrites() {
  const { t, errorMessage } = usePassesLabels();
  const { eventId } = useWorkspace();
  const path = `event/${eventId}/passes`;
  // Pass groups are refreshed along with passes, since a write here can change what is shown of a
  // group too.
  const shared = { refreshes: { path: [path, `event/${eventId}/pass-groups`] }, failure: errorMessage };
  // A version of 0 goes out as undefined, so no expected version is named then. The last argument
  // of readSaved carries that 0 on purpose: the version from before the action is out of date once
  // the action is done.
  const act = async (pass: PassRecord, action: string, values: object, attempt: object) =>
    readSaved(
      PassRecord,
      await apiClient.post(
        `${path}/${pass.id}/${action}`,
        { ...values, expected_version: pass.version || undefined },
        attempt,
      ),
      { ...pass, version: 0 },
    );

  const issue = useWrite({
    ...shared,
    async write({ passIds, mayPassQuota = false }: IssueInput, attempt) {
      // Ids are strings in the client and numbers in the request. Going over the quota has to be
      // asked for, as it defaults to false.
      const sent = { pass_ids: passIds.map(Number), allow_over_quota: mayPassQuota };
      return readAnswer(IssueResult, await apiClient.post(`${path}/issue`, sent, attempt));
    },
  });

  const restore = useWrite({
    ...shared,
    write: (pass: PassRecord, attempt) => act(pass, "restore", {}, attempt),
  });

  const revoke = useWrite({
    ...shared,
    write: ({ pass, reason }: EndInput, attempt) => act(pass, "revoke", { reason }, attempt),
    success: t("revoke.done"),
  });

  const decline = useWrite({
    ...shared,
    write: ({ pass, reason }: EndInput, attempt) => act(pass, "decline", { reason }, attempt),
    // Undo starts from the pass that the decline answered with, not the one passed in, so that
    // restore sends the version after the decline.
    onSuccess: (declined) =>
      void showToast(t("decline.done"), "success", {
        action: { label: t("actions.undo"), onClick: () => restore.start(declined) },
      }),
  });

  const takeNewName = useWrite({
    ...shared,
    write: (pass: PassRecord, attempt) => act(pass, "take-name", {}, attempt),
    confirm: ({ status, personName, nameOnSource }) => {
      const isIssued = status === "issued";
      return {
        title: t("drawer.newNameConfirmTitle"),
        message: t(isIssued ? "drawer.newNameConfirmIssued" : "drawer.newNameConfirmWaiting", {
          old: personName,
          new: nameOnSource,
        }),
        confirmLabel: t("drawer.useNewName"),
        tone: isIssued ? "danger" : undefined,
      };
    },
    onSuccess(saved) {
      // A pass that is still issued gets the success message even if waitsForApproval holds for
      // it.
      const mustWait = waitsForApproval(saved) && saved.status !== "issued";
      showToast(t(mustWait ? "drawer.newNameNeedsApproval" : "drawer.newNameDone"), mustWait ? "warning" : "success");
    },
  });

  // The pass itself has another version once it is sent: a retry would be a new request, and a second email.
  const resend = useWrite({
    ...shared,
    isLetter: true,
    // The name is used in the confirmation and isn't sent.
    write: async ({ passId }: { passId: string; name: string }, attempt) =>
      readAnswer(ResendResult, await apiClient.post(`${path}/${passId}/resend`, {}, { ...attempt, keyInBody: true })),
    confirm: ({ name }) => ({
      title: t("resend.title", { name }),
      message: t("resend.body"),
      confirmLabel: t("resend.confirm"),
    }),
    // An earlier sending counts as success with its own message, so a retry after a lost answer
    // doesn't read as an error.
    success: ({ alreadySent, sentTo }) =>
      alreadySent ? t("resend.alreadySent") : t("resend.sent", { email: sentTo ?? "" }),
  });

  const savePhoto = useWrite({
    ...shared,
    // A null photo means removal: the request becomes a delete, and the form built above it stays
    // unused.
    async write({ pass, photo }: { pass: PassRecord; photo: File | null }, attempt) {
      const form = new FormData();
      if (photo) form.append("file", photo);
      await (photo
        ? apiClient.post(`${path}/${pass.id}/photo`, form, attempt)
        : apiClient.delete(`${path}/${pass.id}/photo`, attempt));
    },
    success: (_, { photo }) => t(photo ? "photo.saved" : "photo.removed"),
  });

  return { issue, restore, revoke, decline, takeNewName, resend, savePhoto };
}
export type PassWrites = ReturnType<typeof usePassWrites>;
