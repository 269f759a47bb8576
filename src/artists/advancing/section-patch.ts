import type { AdvanceSection } from "../advancing";

export interface SectionPatch {
  fields?: Record<string, string>;
  /** All of Orin's answers, or those of some fields. */
  acceptOrinFields?: true | string[];
  status?: string;
  notes?: string | null;
}

/** A section as it will be once a patch is saved. */
export function applySectionPatch(section: AdvanceSection, patch: SectionPatch): AdvanceSection {
  const { fields: written = {}, acceptOrinFields: accepted = [] } = patch;
  const fields = { ...section.fields, ...written };
  const isLeft = (name: string) => !(name in written) && accepted !== true && !accepted.includes(name);
  return {
    ...section,
    fields,
    orinFields: Object.fromEntries(Object.entries(section.orinFields).filter(([name]) => isLeft(name))),
    status: patch.status ?? section.status,
    notes: patch.notes === undefined ? section.notes : patch.notes,
    missingFields: section.missingFields.filter((name) => !fields[name]?.trim()),
  };
}
