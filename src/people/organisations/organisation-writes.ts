/*
 * Builds the writes that a screen can start for one organisation: giving and taking back passes,
 * and making, sending and turning off its link. Each sends its request below the organisation's
 * own path and spreads in the same refresh and failure handling. Where a step needs a question
 * first, the write carries it in confirm, so a caller just starts it.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { useWrite } from "@/kernel/form/useWrite";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { OrganisationAllowance } from "../organisations";
import { useOrganisationLabels } from "../useOrganisationLabels";

const MadeLink = record({ url: text });

export type AllowanceValues = Pick<OrganisationAllowance, "name" | "credentialId" | "quota" | "cutoffAt">;

/** What is done for an organisation beside changing its details: its passes, and the link to its own page. */
export function useOrganisationWrites(organisationId: string) {
  const { t, errorMessage } = useOrganisationLabels();
  const { eventId } = useWorkspace();
  const organisations = `event/${eventId}/organisations`;
  const path = `${organisations}/${organisationId}`;
  // Goes into all five writes. Pass groups are refreshed beside the organisations because an
  // allowance is addressed by its group's id, so a change here would otherwise leave the list of
  // groups stale.
  const shared = {
    refreshes: { path: [organisations, `event/${eventId}/pass-groups`] },
    failure: errorMessage,
  };
  return {
    addAllowance: useWrite({
      ...shared,
      write: ({ name, credentialId, quota, cutoffAt }: AllowanceValues, attempt) =>
        apiClient.post(
          `${path}/allowances`,
          { name, credential_id: toServerId(credentialId), quota, cutoff_at: cutoffAt },
          attempt,
        ),
      success: t("allowanceForm.added"),
    }),
    removeAllowance: useWrite({
      ...shared,
      // Takes the whole allowance, since the request needs its groupId while the question below
      // needs its name.
      write: ({ groupId }: OrganisationAllowance, attempt) =>
        apiClient.delete(`${path}/allowances/${groupId}`, attempt),
      confirm: ({ name }) => ({
        title: t("allowanceForm.removeTitle", { name }),
        message: t("allowanceForm.removeBody"),
        confirmLabel: t("allowanceForm.remove"),
        tone: "danger",
      }),
    }),
    /** Gives the page's address, which the server tells only now. */
    makeLink: useWrite({
      ...shared,
      // There is a question only where an old link gets replaced; a first link yields undefined
      // and so has nothing to ask.
      confirm: ({ replacesOld }: { replacesOld: boolean }) =>
        replacesOld
          ? { title: t("link.makeNewTitle"), message: t("link.makeNewBody"), confirmLabel: t("link.makeNew") }
          : undefined,
      async write(_, attempt) {
        // The answer has to fit MadeLink; its bare url is what the write resolves to.
        return readAnswer(MadeLink, await apiClient.post(`${path}/link`, {}, attempt)).url;
      },
    }),
    sendLink: useWrite({
      ...shared,
      isLetter: true,
      write: (_: void, attempt) => apiClient.post(`${path}/link/send`, {}, attempt),
      success: t("link.sent"),
    }),
    revokeLink: useWrite({
      ...shared,
      write: (_: void, attempt) => apiClient.delete(`${path}/link`, attempt),
      confirm: {
        title: t("link.turnOffTitle"),
        message: t("link.turnOffBody"),
        confirmLabel: t("link.turnOff"),
        tone: "danger",
      },
      success: t("link.off"),
    }),
  };
}
