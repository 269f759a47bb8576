import { failureCode, failureStatus } from "@/kernel/api/failures";

interface ReportProblem {
  kind: "role" | "unavailable" | "comparison" | "notFound" | "invalid" | "rateLimited" | "failed";
  /** The report isn't for this reader: asking again won't help, and no earlier figures may stay on screen. */
  isRefusal: boolean;
}

function kindOf(failure: unknown): ReportProblem["kind"] {
  const status = failureStatus(failure);
  const code = failureCode(failure) ?? "";
  if (status === 403 && code.startsWith("comparison_")) return "comparison";
  if (status === 403) return code.endsWith("unavailable") ? "unavailable" : "role";
  if (status === 404 || status === 410) return "notFound";
  if (status === 400 || status === 422) return "invalid";
  return status === 429 ? "rateLimited" : "failed";
}

/** Why a report couldn't be read; null without a failure. */
export function reportProblemOf(failure: unknown): ReportProblem | null {
  if (!failure) return null;
  const kind = kindOf(failure);
  return { kind, isRefusal: ["role", "unavailable", "comparison", "notFound"].includes(kind) };
}
