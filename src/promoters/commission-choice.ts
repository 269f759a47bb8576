import type { CommissionStructure } from "./commission/commission-records";

/** The most people whose commission one request changes. */
export const CHANGE_LIMIT = 100;

interface CommissionSetting {
  mode: string;
  structure: CommissionStructure | null;
}

/** A setting as the pickers hold it: its mode, or "structure:" and an id. Empty where the structure is unknown. */
export const choiceOf = ({ mode, structure }: CommissionSetting): string =>
  mode !== "structure" ? mode : structure ? `structure:${structure.id}` : "";

/** A picker's value as a request sends it. */
export function choiceBody(choice: string): { mode: string; structure_id?: number } {
  const [mode = "", structureId] = choice.split(":");
  return mode === "structure" ? { mode, structure_id: Number(structureId) } : { mode };
}

/** For an invitation or an approval, where who follows the default needs no mention. */
export const commissionOfChoice = (choice = "default") => (choice === "default" ? undefined : choiceBody(choice));

export interface ChangedPerson {
  customerId: string;
  name: string;
  own: CommissionSetting & { version: number };
  /** Their own setting at the brand, where there is one: at an event it goes before the default. */
  inherited?: { structure: CommissionStructure | null };
}

/** Nobody is left out silently: callers refuse more than `CHANGE_LIMIT` people first, and so does the server. */
export function buildCommissionChangeRequest(people: ChangedPerson[], choice: string, source?: "team_page") {
  const versions = new Map<string, number>();
  for (const { customerId, own } of people) if (!versions.has(customerId)) versions.set(customerId, own.version);
  return {
    customer_ids: [...versions.keys()].map(Number),
    ...choiceBody(choice),
    expected_versions: Object.fromEntries(versions),
    ...(source && { source }),
  };
}
