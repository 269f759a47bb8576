import { readList } from "@/kernel/api/loose-values";
import type { SessionUser } from "@/kernel/session/session-user";

/** Whether the user may use the assistant. */
export const hasAgentAccess = (user: Pick<SessionUser, "intelligenceFeatures"> | null | undefined): boolean =>
  user?.intelligenceFeatures === "all" || readList(user?.intelligenceFeatures).includes("agent");
