import { onlyTrue } from "@/kernel/api/fallback-fields";
import { getFormat } from "@/kernel/format/useFormat";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readResource, readText, unwrapData } from "@/kernel/api/loose-values";
import { field, moment, number, oneOf, parse, record, text, type Infer } from "@/kernel/api/record";

/** An outside agent that the user has allowed to act for them. */
export interface ApprovedAgentSession {
  id: string;
  /** Empty when the agent gave none. */
  name: string;
  /** UTC, "2025-03-01 18:30:00". */
  approvedAt: string;
  scopes: string[];
}

const NAME_MAX_LENGTH = 80;

const CLAIM_PATH = "/agent/identity/claim";

/** An outside agent's request to act for a user. */
const AgentClaimAttempt = record({
  registrationReference: text,
  agentName: field((name) => (readText(name) ?? "").slice(0, NAME_MAX_LENGTH)),
  maskedEmail: text,
  status: oneOf("unavailable", "pending", "claimed", "expired"),
  expiresAt: moment,
  isForYou: onlyTrue,
  alreadyClaimedByYou: onlyTrue,
});
export type AgentClaimAttempt = Infer<typeof AgentClaimAttempt>;

const AgentClaimApproval = record({ registrationReference: text, agentName: text, status: text, revision: number });

/** A 401 is the claim page's to explain. */
const own = { skipUnauthorizedRedirect: true };

export const agentIdentityService = {
  async lookup(token: string): Promise<AgentClaimAttempt> {
    const { data } = await apiClient.get(CLAIM_PATH, { ...own, params: { claim_attempt_token: token } });
    return parse(AgentClaimAttempt, readResource(unwrapData(data)));
  },

  async approve(token: string, userCode: string) {
    const attributes = { claim_attempt_token: token, user_code: userCode };
    const { data } = await apiClient.post(CLAIM_PATH, { data: { attributes } }, own);
    return parse(AgentClaimApproval, readResource(unwrapData(data)));
  },

  async listApproved(): Promise<ApprovedAgentSession[]> {
    const { data } = await apiClient.get("/oauth/sessions");
    return readList(unwrapData(data))
      .map(readResource)
      .filter((session) => session.is_agent === true)
      .map((session) => ({
        id: String(session.id),
        name: (readText(session.session_name) || readText(session.app_name) || "").slice(0, NAME_MAX_LENGTH),
        approvedAt: readText(session.approved_at) ?? "",
        scopes: readList(session.scopes).map(String),
      }));
  },

  async revoke(sessionId: string): Promise<void> {
    await apiClient.delete(`/oauth/sessions/${encodeURIComponent(sessionId)}`);
  },
};

/** A UTC moment as the local date and time with seconds; empty when it is none. */
export const formatAgentMoment = (text: string, language: string): string =>
  getFormat(language).moment(text, { dateStyle: "medium", timeStyle: "medium", fallback: "" });
