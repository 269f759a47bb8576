import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { mainList, optional, readSaved, record, text } from "@/kernel/api/record";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { notifyError } from "@/kernel/store/notices";
import { describeSectionFailure } from "./describe-failure";
import { useWorkspace } from "./useWorkspace";

/** The request of a record that waits for approval, as somebody has read it. */
interface AskedApproval {
  /** Left out where all of them are about something else than a pass. */
  subjectKind?: string;
  id: string | number;
  version: number;
  step: number;
}

type Decision = "approve" | "decline";

interface Options {
  /** For a decline, and for a decision in somebody's place. */
  reason?: string;
}

interface DecisionInput {
  approval: AskedApproval;
  decision: Decision;
  options?: Options;
}

interface ManyDecisionsInput {
  approvals: AskedApproval[];
  decision: Decision;
  options?: Options;
}

/** Each request with the code of what kept it from being decided. */
const Outcomes = record({ results: mainList(record({ error: optional(text) })) });

const toSent = ({ id, version, step }: AskedApproval) => ({ id: Number(id), version, step });

/** Approves or declines what the event's rules made wait. For a page that has the catalogue "eventApprovals". */
export function useApprovalDecisions(eventId: string) {
  const { t } = useTranslation("eventApprovals");
  const path = `event/${eventId}/approvals`;
  const { canManage } = useWorkspace();
  /** Nothing issues a pass by itself. */
  const doneWith = ({ decision, approvals }: Omit<ManyDecisionsInput, "options">) =>
    t(
      decision === "approve" && canManage && approvals.some(({ subjectKind }) => subjectKind === "pass")
        ? "toasts.passApproved"
        : `toasts.${decision}d`,
    );
  const shared = {
    refreshes: { path },
    failure: (failure: unknown) => describeSectionFailure("eventApprovals", failure),
  };

  const decide = useWrite({
    ...shared,
    write({ approval, decision, options }: DecisionInput, attempt: Attempt) {
      const { id, ...seen } = toSent(approval);
      return apiClient.post(`${path}/${id}/decision`, { ...seen, decision, reason: options?.reason }, attempt);
    },
    success: (_, { decision, approval }) => doneWith({ decision, approvals: [approval] }),
  });

  const decideMany = useWrite({
    ...shared,
    async write({ approvals, decision, options }: ManyDecisionsInput, attempt: Attempt) {
      const sent = { approvals: approvals.map(toSent), decision, reason: options?.reason };
      const answer = await apiClient.post(`${path}/decisions`, sent, attempt);
      // Without the outcomes, only the list tells what was decided.
      return readSaved(Outcomes, answer, undefined)?.results.flatMap(({ error }) => error ?? []);
    },
    success: (refused, input) => (refused && refused.length < input.approvals.length ? doneWith(input) : undefined),
    onSuccess(refused = []) {
      const [code] = refused;
      if (!code) return;
      const general = code === "version_conflict" ? "conflict" : "generic";
      const why = t([`errors.codes.${code}`, `errors.${general}`]);
      notifyError(t("errors.some", { count: refused.length, why }));
    },
  });

  return { decide, decideMany };
}
