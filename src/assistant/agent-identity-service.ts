import { getFormat } from "@/kernel/format/useFormat";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readResource, readText, unwrapData } from "@/kernel/api/loose-values";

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

export const agentIdentityService = {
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
