/** The value of a `CommissionChoiceField` as a request sends it. Who follows the default needs no mention. */
export function commissionOfChoice(choice = "default") {
  const [mode, structureId] = choice.split(":");
  if (mode === "structure") return { mode, structure_id: Number(structureId) };
  return mode === "none" ? { mode } : undefined;
}
