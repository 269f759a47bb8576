/** What an act asks for, by the part of the work that provides it. */
export const REQUIREMENT_LISTS = [
  { kind: "technical", field: "technicalRequirements" },
  { kind: "hospitality", field: "hospitalityRider" },
  { kind: "catering", field: "cateringRequirements" },
] as const;

export type RequirementKind = (typeof REQUIREMENT_LISTS)[number]["kind"];
