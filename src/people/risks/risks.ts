import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { id, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import type { BadgeVariant } from "@/kit/badges/Badge";
import { collection } from "@/workspace/collection";

/** What could go wrong, whether it is on the register or only suggested. */
const riskFields = {
  title: text,
  description: text,
  /** One of the known types of incident, or a word of the organiser's own. */
  category: text,
  /** 1 to 5. */
  likelihood: numberOr(3),
  impact: numberOr(3),
  mitigations: list(text),
};

const Risk = record({
  id,
  ...riskFields,
  ownerName: text,
  reviewDate: text,
  status: oneOf("open", "mitigated", "accepted", "closed"),
  source: textOr("manual"),
  version: number,
});
export type Risk = Infer<typeof Risk>;
export type RiskStatus = Risk["status"];

export const risks = collection({
  path: "risks",
  kind: "risk",
  isAlwaysLive: true,
  of: Risk,
  toBody: ({ title, description, category, likelihood, impact, ownerName, reviewDate, mitigations, status }) => ({
    title: title.trim(),
    description: description.trim() || null,
    category: category || null,
    likelihood,
    impact,
    owner_name: ownerName.trim() || null,
    review_date: reviewDate || null,
    mitigations: mitigations.map((action) => action.trim()).filter(Boolean),
    status,
  }),
  label: "eventManagement:records.risk",
  errors: "eventStaffing",
  nameOf: ({ title }) => title,
});

/** A risk that the assistant suggests, and why. */
export const SuggestedRisk = record({
  ...riskFields,
  reasons: list(record({ code: text, count: optional(number) })),
});
export type SuggestedRisk = Infer<typeof SuggestedRisk>;

/** What can be done about a risk in each state, by the state that it leads to. */
export const RISK_STEPS: Record<RiskStatus, RiskStatus[]> = {
  open: ["mitigated", "accepted", "closed"],
  mitigated: ["closed", "open"],
  accepted: ["closed", "open"],
  closed: ["open"],
};

type Rated = Pick<Risk, "likelihood" | "impact">;

/** 1 to 25. */
export const scoreOf = ({ likelihood, impact }: Rated): number => likelihood * impact;

export const RISK_BANDS = ["high", "medium", "low"] as const;
type RiskBand = (typeof RISK_BANDS)[number];

export function bandOf(risk: Rated): RiskBand {
  const score = scoreOf(risk);
  if (score >= 15) return "high";
  return score >= 6 ? "medium" : "low";
}

export const BAND_LOOKS: Record<RiskBand, BadgeVariant> = { high: "danger", medium: "pending", low: "success" };
